; How single pictures are kept and shown. Those of this world need nothing special.
