; How single pictures are kept and shown.

TEXTURE life000*
NEEDSALPHA

TEXTURE arrow1*
NEEDSALPHA

TEXTURE arrowb*
NEEDSALPHA
