#pragma once

#include "base/text_format.h"
#include "gfx/text_markup.h"
#include "platform/os_fonts.h"

#include <array>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class TextureMap;

struct TextExtent {
    int Width, Height;
};

// Where a caret can stand in a line: never inside a code or a group of pictures.
struct CaretPlace {
    size_t At; // in the text
    int X;     // pixels from the start of the line
};

// A font, and the drawing and measuring of marked-up text (gfx/text_markup.h) with it. Main thread
// only.
class Font2 {
public:
    // A face's font file in the strike nearest to the height; style as platform::FontStyle.
    Font2(const std::string& file, unsigned style, int height);

    int LineHeight; // callers may change it
    int SpaceWidth;

    // Names of the pictures between braces, with %c for the letter; the second one is for small
    // letters. A font without them shows no pictures.
    std::string SymbolNameFormat, LowerSymbolNameFormat;

    // Draws a text with its upper left corner at x, y. It starts in white.
    void Print(int x, int y, std::string_view text);

    template <class... Arguments>
    void PrintF(int x, int y, std::string_view format, const Arguments&... arguments)
    {
        Print(x, y, SPrintF(format, arguments...));
    }

    TextExtent TextSize(std::string_view text);
    int TextWidth(std::string_view text) { return TextSize(text).Width; }

    // From the start of the line to its end.
    std::vector<CaretPlace> CaretPlaces(std::string_view line);

    // Breaks a text at its blanks so that its lines fit a width, and measures it. A single word may
    // be wider, and the line that is broken counts with the word that no longer fitted.
    TextExtent TextSizeAndWrap(std::string& text, int width);

    // Writes all glyphs to a file in the folder fdump, whose name is a sum over the font's. For
    // each of the 256 characters: its width and height, a byte each, and its rows from the lowest
    // up, with 255 for the glyph and 0 around it.
    void Dump(std::string_view font_name) const;

private:
    class Pen;

    TextExtent Measure(std::string_view text, int width, std::string* wrapped);
    int Advance(const MarkupElement& element, bool& italics);
    TextureMap* Symbol(char16_t letter);

    std::unique_ptr<platform::RasterFont> raster_;
    std::array<TextureMap*, 96> symbols_{}; // by letter, from the blank on; loaded when first shown
};

// For tests that read the screen: sees each text before it is printed, and says whether it is.
extern bool (*TextWatcher)(Font2& font, int x, int y, std::string_view text);

// Colours that texts have put aside count within one redraw only.
void ForgetSavedColours();

// A text that was wrapped for a box.
struct FittedText {
    std::string Text;
    Font2* Font;
    int Height;
};

// Takes the first font with which the text is lower than the box, else the last one.
FittedText AttemptToFitStringToBox(
    std::string_view text, std::span<Font2* const> fonts, int width, int height);
