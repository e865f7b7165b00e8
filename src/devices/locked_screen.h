#pragma once

#include "gfx/draw_target.h"

// What devices do by themselves with a board's screen while they hold its lock. Colours are 5-6-5
// and turned into the screen's. All is cut to the screen, not to the device's clip rectangle. On a
// screen whose format is None nothing is drawn. CapturePixels reads a screen.

// The pixels of the area, row after row, but for those that equal the key. Each is ANDed with
// `tint`.
void KeyedBlit(
    const DrawTarget& screen, const uint16_t* pixels, const Area& area, uint16_t key,
    uint16_t tint = 0xFFFF);

// A block of 2 x 2 pixels. On a screen of 16 bits it starts at an even column.
void PaintDot(const DrawTarget& screen, int64_t x, int64_t y, uint16_t colour);
