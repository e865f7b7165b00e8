#include "devices/font/gfx_font.h"
#include "gfx/draw_target.h"
#include "gfx/gfx_device.h"

#include <algorithm>

// What the font's printers do with a text once it is formatted.

namespace {

// With the blanks before it and the line break after it.
std::string_view FirstWord(std::string_view text)
{
    const size_t end = text.find_first_of(" \n", text.find_first_not_of(' '));
    return text.substr(0, end != text.npos && text[end] == '\n' ? end + 1 : end);
}

} // namespace

void GFXFont::Print(int x, int y, float scale, std::string_view text)
{
    shadowmode = false;
    UseTexture();
    OutText(
        x == Centred ? WholePixels(GetCenterX(text, scale)) : x,
        y == Centred ? WholePixels(GetCenterY(text, scale)) : y, text, scale);
}

GFXFont::Point GFXFont::PrepareVertical(int x, int y, float scale, std::string_view text) const
{
    UseTexture();
    return {
        x == Centred ? VGetCenterX(text, scale) : float(x),
        y == Centred ? VGetCenterY(text, scale) : float(y)};
}

void GFXFont::VPrint(int x, int y, float z, float scale, std::string_view text)
{
    const auto [up, column] = PrepareVertical(x, y, scale, text);
    VOutText(up, column, z, text, scale);
}

void GFXFont::VPrintWrap(int x, int y, float scale, int count, int start, std::string_view text)
{
    const auto [up, column] = PrepareVertical(x, y, scale, text);
    VOutTextWrap(up, column, text, scale, count, start);
}

float GFXFont::FixedStart(int x, int spacing, std::string_view text)
{
    return float(x == Centred ? GfxDevice::Width / 2 - std::ssize(text) * spacing / 2 : x);
}

// Takes the words that fit into the window, and the blanks after them.
std::string_view GFXFont::TakeLine(std::string_view& rest, float scale, bool is_first)
{
    size_t size = 0;
    for (int64_t width = 0; size < rest.size();) {
        const std::string_view word = FirstWord(rest.substr(size));
        const bool breaks = word.ends_with('\n');
        width += TextWidth(word, scale);
        if (width >= window_.Width && !breaks)
            break;
        const bool opens_text = is_first && size == 0; // then its break is left to OutText
        size += word.size();
        if (breaks && !opens_text)
            break;
    }
    const std::string_view line = rest.substr(0, size);
    rest.remove_prefix(std::min(rest.find_first_not_of(' ', size), rest.size()));
    return line;
}

void GFXFont::PrintInWindow(int skip, Justify justification, float scale, std::string_view text)
{
    UseTexture();
    ApplyColour();
    SetFontStyle(0);
    float y = window_.Y;
    for (std::string_view rest = text; !rest.empty() && y <= window_.Y + window_.Height;) {
        const size_t left_before = rest.size();
        half_line_ = false;
        const std::string_view line = TakeLine(rest, scale, left_before == text.size());
        if (skip > 0) {
            --skip;
        } else {
            if (justification == Justify::Left)
                OutText(window_.X, WholePixels(y), line, scale);
            y += line_height_ * scale * (half_line_ ? 0.5f : 1);
        }
        if (rest.size() == left_before)
            break; // a word is wider than the box: only empty lines would follow
    }
    FontWindowOff();
}
