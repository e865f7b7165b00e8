# The duel's table. The wounded faces are made with the portraits, in people/.

# The status panel's picture in its two sizes, with the rings that light a kind of mana.
set(mana "")
foreach(well
        # middle, colours of disc and sign, the sign
        "12    #7d7458 #b3a988 M0-2.7L.8-.8L2.7,0L.8,.8L0,2.7L-.8,.8L-2.7,0L-.8-.8z"
        "34    #27507c #5c8fbb M-2.5-.5q1.3-2,2.5-.7t2.5-.3v1.2q-1.3,1.3-2.5,0t-2.5,.8zM-2.5,2q1.3-2,2.5-.7t2.5-.3v1.2q-1.3,1.3-2.5,0t-2.5,.8z"
        "56.5  #2b2340 #756a94 M.8-2.5A2.6,2.6,0,1,0,2.5,1A2.3,2.3,0,0,1,.8-2.5z"
        "79.5  #822d2d #c96a55 M.9-2.7L-2,.6H-.2L-1,2.7L2-.7H.2z"
        "102.5 #2c5c33 #62a05e M-2.2,2.4C-2.6-1.5,0-2.5,2.4-2.4C2.5,.5,1.2,2.5-1.5,1.6z"
        "125.5 #4d555c #878f96 M0-2.6L2.3-1.3V1.3L0,2.6L-2.3,1.3V-1.3z")
    columns("${well}" y disc sign shape)
    part(drawn duel/mana_well.svg.in)
    string(APPEND mana "${drawn}")
endforeach()
foreach(panel "manalarg 72 140 manahllg 22 1.6" "manasmal 39 76 manahlsm 12 2")
    columns("${panel}" name width height ring size pen)
    picture_from(duel/pool.svg.in icons/${name})
    picture_from(duel/mana_ring.svg.in icons/${ring})
endforeach()

# The steps of a turn. Their signs are drawn around 0,0.
set(lantern "M-2-10h4v2l4,3H-6l4-3zM-6-4H6L5,6H-5zM0-3C-4,2-2,4.5,0,4.5S4,2,0-3zM-6,7H6v2H-6z")
foreach(step
        "01 sea    M-1-11l6,4.5l-6,4.5v-3A5.5,5.5,0,1,0,5.5,0h3A8.5,8.5,0,1,1-1-8z"
        "02 sea    M-7-9H7v2H5.5Q5.5-2,1.5,0Q5.5,2,5.5,7H7v2H-7v-2h1.5Q-5.5,2-1.5,0Q-5.5-2-5.5-7H-7zM-3.5-7q0,1.5,.6,2.5h5.8q.6-1,.6-2.5zM0,1.5Q-3.5,3-3.5,6.5L0,4l3.5,2.5Q3.5,3,0,1.5z"
        "03 sea    M-8-4h3v10h7v3H-8zM-3-9H8V4H-3zM2.5-7L-1-3h2.5v5h2v-5H6z"
        "04 leaf   ${lantern}"
        "05 ruby   M-9-9l4,1L4,2l2-2l1.5,1.5l-2,2L9,7L7,9L3.5,5.5l-2,2L0,6l2-2L-8-5zM9-9L8-5L3.5-1L1-3.5L5-8zM-3.5,1L-1,3.3L-2,4l1.3,1.3l-1.5,1.5L-3.5,5.5L-7,9L-9,7l3.5-3.5l-2-2L-6,0l2,2z"
        "06 ruby   M-7-9h2V9h-2zM-4-8q3-2,6,0t7,0L5-3.5L9,1Q5,3,2,1t-6,0z"
        "07 ruby   M9-9L8-4L-1,4l2,2l-1.5,1.5l-3-2.5L-7.5,9L-9,7.5l4-4l-2.5-3L-6-1l2,2L4-8z"
        "08 ruby   M0-9q4,2,8,2Q8,5,0,9.5Q-8,5-8-7q4,0,8-2zM0-6.5V7Q5.5,3,5.8-5Q3-5,0-6.5z"
        "09 ruby   M0-10l2,6l6-4l-3,6l5,2l-6,2l3,6l-6-3l-2,5l-2-6l-6,3l4-6l-5-3l6-1l-3-6l5,4z"
        "10 ruby   M-1.5-10h3v4H6v2.5H2.2V6H8v3H-8V6h5.8V-3.5H-6V-6h4.5z"
        "11 leaf   ${lantern}"
        "12 slate  M0,0"
        "13 bronze M2-9A9,9,0,1,0,9,3A7.5,7.5,0,0,1,2-9zM6-7l.8,2l2,.8l-2,.8l-.8,2l-.8-2l-2-.8l2-.8z"
        "14 bronze M7.5-10L9-8.5L2-1L.5-2.5zM-2-3.5L3,1.5Q2,7-2,10l-2-2l2-3l-3.5,2L-7,5.5l3-3l-4.5,1.5L-10,1Q-5,0-2-3.5z")
    columns("${step}" number tint shape)
    picture_from(duel/step.svg.in icons/status${number})
endforeach()

# The glow over a face whose life grows.
foreach(frame "0 0 .3" "1 6 .55" "2 12 .8" "3 18 .9" "4 24 .7" "5 30 .45")
    columns("${frame}" number risen glow)
    picture_from(duel/gain.svg.in damage/life000${number})
endforeach()

# The ground of graveyards and of the stack, and the prompt bar's: bright under black text while the
# player is to act, else dark under white.
foreach(stone
        "gravback 128 .03 .05 .06"
        "menubrwn 128 .16 .09 .02"
        "galvtil2 128 .76 .69 .50"
        "galvtil3 128 .10 .14 .18")
    columns("${stone}" name size red green blue)
    picture_from(backgrnd/stone.svg.in backgrnd/${name})
endforeach()

# The prompt bar's buttons.
foreach(button "menugold brass" "menured ruby")
    columns("${button}" name tint)
    picture_from(duel/prompt_button.svg.in backgrnd/${name})
endforeach()

# The controls of a replay.
foreach(control
        "pbplay  M-4-6L6,0L-4,6z"
        "pbpause M-5-6h4V6h-4zM1-6h4V6H1z"
        "pbstep  M-6-6L2,0L-6,6zM3-6h3V6H3z"
        "pbnturn M-8-5L-1,0L-8,5zM-2-5L5,0L-2,5zM5-5h2V5H5z")
    columns("${control}" name shape)
    picture_from(duel/replay_button.svg.in icons/${name})
endforeach()

# The frames of the coins that fall when a player pays interest.
foreach(frame "0 0 1 .25 31" "1 3.5 .7 .7 25" "2 7 .25 1 22" "3 10.5 .7 .7 26")
    columns("${frame}" number fallen wide narrow aside)
    picture_from(duel/coins.svg.in playarea/coins${number})
endforeach()
