#pragma once

#include "gfx/draw_target.h"

#include <array>

// The page in main memory, and how it comes to the main window. Main thread only.

// The page. Its rows take a multiple of 8 bytes, so it may be a little wider than asked for.
extern DrawTarget InvisibleBM;

// Red, green and blue of the 256 colours of a page of indices. A change shows with the page.
extern std::array<uint8_t, 3 * 256> Palette;
void SetPaletteRange(int start, int count, const uint8_t* colours);
void GetPaletteRange(int start, int count, uint8_t* colours);

// Makes a new, black page and gives the window its size.
void SetUpScreen(int width, int height, MemoryPixelFormat format);

// The same for a window whose size has changed. Gives that size.
void ResetInvisibleBMToClientWindowSize(int& width, int& height);

void PageFlip(); // shows the whole page
void BlitBackRegionToVisiblePage(int x, int y, int width, int height);

// The shape of the mouse pointer: 2 a cross, 3 an hourglass, 0x100 and the edges that can be
// dragged (1 right, 2 left, 4 bottom, 8 top) an arrow with two heads, anything else an arrow.
void GUISetCursor(uint32_t code);
