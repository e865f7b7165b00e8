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

TEXTURE redchart
ALIAS scene/chart.tga
TINT 255 255 0 0

TEXTURE embers
COLORCYCLE
