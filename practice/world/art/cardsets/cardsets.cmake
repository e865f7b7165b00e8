# The sign of each set in the metals of the three rarities, and the mark of flashback.
read_parts(signs cardsets/signs.svg.in)

function(sign_in_all_sizes name sign light dark outline)
    # height, width, scale, and the pen that leaves an outline of one pixel
    foreach(size "7 8 .33 5.6" "9 10 .44 4.5" "11 12 .56 3.6" "14 16 .74 2.8" "17 19 .9 2.4")
        columns("${size}" height width scale pen)
        picture_from(cardsets/sign.svg.in ${name}${height})
    endforeach()
endfunction()

foreach(set "GT silv gold" "MM silv gold" "LBW slv gld")
    columns("${set}" code silver gold)
    sign_in_all_sizes(cardsets/${code}blk ${code} "#333" "#000" "#e8e4d8")
    sign_in_all_sizes(cardsets/${code}${silver} ${code} "#fff" "#8fa3b5" "#10151a")
    sign_in_all_sizes(cardsets/${code}${gold} ${code} "#fff09a" "#e08f10" "#241500")
endforeach()
sign_in_all_sizes(icons/flashb flashback "#fff" "#9fd0e8" "#10151a")
