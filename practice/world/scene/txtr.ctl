; How the scene's textures move and mix.

TEXTURE river
SCROLL 0 -160

TEXTURE flag0
FRAMETIME 8
ANIMFRAME scene/flag1.tga 8
ANIMFRAME scene/flag2.tga 8
ANIMFRAME scene/flag3.tga 8

TEXTURE light
ADDMODE

TEXTURE glass
FIFTYFIFTY
UNLIT

TEXTURE pulsing
ALIAS scene/chart.tga
PULSE 64 0.3 1

TEXTURE sliding
ALIAS scene/chart.tga
SCROLL 64 0

TEXTURE turning
ALIAS scene/chart.tga
ROTATE 8192

TEXTURE glowing
ALIAS scene/badge.tga
ADDMODE

TEXTURE fringed
ALIAS scene/badge.tga
ALTALPHA

TEXTURE redchart
ALIAS scene/chart.tga
TINT 255 255 0 0

TEXTURE embers
COLORCYCLE
