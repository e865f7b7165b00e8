#pragma once

#include "gfx/texture_files.h"
#include "gfx/true_color_bitmap.h"
#include "practice/pack/packer.h"

// The files of precomputed textures and of bitmap fonts. Pictures here have an alpha for each
// pixel.

// Those of the .rp8, .lp8 and .cp8 files.
using Palettes = std::array<Bytes, 3>;

// The .mip file with all levels, and the .rp8, .565 and .444 files, by their extensions. `extra`
// names one more: Lp8 or Cp8, or Ap8, which the 8-bit device blends with the page.
Members PrecomputedFiles(const TrueColorBitmap& picture, const Palettes& palettes, PixelFile extra);

// The file of a font whose 96 glyphs stand in cells of this size, row by row. Each is as wide as
// what is drawn in its cell.
Bytes FontFile(const TrueColorBitmap& picture, int cell_width, int cell_height);
