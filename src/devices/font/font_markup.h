#pragma once

#include "gfx/colour.h"

#include <optional>
#include <string_view>

// The markup of GFXFont: "@" and a letter. Text across the page, text up the page and measuring
// each know other letters; one that they don't know is skipped.

// Bits of a font's style
constexpr int FontBold = 1, FontItalic = 2;

enum class FontAction {
    None,
    SetColour,
    SetStyle,
    EndStyle, // and make room after italics
    ToggleShadow,
    HalfSpace,    // move on by half a blank
    HalfLine,     // the next line of a box follows at half the distance
    WidenSpace,   // blanks get the width of the character that follows the letter
    RestoreSpace, // and their own again
    SkipTwo,      // characters after the letter
    SetPosition,  // "px" or "py" and digits; only the first does something
    CentreX,
    CentreY,
};

struct FontCode {
    FontAction Action = FontAction::None;
    Colour NewColour{};
    int Style = 0;

    // The text from the character of WidenSpace or the digits of SetPosition on. Never empty then.
    std::string_view Argument;
};

enum class FontReader { Horizontal, Vertical, Measuring };

// Takes a code from the start of `rest`, which is the end of `text`; nothing when it begins with no
// "@". Half a code at the end does nothing. A position that is neither "px" nor "py" is fatal.
std::optional<FontCode>
TakeFontCode(std::string_view& rest, FontReader reader, std::string_view text);

// The digits at the start of a text.
std::string_view LeadingDigits(std::string_view text);
