#pragma once

#include "base/bytes.h"
#include "base/text_format.h"
#include "devices/font/font_markup.h"

#include <array>

class TextureMap;

enum class Justify { Left, Centre, Right };

// The older font: each glyph is a rectangle of one texture, drawn as a polygon by a device for
// scenes. The texture is the device's, so a font is of no use once that has gone. Main thread only.
//
// Character c is glyph c - 32. A scale of 1 gives a pixel for each texel. Vertical text runs up the
// page: its x counts from the bottom edge, and its y is the column. font_markup.h has the markup.
// Colour, style and window stay from one call to the next.
class GFXFont {
public:
    static constexpr int Centred = -666; // for x or y of the printers

    // Of all fonts
    static inline bool shadowmode = false;
    static constexpr Colour ShadowColor = {0, 0, 0};
    static constexpr int ShadowXOffset = 4, ShadowYOffset = 4;

    // A missing file is fatal; what a short one lacks is 0.
    GFXFont(std::string_view texture_name, const std::string& file_name);

    // Of equal cells. Each row starts ten glyphs after the one above, however many columns it has.
    GFXFont(int cell_width, int cell_height, int columns, int rows, std::string_view texture_name);

    void SetFontColor(int red, int green, int blue);
    void SetFontStyle(int style) { style_ = style; }

    // Glyphs always take the colour and have no background.
    void FontColorOn() {}
    void FontColorOff() {}
    void SetFontBGColor(int /*red*/, int /*green*/, int /*blue*/) {}

    // A window has tab stops at its eighths, and horizontal text is centred in it. It doesn't clip.
    void SetFontWindow(int x, int y, int width, int height);
    void FontWindowOn() { window_is_on_ = true; }
    void FontWindowOff() { window_is_on_ = false; }

    // One glyph; they give how far the next one is. These and the Out routines draw with the
    // device's current texture, which UseTexture makes the font's.
    void UseTexture() const;
    int OutChar(int x, int y, uint8_t glyph, float scale);
    float VOutChar(float x, float y, float z, uint8_t glyph, float scale);
    float VOutChar(float x, float y, uint8_t glyph, float scale)
    {
        return VOutChar(x, y, 1, glyph, scale);
    }

    // With markup. OutText leaves the colour white.
    void OutText(int x, int y, std::string_view text, float scale);
    void VOutText(float x, float y, float z, std::string_view text, float scale);
    void VOutText(float x, float y, std::string_view text, float scale)
    {
        VOutText(x, y, 1, text, scale);
    }

    // A ticker: `count` characters from `start` on, after the text's end from its beginning.
    void VOutTextWrap(float x, float y, std::string_view text, float scale, int count, int start);

    // At a fixed pitch, without markup
    void OutTextFixed(float x, float y, int spacing, std::string_view text, float scale);
    void VOutTextFixed(float x, float y, int spacing, std::string_view text, float scale);

    int TextWidth(std::string_view text, float scale);
    int VTextWidth(std::string_view text, float scale) const;
    float GetCenterX(std::string_view text, float scale);
    float GetCenterY(std::string_view text, float scale) const;
    float VGetCenterX(std::string_view text, float scale) const;
    float VGetCenterY(std::string_view text, float scale) const;

    // The printers take a format and its arguments as SPrintF does. All but the two of fixed pitch
    // choose the font's texture, and the first two start without a shadow.
    void PrintF(int x, int y, std::string_view format, const auto&... arguments)
    {
        Print(x, y, 1, SPrintF(format, arguments...));
    }
    void PrintScaleF(int x, int y, float scale, std::string_view format, const auto&... arguments)
    {
        Print(x, y, scale, SPrintF(format, arguments...));
    }
    void VPrintF(int x, int y, std::string_view format, const auto&... arguments)
    {
        VPrintScaleFZ(x, y, 1, 1, format, arguments...);
    }
    void VPrintScaleF(int x, int y, float scale, std::string_view format, const auto&... arguments)
    {
        VPrintScaleFZ(x, y, 1, scale, format, arguments...);
    }
    void VPrintScaleFZ(
        int x, int y, float z, float scale, std::string_view format, const auto&... arguments)
    {
        VPrint(x, y, z, scale, SPrintF(format, arguments...));
    }
    void VPrintScaleFWrap(
        int x, int y, float scale, int count, int start, std::string_view format,
        const auto&... arguments)
    {
        VPrintWrap(x, y, scale, count, start, SPrintF(format, arguments...));
    }
    void PrintScaleFixedF(
        int x, int y, float scale, int spacing, std::string_view format, const auto&... arguments)
    {
        const std::string text = SPrintF(format, arguments...);
        OutTextFixed(FixedStart(x, spacing, text), y, spacing, text, scale);
    }
    void VPrintScaleFixedF(
        int x, int y, float scale, int spacing, std::string_view format, const auto&... arguments)
    {
        const std::string text = SPrintF(format, arguments...);
        VOutTextFixed(FixedStart(x, spacing, text), y, spacing, text, scale);
    }

    // Wraps words into a box, of which the first `skip` lines are left out. Only Left draws.
    void PrintString(
        int x, int y, int width, int height, int skip, Justify justification, float scale,
        std::string_view format, const auto&... arguments)
    {
        SetFontWindow(x, y, width, height);
        PrintInWindow(skip, justification, scale, SPrintF(format, arguments...));
    }

private:
    static constexpr int GlyphCount = 128;
    static constexpr float SlantFactor = 0.3f; // of the average width
    static constexpr float BoldOffset = 0.07f; // of a glyph's advance

    struct Glyph {
        float U, V, Width, Height; // in texels
    };
    struct Point {
        float X, Y;
    };

    static uint8_t GlyphNumber(char character) { return uint8_t(character - ' '); }
    Glyph GlyphOf(char character) const; // empty when there is none
    float Slant(float scale) const
    {
        return style_ & FontItalic ? average_width_ * scale * SlantFactor : 0;
    }
    float TallestIn(std::string_view text, float scale) const;

    void ReadGlyphs(ByteView file);
    void ApplyColour() const;
    void ApplyLook(const FontCode& code);
    std::optional<int> TakeTabs(std::string_view& rest, double from) const;

    int OutCharInStyle(int x, int y, char character, float scale);
    void TakeVerticalMarkup(
        std::string_view& rest, std::string_view text, float scale, Point& at,
        bool reads_fractions);

    void Print(int x, int y, float scale, std::string_view text);
    Point PrepareVertical(int x, int y, float scale, std::string_view text) const;
    void VPrint(int x, int y, float z, float scale, std::string_view text);
    void VPrintWrap(int x, int y, float scale, int count, int start, std::string_view text);
    static float FixedStart(int x, int spacing, std::string_view text);
    void PrintInWindow(int skip, Justify justification, float scale, std::string_view text);
    std::string_view TakeLine(std::string_view& rest, float scale, bool is_first);

    TextureMap* texture_;
    std::array<Glyph, GlyphCount> glyphs_{};
    float average_width_ = 0, line_height_ = 0;
    float space_width_ = 0; // as it was loaded

    int red_ = 0, green_ = 0, blue_ = 0;
    int style_ = 0;
    struct {
        int X, Y, Width, Height;
    } window_{};
    bool window_is_on_ = false;
    bool half_line_ = false; // measuring has met the code for it
};

// Null before SetGameFont. Whoever ends the device deletes it.
extern GFXFont* CurrentGameFont;

// Makes a new font the current one. Gives the one before, which is the caller's from then on, or
// the new one if it is the first.
GFXFont* SetGameFont(std::string_view texture_name, const std::string& file_name);
