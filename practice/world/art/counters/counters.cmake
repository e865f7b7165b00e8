# Glass beads. The client stretches them until they are round.
foreach(counter
        "countred #ff9a80 #d9261c #560a0a none"
        "countblu #a5e0ff #2474e0 #0a1f5c none"
        "countp1  #a8ee86 #27963a #0a3a16 inline")
    columns("${counter}" name light main deep plus)
    picture_from(counters/counter.svg.in counters/${name})
endforeach()
