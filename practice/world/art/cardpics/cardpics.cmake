# The pictures of the cards, 256 by 207, by their ids in cards/cards.txt.
#
# A scene names its light, and then its layers from the back to the front. A layer is
#
#     PART[:COLOUR][+PART[:COLOUR]...] X Y [SIZE [ANGLE [OPACITY]]]
#
# The parts are those of the folder "stock". A colour is hexadecimal, or one of the scene's own:
# horizon, light, shade, far, near. A negative size mirrors the layer.
#
# On small cards a long name runs into the top of the picture, and a white card's name is black: keep
# that corner of its picture pale.

file(GLOB stock_files CONFIGURE_DEPENDS ${CMAKE_CURRENT_LIST_DIR}/stock/*)
read_parts(stock ${stock_files})
read_parts(lighting_template cardpics/light.svg.in)

#                  zenith  middle  horizon light   shade   far     near
set(light_dawn    "#4c6cb8 #eeb0a8 #ffe8b4 #fff2d0 #34204c #9a84ac #40304e")
set(light_noon    "#1f6cc8 #74bcee #e4f6f4 #fffce8 #14285a #6a9cc0 #24405c")
set(light_golden  "#c8742c #f4bc58 #fff0bc #fff6d0 #48201c #c48a54 #54301e")
set(light_dusk    "#241e5e #a0447e #ffae5c #ffd8a0 #1a0e34 #6a3870 #2a1638")
set(light_night   "#060b28 #15306a #3f78a8 #c4e4ff #04061c #1a2c58 #0b1230")
set(light_fog     "#4c6c88 #98b2c2 #e0e8e4 #ffffff #1c3048 #8098ac #34485c")
set(light_storm   "#101c30 #2f5870 #9cccb8 #dcfff0 #06142c #284860 #10202e")
set(light_gloom   "#120a26 #42286a #a070a8 #e4ccff #0c0620 #36224e #180e28")
set(light_marsh   "#06161a #1a4a46 #98c468 #dcffb0 #041014 #1c4038 #0a1a1a")
set(light_forge   "#1c0812 #80200f #ff9a30 #ffd080 #200610 #50161a #240c10")
set(light_glade   "#17604c #78bc5c #f4f6a8 #fcffc8 #082820 #4c9460 #1c3424")
set(light_deep    "#1c94a8 #0c4a74 #061c40 #a8f4ff #020a20 #0a3054 #04142c")
set(light_lamplit "#341c14 #84502a #d09a50 #ffe8b0 #200e14 #6a4022 #2c1812")
set(light_teal    "#0a2434 #1f5c6c #5ca4a0 #e8fff0 #06142a #1c4854 #0c202c")
set(light_velvet  "#2c0c22 #7c2440 #c86858 #ffdcb8 #1c0618 #5c1c34 #280c1c")
set(light_marble  "#a88c68 #ecd8ac #fff6dc #fffcec #40284a #c4a478 #6a4c38")

# Turns a layer's line into SVG.
function(draw_layer line result)
    columns("${line}" parts x y size angle opacity)
    set(place "translate(${x} ${y})")
    if(angle)
        string(APPEND place " rotate(${angle})")
    endif()
    if(size)
        string(REPLACE "-" "" height ${size})
        string(APPEND place " scale(${size} ${height})")
    endif()
    if(NOT opacity)
        set(opacity 1)
    endif()
    set(svg "<g transform='${place}' opacity='${opacity}'>")
    string(REPLACE "+" ";" parts ${parts})
    foreach(part ${parts})
        string(REPLACE ":" " " part ${part})
        columns("${part}" id colour)
        string(FIND "${stock}" " id=\"${id}\"" found)
        if(found EQUAL -1)
            message(FATAL_ERROR "The stock has no ${id}: ${line}")
        endif()
        if(colour MATCHES "^[0-9a-f]+$")
            string(APPEND svg "<use href='#${id}' color='#${colour}'/>")
        else()
            string(APPEND svg "<use href='#${id}' class='${colour}'/>")
        endif()
    endforeach()
    set(${result} "${svg}</g>\n" PARENT_SCOPE)
endfunction()

function(paint template name light_name)
    columns("${light_${light_name}}" zenith middle horizon light shade far near)
    string(CONFIGURE "${lighting_template}" lighting @ONLY)
    set(layers "")
    foreach(line ${ARGN})
        draw_layer("${line}" layer)
        string(APPEND layers "${layer}")
    endforeach()
    picture_from(cardpics/${template}.svg.in cardpics/${name})
endfunction()
function(scene id)
    paint(scene new/0${id} ${ARGN})
endfunction()

# Gilded Tide

scene(1001 marble # Queue Warden
    "window 40 140 1" "columns:far 128 160" "quay:b89468 128 156" "shafts:light 10 0"
    "queue:7a5a6c 184 186 1.05"
    "coat:2c4c98+arm-bent:2c4c98+arm-up:2c4c98+head:f0b890+stern:6a3a20+moustache:8a4a24+cap:2c4c98 122 76 1.25")
scene(1002 dawn # Seal of Approval
    "rays:light 118 90 1.3" "cloud:fff 210 60" "town:far 128 140 .7" "sea:4a8cc0 128 140"
    "rock:8a7080 122 214 1.9" "seal:b8b0b8 126 178 1.12" "wax:e0302c 88 116 1.15"
    "fish:f0a040 214 192 .8 -15" "spark:fff 46 60" "spark:fff 166 44 .7")
scene(1003 golden # Registrar of Wonders
    "shelves 14 190 1 0 .45" "shelves 236 190" "rays:light 128 70 1.2" "glow:light 128 70"
    "robe:f8f0e0+arm-bent:f8f0e0+arm-up:f8f0e0+head:a86a44+stern:3a2820+spectacles:f4c858+bun:d8d4dc 136 76 1.2"
    "stamp:b02428 53 74 .5 -6" "desk:8a4a28 128 176" "book 132 204 .8" "pile 226 192 .9"
    "inkwell:2848a0 34 198 .8")
scene(1004 dawn # Lamplighter's Mate
    "cloud:fff 40 22 1.2" "town:far 150 171 .9" "house:8a6088 236 180 1.15" "house:7a5480 6 184 .9"
    "quay:8a6078 128 170" "lamp 74 204 1.15" "shadow 156 198 .8"
    "coat:2c6a78+arm-bent:2c6a78+arm-up:2c6a78+head:f0b088+kind:5a3020+top-hat:302840 156 86 .88"
    "rope 96 62 1" "fire 96 64 .25" "motes:ffd070 90 90 .7")
scene(1005 noon # Gull with a Plan
    "cloud:fff 60 70 1.1" "cloud:fff 220 40 .7" "town:far 100 144 .6" "lighthouse 228 146 .6"
    "sea:2080c0 128 144" "quay:a89078 128 178" "shadow 146 190" "gull 138 190 1.18"
    "map 48 190 .6 -10")
scene(1006 teal # Second Opinion
    "columns:far 128 210" "glow:50a0ff 70 90" "glow:ff60a0 200 90"
    "robe:b03058+head:b87850+stern:201820+beard:302838+wizard-hat:b03058 204 96 -1.15 8"
    "robe:2858c0+head:f0c0a0+stern:fff+beard:f0f0f8+wizard-hat:2858c0 52 96 1.15 -8"
    "firework:80e0ff 128 120 .7")
scene(1007 storm # Fog, as Announced
    "moon 50 40 .8" "town:far 150 134 .9" "sea:4a7488 128 134" "mist:c8e0e0 128 128"
    "ship:near 218 152 .7 0 .6" "jetty:c82838 128 134" "cloud:fff 124 118 1.6"
    "cloud:fff 126 126 1.2" "fog-face 124 94 1.2" "top-hat:283048 122 76 1.05 -8"
    "mist:fff 100 160 1.2 0 .7" "lamp 22 214 1.15")
scene(1008 dawn # Cartographer, Late
    "cloud:fff 40 50 .8" "town:far 128 150" "sea:4a8cc0 128 150" "glow:80e0ff 130 70"
    "turn-back:2a88e0 134 88 1.15 0 .8"
    "coat:1c7890+head:e8b088+kind:eee+beard:d8d8e0+spectacles:a87020+tricorn:24305c 132 66 1.2"
    "map 128 170 1.35 -4")
scene(1009 marsh # Bailiff of the Deep
    "moon 46 46" "town:far 150 146 .9" "sea:1c5048 128 146" "mist:98c468 128 150"
    "coat:303048+arm-bent:303048+arm-up:303048+head:8cb8a0+drowned+bowler:242030 140 70 1.25 4"
    "sheet+wax:c02828 50 74 .5 -12" "waves:1c5c54 128 190")
scene(1010 gloom # Final Notice
    "moon 206 50 1.1" "town:far 128 150 .8" "hills:near 128 176" "grave:6a5c84 30 186 .9 -8"
    "mist:a070a8 128 176" "shovel 196 192 1.05 12" "glow:ff3030 112 110 1.1"
    "envelope:1c1020 112 112 1.45 -12" "wax:d02028 114 120 1.25 -12" "skull:f0e0d0 114 119 .45 -12"
    "grass:shade 128 202")
scene(1011 gloom # Interest Accrues
    "columns:far 128 190" "glow:ffb030 128 110 1.2" "desk:40284c 128 168" "shadow 130 184 1.2"
    "hourglass:5a3040 120 182 1.08" "coins 200 120" "coins 200 154" "coins 200 188" "coins 232 60"
    "coins 231 94" "coins 232 128" "coins 231 162" "coins 232 196" "coins 42 192" "coin 18 198"
    "coin 168 198")
scene(1012 night # Retired Ghost
    "wall:28386c 128 180" "window 214 120 .8 0 .6" "desk:302850 128 176"
    "deckchair:8a3050 160 200 1.3" "ghost 118 184 1.08" "dial 46 104 .62 -12" "cup 34 196")
scene(1013 forge # Kiln Apprentice
    "wall:6a2418 128 180" "quay:5a2418 128 174" "kiln:b85430 56 186 1.05"
    "coat:8a5a30+apron:5a3420+arm-bent:8a5a30+arm-up:8a5a30+goblin:88b840 172 88 1.2 -6"
    "fire 168 56 .4" "motes:ffb040 128 100")
scene(1014 night # Unscheduled Fireworks
    "firework:ff5040 78 70 1.25" "firework:ffc840 190 52 .85" "firework:50e0b0 220 116 .5"
    "town:2c2050 128 178" "sea:382860 128 176" "glitter:ff7050 78 176" "glitter:ffc840 190 176"
    "rocket:e03028 156 120 1.2 40")
scene(1015 forge # Foundry Dragon
    "chimneys:far 128 170" "quay:5a2014 128 170" "dragon 134 194 1.05" "glow:ff8020 40 104 .8"
    "flame 56 84 .8 -140" "motes:ffb040 128 100"
    "coat:304060+arm-up:304060+head:f0b890+stern:402010+hard-hat:f8cc38 44 152 .42"
    "sheet 16 154 .2")
scene(1016 noon # Goat of Civic Pride
    "cloud:fff 200 80" "town:far 150 184 1.05" "house:b8584a 2 180 .9" "bunting 128 6"
    "hills:58a840 128 186" "rock:b0a898 140 226 1.5" "goat 142 184 1.02"
    "grass:2c7030+flowers:f06080 128 200")
scene(1017 dawn # Municipal Hedge
    "cloud:fff 220 40 .8" "town:far 128 150 1.2" "ground:88c048 128 150" "shadow 134 182 2"
    "hedge:38903c 128 182 1.08" "hard-hat:f0cc68 170 78 .9 14" "shears 56 192 .9"
    "grass:1c5028 128 214")
scene(1018 lamplit # Grass on the Agenda
    "shelves 222 170" "window 44 124 .95" "desk:8a5028 128 146" "shafts:light 20 10"
    "book 128 196 1.2" "tuft:2c8034 152 164 .95 8" "tuft:48a838 92 164 .8 -12"
    "tuft:80cc48 126 172 1.15" "flowers:f8d040 128 112 .5" "toadstool:e04030 186 180 .8"
    "motes:e0ff90 128 90")
scene(1019 glade # Head Gardener
    "trunks:far 128 170" "pavilion:3a8c86 226 164 .55" "hills:58a040 128 182" "shafts:light 0 0"
    "shadow 132 196 1.4" "treefolk 128 198 1.02" "shears 38 84 .8 -70"
    "grass:near+flowers:f890b0 128 204")
scene(1020 teal # Paperclip of Holding
    "shelves 16 160 1 0 .4" "desk:1c5060 128 156" "glow:a070ff 140 110 1.4"
    "sheet+portal 146 106 1.75 8" "paperclip:b0c4d8 72 94 1.12 -14" "spark:fff 50 24"
    "motes:c0a0ff 140 110")
scene(1021 velvet # Brass Usher
    "glow:ffc070 128 90 1.2" "curtain:a01c30 0 0" "curtain:a01c30 256 0 -1" "desk:5c1c28 128 180"
    "usher 140 196 1.1")
scene(1022 dusk # Town Hall Clock
    "stars 128 36" "cloud:f8a088 50 110" "cloud:d87890 220 80 .8" "town:far 128 200 1.2"
    "clock-tower:c8906c 128 200 1.15" "glow:ffd070 128 104 .7 0 .5" "birds:near 40 56"
    "house:near 16 250 .9" "house:near 244 256 .9")
scene(1023 marble # Stamp of Undo
    "shelves 10 160 1 0 .5" "desk:3a6a8c 128 148" "page 128 180" "glow:60c8ff 130 90"
    "turn-back:2a88e0 134 88 1" "shadow 134 182 .9" "stamp:a82830 124 164 1.15 12"
    "spark:fff 206 40")
scene(1024 lamplit # Bottomless Tip Jar
    "shelves 30 170 1 0 .7" "lantern 216 80 .9" "rope 216 -18" "desk:7a4020 128 160"
    "shadow 134 190 1.3" "jar 126 190 1.15" "doubloon 134 24 1.1" "coin 208 190" "coins 44 194"
    "spark:fff 148 14 .7")
scene(1025 golden # Plains
    "sun 62 62 1.3" "cloud:fff 190 60 1.1" "cloud:fff 30 100 .7" "town:far 190 122 .4"
    "fields:e8b030 128 120" "windmill 176 142 .85" "sheaf:f8d060 56 190 1"
    "sheaf:f0c050 106 156 .5" "birds:near 106 40 .7" "grass:a86c1c 128 204")
scene(1026 noon # Island
    "cloud:fff 60 96 1.3" "cloud:fff 220 60 .8" "sea:1490c8 128 124" "glow:60ffe0 128 170 1 0 .6"
    "isle:68b840 140 166 1.08" "tree:3c9038 180 106 .3" "house:f4e8d0 108 102 .3"
    "lighthouse 146 100 .72" "ship:8a4428 26 142 .36" "waves:1070b0 128 200" "birds:near 60 36 .8")
scene(1027 marsh # Swamp
    "moon 70 60" "trunks:far 128 140 1 0 .7" "sea:1c4440 128 136" "house:2c4a44 50 156 .6 -14"
    "glitter:b0e080 76 140" "mist:98c468 128 148" "oak:1c2428 172 176 .95 6" "lantern 116 96 .45"
    "reeds:shade 24 212 1.1" "reeds:shade 238 216 .9" "motes:b0ff70 128 130")
scene(1028 forge # Mountain
    "cloud:c84820 50 80 1.1" "cloud:501420 180 26 1.2" "peak:a04028 24 176 .8"
    "peak:a04028 240 176 .9" "fire 130 50 .6" "glow:ff8020 130 70 1.3" "peak:48181c 132 190 1.25"
    "lava 130 38" "mist:ff9a30 128 184" "chimneys:near 128 218 .5" "rock:near 10 214"
    "rock:near 250 218" "motes:ffb040 128 70 .8")
scene(1029 glade # Forest
    "trunks:8cc474 100 170 .8" "trunks:far 140 180" "shafts:light 0 0" "hills:489838 128 178"
    "bush:1c6030 40 30 1.3" "bush:1c6030 226 60 1.3" "oak:7a4e2c 140 196 1.1"
    "bush:3c9038 36 70 .85" "bush:2c7838 196 30 1.1" "bush:58ac40 104 26 1.1" "rope 76 78 .3"
    "lantern 76 116 .45" "bush:2c7838 240 200 .8" "grass:near 128 204" "toadstool:e04030 52 200 .9"
    "motes:f0ff90 128 120")
scene(1030 dawn # Customs House
    "cloud:fff 40 70" "town:far 128 160" "ship:near 232 160 .8" "quay:a89080 128 160"
    "customs-house 122 168 1.02" "sea:2a70b0 128 184" "glitter:ffe0a0 122 184 1.4"
    "crate:b87c40 24 182 .7" "birds:near 210 40 .8")

# Moss and Memoranda

scene(2001 glade # Zoning Dispute
    "hills:58a840 128 170" "tree:3c9038 40 172 1.15" "half:38245c 128 200" "moon 222 40 .7"
    "oak:140c24 216 182 .7" "mist:a070c8 270 176" "signpost 128 200 1.35" "grass:near 128 204"
    "reeds:shade 180 210 .7")
scene(2002 marble # Amended Amendment
    "desk:7a4a30 128 -20 2.2" "glow:light 70 50 1.6 0 .6" "sheet 92 104 1.6 -12"
    "sheet+scribbles:d02828 130 108 1.2 9" "sheet+scribbles:d02828 166 140 .7 -14"
    "pin:2a70c0 128 56" "pin:f0b020 160 112" "blot:c02028 50 184 .7" "quill:e03838 184 160 1")
scene(2003 forge # Rust, Applied For
    "chimneys:far 128 180" "ground:7a3c1c 128 176" "cog:6a5048+rust:a84418 204 150 1 20"
    "cog:b0c0cc+rust:d8601c 106 104 1.8" "plank:a84418 50 196 .5 20" "cog:b85020 166 196 .3"
    "label 176 70 .55 24" "motes:d06020 120 150 .7")
scene(2004 teal # Out of Order
    "wall:24586c 128 180" "quay:28485c 128 174" "shadow 132 190 1.4" "cloud:9ab0c0 206 34 .6"
    "machine:4a88c0 124 190 1.12 -3" "barrier 128 150 1 -9" "no-entry 126 150"
    "cog:d8a848 216 192 .35" "spark:ffe060 50 70")
scene(2005 gloom # Posthumous Promotion
    "rays:c090ff 128 70 1.3" "glow:70ffa0 128 90 1 0 .6" "town:far 128 170"
    "grave:6a5c84 222 186 1.1 8"
    "coat:38305c+arm-bent:38305c+arm-up:38305c+skull:f0e8d0+top-hat:201830 132 82 1.2"
    "wax:f0b828 160 138 .7" "hills:near 128 214" "candle 24 200 .8")
scene(2006 noon # Ballast
    "cloud:fff 210 70" "cloud:fff 40 130 1.1" "town:far 128 200 .7" "hills:58a040 128 216"
    "falling:fff 128 60" "balloon:48a040 150 78 .68 18" "rope 142 90 .6 18"
    "anchor:485468 110 192 .82 16" "birds:near 44 50")
scene(2007 golden # Ivy League
    "columns:far 128 180" "hills:68a038 128 194" "shadow 132 192 1.8"
    "schoolboy-wall:b85838 128 190 1.1" "ivy:48a038 56 196 1.2" "ivy:2c8034 202 196 1.15 -4"
    "ivy:78c040 84 208 .7 30" "ivy:48a038 180 210 .6 -50" "grass:near 128 212")
scene(2008 dawn # Temporary Label
    "cloud:fff 200 50" "town:far 128 166" "sea:4a90b0 128 162"
    "robe:58a898+arm-up:58a898+head:70c0ac+beard:58a898+tricorn:58a898 84 64 .95"
    "pigeon 86 26 .17" "label 176 122 1.05 18" "waves:3a78a8 128 184")
scene(2009 night # Memo to All Staff
    "wall:2c5088 128 207" "notice-board:c89858 128 104 1.05" "sheet 62 90 .6 -10"
    "sheet 200 126 .6 8" "pin:48a038 58 66" "pin:f0b020 202 102" "sheet 126 104 1.3 3"
    "signature:2050c0 108 136 .7" "signature:c02828 146 148 .7 -10" "pin:e03030 130 48 1.3"
    "dart 208 50 .75" "shafts:light 0 0 1 0 .5")
scene(2010 fog # Bank Holiday
    "cloud:d0dce4 60 30 1.3" "cloud:6c84a0 210 40 1.1" "lighthouse 30 122 .5" "sea:4a8ca0 128 120"
    "hills:e8cc90 128 176" "shadow 130 192 1.4" "umbrella:f8c838 160 172 1.55 10"
    "deckchair:e04038 112 194 1.05" "sandcastle 222 198 .7" "rain:fff 128 100")
scene(2011 teal # The Suggestion Box
    "columns:far 128 190" "glow:50a0ff 128 100 1.2" "desk:24486c 128 170" "shadow 132 192 1.5"
    "biting-box:3068b8 128 192 1.1" "sheet 36 74 .42 -30" "sheet 226 104 .36 24"
    "sheet 34 190 .36 70")
scene(2012 velvet # Petty Cash
    "desk:3c2030 128 156" "candle 42 172 1.3" "shadow 144 186 1.4" "purse:4a3070 138 186 1.35"
    "sheet 222 170 .45 20" "coins 66 196" "coin 104 200" "doubloon 190 190")
scene(2013 night # The Original Stapler
    "rays:ffd070 128 100 1.3" "glow:ffc050 128 100 1.3" "steps 128 290 1.1"
    "cushion:6a2c98 128 164 1.1" "stapler:d82c2c 128 164 1.12" "spark:fff 50 62 1.2"
    "spark:fff 206 84 .8")
scene(2014 night # Auntie Cog, Night Shift
    "stars 128 40" "cog:far 30 60 1.4" "cog:far 232 150 1.5" "moon 226 34 .7"
    "glow:ffa040 128 110 1.3" "auntie 128 196 1.08")
scene(2015 dawn # Moss-on-the-Steps
    "cloud:fff 60 50" "hills:4c9058 128 120" "house:e8a880 148 96 .55" "house:f0d8a0 66 130 .75"
    "house:98b8c8 216 140 .85" "house:c87868 10 180 .9" "steps 128 208 1.1"
    "moss:68b838 74 184 1.4" "moss:50a034 186 158 1.1" "moss:80c840 106 136 .8"
    "moss:68b838 160 104 .6" "bush:2c7838 244 214" "toadstool:e04030 60 174 .7" "lamp 194 150 .6")
scene(2016 dusk # Sign Here/And Here
    "town:far 128 160" "desk:6a3850 128 160" "sheet 76 116 1.3 -8" "sheet 180 116 1.3 8"
    "cross:2050c0 60 156" "cross:d02828 156 152" "quill:50a0f0 116 168 -1" "quill:fff8e8 140 168 1")
scene(2017 teal # Sign Here
    "desk:1c4870 128 -20 2.2" "glow:60c0ff 90 70 1.5" "sheet 112 92 2 -10"
    "cross:d02828 72 152 1.2 -10" "signature:1840b0 120 146 1.2 -10" "quill:3890f0 152 140 1.05"
    "inkwell:182c70 222 194 1.1")
scene(2018 dawn # And Here
    "sun 50 50" "rays:light 50 50 1.8" "town:far 150 160 .8" "hills:68a058 128 180"
    "grave:c8c0c8 156 192 2.2 4" "sheet+cross:d02828 156 134 .8 10" "bony-arm 72 200"
    "quill:fff 92 138 .8 -20" "grass:2c6038+flowers:fff 128 204")
scene(2019 marble # Otter and Notary
    "window 46 120 .9" "shelves 240 180"
    "coat:28407c+head:e8b088+kind:888+spectacles:604020+moustache:c8c8d0+bowler:28283c 176 70 1.15"
    "desk:2c6c8c 128 172" "otter:8a5430 84 190 1.2" "stamp:b02428 72 172 .42 -8" "page 186 192 .6"
    "wax:d02828 190 186 .6")
scene(2020 dusk # Compost Kiln
    "town:far 128 160" "cloud:a8d060 170 36 .9" "cloud:c8e070 130 30 .5" "hills:3c6830 128 180"
    "kiln:a05838 124 186 .95" "moss:58a034 100 90 .9 -35" "ivy:48a038 180 188 .8 -14"
    "heap:4a3020 30 204 .8" "heap:4a3020 226 210 .8" "shovel 222 186 .6 14"
    "motes:ffb040 128 120 .7")
scene(2021 dawn # Pigeon
    "cloud:fff 60 60 1.1" "town:far 128 186 1.2" "desk:b8a898 128 184" "shadow 130 192"
    "pigeon 140 192 1.25" "envelope:c8302c 214 70 .4 24")
scene(2022 gloom # Angry Letter
    "rays:ff3020 128 110 1.3" "town:near 128 212" "flame 76 104 1.2 -25" "flame 180 92 1.2 20"
    "fire 128 90 1.2" "angry-letter 128 120 1.2 -8" "motes:ffb040 128 100")

# Lanterns Below

scene(3001 deep # Deep Lantern
    "shafts:light 20 0 1 0 .6" "lurker:04142c 178 156 1.05" "chain 64 -6" "lantern 64 146 1.7"
    "fish:58b8c8 214 34 .6" "fish:58b8c8 232 56 .45" "bubbles:light 18 130" "reeds:shade 20 222"
    "lantern 150 82 .6")
scene(3002 storm # Harbour Seal
    "moon 222 34 .8" "town:far 128 160 .7" "sea:246078 128 156"
    "surfacing-seal:6884a0 140 182 1.12" "barnacles 160 40" "barnacles 204 140 1.1"
    "ship:8a4428 32 180 .5 -14" "waves:1c6888 128 182")
scene(3003 storm # The Tide, in Person
    "moon 36 36 .8" "cloud:4a7c8c 220 60" "town:far 128 176 .7" "tide 134 196 1.05"
    "waves:2890c0 128 188" "hills:d8b878 60 232" "sandcastle 40 204 .7")
scene(3010 noon # Pier Ten
    "rainbow 128 150" "cloud:fff 20 130" "cloud:fff 240 126" "town:far 40 146 .5"
    "sea:1c88c8 128 144" "pier:c89058 140 150" "crate:f8f0d8 50 148 .7" "crate:3880e0 84 148 .7"
    "crate:50386c 118 148 .7" "crate:e04830 152 148 .7" "crate:48a838 186 148 .7"
    "lamp 224 148 .65" "waves:1070b0 128 202")
scene(3011 dawn # Pier Eleven
    "sun 40 110" "cloud:fff 210 60" "town:far 128 160 .7" "sea:3a78a8 128 158"
    "pier-golem:a87444 128 188 1.05" "barnacles 80 150 .8" "barnacles 204 120 .7"
    "waves:2a6898 128 190" "gull 52 40 .2")
scene(3012 golden # Pier Twelve
    "sun 200 110 1.2" "cloud:fff 60 50" "sea:2c8890 128 138" "glitter:light 200 138"
    "pier:a86838 16 104 1.15 9" "lamp 100 114 .75 26" "plank:a86838 156 124 1.1 40"
    "plank:a86838 188 158 1 -30" "plank:a86838 146 172 1 75" "waves:1c7080 128 190"
    "plank:a86838 214 192 1 8")
scene(3013 marsh # Pier Thirteen
    "glow:90ffb0 128 74 1.3" "sea:0c2c2c 128 104" "whirlpool:48b080 128 122 1.3 0 .6"
    "watching-eye 128 56" "mist:b0f0c0 128 104 .8" "jetty:8ce0b0 128 104 1.1" "lamp 66 186 .7 -8"
    "mist:78c098 100 204 1.3" "motes:b0ff90 128 100")
scene(3014 gloom # Pier Fourteen
    "stars 128 40" "moon 44 50 .8" "town:far 60 150 .6" "sea:34245c 128 148" "glow:ffb848 150 110"
    "pier:7a5050 130 166 1.1" "lift 152 158 1.1" "mist:a070a8 128 196")
scene(3015 dusk # Pier Fifteen
    "sun 76 126 1.5" "cloud:f89880 60 60" "sea:6a3878 128 136" "glitter:ffc070 76 136 1.2"
    "ship:6a3020 168 164 1.45" "pier:4a2834 -4 176" "queue:near 14 176 .6" "birds:near 90 44 .8"
    "waves:382060 128 204")
scene(3016 night # Pier Sixteen
    "stars 128 40" "glow:ff70c0 128 120 1.5" "firework:ffd050 222 40 .55" "sea:283878 128 158"
    "big-wheel:d8c8f0 58 80 1" "pavilion:e85878 220 154 .55" "pavilion:f0b838 142 154 1.15"
    "glitter:ffd070 142 166 1.3" "pier:f0e0c8 160 156" "bunting 128 164 .9")
scene(3030 night # Lighthouse Keeper's Cat
    "stars 128 40" "moon 112 78 2.6" "sea:1c3c70 128 160" "rock:near 226 172 .7"
    "beam:ffe090 226 72" "lighthouse 226 148 .78" "rock:283050 104 234 1.6"
    "cat:242038 108 188 1.15")
scene(3031 storm # Understaffed Kraken
    "town:far 128 160" "sea:246078 128 158" "tentacle:a04890 34 190 1.2 -6"
    "tentacle:a04890 224 190 -1.3 4" "kraken:b84c94 128 178 1.15" "telephone:f8d040 68 116 1.1 -84"
    "telephone:f04030 206 62 1.05 -20" "ringing:fff 202 48 1 -20" "ship:8a4428 30 66 .42 -24"
    "waves:1c6888 128 182" "tentacle:c860a0 182 226 .7 20")
scene(3032 deep # Grotto of Lost Umbrellas
    "glow:60e0ff 128 90 1.3" "sea:14689c 128 146" "shafts:light 50 0" "cave:241c48 128 100"
    "umbrella:f0b838 182 150 .7 24" "umbrella:9858d0 66 156 .7 -28"
    "umbrella:e03848 126 176 1.2 -6" "glitter:ff7080 126 172" "rock:near 30 216"
    "rock:near 230 220 1.1" "motes:80f0ff 128 100")

# Packs, 300 by 428: a scene on a wrapper, with the sign of the set.

read_parts(signs cardsets/signs.svg.in)
function(pack id sign wrapper)
    paint(pack objects/${id} ${ARGN})
endfunction()

pack(9001 GT 1c58a8 golden # Gilded Tide
    "rays:light 150 170 1.8" "sun 70 130 1.4" "cloud:fff 240 130" "town:far 150 250"
    "sea:2080b0 150 248" "ship:8a4428 156 268 1.9 -4" "waves:1868a8 150 272 1.2" "birds:near 66 96")
pack(9002 MM 24682c glade # Moss and Memoranda
    "trunks:far 150 290 1.3" "shafts:light 10 40 1.3" "hills:58a040 150 290"
    "treefolk 150 310 1.25" "sheet 52 250 .5 -24" "sheet 252 132 .45 20" "sheet 250 272 .4 50"
    "motes:f0ff90 150 190 1.2")
pack(9003 LBW 38246c deep # Lanterns Below
    "shafts:light 20 40 1.3" "tentacle:a04890 56 336 1.7" "tentacle:a04890 246 336 -1.9"
    "chain 150 46" "lantern 150 236 2.5" "bubbles:light 60 140" "fish:58b8c8 244 96 .7")
pack(9004 GT 98202c dusk # Gilded Tide, for a tournament
    "stars 150 100" "firework:ffc840 62 130 .75" "firework:ff7060 244 150 .65"
    "town:far 150 310 1.2" "clock-tower:c8906c 150 284 1.1" "bunting 150 236 1.1"
    "ground:near 150 308")

# The ticket, as large as a pack.

paint(ticket objects/9008 dusk
    "stars 150 90" "firework:ffc840 106 104 .7" "firework:ff7060 204 128 .55"
    "town:far 150 280 1.1" "pavilion:38a0a8 150 272 1.2" "ground:near 150 274")
