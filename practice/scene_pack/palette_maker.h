#pragma once

#include "gfx/true_color_bitmap.h"

#include <span>

// A palette for some pictures, and the tables that the 8-bit device needs for it.

// Below this alpha a texel is not there.
constexpr int LeastAlpha = 128;

// 768 bytes. Index 0 is for "nothing here". Beside the pictures' colours, in light and in shade, it
// has greys and the seven tints.
Bytes MakePalette(std::span<const TrueColorBitmap> pictures);

// The content of ltables.dat.
Bytes MakeColourTables(const Bytes& palette);
