# The pockets of the collection's binder, plain and selected, and the tags with a card's counts.
foreach(pocket "pocket0 ink bronze bronze-dark" "pocket1 brass-light brass-light brass-shine")
    columns("${pocket}" name upper_edge lower_edge rim)
    picture_from(backgrnd/pocket.svg.in backgrnd/${name})
endforeach()
foreach(tag "tagcount brass slate slate-deep" "tagtrade brass-dark brass-shine brass-light")
    columns("${tag}" name edge upper lower)
    picture_from(icons/tag.svg.in icons/${name})
endforeach()
