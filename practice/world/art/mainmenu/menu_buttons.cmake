# The lobby's menu column. Signs are drawn around 0,0.
foreach(button
        # the picture, the pressed one, words, sign
        "prefer  prefer2  Settings M-1-6h2l.5,2,2-1,1.5,1.5-1,2,2,.5v2l-2,.5,1,2-1.5,1.5-2-1-.5,2h-2l-.5-2-2,1-1.5-1.5,1-2-2-.5v-2l2-.5-1-2,1.5-1.5,2,1zM0-2a2,2,0,1,0,.01,0z"
        "mygame  mygamhl  My_Games M-2-6h8v11h-8zM2-3.5l-2,3,2,3,2-3zM-6-3l3-1v10h4l-5,1z"
        "back    backhl   Back     M-6,0l6-6v4h6v4h-6v4z"
        "home    homehl   Home     M0-6l7,6h-2v6h-3v-4h-4v4h-3v-6h-2z"
        "helpbta helphbta Help     M-4-2q0-4,4-4t4,3.5q0,2-3,3.5v1h-2.5v-2q3-1.5,3-2.5t-1.5-1.3-1.5,1.8zM-1.5,3.5h2.5v2.5h-2.5z"
        "logof   logofhl  Log_Out  M-6-6h7v2h-5v8h5v2h-7zM-2-1h4v-3l5,4-5,4v-3h-4z")
    columns("${button}" up down words sign)
    string(REPLACE _ " " words ${words})
    foreach(look "up 0" "down 1")
        columns("${look}" state sunk)
        picture_from(mainmenu/menu_button.svg.in mainmenu/${${state}})
    endforeach()
endforeach()

# The buttons in the title bar of a room: its two views, and help.
foreach(button
        "viewgrap M2,3h12v10h-12zM3,4v7l3-4,3,3,2-2,2,2v-6zM10,5h2v2h-2z"
        "viewsprd M2,3h3v2h-3zM6,3h8v2h-8zM2,7h3v2h-3zM6,7h8v2h-8zM2,11h3v2h-3zM6,11h8v2h-8z"
        "helpbt1  M4,6q0-4,4-4t4,3.5q0,2-3,3.5v1h-2v-2q3-1.5,3-2.5t-2-1.5-2,2zM7,12h2v2h-2z")
    columns("${button}" name sign)
    picture_from(mainmenu/bar_button.svg.in deckedit/${name})
endforeach()
