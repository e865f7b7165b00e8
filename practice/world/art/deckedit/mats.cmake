# What the deck editor's cards lie on: the colour, to which the weave adds .1.
foreach(mat
        "deckback .14 .25 .20"
        "sideback .27 .20 .14")
    columns("${mat}" name red green blue)
    picture_from(deckedit/mat.svg.in deckedit/${name})
endforeach()
