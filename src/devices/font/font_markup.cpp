#include "devices/font/font_markup.h"

#include "base/fail.h"

#include <algorithm>
#include <string>

namespace {

using enum FontAction;

constexpr FontCode Paint(uint8_t red, uint8_t green, uint8_t blue)
{
    return {.Action = SetColour, .NewColour = {red, green, blue}};
}

constexpr FontCode unknown;
constexpr FontCode bold = {.Action = SetStyle, .Style = FontBold};
constexpr FontCode italic = {.Action = SetStyle, .Style = FontItalic};
constexpr FontCode bold_italic = {.Action = SetStyle, .Style = FontBold | FontItalic};

struct Letter {
    char Name;
    FontCode Meanings[3]; // for each FontReader
};

// clang-format off
constexpr Letter letters[] = {
    //     horizontal            vertical              measuring
    {'A', {Paint(128, 128, 128), Paint(128, 128, 128), unknown}},
    {'B', {Paint(0, 0, 255),     Paint(0, 0, 255),     bold}},
    {'C', {Paint(0, 255, 255),   Paint(0, 255, 255),   unknown}},
    {'F', {unknown,              {WidenSpace},         {SkipTwo}}},
    {'G', {Paint(0, 255, 0),     Paint(0, 255, 0),     unknown}},
    {'H', {{HalfSpace},          unknown,              {HalfLine}}},
    {'I', {unknown,              unknown,              italic}},
    {'J', {unknown,              unknown,              bold_italic}},
    {'K', {Paint(0, 0, 0),       unknown,              unknown}},
    {'N', {unknown,              unknown,              {EndStyle}}},
    {'O', {Paint(255, 128, 0),   Paint(255, 128, 0),   unknown}},
    {'P', {Paint(135, 0, 250),   Paint(255, 0, 255),   unknown}},
    {'R', {Paint(255, 0, 0),     Paint(255, 0, 0),     unknown}},
    {'S', {Paint(192, 192, 255), Paint(192, 192, 255), unknown}},
    {'W', {Paint(255, 255, 255), Paint(255, 255, 255), unknown}},
    {'Y', {Paint(255, 255, 0),   Paint(255, 255, 0),   unknown}},
    {'Z', {{ToggleShadow},       unknown,              unknown}},
    {'b', {bold,                 bold,                 bold}},
    {'f', {unknown,              {RestoreSpace},       unknown}},
    {'h', {unknown,              unknown,              {HalfLine}}},
    {'i', {italic,               italic,               italic}},
    {'j', {bold_italic,          bold_italic,          bold_italic}},
    {'n', {{EndStyle},           {EndStyle},           {EndStyle}}},
    {'p', {unknown,              {SetPosition},        {SetPosition}}},
    {'x', {{CentreX},            {CentreX},            unknown}},
    {'y', {{CentreY},            unknown,              unknown}},
};
// clang-format on

// As many of them as there are.
std::string_view Take(std::string_view& rest, size_t count)
{
    const std::string_view taken = rest.substr(0, count);
    rest.remove_prefix(taken.size());
    return taken;
}

FontCode TakePosition(std::string_view& rest, std::string_view text)
{
    const std::string_view axis = Take(rest, 1);
    if (!axis.empty() && axis != "x" && axis != "y")
        Fail("Error font, position set unknown command! t[c]=%s\n", std::string(text).c_str());
    const FontCode code = {.Action = SetPosition, .Argument = rest};
    Take(rest, LeadingDigits(rest).size());
    return axis == "x" && !code.Argument.empty() ? code : unknown;
}

} // namespace

std::optional<FontCode>
TakeFontCode(std::string_view& rest, FontReader reader, std::string_view text)
{
    if (!rest.starts_with('@'))
        return {};
    Take(rest, rest.find_first_not_of('@'));
    if (rest.empty())
        return unknown;
    const auto letter = std::ranges::find(letters, Take(rest, 1)[0], &Letter::Name);
    FontCode code = letter == std::end(letters) ? unknown : letter->Meanings[size_t(reader)];
    switch (code.Action) {
    case WidenSpace:
        code.Argument = Take(rest, 1);
        return code.Argument.empty() ? unknown : code;
    case SkipTwo:
        Take(rest, 2);
        return code;
    case SetPosition:
        return TakePosition(rest, text);
    default:
        return code;
    }
}

std::string_view LeadingDigits(std::string_view text)
{
    return text.substr(0, text.find_first_not_of("0123456789"));
}
