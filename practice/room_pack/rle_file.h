#pragma once

#include "base/bytes.h"
#include "gfx/true_color_bitmap.h"

// Writes the .rle files in which the client gets what stands in its rooms (gfx/run_length.h).

struct SheetCell {
    int Left, Top, Width, Height;
};

// A clear picture of this size, in which the cell lies at X, Y.
struct CellPlace {
    int X, Y, Width, Height;
};

// With 4-4-4-4 pixels. The cell must lie within both the sheet and the picture.
Bytes RleFile(const TrueColorBitmap& sheet, SheetCell cell, CellPlace place);
