# The avatars: their figures at a table, their portraits, and the chairs and overlays that go with them.

set(people
    # avatar, looks, skin, hair, brows, eyes, clothes, their trim, the portrait's backdrop
    "1 ranger    #fca #c52 #832 #396 #484 #753 #475"
    "2 knight    #eb9 #642 #532 #47a #358 #abc #579"
    "3 witch     #dcd #ccd #658 #95c #436 #a9d #657"
    "4 minstrel  #d96 #421 #311 #642 #d93 #277 #846"
    "5 corsair   #a64 #223 #112 #532 #a33 #db6 #488"
    "6 smith     #e97 #c62 #832 #565 #577 #753 #953"
    "7 priestess #c85 #223 #112 #532 #edc #db6 #a74"
    "8 wizard    #eba #dde #aab #58b #34a #db6 #568")

set(moments
    # tilt of the head, eyes, mouth; elbow and hand from the front, and from the back; what that hand
    # holds; whether the other holds cards; the frames that show it
    "0  open smile  -6,-25  11,-15  15,-34   2,-38 nothing yes 0,10"
    "-5 open firm   -4,-25   2,-43  19,-43  12,-57 nothing yes 1,3"
    "-5 shut firm   -4,-25   2,-43  19,-42  13,-54 nothing yes 2"
    "4  open smile  -2,-26  15,-30  17,-38   6,-46 nothing yes 4"
    "0  open smile  -9,-26   3,-33  19,-42  18,-55 card    yes 5"
    "-4 open laugh -19,-32 -21,-46  20,-50  21,-64 card    yes 6,7"
    "6  open smile   3,-26  21,-12   0,-46 -18,-51 laid    yes 8,9"
    "0  open smile  -5,-24  15,-16  15,-34   2,-38 nothing no  11,30,31,39,40"
    "-4 open laugh -21,-35 -27,-50  20,-48  25,-62 wave    no  32,34,36,38"
    "-2 shut laugh -21,-35 -20,-53  20,-48  19,-64 wave    no  33,35,37")

set(moods
    # eyes, brows, mouth, wounds, tilt of the head, colour that is left, red at the edges
    "open    calm    smile   none     0 1   0"
    "narrow  stern   firm    scratch  0 1   0"
    "open    worried down    bruise  -3 .9  .3"
    "swollen worried gritted blood    5 .75 .65"
    "shut    worried slack   blood   14 .12 .25")

# A sheet has a column of cells for each moment, the front above the back. By pose: the cell's top, and
# its place in the picture. The seats at the table's end stand a little apart, so their people move in.
set(cell_width 100)
set(cell_height 120)
set(poses "0 0 85 58" "1 0 96 58" "2 120 85 45" "3 120 94 45")

# Makes a column of the sheet these frames of every pose, counted from `first`.
function(seat_pictures first sheet column frames)
    math(EXPR left "${column} * ${cell_width}")
    foreach(pose IN LISTS poses)
        columns("${pose}" pose top x y)
        foreach(frame IN LISTS frames)
            if(frame LESS 30 OR pose EQUAL 1) # only this pose greets
                math(EXPR number "${first} + ${pose} * 100 + ${frame}")
                string(APPEND contents
                    "${number} ${sheet}.png ${left} ${top} ${cell_width} ${cell_height} ${x} ${y} 202 220\n")
            endif()
        endforeach()
    endforeach()
    return(PROPAGATE contents)
endfunction()

function(arm name shoulder elbow hand holds)
    part(${name} people/arm.svg.in)
    return(PROPAGATE ${name})
endfunction()

function(draw_figures avatar)
    set(column 0)
    set(brows calm)
    set(wounds none)
    foreach(moment IN LISTS moments)
        columns("${moment}" tilt eyes mouth front_elbow front_hand back_elbow back_hand holds cards frames)
        arm(near_arm -10,-41 ${front_elbow} ${front_hand} nothing)
        arm(right_arm 10,-43 ${back_elbow} ${back_hand} ${holds})
        if(cards)
            arm(far_arm 10,-43 17,-29 24,-29 backs)
            arm(left_arm -11,-40 -18,-28 -27,-39 faces)
        else()
            arm(far_arm 10,-43 18,-30 23,-20 nothing)
            arm(left_arm -11,-40 -18,-29 -28,-37 nothing)
        endif()
        part(head people/head.svg.in)
        math(EXPR left "${column} * ${cell_width}")
        part(drawn people/moment.svg.in)
        string(APPEND columns_drawn "${drawn}")

        string(REPLACE "," ";" frames ${frames})
        seat_pictures(${avatar}000 figures${avatar} ${column} "${frames}")
        math(EXPR column "${column} + 1")
    endforeach()
    math(EXPR sheet_width "${column} * ${cell_width}")
    sheet_from(people/figures.svg.in figures${avatar})
    room_archive(avatar${avatar})
endfunction()

function(draw_portraits avatar)
    set(number 0)
    foreach(mood IN LISTS moods)
        columns("${mood}" eyes brows mouth wounds tilt colour pain)
        part(head people/head.svg.in)
        picture_from(people/portrait.svg.in icons/avat0${avatar}0${number})
        math(EXPR number "${number} + 1")
    endforeach()

    # The face under a blow, which flashes in the colour of what dealt it.
    columns("shut worried gritted none -6 .6 0" eyes brows mouth wounds tilt colour pain)
    part(head people/head.svg.in)
    foreach(row "blk #203 #b8e" "blu #05d #cef" "grn #180 #df9" "red #e10 #fe8" "wht #fec #fff" "nut #777 #eee")
        columns("${row}" word wash streak)
        part(blow duel/wound.svg.in)
        picture_from(people/portrait.svg.in damage/0${avatar}${word})
    endforeach()
endfunction()

part(chair people/chair.svg.in)
foreach(row IN LISTS people)
    columns("${row}" avatar name skin hair brow iris cloth trim backdrop)
    part(looks people/looks/${name}.svg.in)
    part(person people/person.svg.in)
    draw_figures(${avatar})
    draw_portraits(${avatar})
endforeach()

# The overlays of avatars 1 to 3 are a pennant and an owl on its perch. They keep still.
sheet_from(people/extras.svg.in extras)
set(all_frames 0 1 2 3 4 5 6 7 8 9 10 11 30 31 32 33 34 35 36 37 38 39 40)
foreach(overlay 1 2)
    foreach(avatar 1 2 3)
        seat_pictures(${overlay}0${avatar}000 extras ${overlay} "${all_frames}")
    endforeach()
endforeach()

set(chairs 202 201 200 203)
foreach(pose number IN ZIP_LISTS poses chairs)
    columns("${pose}" pose top x y)
    string(APPEND contents "${number} extras.png 0 ${top} ${cell_width} ${cell_height} ${x} ${y} 202 220\n")
endforeach()
room_archive(chairs)
