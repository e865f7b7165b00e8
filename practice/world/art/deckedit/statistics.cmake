# The tabs of the statistics: where the sign begins, the word and the sign.
foreach(tab
        "ianal   2 Analysis M5,2a5,5,0,1,0,5,5H5zM6,1v5h5A5,5,0,0,0,6,1z"
        "iprob   2 Chances  M0,8h3v4H0zM4,5h3v7H4zM8,1h3v11H8z"
        "iformat 3 Formats  M0,7l2-2,2,2.5L9,1l2,2-7,9z")
    columns("${tab}" name x word sign)
    picture_from(prefs/tab.svg.in icons/${name})
endforeach()

# The buttons for the types of cards: hills, a cup, a paw, an hourglass, a bolt and a star.
foreach(button
        "landtab leaf   M0,18L7,4l4,8,3-4,6,10zM15.5,1a2.2,2.2,0,1,0,.01,0z"
        "artatab bronze M3,1H17Q17,10,11.5,11.5V16l4,1.5V19H4.5V17.5l4-1.5V11.5Q3,10,3,1zM10,3L8,5.5L10,8l2-2.5z"
        "monstab ruby   M10,9Q13,9,16,15T10,18Q1,21,4,15T10,9zM7,1a2.2,3.2,0,1,0,.01,0zM13,1a2.2,3.2,0,1,0,.01,0zM2.2,6a2,2.8,0,1,0,.01,0zM17.8,6a2,2.8,0,1,0,.01,0z"
        "sorctab slate  M3,0H17V2H16Q16,8,11.5,10Q16,12,16,18h1v2H3V18H4Q4,12,8.5,10Q4,8,4,2H3zM6,2Q6,4,6.7,5h6.6Q14,4,14,2zM10,11.5Q6.5,13,6.1,17L10,14.5L13.9,17Q13.5,13,10,11.5z"
        "instab  sea    M9,0h7L11.5,7.5H17L5,20L8.5,11H3.5z"
        "enchtab leaf   M9,2Q10,10,18,11Q10,12,9,20Q8,12,0,11Q8,10,9,2zM16,0l1,3,3,1-3,1-1,3-1-3-3-1,3-1z")
    columns("${button}" name tint sign)
    picture_from(deckedit/type_button.svg.in deckedit/${name})
endforeach()
