#include "base/text.h"

#include "base/fail.h"

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <utility>

namespace {

constexpr std::string_view wide_mark("\1\1", 2), narrow_mark("\1\0", 2);

size_t CharBytes(bool wide)
{
    return wide ? 2 : 1;
}

} // namespace

char16_t NextChar(std::string_view& rest, bool& wide)
{
    while (rest.starts_with(wide ? narrow_mark : wide_mark)) {
        rest.remove_prefix(2);
        wide = !wide;
    }
    if (rest.size() < CharBytes(wide))
        return 0;
    const char16_t character = uint8_t(rest[0]) | (wide ? uint8_t(rest[1]) << 8 : 0);
    if (character)
        rest.remove_prefix(CharBytes(wide));
    return character;
}

void AddChar(std::string& text, bool& text_wide, char16_t character, bool wide)
{
    if (wide != text_wide)
        text += wide ? wide_mark : narrow_mark;
    text_wide = wide;
    if (!character)
        return;
    if (character == 1)
        character = ' '; // 0x01 could be read as a mark, alone or with its neighbour
    text += char(character);
    if (wide)
        text += char(character >> 8);
}

FittingText FitText(std::string_view text, size_t size)
{
    FittingText fitting{text.substr(0, 0), std::min<size_t>(size, 1)};
    std::string_view rest = text;
    bool wide = false;
    char16_t character;
    do {
        character = NextChar(rest, wide);
        const size_t bytes = text.size() - rest.size();
        if (bytes + CharBytes(wide) > size)
            break;
        fitting = {text.substr(0, bytes), CharBytes(wide)};
    } while (character);
    return fitting;
}

size_t StrBytes(std::string_view text)
{
    const auto [whole, end_bytes] = FitText(text);
    return whole.size() + end_bytes;
}

void StrNCpy(char* destination, std::string_view source, size_t size)
{
    const auto [text, end_bytes] = FitText(source, size);
    std::fill_n(std::copy(text.begin(), text.end(), destination), end_bytes, '\0');
}

void StrNAppend(char* destination, std::string_view source, size_t size)
{
    std::string text(destination, size);
    StrAppend(text, source);
    StrNCpy(destination, text, size);
}

void StrAppend(std::string& text, std::string_view more)
{
    std::string joined;
    bool joined_wide = false;
    for (std::string_view part : {std::string_view(text), more}) {
        bool wide = false;
        while (const char16_t character = NextChar(part, wide))
            AddChar(joined, joined_wide, character, wide);
    }
    text = std::move(joined);
}

size_t StrChr(std::string_view text, char16_t character, bool& wide)
{
    std::string_view rest = text;
    while (const char16_t next = NextChar(rest, wide))
        if (next == character)
            return text.size() - rest.size() - CharBytes(wide);
    return std::string_view::npos;
}

std::vector<std::string> SplitText(std::string_view text, char16_t separator)
{
    std::vector<std::string> parts;
    bool wide = false;
    for (;;) {
        std::string& part = parts.emplace_back(wide ? wide_mark : "");
        const size_t end = StrChr(text, separator, wide);
        part += text.substr(0, end);
        if (end == std::string_view::npos)
            return parts;
        text.remove_prefix(end + CharBytes(wide));
    }
}

int StrCmp(std::string_view a, std::string_view b)
{
    bool a_wide = false, b_wide = false;
    while (true) {
        const char16_t x = NextChar(a, a_wide), y = NextChar(b, b_wide);
        if (x != y)
            return x < y ? -1 : 1;
        if (!x)
            return 0;
    }
}

void KillNewLine(std::string& text)
{
    bool wide = false;
    text.resize(std::min(text.size(), StrChr(text, '\n', wide)));
}

int SafeAToI(std::string_view text)
{
    const std::string digits(text);
    if (digits.find_first_not_of("0123456789+-") != std::string::npos)
        Fail("bad integer %s", digits.c_str());
    return int(std::strtol(digits.c_str(), nullptr, 10));
}
