#include "devices/board/board_pixels.h"
#include "devices/board/board_triangles.h"

#include <gmock/gmock.h>

#include <cmath>
#include <random>

namespace {

struct TriangleTest : testing::Test {
    static constexpr int Side = 16;
    BoardSurface screen{Side, Side, SurfaceFormat::Rgb32};
    BoardState state = {.Screen = &screen};

    int BlueAt(int x, int y) { return LoadPixel(screen.Format, screen.At(x, y), nullptr).Blue; }
    int SumOfBlue()
    {
        int sum = 0;
        for (int i = 0; i < Side * Side; ++i)
            sum += BlueAt(i % Side, i / Side);
        return sum;
    }
};

TEST_F(TriangleTest, TrianglesThatShareEdgesGiveEachPixelOnce)
{
    state.Destination = BlendFactor::One;
    std::mt19937 random(1);
    for (int round = 0; round < 200; ++round) {
        // On quarters of pixels, so that edges run through many centres.
        const auto place = [&] { return random() % (4 * Side) / 4.f; };
        const auto at = [](float x, float y) { return BoardCorner{.X = x, .Y = y, .Blue = 1}; };
        const BoardCorner middle = at(place(), place());
        const BoardCorner rim[] = {at(-1, -1), at(place(), -1), at(17, -1), at(17, place()),
                                   at(17, 17), at(place(), 17), at(-1, 17), at(-1, place())};
        screen.Fill(screen.Extent(), {});
        for (int i = 0; i < 8; ++i)
            i % 2 ? FillTriangle(state, middle, rim[i], rim[(i + 1) % 8])
                  : FillTriangle(state, rim[i + 1], rim[i], middle);
        for (int i = 0; i < Side * Side; ++i)
            ASSERT_EQ(BlueAt(i % Side, i / Side), 1) << round << " " << i;
    }
}

TEST_F(TriangleTest, OnlyCentresInsideSoundTrianglesAreDrawn)
{
    const uint8_t texel[] = {1, 0, 0, 0};
    state.Textures[0] = {texel, 1, 1, 4, SurfaceFormat::Rgb32};
    state.Colour = [](const Rgba&, const TexelPair& texels) { return texels[0]; };
    const std::pair<BoardCorner, int> cases[] = {
        {{.X = 0, .Y = 0}, 10},
        {{.X = 4.4f, .Y = 0.1f}, 0}, // a sliver between the centres
        {{.X = 1e30f, .Y = 1e30f}, 114},
        {{.X = NAN, .Y = 0}, 0},
        {{.X = 0, .Y = -INFINITY}, 0},
        {{.Depth = NAN}, 0},
        {{.Texture = {{{0, 0, 0}}}}, 0},
        {{.Texture = {{{0, 0, 1}, {NAN, 0, -1}}}}, 10}, // there is no second texture
    };
    for (const auto& row : cases) {
        screen.Fill(screen.Extent(), {});
        FillTriangle(state, {.X = 4.6f, .Y = 0}, {.X = 0, .Y = 4.6f}, row.first);
        EXPECT_EQ(SumOfBlue(), row.second) << &row - cases;
    }
}

TEST_F(TriangleTest, TexturesAreInPerspectiveAndWrapOrClamp)
{
    const uint8_t texels[] = {0, 1, 2, 3};
    const BoardPalette palette = {0, 1, 2, 3};
    state.Colour = [](const Rgba&, const TexelPair& found) { return found[1]; };
    struct Case {
        float FirstS, LastS, LastQ;
        bool Clamps;
        const char* Row;
    };
    const Case cases[] = {
        {0, 1, 1, false, "0000111122223333"},
        {0, 1, 1 / 3.f, false, "0000000011112233"},
        {-1, 1, 1, false, "0011223300112233"},
        {-1, 3, 1, true, "0000012333333333"},
    };
    for (const auto& [first, last, q, clamps, expected] : cases) {
        state.Textures[1] = {texels, 4, 1, 4, SurfaceFormat::Palette8, &palette, clamps, clamps};
        const BoardCorner left = {.X = 0, .Y = 0, .Texture = {{{}, {first, 0, 1}}}};
        BoardCorner below = left;
        below.Y = 1000;
        FillTriangle(state, left, {.X = Side, .Texture = {{{}, {last * q, 0, q}}}}, below);
        std::string row;
        for (int x = 0; x < Side; ++x)
            row += char('0' + BlueAt(x, 0));
        EXPECT_EQ(row, expected);
    }
}

} // namespace
