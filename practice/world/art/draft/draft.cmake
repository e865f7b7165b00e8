# The draft room.

# The cloth under the cards on offer, and the panel beside it, which is the menus' blue stone.
foreach(stone
        "deckedit/tabltile 128 .02 .11 .08"
        "icons/menublue    128 .05 .12 .21")
    columns("${stone}" name size red green blue)
    picture_from(backgrnd/stone.svg.in ${name})
endforeach()

foreach(arrow "draftarl turn_arrow -1" "draftarr turn_arrow 1" "draftar1 pass_arrows -1" "draftar2 pass_arrows 1")
    columns("${arrow}" name template facing)
    picture_from(draft/${template}.svg.in icons/${name})
endforeach()

# The coin goes up and comes down, turning over. By frame: how much of its side is seen, in
# hundredths; below 0 it is the side that will lie underneath.
set(turning
    100 80 30 -40 -90 -90 -35 40 92 88 30 -42 -92 -88 -35 35
    88 95 55 -10 -70 -100 -80 -25 35 80 100 85 100 94 100)
foreach(toss "hto heads tails" "tto tails heads")
    columns("${toss}" name upper under)
    set(frame 0)
    foreach(flatness ${turning})
        set(side ${upper})
        if(flatness LESS 0)
            set(side ${under})
            math(EXPR flatness "0 - ${flatness}")
        endif()
        set(lift 0)
        if(frame LESS 26)
            math(EXPR lift "${frame} * (26 - ${frame}) / 8")
        endif()
        math(EXPR y "54 - ${lift}")
        math(EXPR half_height "31 * ${flatness} / 100")
        math(EXPR edge "6 - ${flatness} / 25")
        math(EXPR number "100000 + ${frame}")
        string(SUBSTRING ${number} 1 5 number)
        picture_from(draft/coin.svg.in ctossani/${name}${number})
        math(EXPR frame "${frame} + 1")
    endforeach()
endforeach()
