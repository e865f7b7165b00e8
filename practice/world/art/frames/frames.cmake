# The frames of cards, foils, tokens and effects. All are drawn in the units of the card layouts,
# 196 by 280.

# Gives the template the colours and the material of a hue, as @ROLE_deep@ and so on.
macro(frame_hue role hue)
    columns("${hue_${hue}}"
        ${role}_material ${role}_deep ${role}_main ${role}_light ${role}_paper)
endmacro()
#                 material deep    main    light   paper
set(hue_white    "marble   #2e2412 #d9cba2 #fffbea #f8f3e2")
set(hue_blue     "waves    #0a2550 #1c62ad #7cc4f0 #dbe8ee")
set(hue_black    "chains   #0c0912 #352b44 #8f7fa8 #dcd5d8")
set(hue_red      "bricks   #420e0a #ab3320 #f59a5e #f3dcc8")
set(hue_green    "leaves   #0c2c16 #2f7436 #9bd06c #e0e8c8")
set(hue_gold     "gilding  #4a3008 #b58722 #ffe590 #f5e7bd")
set(hue_steel    "plates   #20272e #6b7883 #cfdae0 #e2e2dc")
set(hue_timber   "planks   #2a190d #7a5431 #c9a069 #eadcbc")
set(hue_stone    "cobbles  #28231e #756a5b #c4b79f #e8dfc9")
set(hue_sunlight "marble   #2e2412 #d4c28a #fff3c4 #f8f0d4") # white, where the text is white too

function(frame template name body_left body_right left right)
    frame_hue(body_left ${body_left})
    frame_hue(body_right ${body_right})
    frame_hue(left ${left})
    frame_hue(right ${right})
    # Name and foot are printed in white, but also in pure red or green: only a plate that is
    # nearly black carries them all. On the white card black takes the place of white.
    set(plate "#000")
    set(band dark) # of an effect's title
    if(left STREQUAL white)
        set(plate "url(#pale)")
        set(band pale)
    endif()
    # A land is made of timber or stone, so its paper has to tell its colours.
    set(stain .2)
    if(left STREQUAL body_left)
        set(stain 0)
    endif()
    # A basic land has no text. The sign of its colour stands there.
    set(emblem none)
    if(body_left STREQUAL timber)
        set(emblem inline)
        set(sign ${sign_${left}})
    endif()
    picture_from(frames/${template}.svg.in frames/${name})
endfunction()

include(symbols/colour_signs.cmake)
set(sign_sunlight ${sign_white})
read_parts(materials frames/materials.svg.in)

# A layout: the picture, the bands of name, type and foot, and the box of the text.
macro(frame_box box x y width height)
    set(${box}_box "x='${x}' y='${y}' width='${width}' height='${height}'")
endmacro()
frame_box(art  15  18 166 135)
frame_box(name  2   1 192  18)
frame_box(type  8 153 180  18)
frame_box(text 13 170 171  86)
frame_box(foot  2 258 192  21)
foreach(card
        # name, material; the colours of bands and rims, left and right
        "a     steel  steel    steel"
        "b     black  black    black"
        "u     blue   blue     blue"
        "g     green  green    green"
        "r     red    red      red"
        "w     white  white    white"
        "z     gold   gold     gold"
        "lbbl  timber black    black"
        "lubl  timber blue     blue"
        "lgbl  timber green    green"
        "lrbl  timber red      red"
        "lwbl  timber sunlight sunlight"
        "lsbsl stone  black    black"
        "lsusl stone  blue     blue"
        "lsgsl stone  green    green"
        "lsrsl stone  red      red"
        "lswsl stone  sunlight sunlight"
        "lubml stone  blue     black"
        "lbrml stone  black    red"
        "lwuml stone  sunlight blue"
        "lrgml stone  red      green"
        "lgwml stone  green    sunlight"
        "lzbl  stone  gold     gold")
    columns("${card}" name body left right)
    set(sheen none)
    frame(frame ${name}frm ${body} ${body} ${left} ${right})
    set(sheen inline)
    frame(frame ${name}ffl ${body} ${body} ${left} ${right})
endforeach()

set(sheen none)
frame_box(art  16  23 165 154)
frame_box(name 30   1 136  19)
frame_box(type  8 184 180  19)
frame_box(text 24 202 151  48)
frame_box(foot  2 254 192  25)
foreach(token
        "01 steel    steel"
        "02 black    black"
        "03 green    green"
        "04 blue     blue"
        "05 red      red"
        "06 sunlight sunlight"
        "07 sunlight black"
        "08 red      sunlight"
        "09 black    green"
        "10 green    blue"
        "11 blue     red"
        "12 blue     black"
        "13 green    sunlight"
        "14 sunlight blue"
        "15 black    red"
        "16 red      green"
        "17 steel    steel")
    columns("${token}" number left right)
    frame(frame token${number} ${left} ${right} ${left} ${right})
endforeach()

foreach(effect "0 timber" "b black" "u blue" "g green" "r red" "w white" "z gold")
    columns("${effect}" letter hue)
    frame(effect effect${letter} ${hue} ${hue} ${hue} ${hue})
endforeach()
