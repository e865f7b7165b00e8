# The pockets of the collection's binder, plain and selected, and the tags with a card's counts.
foreach(pocket "pocket0 none" "pocket1 inline")
    columns("${pocket}" name selected)
    picture_from(backgrnd/pocket.svg.in backgrnd/${name})
endforeach()
foreach(tag "tagcount brass slate slate-deep" "tagtrade brass-dark brass-shine brass-light")
    columns("${tag}" name edge upper lower)
    picture_from(icons/tag.svg.in icons/${name})
endforeach()
