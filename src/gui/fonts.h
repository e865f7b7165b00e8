#pragma once

#include <array>

class Font2;

// The fonts of the client's windows, beside those of the toolkit (gui/default_fonts.h).
extern Font2 *TextBoxFont, *SmallFont, *LargeFont, *ChatFont;
extern std::array<Font2*, 8> CardTextRenderingFonts; // from the largest to the smallest
extern std::array<Font2*, 4> StatusRenderingFonts;

// Set to have InitFonts also write each font's glyphs into the folder fdump.
extern bool DumpFonts;

// Makes all fonts, also the toolkit's, for the display that there is.
void InitFonts();
