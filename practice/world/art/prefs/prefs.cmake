# The tabs of the settings: where the sign begins, the word and the sign.
foreach(tab
        "iaccount 3 Account M5.5,0a3,3,0,1,0,.01,0zM0,12Q0,7,5.5,7T11,12z"
        "iprivacy 4 Privacy M1,5h1V3.5a3.5,3.5,0,0,1,7,0V5h1v7H1zM4,5h3V3.5a1.5,1.5,0,0,0-3,0zM5,7v3h1V7z"
        "iprofile 6 Profile M1,0h6l3,3v9H1zM3,4v1h4V4zM3,6v1h5V6zM3,9v1h5V9z"
        "isound   8 Sound   M0,4h2l4-4v12L2,8H0zM8,2Q13,6,8,10L7.2,9Q10,6,7.2,3z"
        "idisplay 4 Display M0,1h11v8H7v1h2v2H2v-2h2V9H0zM2,3v4h7V3z"
        "iskins  10 Skins   M3,1Q5.5,3.5,8,1l3,2.5L10,6L8.5,5.5V12h-6V5.5L1,6L0,3.5z"
        "igameply 9 Game    M0,1h11v11H0zM2,3v2h2V3zM7,8v2h2V8zM7,3v2h2V3zM2,8v2h2V8z"
        "iblocked 3 Blocked M5.5,.5a5.5,5.5,0,1,0,.01,0zM2,5v2h7V5z")
    columns("${tab}" name x word sign)
    picture_from(prefs/tab.svg.in icons/${name})
endforeach()

foreach(card "lilcrd1 12 15 rotate(0)" "lilcrd2 15 12 translate(15)rotate(90)")
    columns("${card}" name width height turn)
    picture_from(prefs/little_card.svg.in prefs/${name})
endforeach()

foreach(arrow "smllaro 12 16 -1" "smlraro 12 16 1" "biglaro 24 32 -1" "bigraro 24 32 1")
    columns("${arrow}" name width height way)
    picture_from(prefs/step_arrow.svg.in prefs/${name})
endforeach()

# The plain look.
set(style "")
set(page "#2b3d54")
set(title "Default")
set(first "Slate and brass")
set(second "Cool as a cellar")
picture_from(prefs/preview.svg.in orvothemes/default)

# The skin Ember: the same drawings with warm colours in place of the slate, and other stone.
string(JOIN " " style "<style>"
    ".slate-deep { color: #26150f } .slate-dark { color: #3a1f16 } .slate { color: #57301f }"
    ".slate-light { color: #7a442a } .slate-edge { color: #b0704a }" "</style>")
set(page "#55302a")
set(title "Ember")
set(first "Copper and baked clay")
set(second "Warm as a hearth")
picture_from(prefs/preview.svg.in orvothemes/ember)

foreach(drawing
        borders/ttlbar borders/top borders/bottom borders/lside borders/rside
        playarea/bigtop playarea/bigbotm playarea/biglside playarea/bigrside
        backgrnd/tab01 icons/brwnb)
    read_parts(text ${CMAKE_CURRENT_SOURCE_DIR}/${drawing}.svg)
    string(REGEX REPLACE "<\\?xml-stylesheet[^>]*>" "" text "${text}")
    string(REPLACE "</svg>" "${style}</svg>" text "${text}")
    cmake_path(GET drawing FILENAME name)
    set(recoloured ${CMAKE_CURRENT_BINARY_DIR}/SKIN_EMBER/${name}.svg)
    file(CONFIGURE OUTPUT ${recoloured} CONTENT "${text}" @ONLY)
    picture(SKIN_EMBER/${name} ${recoloured})
endforeach()

foreach(stone
        "menublue 128 .21 .07 .04"
        "menupink 128 .10 .02 .00"
        "menupop  128 .26 .14 .08"
        "bigtile  256 .07 .00 -.02")
    columns("${stone}" name size red green blue)
    picture_from(backgrnd/stone.svg.in SKIN_EMBER/${name})
endforeach()
