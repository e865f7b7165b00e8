#include "platform/code_page.h"

#include <algorithm>
#include <cstdint>

namespace platform {
namespace {

// What 0x80 to 0x9F stand for; all other bytes are the first characters of Unicode.
constexpr char16_t specials[] = {
    0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
    0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178,
};

} // namespace

unsigned char ToCodePage(char32_t character)
{
    const auto special = std::ranges::find(specials, character);
    if (special != std::end(specials))
        return uint8_t(0x80 + (special - specials));
    return character < 0x80 || (character >= 0xA0 && character < 0x100) ? uint8_t(character) : '?';
}

std::string ToUtf8(std::string_view text)
{
    std::string utf8;
    for (const unsigned char byte : text) {
        const char16_t character = byte >= 0x80 && byte < 0xA0 ? specials[byte - 0x80] : byte;
        if (character < 0x80) {
            utf8 += char(character);
            continue;
        }
        if (character < 0x800) {
            utf8 += char(0xC0 | character >> 6);
        } else {
            utf8 += char(0xE0 | character >> 12);
            utf8 += char(0x80 | (character >> 6 & 0x3F));
        }
        utf8 += char(0x80 | (character & 0x3F));
    }
    return utf8;
}

std::string FromUtf8(std::string_view text)
{
    std::string bytes;
    for (size_t at = 0; at < text.size();) {
        const unsigned char lead = text[at++];
        char32_t character = lead < 0x80 ? lead : lead & (lead < 0xE0 ? 0x1F : 0x0F);
        for (; at < text.size() && (text[at] & 0xC0) == 0x80; ++at)
            character = character << 6 | (text[at] & 0x3F);
        bytes += char(ToCodePage(character));
    }
    return bytes;
}

} // namespace platform
