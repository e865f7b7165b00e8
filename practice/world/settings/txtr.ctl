; How single pictures are kept and shown.

TEXTURE life000*
NEEDSALPHA
