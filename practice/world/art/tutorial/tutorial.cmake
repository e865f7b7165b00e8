# The tutorial's arrows. The program turns and stretches them.
foreach(arrow "tutared #ff6a52 #b81d1d" "tutablu #62c0ff #1c5fd0")
    columns("${arrow}" name light dark)
    picture_from(tutorial/pointer.svg.in icons/${name})
endforeach()
