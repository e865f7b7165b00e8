; How single pictures are kept and shown.

TEXTURE life000*
NEEDSALPHA

TEXTURE coins0
NEEDSALPHA
FRAMETIME 1
ANIMFRAME playarea/coins1.tga
ANIMFRAME playarea/coins2.tga
ANIMFRAME playarea/coins3.tga
ANIMCLOCK 1

TEXTURE coins*
NEEDSALPHA

TEXTURE tuta*
NEEDSALPHA

TEXTURE arrow1*
NEEDSALPHA

TEXTURE arrowb*
NEEDSALPHA
