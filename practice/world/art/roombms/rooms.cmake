# The rooms: backgrounds, tables and furniture. practice/server/room_pictures.h names their numbers.

part(fittings roombms/fittings.svg.in)
foreach(background
        "00000100 floor   flags   #4a4850"
        "00000110 hall    flags"
        "00000111 floor   boards  #553c29"
        "00000112 tavern  boards  #5e432e"
        "00000113 gallery squares #3a465a #27467a"
        "00000114 gallery squares #544c50 #7a2530"
        "00000115 library flags   #48524a")
    columns("${background}" name template paving colour cloth)
    part(patterns roombms/paving.svg.in)
    picture_from(roombms/${template}.svg.in roombms/${name})
endforeach()

# By pairs of seats: a table's length, which its picture's upper edge limits.
set(table_lengths 70 132 187 252)
foreach(table
        # number, pairs of seats, felt, what lies on it
        "1  1 #264 duel"
        "2  2 #264 duel"
        "3  3 #264 duel"
        "4  4 #264 duel"
        "7  4 #537 rochester"
        "8  4 #733 booster"
        "9  1 #257 sealed"
        "10 2 #257 sealed"
        "11 3 #257 sealed"
        "12 4 #257 sealed")
    columns("${table}" number pairs felt game)
    math(EXPR last "${pairs} - 1")
    list(GET table_lengths ${last} length)
    math(EXPR width "96 + 56 * ${pairs}")
    math(EXPR felt_length "${length} - 12")
    math(EXPR last_leg_x "38 + ${length} * 86 / 100")
    math(EXPR last_leg_y "60 - ${length} * 51 / 100")
    if(pairs EQUAL 4)
        columns("212 101" height origin)
    else() # the picture is drawn lower
        columns("178 67" height origin)
    endif()

    set(cards "")
    set(candles "")
    foreach(pair RANGE ${last})
        math(EXPR along "${pair} * 65")
        string(APPEND cards "<use href='#${game}' x='${along}'/>")
        if(pair LESS last OR pairs EQUAL 1)
            math(EXPR x "70 + ${pair} * 56")
            math(EXPR y "15 - ${pair} * 33")
            string(APPEND candles "<use href='#candle' x='${x}' y='${y}'/>")
        endif()
    endforeach()
    sheet_from(roombms/table.svg.in table${number})
    string(APPEND contents "${number} table${number}.png\n")
endforeach()

foreach(signpost "301 cards #264" "302 cup #733" "303 shield #357" "304 house #546"
        "305 hourglass #255" "306 crown #437" "307 book #642")
    columns("${signpost}" number sign board)
    sheet_from(roombms/signpost.svg.in signpost${number})
    string(APPEND contents "${number} signpost${number}.png\n")
endforeach()

foreach(rug "320 #422 #633" "321 #223 #335")
    columns("${rug}" number dark light)
    sheet_from(roombms/rug.svg.in rug${number})
    string(APPEND contents "${number} rug${number}.png\n")
endforeach()

sheet_from(roombms/furniture.svg.in furniture)
foreach(piece "310 0 48 96" "311 48 64 72" "312 112 72 64" "313 184 48 32" "314 232 48 32")
    columns("${piece}" number left width height)
    string(APPEND contents "${number} furniture.png ${left} 0 ${width} ${height} 0 0 ${width} ${height}\n")
endforeach()

room_archive(furniture)
