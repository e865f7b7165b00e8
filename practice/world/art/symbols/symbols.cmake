# The pictures that texts show between braces: a sign on a disc, in four sizes. Signs are drawn around
# 0,0 in a field 5 units wide and high. Numbers are lines, and two digits are a pair: on whole units
# their lines stay sharp.
include(symbols/colour_signs.cmake)
set(symbols
    # file, disc, ink, kind, shape
    # The numbers in costs: a to g are 10 to 16, but f is the mark of a blocked player.
    "mana0  silver          ink             number M-1-2h2v4h-2z"
    "mana1  silver          ink             number M-1-1h1M0-2v4M-1,2h2"
    "mana2  silver          ink             number M-1-2h2v2h-2v2h2"
    "mana3  silver          ink             number M-1-2h2v4h-2M-1,0h2"
    "mana4  silver          ink             number M-1-2v2h2M1-2v4"
    "mana5  silver          ink             number M1-2h-2v2h2v2h-2"
    "mana6  silver          ink             number M1-2h-2v4h2v-2h-2"
    "mana7  silver          ink             number M-1-2h2v4"
    "mana8  silver          ink             number M-1-2h2v4h-2zM-1,0h2"
    "mana9  silver          ink             number M1,0h-2v-2h2v4h-2"
    "umanaa silver          ink             pair   M-2-2v4M0-2h2v4h-2z"
    "umanab silver          ink             number M-1-2v4M1-2v4"
    "umanac silver          ink             pair   M-2-2v4M0-2h2v2h-2v2h2"
    "umanad silver          ink             pair   M-2-2v4M0-2h2v4h-2M0,0h2"
    "umanae silver          ink             pair   M-2-2v4M0-2v2h2M2-2v4"
    "umanag silver          ink             pair   M-2-2v4M2-2h-2v4h2v-2h-2"
    "manaX  silver          ink             number M-1.5-1.5l3,3M1.5-1.5l-3,3"

    # White, blue, black, red and green, and the sign for turning a card.
    "manaW  parchment-light brass-dark      sign   ${sign_white}"
    "manaU  sea-light       sea-dark        sign   ${sign_blue}"
    "manaB  night           parchment-light sign   ${sign_black}"
    "manaR  ruby-light      ruby-dark       sign   ${sign_red}"
    "manaG  leaf-light      leaf-dark       sign   ${sign_green}"
    "manaT  brass-light     ink             sign   M-2.2-1.5h4.4v3h-4.4zM-1.6-.8v1.6h1.3v-1.6z"

    # Behind names: five ranks of helpers, judge, buddy, blocked, away. Behind cards: foil.
    "umanai sea             parchment-light number M0-2h0M0,0v2"
    "umanal sea             parchment-light sign   M-2.1-2.4h4.2v2.4q0,1.8-2.1,2.7q-2.1-.9-2.1-2.7z"
    "umanaw sea             parchment-light sign   M0-2.7L.7-.8H2.6L1.1,.4L1.6,2.3L0,1.2L-1.6,2.3L-1.1,.4L-2.6-.8H-.7z"
    "umanat brass-light     ink             sign   M-2-2.5h4v1.2q0,1.9-1.4,2.3v.7h1.1v.9h-3.4v-.9h1.1v-.7q-1.4-.4-1.4-2.3z"
    "umanah brass-light     ruby-dark       sign   M-2.6-1.9l1.4,1.5L0-2.5l1.2,2.1l1.4-1.5v4h-5.2z"
    "umanaj ruby            parchment-light sign   M-2.4-2.4h4.8v2.1h-1.7v2.9h-1.4v-2.9h-1.7z"
    "umanas parchment-light ruby            sign   M0,2.5C-4.2-.6-1.7-3.4,0-1.2C1.7-3.4,4.2-.6,0,2.5z"
    "umanaf ruby            parchment-light sign   M-2.3-.8h4.6v1.6h-4.6z"
    "umanaz night           parchment-light number M-1-2h2v1l-2,2v1h2"
    "umanaq brass-shine     sea             sign   M-1.4-2.2h2.8L2.6-.6L0,2.5L-2.6-.6z"

    # A text that goes on, and a smile for the chat.
    "umanav silver          ink             sign   M-2.4-1.3h4.8L0,2z"
    "umanay brass-light     ink             sign   M-1.7-1.6h1v1.3h-1zM.7-1.6h1v1.3h-1zM-2,.6q2,2.8,4,0l-.7-.3q-1.3,1.5-2.6,0z"
)

foreach(size
        # size, middle and radius of the disc; scale and pen of numbers, of pairs and of signs
        "7  3.5 3.3  1     1    1   1    .95 0"
        "9  4.5 4    1     1    1   1   1.2  0"
        "12 5.5 4.9  2,1.5  .7  1.5  .8 1.6  0"
        "15 7.5 6.7  2      .85 2    .75 2.1 0")
    columns("${size}" size middle radius
        number_scale number_pen pair_scale pair_pen sign_scale sign_pen)
    foreach(symbol IN LISTS symbols)
        columns("${symbol}" name disc ink kind shape)
        set(scale ${${kind}_scale})
        set(pen ${${kind}_pen})
        set(gap 0)
        if(name MATCHES "^umana[ilwthjsfzq]$") # it keeps its distance from the name
            set(gap 2)
        endif()
        math(EXPR width "${gap} + ${size}")
        picture_from(symbols/symbol.svg.in symbols/${name}${size})
    endforeach()
endforeach()

# The card filter's switches show the signs of the five colours, and a ring for cards without any.
foreach(switch "swwhite manaW" "swblue manaU" "swblack manaB" "swred manaR" "swgreen manaG" "swnone none")
    columns("${switch}" file sign)
    set(symbol ${symbols} "none silver ink sign M0-2A2,2,0,1,0,.01-2zM0-1.1A1.1,1.1,0,1,1-.01-1.1z")
    list(FILTER symbol INCLUDE REGEX "^${sign} ")
    columns("${symbol}" name disc ink kind shape)
    foreach(state
            # off or on; the face, its edges, and how strong the sign is
            "0 slate-light slate-dark  slate-edge slate-deep  .75"
            "1 brass       brass-shine brass-dark brass-shine 1")
        columns("${state}" on upper lower lit_edge shaded_edge strength)
        picture_from(deckedit/colour_switch.svg.in deckedit/${file}${on})
    endforeach()
endforeach()
