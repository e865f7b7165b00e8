#pragma once

#include "gfx/true_color_bitmap.h"
#include "practice/pack/packer.h"

// The files of precomputed textures and of bitmap fonts. Pictures here have an alpha for each
// pixel.

// The .mip file with all levels, and the .rp8, .565 and .444 files, by their extensions. A texture
// that is `soft` has an .ap8 file too, which the 8-bit device blends with the page.
Members PrecomputedFiles(const TrueColorBitmap& picture, const Bytes& palette, bool soft);

// The file of a font whose 96 glyphs stand in cells of this size, row by row. Each is as wide as
// what is drawn in its cell.
Bytes FontFile(const TrueColorBitmap& picture, int cell_width, int cell_height);
