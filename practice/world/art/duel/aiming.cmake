# The arrows between cards. The white one gets its colour from the program, which needs hard edges
# for that. The picture is stretched along the shaft, and the more so the nearer to the tail.
foreach(arrow
        "arrow  crispEdges         #fff    #afafaf #303030"
        "arrow1 geometricPrecision #d5dbe0 #8d969e #23282d"
        "arrowb geometricPrecision #3c3350 #120e1a #b3a5d6")
    columns("${arrow}" name edges light dark outline)
    picture_from(duel/arrow.svg.in icons/${name})
endforeach()

# The frame that lights a graveyard with something to choose, on the two status panels.
foreach(frame "grvhlarg 34 2" "grvhsmal 18 3")
    columns("${frame}" name size pen)
    picture_from(duel/graveyard_frame.svg.in icons/${name})
endforeach()
