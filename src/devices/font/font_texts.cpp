#include "devices/font/gfx_font.h"
#include "gfx/draw_target.h"
#include "gfx/gfx_device.h"

#include <algorithm>
#include <charconv>

// Drawing and measuring whole texts with the font.

namespace {

char TakeCharacter(std::string_view& rest)
{
    const char character = rest.front();
    rest.remove_prefix(1);
    return character;
}

// The number at the start of a text, 0 without one.
float ReadPosition(std::string_view text, bool with_fraction)
{
    const std::string_view digits = LeadingDigits(text);
    if (!with_fraction || digits.empty())
        text = digits;
    float position = 0;
    std::from_chars(text.data(), text.data() + text.size(), position, std::chars_format::fixed);
    return position;
}

} // namespace

// What a code does to colour, style and blanks, whichever way the text runs.
void GFXFont::ApplyLook(const FontCode& code)
{
    switch (code.Action) {
    case FontAction::SetColour:
        return SetFontColor(code.NewColour.Red, code.NewColour.Green, code.NewColour.Blue);
    case FontAction::SetStyle:
    case FontAction::EndStyle:
        return SetFontStyle(code.Style);
    case FontAction::ToggleShadow:
        shadowmode = !shadowmode;
        return;
    case FontAction::WidenSpace:
        glyphs_[0].Width = GlyphOf(code.Argument[0]).Width;
        return;
    case FontAction::RestoreSpace:
        glyphs_[0].Width = space_width_;
        return;
    case FontAction::HalfLine:
        half_line_ = true;
        return;
    default:
        return;
    }
}

// Takes the tabs at the start. Gives the stop that they lead to, or nothing beyond the last one.
// Without a window all stops are 0.
std::optional<int> GFXFont::TakeTabs(std::string_view& rest, double from) const
{
    constexpr size_t stops = 8;
    const auto place = [&](int stop) {
        return window_is_on_ ? window_.X + stop * (window_.Width / int(stops)) : 0;
    };
    size_t stop = 1;
    while (stop < stops && place(stop) < from)
        ++stop;
    const size_t tabs = std::min(rest.find_first_not_of('\t'), rest.size());
    rest.remove_prefix(tabs);
    stop += tabs - 1;
    return stop < stops ? std::optional(place(stop)) : std::nullopt;
}

// Gives the place of the next one.
int GFXFont::OutCharInStyle(int x, int y, char character, float scale)
{
    const int advance = OutChar(x, y, GlyphNumber(character), scale);
    if (style_ & FontBold) {
        x = WholePixels(x + BoldOffset * advance);
        OutChar(x, y, GlyphNumber(character), scale);
    }
    return WholePixels(double(x) + advance);
}

void GFXFont::OutText(int x, int y, std::string_view text, float scale)
{
    ApplyColour();
    const int left = x;
    const auto move_right = [&](float distance) {
        x = WholePixels(double(x) + WholePixels(distance));
    };
    const auto start_line = [&](int start) {
        x = start;
        y = WholePixels(y + line_height_);
    };
    for (std::string_view rest = text; !rest.empty();) {
        if (const auto code = TakeFontCode(rest, FontReader::Horizontal, text)) {
            if (code->Action == FontAction::EndStyle)
                move_right(Slant(scale));
            else if (code->Action == FontAction::HalfSpace)
                move_right(glyphs_[0].Width * scale / 2);
            else if (code->Action == FontAction::CentreX)
                x = WholePixels(GetCenterX(text.substr(1), scale));
            else if (code->Action == FontAction::CentreY)
                y = WholePixels(GetCenterY(text.substr(1), scale));
            ApplyLook(*code);
            continue;
        }

        // What follows a line break or tabs is a glyph, whatever it is.
        if (rest.starts_with('\n')) {
            rest.remove_prefix(1);
            start_line(left);
        } else if (rest.starts_with('\t')) {
            if (const auto stop = TakeTabs(rest, x))
                x = *stop;
            else
                start_line(0);
        }
        if (!rest.empty())
            x = OutCharInStyle(x, y, TakeCharacter(rest), scale);
    }
    SetFontColor(255, 255, 255);
}

// Takes tabs and then codes from the start, if there are any.
void GFXFont::TakeVerticalMarkup(
    std::string_view& rest, std::string_view text, float scale, Point& at, bool reads_fractions)
{
    if (rest.starts_with('\t'))
        at.Y = TakeTabs(rest, at.Y).value_or(0);
    while (const auto code = TakeFontCode(rest, FontReader::Vertical, text)) {
        if (code->Action == FontAction::EndStyle)
            at.X += Slant(scale);
        else if (code->Action == FontAction::SetPosition)
            at.X = ReadPosition(code->Argument, reads_fractions);
        else if (code->Action == FontAction::CentreX)
            at.X = GetCenterX(text.substr(1), scale);
        ApplyLook(*code);
    }
}

void GFXFont::VOutText(float x, float y, float z, std::string_view text, float scale)
{
    Point at = {y, GfxDevice::Height - x};
    for (std::string_view rest = text; !rest.empty();) {
        if (rest.starts_with('\t') || rest.starts_with('@'))
            TakeVerticalMarkup(rest, text, scale, at, false);
        else
            at.Y -= VOutChar(at.X, at.Y, z, GlyphNumber(TakeCharacter(rest)), scale);
    }
}

void GFXFont::VOutTextWrap(
    float x, float y, std::string_view text, float scale, int count, int start)
{
    Point at = {y, GfxDevice::Height - x};
    std::string_view rest = size_t(start) < text.size() ? text.substr(start) : text;
    for (; count > 0; --count) {
        if (rest.empty())
            rest = text;
        TakeVerticalMarkup(rest, text, scale, at, true);
        if (!rest.empty())
            at.Y -= VOutChar(at.X, at.Y, GlyphNumber(TakeCharacter(rest)), scale);
    }
}

void GFXFont::OutTextFixed(float x, float y, int spacing, std::string_view text, float scale)
{
    for (const char character : text) {
        OutChar(WholePixels(x), WholePixels(y), GlyphNumber(character), scale);
        if (style_ & FontBold) {
            x += BoldOffset * spacing;
            OutChar(WholePixels(x), WholePixels(y), GlyphNumber(character), scale);
        }
        x += spacing;
    }
}

void GFXFont::VOutTextFixed(float x, float y, int spacing, std::string_view text, float scale)
{
    Point at = {y, GfxDevice::Height - x};
    for (const char character : text) {
        at.Y -= spacing;
        VOutChar(at.X, at.Y, GlyphNumber(character), scale);
    }
}

int GFXFont::TextWidth(std::string_view text, float scale)
{
    const int style_before = style_;
    double width = 0;
    for (std::string_view rest = text; !rest.empty();) {
        if (const auto code = TakeFontCode(rest, FontReader::Measuring, text)) {
            if (code->Action == FontAction::EndStyle)
                width += WholePixels(Slant(scale));
            ApplyLook(*code);
        } else if (rest.starts_with('\t')) {
            if (const auto stop = TakeTabs(rest, width + window_.X))
                width = *stop - window_.X;
            else if (window_is_on_)
                width = window_.Width;
        } else if (const uint8_t glyph = GlyphNumber(TakeCharacter(rest)); glyph < GlyphCount) {
            const float own = glyphs_[glyph].Width * scale;
            width += WholePixels(own + 1);
            if (style_ & FontItalic)
                width += WholePixels(Slant(scale) + 1);
            if (style_ & FontBold)
                width += WholePixels(own * BoldOffset + 1);
        }
    }
    style_ = style_before;
    return WholePixels(width);
}

int GFXFont::VTextWidth(std::string_view text, float scale) const
{
    int width = 0;
    for (const char character : text)
        width = WholePixels(width + GlyphOf(character).Height * scale);
    return width;
}

float GFXFont::TallestIn(std::string_view text, float scale) const
{
    float tallest = 0;
    for (const char character : text)
        tallest = std::max(tallest, GlyphOf(character).Height * scale);
    return tallest;
}

float GFXFont::GetCenterX(std::string_view text, float scale)
{
    const int middle = window_is_on_ ? window_.X + window_.Width / 2 : GfxDevice::Width / 2;
    return float(middle - TextWidth(text, scale) / 2);
}

float GFXFont::GetCenterY(std::string_view text, float scale) const
{
    const int middle = window_is_on_ ? window_.Y + window_.Height / 2 : GfxDevice::Height / 2;
    return middle - TallestIn(text, scale) / 2;
}

float GFXFont::VGetCenterX(std::string_view text, float scale) const
{
    float length = 0;
    for (const char character : text)
        length += GlyphOf(character).Width * scale;
    return GfxDevice::Height / 2 - length / 2;
}

float GFXFont::VGetCenterY(std::string_view text, float scale) const
{
    return GfxDevice::Width / 2 - TallestIn(text, scale) / 2;
}
