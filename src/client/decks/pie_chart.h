#pragma once

#include "gfx/colour.h"

#include <span>

class Font2;

// How a slice looks. A name, in English, stands above its percentage.
struct PieSlice {
    Colour Fill;
    const char* Name = nullptr;
};

// A pie of whole percents around a point of the screen, with a slice for each count. It fills from
// the bottom through the right. The labels stand `label_drop` pixels lower than their slices say.
void DrawPie(
    int x, int y, std::span<const PieSlice> slices, std::span<const int> counts, Font2& font,
    int label_drop);
