# The sign of each set in the metals of the three rarities, and the mark of flashback. Shapes are drawn
# around 0,0 in a field 16 units wide and high. The packs show them too.
set(sign_GT  "M-9 7Q-8-8 2-8Q8-8 9-2Q5-5 2-3Q-1 0 2 2.5Q5 4 9 2V7z") # a wave
set(sign_MM  "M-8 8L-6 4Q-9-8 8-8Q9 8-4 6z") # a leaf
set(sign_LBW "M-2-8H2L7-3H5.5L4 5L6 8H-6L-4 5L-5.5-3H-7z") # a lantern
set(sign_flashback "M-8-3L-1-8V-5.5Q8-5.5 8 1.5Q8 8-3 8V4Q3 4 3 1.5Q3-.5-1-.5V2z")

function(sign_in_all_sizes name shape light dark outline)
    # height, width, scale, and the pen that leaves an outline of one pixel
    foreach(size "7 8 .33 5.6" "9 10 .44 4.5" "11 12 .56 3.6" "14 16 .74 2.8" "17 19 .9 2.4")
        columns("${size}" height width scale pen)
        picture_from(cardsets/sign.svg.in ${name}${height})
    endforeach()
endfunction()

foreach(set "GT silv gold" "MM silv gold" "LBW slv gld")
    columns("${set}" code silver gold)
    sign_in_all_sizes(cardsets/${code}blk "${sign_${code}}" "#333" "#000" "#e8e4d8")
    sign_in_all_sizes(cardsets/${code}${silver} "${sign_${code}}" "#fff" "#8fa3b5" "#10151a")
    sign_in_all_sizes(cardsets/${code}${gold} "${sign_${code}}" "#fff09a" "#e08f10" "#241500")
endforeach()
sign_in_all_sizes(icons/flashb "${sign_flashback}" "#fff" "#9fd0e8" "#10151a")

foreach(pack "9001 GT #1c62ad" "9002 MM #2f7436" "9003 LBW #352b44" "9004 GT #ab3320")
    columns("${pack}" id code main)
    set(sign "${sign_${code}}")
    picture_from(cardsets/pack.svg.in cardpics/objects/${id})
endforeach()
