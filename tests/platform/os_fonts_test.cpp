#include "platform/os_fonts.h"

#include <gtest/gtest.h>

using platform::RasterFont;

namespace {

// The mask as lines of "#" and ".".
std::string Draw(const RasterFont& font, std::string_view run, bool wide = false)
{
    const int pitch = 10;
    std::vector<uint8_t> mask(pitch * font.Height());
    font.Draw(run, wide, mask, pitch);
    std::string picture;
    for (size_t i = 0; i < mask.size(); ++i)
        picture += std::string(i % pitch ? "" : "\n") + (mask[i] ? '#' : '.');
    return picture;
}

TEST(FontsTest, TakesTheNearestStrikeAndDrawsItAsItIs)
{
    const struct {
        const char* file;
        int height, strike;
    } cases[] = {
        {"sserife.fon", 10, 13}, {"sserife.fon", 16, 16}, {"sserife.fon", 24, 20},
        {"vgasys.fon", 18, 16},  {"smalle.fon", 8, 11},
    };
    for (const auto& [file, height, strike] : cases)
        EXPECT_EQ(RasterFont::Open(file, 0, height)->Height(), strike) << file << height;
    EXPECT_EQ(RasterFont::Open("none.fon", 0, 10), nullptr);

    const auto font = RasterFont::Open("smalle.fon", 0, 8);
    const std::string drawn = Draw(*font, "H.");
    EXPECT_EQ(drawn, R"(
..........
..........
.#....#...
.#....#...
.#....#...
.######...
.#....#...
.#....#...
.#....#.#.
..........
..........)");
    EXPECT_EQ(Draw(*font, std::string_view("H\0.\0", 4), true), drawn);
    EXPECT_EQ(Draw(*font, std::string_view("\x22\x21", 2), true), Draw(*font, "\x99"));
    EXPECT_EQ(font->Width("H.H.", false), 2 * font->Width("H.", false));
}

} // namespace
