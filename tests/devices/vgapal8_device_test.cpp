#include "base/files.h"
#include "devices/palettised/colour_tables.h"
#include "devices/scene_fixture.h"
#include "gfx/texture_files.h"
#include "gfx/windowed_display.h"

#include <climits>
#include <numeric>
#include <random>

namespace {

using Pal8Test = SceneTest;
using Quad = std::array<VertexT, 4>;

uint8_t IndexAt(int x, int y)
{
    return *InvisibleBM.From<uint8_t>(x, y).First;
}

// The whole texture on a square, with its right side at another depth if so asked.
Quad Square(TextureMap* texture, float x, float y, float side, float depth, float right_depth = 0)
{
    const auto [u, v] = UseTexture(texture, DrawTextured | DrawTestsDepth);
    const float left = 1 / depth, right = right_depth ? 1 / right_depth : left;
    return {
        {{x, y, left, 0, 0},
         {x + side, y, right, u - 1, 0},
         {x + side, y + side, right, u - 1, v - 1},
         {x, y + side, left, 0, v - 1}}};
}

// The same corners for each operation that draws polygons.
struct Polygon {
    std::vector<VertexT> Textured;
    std::vector<Vertex3D> Flat;
    std::vector<VertexTTF> Double;
    std::vector<CompatibleVertex> Listed;
    std::vector<uint16_t> Indices;
    int Count = 0;

    explicit Polygon(std::span<const VertexT> corners)
    {
        for (const auto& [x, y, z, u, v] : corners) {
            Textured.push_back({x, y, z, u, v});
            Flat.push_back({x, y, z});
            Double.push_back({x, y, z, u, 0, v, 0, z, 0, 0});
            Listed.push_back({x, y, 1 / z, z, 0xFF00u - Count * 0x4000, 0, u, v});
            Indices.push_back(Count++);
        }
    }
};
using Operation = void (*)(Polygon&);

void DrawAffine(Polygon& p)
{
    CurGfxDevice->TmapLEPoly(p.Textured.data(), p.Count);
}
void DrawTested(Polygon& p)
{
    CurGfxDevice->TmapZbufLEPoly(p.Textured.data(), p.Count);
}
void DrawFlat(Polygon& p)
{
    CurGfxDevice->FlatPolyZBufClear(p.Flat.data(), p.Count, 40, 120, 60);
}
void DrawDouble(Polygon& p)
{
    CurGfxDevice->TmapZbufClearLETwoTexturesPoly(p.Double.data(), p.Count);
}
void DrawFogged(Polygon& p)
{
    CurGfxDevice->TmapZbufClearLETwoTexturesAlphaFogPoly(p.Double.data(), p.Count);
}
void DrawStrip(Polygon& p)
{
    CurGfxDevice->DrawZBufLEIndexedTriStrip(p.Indices.data(), p.Count, p.Count, p.Listed.data());
}
void DrawLit(Polygon& p)
{
    CurGfxDevice->TMapFSZBufIndexedPoly(
        p.Listed.data(), p.Indices.data(), p.Count, {130, 0, 0}, p.Count);
}
void DrawShaded(Polygon& p)
{
    const uint32_t colour = CurGfxDevice->MapARGBToColorHandleForGZBufTinted(0xFFC8462F);
    CurGfxDevice->GZBufTintedIndexedPolyList(
        p.Listed.data(), p.Indices.data(), p.Count, 1, p.Count, colour);
}
constexpr Operation operations[] = {DrawAffine, DrawTested, DrawFlat, DrawDouble,
                                    DrawFogged, DrawStrip,  DrawLit,  DrawShaded};

void Draw(Operation operation, std::span<const VertexT> corners)
{
    Polygon polygon(corners);
    operation(polygon);
}

void DrawPolygonRow()
{
    float x = 8;
    for (const Operation operation : operations) {
        Draw(operation, Square(SceneTest::Texture("chart"), x, 8, 70, 100, 200));
        CurGfxDevice->ScaleTextureMapWithTransparency(
            SceneTest::Texture("boat"), x, 50, x + 47, 97, 120);
        x += 79;
    }
}

void DrawPictureRow()
{
    const auto texture = SceneTest::Texture;
    GfxDevice& device = *CurGfxDevice;
    device.CopyTMap(8, 110, texture("chart"));
    device.CopyTMap(40, 130, texture("badge"));
    device.TmapBlit(112, 190, 110, 190, texture("redchart"));
    device.CopyTextureMapWithTransparency(texture("oak"), 200, 110, 50);
    device.CopyTextureMapWithTransparency(texture("boat"), 220, 125, 60);
    Draw(DrawTested, Square(texture("glass"), 250, 120, 70, 55));
    Draw(DrawAffine, Square(texture("badge"), 330, 110, 80, 1));

    device.SetTextureMode(texture("badge"), DrawGlyphs, nullptr);
    device.SetConstColorVal(0, 255, 255);
    device.TmapZbufLEPolyNoDitherTintUnrotated(
        Quad{{{420, 110, 1, 0, 0}, {}, {500, 190, 1, 64, 64}}}.data());

    device.SetClippingRegion(530, 125, 600, 175);
    device.CopyTMap(510, 110, texture("chart"));
    device.TmapBlit(560, 630, 130, 200, texture("badge"));
    device.InitClippingRegion();
}

void DrawRowWithoutDepth()
{
    CurGfxDevice->DisableZBuffer();
    int x = 8;
    for (const char* name : {"chart", "badge", "light", "mist"}) {
        CurGfxDevice->TmapBlit(x, x + 99, 210, 309, SceneTest::Texture(name));
        x += 108;
    }
    CurGfxDevice->TmapBlit(440, 503, 210, 273, SceneTest::Texture("chart"));
    CurGfxDevice->TmapBlit(512, 512, 210, 309, SceneTest::Texture("chart"));
    CurGfxDevice->TmapBlit(570, 700, 210, 309, SceneTest::Texture("chart"));
    CurGfxDevice->EnableZBuffer();
}

void DrawFillRow()
{
    GfxDevice& device = *CurGfxDevice;
    device.ClearRegion(230, 210, 160, 8, 330, 150, 400);
    device.DarkenRect(20, 340, 50, 80);
    device.DarkenRect25Percent(85, 340, 50, 80);

    std::vector<uint8_t> mask;
    std::vector<uint16_t> colours;
    std::vector<PixelNode> dots;
    for (int y = -32; y < 32; ++y)
        for (int x = -32; x < 32; ++x) {
            mask.push_back(x * x + y * y < 900);
            colours.push_back(mask.back() ? Format565::Pack(128 + 4 * x, 128 + 4 * y, 90) : 1);
            if (x % 8 == 0 && y % 8 == 0)
                dots.push_back({x, y, 0xFFE0});
        }
    device.BlitColor(255, 0, 0, 165, 330, 64, 64, 64, mask.data());
    device.SetClippingRegion(0, 0, 9, 9); // is not for these
    device.ChromaBlit565(colours.data(), 240, 330, 64, 64, 1);
    device.ChromaBlit565(colours.data(), -20, 440, 64, 64, 1);
    device.DrawPixels(dots.data(), int(dots.size()), 350, 364);
    device.InitClippingRegion();
}

void DrawThroughTexture()
{
    TextureMap* target = CurGfxDevice->AllocateTexture(128, 128);
    CurGfxDevice->RenderToTexture(target, 100, 100);
    Draw(DrawTested, Square(SceneTest::Texture("chart"), 70, 70, 120, 900));
    CurGfxDevice->CopyTextureMapWithTransparency(SceneTest::Texture("badge"), 160, 160, 1000);
    CurGfxDevice->RenderToTexture(nullptr, 0, 0);
    CurGfxDevice->CopyTMap(400, 330, target);
    CurGfxDevice->TmapBlit(540, 630, 330, 420, target);
}

TEST_F(Pal8Test, OperationsLookAsStoredOnABorrowedScreen)
{
    OpenSceneDevice(SceneDevices[0], DisplayRes::Res320x200);
    Draw(DrawTested, Square(Texture("chart"), 0, 0, 50, 10));
    CurGfxDevice->TempSwitchTo640x480();

    for (int y = 0; y < 480; y += 128)
        for (int x = 0; x < 640; x += 128)
            CurGfxDevice->CopyTMap(x, y, Texture("air"));
    CurGfxDevice->DarkenScreen(15);
    CurGfxDevice->DarkenScreen(130);
    DrawPolygonRow();
    DrawPictureRow();
    DrawRowWithoutDepth();
    DrawFillRow();
    DrawThroughTexture();
    ExpectPicture("operations_8bit");

    // The page is new, but the device's own depths have waited.
    CurGfxDevice->RestoreRes();
    EXPECT_EQ(Screen().size(), 320u * 200 * 3);
    Draw(DrawTested, Square(Texture("chart"), 0, 0, 199, 20));
    EXPECT_EQ(IndexAt(25, 25), 0);
    EXPECT_NE(IndexAt(199, 199), 0);
}

TEST_F(Pal8Test, OnlyOpaqueUnlitPolygonsAndSpritesWinAtEqualDepth)
{
    const Operation sprite = [](Polygon&) {
        CurGfxDevice->ScaleTextureMapWithTransparency(Texture("badge"), 0, 0, 63, 63, 128);
    };
    struct Case {
        Operation Draws;
        const char* Texture;
        bool WinsATie;
    };
    const Case cases[] = {{DrawTested, "chart", true},  {sprite, "badge", true},
                          {DrawTested, "badge", false}, {DrawTested, "glass", false},
                          {DrawLit, "chart", false},    {DrawShaded, "chart", false}};
    for (const Case& test : cases)
        for (const int stored : {127, 128, 129}) {
            CurGfxDevice->ClearScreen(0, 0, 0);
            Draw(DrawTested, Square(Texture("river"), 0, 0, 63, stored + 0.5f));
            const uint8_t before = IndexAt(32, 20);
            Draw(test.Draws, Square(Texture(test.Texture), 0, 0, 63, 128));
            EXPECT_EQ(IndexAt(32, 20) != before, stored > 128 || (stored == 128 && test.WinsATie))
                << &test - cases << " over " << stored;
        }
}

TEST_F(Pal8Test, WhatLeavesThePageIsCutWithoutMovingTheTexture)
{
    const auto row = [](int x, int y) {
        const uint8_t* first = InvisibleBM.From<uint8_t>(x, y).First;
        return Bytes(first, first + 60);
    };
    for (const Operation operation : operations) {
        CurGfxDevice->ClearScreen(0, 0, 0);
        Draw(operation, Square(Texture("chart"), 200, 200, 100, 100, 300));
        Draw(operation, Square(Texture("chart"), -40, -40, 100, 100, 300));
        for (int y = 0; y < 60; ++y)
            ASSERT_EQ(row(0, y), row(240, 240 + y)) << y;
    }
}

TEST(FindColor1, WeighsGreenMostAndNeverGives0)
{
    Bytes palette = {9, 9, 9, 100, 110, 100, 110, 100, 100, 100, 100, 110, 1, 0, 0, 0, 0, 0};
    palette.resize(768, 255);
    const std::array<int, 4> cases[] = {
        {100, 100, 100, 3}, // blue matters least
        {105, 105, 100, 1}, // equally near
        {0, 0, 0, 4},       // a distance of 0.3 counts as none
        {9, 9, 9, 4},
        {255, 255, 255, 6}};
    for (const auto& [red, green, blue, index] : cases)
        EXPECT_EQ(FindColor1(red, green, blue, palette.data()), index) << red;
}

TEST_F(Pal8Test, TintsAndLightsComeFromTheirPlacesInTheFile)
{
    constexpr size_t lighting = 2 * 65536, tinting = lighting + 16 * 256;
    const uint8_t texel = Texture("chart")->Pixels[0];
    Bytes file(ColourTables::FileSize);
    std::iota(&file[tinting + 7 * texel], &file[tinting + 7 * texel + 7], 100);
    for (int level = 0; level < 16; ++level)
        file[lighting + 256 * level + texel] = level + 1;
    Write("ltables.dat", file);
    CurGfxDevice->LoadPalette(0, Bytes(768).data());

    const std::array<int, 4> tints[] = {{127, 127, 127, 100}, {0, 0, 128, 101},
                                        {0, 128, 0, 102},     {255, 127, 0, 104},
                                        {255, 128, 0, 106},   {128, 128, 128, texel}};
    for (const auto& [red, green, blue, index] : tints) {
        const Quad dot = Square(Texture("chart"), 0, 0, 0, 1);
        CurGfxDevice->SetConstColorVal(red, green, blue);
        CurGfxDevice->TmapZbufLEPolyNoDitherTintUnrotated(dot.data());
        EXPECT_EQ(IndexAt(0, 0), index) << red << " " << green << " " << blue;
    }
    const std::pair<float, int> lights[] = {{-50, 0},  {NAN, 0},  {16, 1},
                                            {239, 14}, {240, 15}, {1e30, 15}};
    for (const auto& [light, level] : lights) {
        CurGfxDevice->ClearScreen(0, 0, 0);
        const Polygon square(Square(Texture("chart"), 0, 0, 63, 1));
        CurGfxDevice->TMapFSZBufIndexedPoly(
            square.Listed.data(), square.Indices.data(), 4, {light, 0, 0}, 4);
        EXPECT_EQ(IndexAt(0, 0), level + 1) << light;
    }
}

TEST_F(Pal8Test, WrongFilesEndTheProgram)
{
    Bytes tables = ReadRequiredFile("ltables.dat");
    ASSERT_EQ(tables.size(), 399'104u);
    tables.pop_back();
    Write("ltables.dat", tables);
    const Bytes palette(768);
    CurGfxDevice->LoadPalette(1, palette.data());
    EXPECT_DEATH(CurGfxDevice->LoadPalette(0, palette.data()), "Cannot access file ltables.dat");

    Texture("chart")->PixelFileCode = PixelFile::Rgb565;
    CurGfxDevice->DisableZBuffer();
    EXPECT_DEATH(
        CurGfxDevice->TmapBlit(0, 9, 0, 9, Texture("chart")), "unrecognized texture format 4");
}

TEST_F(Pal8Test, APolygonWithAnUnusableCornerIsNotDrawn)
{
    const std::pair<float VertexT::*, float> faults[] = {
        {&VertexT::Z, 0},   {&VertexT::Z, -1},       {&VertexT::Z, INFINITY},
        {&VertexT::X, NAN}, {&VertexT::Y, INFINITY}, {&VertexT::U, NAN}};
    const Bytes empty = Screen();
    for (const auto& [field, value] : faults) {
        Quad corners = Square(Texture("chart"), 10, 10, 50, 100);
        corners[2].*field = value;
        for (const Operation operation : {DrawTested, DrawDouble, DrawFogged, DrawStrip, DrawLit})
            Draw(operation, corners);
    }
    EXPECT_TRUE(Screen() == empty);
}

// The sanitizers judge.
TEST_F(Pal8Test, NothingIsDrawnOutsideItsMemory)
{
    OpenSceneDevice(SceneDevices[0], DisplayRes::Res320x200);
    GfxDevice& device = *CurGfxDevice;
    std::mt19937 random(1);
    const auto number = [&]() -> float {
        constexpr float odd[] = {0, -1, 1e-40, 1e-9, 1e6, -1e6, 3e9, -3e38, NAN, INFINITY};
        return random() % 12 ? int(random() % 500) - 80 : odd[random() % std::size(odd)];
    };
    const auto place = [&] {
        return random() % 8 ? int(random() % 500) - 80 : random() % 2 ? INT_MAX : INT_MIN;
    };
    TextureMap* const targets[] = {
        nullptr, device.AllocateTexture(400, 300), device.AllocateTexture(3, 5)};
    const std::vector<uint16_t> pixels(40 * 40, 7);
    for (int round = 0; round < 400; ++round) {
        device.RenderToTexture(targets[round % 3], place(), round % 50 - 20);
        device.SetClippingRegion(-1000, -1000, 1000, 1000);
        TextureMap* texture =
            Texture(std::array{"wave", "mist", "glass", "light", "river"}[round % 5]);
        device.SetTextureMode(texture, DrawTextured, nullptr);
        std::vector<VertexT> corners(round == 0 ? 300 : round % 7);
        for (VertexT& corner : corners)
            corner = round == 0
                         ? VertexT{float(random() % 40), float(random() % 40), 1}
                         : VertexT{number(), number(), std::abs(number()), number(), number()};
        for (const Operation operation : operations)
            Draw(operation, corners);
        if (corners.size() >= 4)
            device.TmapZbufLEPolyNoDitherTintUnrotated(corners.data());

        const vec3 rise = {number(), number(), number()};
        const Bytes heights(300);
        const std::vector<float> uv(600, number());
        device.DrawDisplacementMesh(
            {0, 0, 1}, {3, 0, 0}, {0, 9, 0}, 0, heights.data(), uv.data(), 0, &rise,
            int(corners.size()), round % 4 + 2 * !round, number(), 0);

        round % 2 ? device.EnableZBuffer() : device.DisableZBuffer();
        device.TmapBlit(number(), number(), number(), number(), number(), texture, 0);
        device.ScaleTextureMapWithTransparency(
            texture, place(), place(), place(), place(), place());
        device.CopyTextureMapWithTransparency(texture, place(), place(), 0);
        device.CopyTMap(place(), place(), texture);
        device.ClearRegion(1, 2, 3, place(), place(), place(), place());
        device.ChromaBlit565(pixels.data(), place(), place(), 40, 40, 0);
        PixelNode dots[] = {{place(), place(), 9}, {319, 199, 9}};
        device.DrawPixels(dots, 2, round % 2 ? place() : 0, 0);
        device.CopyInvisibleRegionToVisible(round - 50, round - 50, 100, 100);
    }
    EXPECT_GT(GfxDevice::NPolys, 1000);
}

} // namespace
