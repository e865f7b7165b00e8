#include "scene/effects_page.h"

#include "scene/effects_tile.h"

#include <functional>
#include <vector>

namespace {

constexpr float middle = 0.5f; // a depth without fog

std::array<Vertex3D, 3> Peak(const Tile& tile, float left_z, float right_z)
{
    return {
        tile.Point(0.5, 0, (left_z + right_z) / 2), tile.Point(1, 1, right_z),
        tile.Point(0, 1, left_z)};
}

std::array<Vertex3D, 4> Diamond(const Tile& tile, float z)
{
    return {
        tile.Point(0.5, 0, z), tile.Point(1, 0.5, z), tile.Point(0.5, 1, z), tile.Point(0, 0.5, z)};
}

std::array<VertexG, 4> Rainbow(const Tile& tile, float left_z, float right_z)
{
    return Tile::Square([&](float x, float y) {
        const auto [left, top, z] = tile.Point(x, y, x ? right_z : left_z);
        return VertexG{left, top, z, 255 * x, 255 * y, 255 * (1 - x)};
    });
}

void Flat(Tile& tile)
{
    Tile::Use(0);
    CurGfxDevice->FlatPoly(Diamond(tile, Tile::LitZ(0.2)).data(), 4, 240, 200, 60);
    const float farther = Tile::LitZ(0.6); // and yet in front
    CurGfxDevice->FlatTriangle(Peak(tile, farther, farther).data(), 200, 60, 40);
}

void FlatWithDepth(Tile& tile)
{
    Tile::Use(DrawTestsDepth);
    CurGfxDevice->FlatPolyZBuf(Diamond(tile, Tile::LitZ(0.4)).data(), 4, 240, 200, 60);
    CurGfxDevice->FlatTriangleZbuf(
        Peak(tile, Tile::LitZ(0.3), Tile::LitZ(0.5)).data(), 200, 60, 40);
}

// The diamond opens a hole in a near tree, through which a far triangle shows.
void ClearedDepth(Tile& tile)
{
    tile.Use("oak", Solid);
    CurGfxDevice->TmapZbufLEPoly(tile.Square(Tile::Z(0.1)).data(), 4);
    Tile::Use(DrawWritesDepth);
    CurGfxDevice->FlatPolyZBufClear(Diamond(tile, Tile::Z(1)).data(), 4, 70, 130, 210);
    Tile::Use(DrawTestsDepth);
    CurGfxDevice->FlatTriangleZbuf(
        Peak(tile, Tile::LitZ(0.6), Tile::LitZ(0.6)).data(), 240, 200, 60);
}

// On the Direct3D device the triangle has the colours that the square left in its corners.
void Shaded(Tile& tile)
{
    Tile::Use(DrawGouraud);
    std::array corners = Rainbow(tile, Tile::LitZ(middle), Tile::LitZ(middle));
    CurGfxDevice->GPoly(corners.data(), 4);
    const std::array peak = Peak(tile, 1, 1);
    for (size_t i = 0; i < peak.size(); ++i) {
        corners[i].X = peak[i].X;
        corners[i].Y = peak[i].Y;
    }
    CurGfxDevice->GTriangle(corners.data());
}

void ShadedWithDepth(Tile& tile)
{
    Tile::Use(DrawTestsDepth);
    CurGfxDevice->FlatPolyZBuf(Diamond(tile, Tile::LitZ(0.4)).data(), 4, 255, 255, 255);
    Tile::Use(DrawGouraud | DrawTestsDepth);
    CurGfxDevice->GPolyZBuf(Rainbow(tile, Tile::LitZ(0.3), Tile::LitZ(0.5)).data(), 4);
}

void WithoutDepth(Tile& tile)
{
    tile.Use("chart", DrawTextured);
    CurGfxDevice->TmapLEPoly(tile.Square(Tile::LitZ(middle)).data(), 4);
}

// A picture on a square, as the flight draws most things.
auto Plain(const char* texture)
{
    return [texture](Tile& tile) {
        tile.Use(texture, Solid);
        CurGfxDevice->TmapZbufLEPoly(tile.Square(Tile::Z(middle)).data(), 4);
    };
}

void Dimmed(Tile& tile)
{
    tile.Use("chart", Solid | DrawModulated);
    CurGfxDevice->TmapZbufFSPoly(tile.Square(Tile::LitZ(middle)).data(), 4, 130);
}

void Masked(Tile& tile)
{
    const uint32_t mask = CurGfxDevice->SetTintMask(0xFF00FFFF);
    Dimmed(tile);
    CurGfxDevice->SetTintMask(mask);
}

// From dark at the left to bright at the right.
auto Lit(const char* texture)
{
    return [texture](Tile& tile) {
        tile.Use(texture, Solid | DrawGouraud);
        const auto corner = [&](float x, float y) {
            return tile.Corner<VertexTG>(x, y, Tile::LitZ(middle), 40 + 215 * x);
        };
        CurGfxDevice->TmapZbufGPoly(Tile::Square(corner).data(), 4);
    };
}

void Fading(Tile& tile)
{
    tile.Use("badge", WithCornerAlpha);
    const auto corner = [&](float x, float y) {
        return tile.Corner<VertexTA>(x, y, Tile::LitZ(middle), 255 * x);
    };
    CurGfxDevice->TmapZbufLEAlphaPoly(Tile::Square(corner).data(), 4);
}

void Veiled(Tile& tile)
{
    tile.Use("chart", WithConstantAlpha);
    CurGfxDevice->TmapZbufLEPolyConstantAlpha(tile.Square(Tile::Z(middle)).data(), 4, 0x9080FF80);
}

void Glyph(Tile& tile)
{
    tile.Use("letters", DrawGlyphs);
    CurGfxDevice->SetConstColorVal(255, 160, 40);
    const auto corner = [&](float x, float y) {
        const float left = tile.Left + x * Tile::Side, top = tile.Top + y * Tile::Side;
        return VertexT{left, top, 1, 189 + 42 * x, 48 + 48 * y};
    };
    CurGfxDevice->TmapZbufLEPolyNoDitherTint(Tile::Square(corner).data(), 4);
}

// In two halves. On the Direct3D device the second has the light that the first left.
void Quads(Tile& tile)
{
    std::vector<ScreenVertex> points;
    std::vector<IndexedTVertex> picks;
    tile.Use("chart", Solid | DrawModulated);
    for (const auto [x, y] : {std::array{0.f, 0.f}, {.5f, 0}, {.5f, 1}, {0, 1}, {1, 1}, {1, 0}}) {
        const auto [left, top, z, u, v] = tile.Corner(x, y, Tile::QuadZ(middle));
        picks.push_back({int(points.size()), u, v});
        points.push_back({left, top, z, 255 * y});
    }
    CurGfxDevice->TmapZbufFSIndexedQuad(picks.data(), points.data(), 170);
    tile.Use("chart", Solid | DrawGouraud);
    const IndexedTVertex right[] = {picks[1], picks[5], picks[4], picks[2]};
    CurGfxDevice->TmapZbufGIndexedQuad(right, points.data());
}

std::array<VertexTTF, 4> DoubleSquare(const Tile& tile)
{
    return Tile::Square([&](float x, float y) { return tile.DoubleCorner(x, y, middle, 255 * y); });
}

void TwoTextures(Tile& tile)
{
    tile.Use("chart", Solid); // two textures keep the blending that they find
    tile.Use("chart", Sky, "light");
    CurGfxDevice->TmapZbufClearLETwoTexturesPoly(DoubleSquare(tile).data(), 4);
}

void TwoVeiledTextures(Tile& tile)
{
    tile.Use("chart", WithConstantAlpha | DrawTwoTextures, "light");
    CurGfxDevice->TmapZbufLETwoTexturesPolyConstantAlpha(DoubleSquare(tile).data(), 4, 128);
}

// A band that goes down, up and down.
std::vector<CompatibleVertex> Ribbon(const Tile& tile)
{
    std::vector<CompatibleVertex> corners;
    for (int i = 0; i < 4; ++i)
        for (const float across : {0.f, 0.6f})
            corners.push_back(tile.ListCorner(i / 3.f, across + i % 2 * 0.4f, middle));
    return corners;
}

void Strip(Tile& tile)
{
    tile.Use("sliding", Solid | DrawWritesDepth);
    CurGfxDevice->TmapZbufClearLEStrip(Ribbon(tile).data(), 8);
}

// The bias brings it in front of a triangle that would hide it.
void Water(Tile& tile)
{
    Tile::Use(DrawTestsDepth);
    const float z = Tile::LitZ(middle - 0.05f);
    CurGfxDevice->FlatTriangleZbuf(Peak(tile, z, z).data(), 240, 200, 60);
    tile.Use("river", WithConstantAlpha | DrawTwoTextures, "light");
    CurGfxDevice->SetWaterZBias(-0.1f);
    CurGfxDevice->TmapZbufLETwoTexturesStripConstantAlpha(Ribbon(tile).data(), 8, 190);
    CurGfxDevice->SetWaterZBias(0);
}

// Every second triangle of a strip goes the other way round, and still none is culled.
void IndexedStrip(Tile& tile)
{
    tile.Use("chart", Solid | DrawCullsClockwise);
    uint16_t indices[] = {0, 1, 2, 3, 4, 5, 6, 7};
    CurGfxDevice->DrawZBufLEIndexedTriStrip(indices, 8, 8, Ribbon(tile).data());
}

// The square's corners, and its bright middle.
std::array<CompatibleVertex, 5> Pyramid(const Tile& tile)
{
    const auto [a, b, c, d] =
        Tile::Square([&](float x, float y) { return tile.ListCorner(x, y, middle, 0xFF404040); });
    return {a, b, c, d, tile.ListCorner(0.5, 0.5, middle)};
}
constexpr uint16_t left_and_right[] = {0, 4, 3, 1, 2, 4}, arrow[] = {4, 1, 2, 3};

void List(Tile& tile)
{
    tile.Use("chart", Solid | 0x8);
    CurGfxDevice->TMapLEZBufIndexedPolyList(Pyramid(tile).data(), left_and_right, 3, 2, 5);
}

auto LitList(const char* texture)
{
    return [texture](Tile& tile) {
        tile.Use(texture, Solid | DrawGouraud);
        CurGfxDevice->TMapGZBufIndexedPolyList(Pyramid(tile).data(), arrow, 4, 1, 5);
    };
}

void PulsingPolygon(Tile& tile)
{
    tile.Use("pulsing", DrawTextured | DrawModulated);
    CurGfxDevice->TMapFSZBufIndexedPoly(Pyramid(tile).data(), arrow, 4, {255, 255, 255}, 5);
}

void TintedList(Tile& tile)
{
    Tile::Use(DrawTinted | DrawGouraud | DrawTestsDepth);
    const uint32_t colour = CurGfxDevice->MapARGBToColorHandleForGZBufTinted(0xFFFF9030);
    CurGfxDevice->GZBufTintedIndexedPolyList(Pyramid(tile).data(), left_and_right, 3, 2, 5, colour);
}

// Seen from straight ahead, with its middle point drawn up and aside.
void Mesh(Tile& tile)
{
    tile.Use("chart", Solid);
    const uint8_t heights[] = {0, 0, 0, 0, 1, 0, 0, 0, 0};
    std::vector<float> uv;
    for (int i = 0; i < 9; ++i) {
        const VertexT corner = tile.Corner(i % 3 / 2.f, i / 3 / 2.f, 0);
        uv.insert(uv.end(), {corner.U, corner.V});
    }
    const float depth = 1 / Tile::Z(middle), step = depth * Tile::Side / 2;
    const vec3 offsets[] = {{0, 0, 0}, {step / 2, -step / 2, 0}};
    const Vertex3D origin = tile.Point(0, 0, 0);
    CurGfxDevice->DrawDisplacementMesh(
        {0, 0, depth}, {step, 0, 0}, {0, step, 0}, 3, heights, uv.data(), 6, offsets, 3, 3,
        origin.X, origin.Y);
}

// The left triangle goes clockwise, the right one the other way round.
auto Culled(int which)
{
    return [which](Tile& tile) {
        Tile::Use(which);
        const auto at = [&](float x, float y) { return tile.Point(x, y, 1); };
        CurGfxDevice->FlatPoly(std::array{at(0, 0), at(.5, .5), at(0, 1)}.data(), 3, 90, 200, 90);
        CurGfxDevice->FlatPoly(std::array{at(1, 0), at(.5, .5), at(1, 1)}.data(), 3, 200, 90, 90);
    };
}

// The chart is mirrored.
void Blits(Tile& tile)
{
    const float left = tile.Left, top = tile.Top;
    CurGfxDevice->TmapBlit(
        left + Tile::Side, left, top, top + Tile::Side, 1, Tile::Texture("chart"), 1);
    CurGfxDevice->TmapBlit(
        tile.Left + 12, tile.Left + 43, tile.Top + 12, tile.Top + 43, Tile::Texture("badge"));
}

// The Direct3D device shows fog only once a mode without fog has come while fog was asked for.
void WithFog(Tile& tile, auto draw)
{
    const float left = tile.Left, top = tile.Top;
    CurGfxDevice->SetFogColor(225, 235, 245);
    CurGfxDevice->SetFogValue(1);
    CurGfxDevice->FogOn();
    CurGfxDevice->TmapBlit(
        left, left, top, top, 1, Tile::Texture("chart"), 1); // it covers no pixel
    CurGfxDevice->FogOff();
    CurGfxDevice->FogOn();
    draw();
    CurGfxDevice->FogOff();
}

// A floor that runs into the fog, which on the Glide device is much nearer.
void Fog(Tile& tile)
{
    const float front = IsGlideDevice() ? 0.001f : middle, back = IsGlideDevice() ? 0.003f : 1;
    WithFog(tile, [&] {
        tile.Use("chart", Solid);
        const auto corner = [&](float x, float y) {
            VertexT at = tile.Corner(x, y, Tile::Z(y ? front : back));
            at.X = tile.Point(y ? x : 0.25f + x / 2, y, 0).X;
            return at;
        };
        CurGfxDevice->TmapZbufLEPoly(Tile::Square(corner).data(), 4);
    });
}

// Fog of the corners' own, which needs a board with vertex fog.
void FoggySky(Tile& tile)
{
    WithFog(tile, [&] {
        tile.Use("chart", Solid);
        tile.Use("chart", Sky | DrawVertexFog, "light");
        CurGfxDevice->TmapZbufClearLETwoTexturesAlphaFogPoly(DoubleSquare(tile).data(), 4);
    });
}

// A ring of all hues on the key colour.
std::vector<uint16_t> Ring()
{
    std::vector<uint16_t> pixels;
    for (int i = 0; i < Tile::Side * Tile::Side; ++i) {
        const int x = i % Tile::Side, y = i / Tile::Side;
        const float distance = std::hypot(x - Tile::Side / 2.f, y - Tile::Side / 2.f) / Tile::Side;
        const bool is_on_ring = distance > 0.25f && distance < 0.48f;
        pixels.push_back(is_on_ring ? Format565::Pack(4 * x, 4 * y, 220) : Format565::Key);
    }
    return pixels;
}

void Keyed(Tile& tile)
{
    CurGfxDevice->ChromaBlit565(
        Ring().data(), tile.Left, tile.Top, Tile::Side, Tile::Side, Format565::Key);
}

void Dots(Tile& tile)
{
    std::vector<PixelNode> spiral;
    for (int i = 4; i < 54; ++i) {
        const int x = int(i / 2.f * std::cos(i / 4.f)), y = int(i / 2.f * std::sin(i / 4.f));
        spiral.push_back({x, y, Format565::Pack(255, 255 - 3 * i, 60)});
    }
    const int x = tile.Left + Tile::Side / 2, y = tile.Top + Tile::Side / 2;
    CurGfxDevice->DrawPixels(spiral.data(), int(spiral.size()), x, y);
    CurGfxDevice->DrawPixel(x, y, Format565::Pack(0, 255, 0));
}

// What only the Glide device has.

constexpr int with_coloured_light = DrawGouraud | DrawTestsDepth | 0x8000;
constexpr int with_specular = 0x80000;
constexpr uint16_t all_round[] = {0, 1, 4, 1, 2, 4, 2, 3, 4, 3, 0, 4};

// A lamp of another colour at each corner of the square, and a highlight in its middle.
std::array<CompatibleVertex, 5> Lamps(const Tile& tile)
{
    CompatibleVertex highlight = tile.ListCorner(0.5, 0.5, middle, 0xFF909090);
    highlight.Specular = 0xFFFFFFFF;
    return {
        tile.ListCorner(0, 0, middle, 0xFFFF2020), tile.ListCorner(1, 0, middle, 0xFF20FF20),
        tile.ListCorner(1, 1, middle, 0xFF2020FF), tile.ListCorner(0, 1, middle, 0xFFFFFF20),
        highlight};
}

void ColouredLight(Tile& tile)
{
    tile.Use("chart", DrawTextured | with_coloured_light);
    CurGfxDevice->TMapCGZBufIndexedPolyList(Lamps(tile).data(), all_round, 3, 4, 5);
}

void Specular(Tile& tile)
{
    tile.Use("chart", DrawTextured | with_coloured_light | with_specular);
    CurGfxDevice->TMapCGZBufSpecularIndexedPolyList(Lamps(tile).data(), all_round, 3, 4, 5);
}

void ColouredLightOnTint(Tile& tile)
{
    Tile::Use(DrawTinted | with_coloured_light);
    CurGfxDevice->CGZBufTintedIndexedPolyList(Lamps(tile).data(), all_round, 3, 4, 5, 0xFFFFFF80);
}

// Its texture has the third palette.
void Embers(Tile& tile)
{
    tile.Use("embers", Solid | DrawGouraud | with_specular);
    CurGfxDevice->TMapGZBufSpecularIndexedPolyList(Pyramid(tile).data(), all_round, 3, 4, 5);
}

// A triangle goes through a wall.
void BigPolygon(Tile& tile)
{
    tile.Use("chart", Solid);
    const auto corner = [&](float x, float y) { return tile.Corner(x, y, Tile::Z(0.3f + x / 4)); };
    CurGfxDevice->TmapZbufLEPolyBig(Tile::Square(corner).data(), 4);
    Tile::Use(DrawGouraud | DrawTestsDepth);
    CurGfxDevice->GTriangleZBuf(Rainbow(tile, Tile::Z(0.4), Tile::Z(0.4)).data());
}

// The bias brings it in front of a diamond that would hide it.
void BiasedList(Tile& tile)
{
    Tile::Use(DrawTestsDepth);
    CurGfxDevice->FlatPolyZBuf(Diamond(tile, Tile::Z(middle - 0.05f)).data(), 4, 240, 200, 60);
    tile.Use("chart", Solid);
    const float bias = -0.1f * GfxDevice::MaxZValue;
    CurGfxDevice->TMapLEZBufIndexedPolyList(Pyramid(tile).data(), left_and_right, 3, 2, 5, bias);
}

// Nine large textures of the second palette, more than a small board has slots for. Each is half
// as wide as the window and shows a third of it.
void RoseWindow(Tile& tile)
{
    for (int pane = 0; pane < 9; ++pane) {
        tile.Use("pane" + std::to_string(pane), Solid);
        const auto corner = [&](float x, float y) {
            const float across = (pane % 3 + x) / 3, down = (pane / 3 + y) / 3;
            const VertexT at =
                tile.Corner(2 * across - pane % 3 / 2.f, 2 * down - pane / 3 / 2.f, 1);
            const Vertex3D place = tile.Point(across, down, Tile::Z(middle));
            return VertexT{place.X, place.Y, place.Z, at.U, at.V};
        };
        CurGfxDevice->TmapZbufLEPoly(Tile::Square(corner).data(), 4);
    }
}

void KeyedAndTinted(Tile& tile)
{
    constexpr uint16_t without_blue = Format565::Pack(255, 255, 0);
    CurGfxDevice->ChromaBlit565Tinted(
        Ring().data(), tile.Left, tile.Top, Tile::Side, Tile::Side, without_blue, Format565::Key);
}

struct Effect {
    const char* Label;
    std::function<void(Tile&)> Draw;
    bool IsThere = true; // on the current device
};

std::vector<Effect> Effects()
{
    const bool glide = IsGlideDevice();
    return {
        {"flat", Flat},
        {"flat z", FlatWithDepth},
        {"clear", ClearedDepth},
        {"shade", Shaded},
        {"shade z", ShadedWithDepth},
        {"cull 1", Culled(DrawCullsClockwise)},
        {"cull 2", Culled(DrawCullsCounterClockwise)},
        {"no z", WithoutDepth},
        {"scroll", Plain("sliding")},
        {"turn", Plain("turning")},
        {"add", Plain("light")},
        {"glow", Plain("glowing")},
        {"alt", Plain("fringed")},
        {"fade", Fading},
        {"veil", Veiled},
        {"glyph", Glyph},
        {"dim", Dimmed},
        {"mask", Masked},
        {"lit", Lit("chart")},
        {"unlit", Lit("glass")},
        {"tint", Lit("redchart")},
        {"pulse", Lit("pulsing")},
        {"lit turn", Lit("turning")},
        {"quads", Quads},
        {"strip", Strip, !glide},
        {"water", Water, !glide},
        {"index", IndexedStrip},
        {"list", List},
        {"lit list", LitList("chart")},
        {"slide", LitList("sliding")},
        {"beat", PulsingPolygon},
        {"tinted", TintedList},
        {"mesh", Mesh},
        {"two", TwoTextures},
        {"two veil", TwoVeiledTextures},
        {"fog", Fog},
        {"sky", FoggySky},
        {"blits", Blits},
        {"keyed", Keyed},
        {"dots", Dots},
        {"lamps", ColouredLight, glide},
        {"shine", Specular, glide},
        {"hues", ColouredLightOnTint, glide},
        {"embers", Embers, glide},
        {"big", BigPolygon, glide},
        {"bias", BiasedList, glide},
        {"panes", RoseWindow, glide},
        {"masked", KeyedAndTinted, glide},
    };
}

} // namespace

void EffectsPage::Draw()
{
    constexpr int columns = 8, cell = 80, margin = (cell - Tile::Side) / 2;
    CurGfxDevice->ClearScreen(24, 28, 40);
    int number = 0;
    for (const auto& [label, draw, is_there] : Effects()) {
        if (!is_there)
            continue;
        const int x = number % columns * cell, y = number / columns * cell;
        ++number;

        // A band behind the tile shows what is blended.
        Tile tile(x + margin, y + 3);
        CurGfxDevice->ClearRegion(96, 84, 120, x + 4, y + 22, x + cell - 5, y + 39);
        draw(tile);
        font_.PrintF(
            x + (cell - font_.TextWidth(label, 1)) / 2, tile.Top + Tile::Side - 1, "%s", label);
    }
}
