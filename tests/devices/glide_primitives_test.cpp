#include "devices/glide/glide_binding.h"
#include "devices/glide_fixture.h"

#include <climits>
#include <numeric>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Polygon = std::vector<GrVertex>;

// Keeps what reaches two of the library's calls, in place of drawing it.
struct GlideVertexTest : GlideTest {
    static inline std::vector<Polygon> drawn;

    GlideVertexTest()
    {
        Open();
        drawn.clear();
        grDrawTriangle = [](auto... corners) { drawn.push_back({*corners...}); };
        grDrawPolygon = [](int n, const int*, const GrVertex* v) { drawn.emplace_back(v, v + n); };
    }
    ~GlideVertexTest() override { EXPECT_TRUE(GetProcAddresses()); }

    // Each corner by its x.
    static std::vector<std::vector<float>> Columns()
    {
        std::vector<std::vector<float>> polygons;
        for (const Polygon& polygon : drawn) {
            polygons.emplace_back();
            for (const GrVertex& vertex : polygon)
                polygons.back().push_back(vertex.X);
        }
        return polygons;
    }
};

constexpr uint16_t in_order[] = {0, 1, 2};
constexpr Vertex3D flat[] = {{0, 0, 1}, {8, 0, 1}, {0, 8, 1}};
constexpr VertexT textured[] = {{0, 0, 0.5, 10, 20}, {8, 0, 2, 0, 0}, {0, 8, 1, 0, 0}};

TEST_F(GlideVertexTest, ConstantColoursHaveKnownValues)
{
    GfxDevice& device = *CurGfxDevice;
    const IndexedTVertex quad[4] = {};
    const ScreenVertex point = {0, 0, 1, 0};
    const VertexTTF doubled[3] = {};
    const CompatibleVertex listed[3] = {};
    struct Case {
        uint32_t Mask;
        std::function<void()> Draw;
        uint32_t Colour;
    };
    const Case cases[] = {
        {0xFFFF00FF, [&] { device.FlatPoly(flat, 3, 1.9, 2, 259); }, 0x010003},
        {0xFFFF00FF, [&] { device.FlatTriangle(flat, 1.9, 2, 259); }, 0x010203},
        {NoTint, [&] { device.TmapZbufFSPoly(textured, 3, 0); }, 0xFFFFFFFF},
        {NoTint, [&] { device.TmapZbufFSPoly(textured, 3, 256); }, 0xFFFFFFFF},
        {NoTint, [&] { device.TmapZbufFSPoly(textured, 3, 255.9); }, 0xFFFFFFFF},
        {0x80FFFF00, [&] { device.TmapZbufFSPoly(textured, 3, 254.9); }, 0x80FEFE00},
        {NoTint, [&] { device.TmapZbufFSIndexedQuad(quad, &point, 300); }, 0xFFFFFFFF},
        {NoTint, [&] { device.TmapZbufFSIndexedQuad(quad, &point, 255.5); }, 0xFFFFFFFF},
        {NoTint, [&] { device.TmapZbufFSIndexedQuad(quad, &point, 254.5); }, 0xFFFEFEFE},
        {NoTint,
         [&] {
             device.TMapFSZBufIndexedPoly(listed, in_order, 3, {1, 2, 3}, 3);
         },
         0xFF010203},
        {0, [&] { device.GZBufTintedIndexedPolyList(listed, in_order, 3, 1, 3, 0x123); }, 0x123},
        {0, [&] { device.TmapZbufLETwoTexturesPolyConstantAlpha(doubled, 3, 0x80); }, 0x80FFFFFF},
    };
    for (const Case& known : cases) {
        device.SetConstColorVal(9, 9, 9);
        device.SetTintMask(known.Mask);
        const std::string call = "grConstantColorValue " + std::to_string(known.Colour);
        EXPECT_THAT(CallsOf(known.Draw, "grConstant"), ElementsAre(call)) << &known - cases;
        EXPECT_THAT(CallsOf(known.Draw, "grConstant"), IsEmpty()) << &known - cases;
    }
}

TEST_F(GlideVertexTest, OnlyMovingTexturesMoveTheirPlaces)
{
    UseControlFile("TEXTURE chart\nROTATE 16384\nSCROLL 16 0\nTEXTURE road\nMANUALSCROLL\n");
    platform::AdvanceClocks(platform::milliseconds(1001)); // a quarter turn, and 16 of 256 on
    const CompatibleVertex listed[3] = {{0, 0, 2, 0.5, 0, 0, 5, 10}};
    const std::tuple<const char*, float, float> cases[] = {
        {"chart", 36, 246}, {"wall", 10, 20}, {"road", 10, 20}};
    for (const auto& [name, s, t] : cases) {
        drawn.clear();
        CurGfxDevice->SetTextureMode(Texture(name), Solid, nullptr);
        CurGfxDevice->TmapZbufLEPoly(textured, 3);
        CurGfxDevice->TMapGZBufIndexedPolyList(listed, in_order, 3, 1, 3);
        ASSERT_EQ(drawn.size(), 2u);
        for (const Polygon& polygon : drawn)
            for (const GrUnitPlace& place : polygon[0].Units) {
                EXPECT_NEAR(place.Sow, s / 2, 0.05) << name;
                EXPECT_NEAR(place.Tow, t / 2, 0.05) << name;
                EXPECT_EQ(place.Oow, 0.5) << name;
            }
    }
}

TEST_F(GlideVertexTest, ColoursAndDepthsHaveKnownValues)
{
    const CompatibleVertex listed[3] = {{0, 0, 2, 0.5, 0x44332211, 0x00005500, 0, 0}};
    CurGfxDevice->SetTintMask(0xFF00FF00);
    CurGfxDevice->SetTextureMode(Texture("chart"), Solid, nullptr);
    CurGfxDevice->TMapCGZBufIndexedPolyList(listed, in_order, 3, 1, 3);
    CurGfxDevice->TMapCGZBufSpecularIndexedPolyList(listed, in_order, 3, 1, 3);
    CurGfxDevice->CGZBufTintedIndexedPolyList(listed, in_order, 3, 1, 3, 0);
    const auto argb = [](const GrVertex& v) { return std::array{v.A, v.R, v.G, v.B}; };
    EXPECT_THAT(argb(drawn[0][0]), ElementsAre(0x11, 0, 0x33, 0));
    EXPECT_THAT(argb(drawn[1][0]), ElementsAre(0x55, 0, 0x33, 0));
    EXPECT_THAT(argb(drawn[2][0]), ElementsAre(0x11, 0x22, 0x33, 0x44));

    CurGfxDevice->TMapLEZBufIndexedPolyList(listed, in_order, 3, 1, 3, -1.9995);
    EXPECT_FLOAT_EQ(drawn.back()[0].Oow, 1000);
    EXPECT_EQ(drawn.back()[0].Units[0].Oow, 0.5);

    CurGfxDevice->TmapZbufLEPolyBig(textured, 3);
    EXPECT_FLOAT_EQ(drawn.back()[0].Units[0].Oow, 0.225);
    EXPECT_FLOAT_EQ(drawn.back()[1].Units[0].Oow, 0.9);
    EXPECT_EQ(drawn.back()[1].Oow, 2);

    CurGfxDevice->TmapBlit(0, 1, 0, 1, 1, Texture("cloud"), false); // twice as wide as high
    EXPECT_EQ(drawn.back()[2].Units[0].Sow, 255.5);
    EXPECT_EQ(drawn.back()[2].Units[0].Tow, 127.5);
}

TEST_F(GlideVertexTest, StripsAndMeshesKeepOneWinding)
{
    CompatibleVertex corners[5] = {};
    for (int i = 0; i < 5; ++i)
        corners[i].Sx = i;
    uint16_t indices[] = {0, 1, 2, 2, 3, 4};
    CurGfxDevice->DrawZBufLEIndexedTriStrip(indices, 6, 5, corners);
    EXPECT_THAT(Columns(), ElementsAre(ElementsAre(0, 1, 2), ElementsAre(4, 3, 2)));

    // The first row lands at 370, 371 and 372, the second ten further.
    drawn.clear();
    const uint8_t heights[8] = {0, 0, 0, 9, 1, 1, 1, 9};
    const vec3 offsets[] = {{0, 0, 1}, {4, 0, 1}};
    const float uv[12] = {8, 6};
    CurGfxDevice->DrawDisplacementMesh(
        {100, 50, 1}, {2, 0, 0}, {16, 0, 0}, 4, heights, uv, 6, offsets, 3, 2, 320, 240);
    EXPECT_THAT(
        Columns(), ElementsAre(
                       ElementsAre(380, 371, 370), ElementsAre(381, 371, 380),
                       ElementsAre(381, 372, 371), ElementsAre(382, 372, 381)));
    EXPECT_EQ(drawn[0][2].Y, 265);
    EXPECT_EQ(drawn[0][2].Oow, 0.5);
    EXPECT_EQ(drawn[0][2].Units[1].Sow, 4);
}

TEST_F(GlideVertexTest, TooFewCornersDrawNothingAndManyAreAllDrawn)
{
    constexpr int many = 300;
    const std::vector<VertexT> far_off(many);
    const std::vector<uint8_t> heights(many);
    const std::vector<float> uv(2 * many);
    const auto mesh = [&](int columns, int rows) {
        const vec3 ahead = {0, 0, 1};
        CurGfxDevice->DrawDisplacementMesh(
            ahead, {}, {}, 0, heights.data(), uv.data(), 0, &ahead, columns, rows, 0, 0);
    };
    for (const int n : {-1, 0, 2}) {
        CurGfxDevice->TmapZbufLEPoly(textured, n);
        CurGfxDevice->TmapZbufLEPolyNoDitherTint(textured, n);
        CurGfxDevice->TMapLEZBufIndexedPolyList(nullptr, nullptr, n, 1, 0);
        CurGfxDevice->DrawZBufLEIndexedTriStrip(nullptr, n, 0, nullptr);
        mesh(n - 1, 2);
        mesh(2, n - 1);
    }
    CurGfxDevice->TmapZbufLEPolyBig(far_off.data(), 3);
    EXPECT_THAT(drawn, IsEmpty());

    CurGfxDevice->TmapZbufLEPoly(far_off.data(), many);
    EXPECT_THAT(drawn, ElementsAre(testing::SizeIs(many)));
    mesh(many, 2);
    EXPECT_EQ(drawn.size(), 1u + 2 * (many - 1));
}

using GlidePixelTest = GlideTest;

TEST_F(GlidePixelTest, TwoTexturesInFogLookTheSameInOnePassAndInTwo)
{
    const auto draw = [](const std::vector<uint32_t>& units) {
        OpenWithUnits(units);
        CurGfxDevice->SetFogColor(255, 255, 255);
        CurGfxDevice->FogOn();
        const VertexTTF corners[] = {
            {0, 0, 0.01, 0, 0, 0, 0, 0.5, 1, 0},
            {200, 0, 0.01, 255, 500, 0, 0, 0.5, 1, 60},
            {200, 200, 0.01, 255, 500, 255, 500, 1, 1, 255},
            {0, 200, 0.01, 0, 0, 255, 500, 1, 1, 30}};
        constexpr int mode = DrawTextured | DrawTwoTextures | DrawWritesDepth | DrawVertexFog;
        CurGfxDevice->SetTextureMode(Texture("chart"), mode, Texture("embers"));
        const size_t passes =
            CallsOf(
                [&] { CurGfxDevice->TmapZbufClearLETwoTexturesAlphaFogPoly(corners, 4); }, "grDraw")
                .size();
        return std::pair(passes, Screen());
    };
    const auto [one, in_one] = draw({Mega, Mega});
    EXPECT_EQ(one, 1u);
    EXPECT_EQ(ColourAt(199, 199), 0xF8FCF8u);

    // The smaller unit has room for one of the two at a time.
    for (const uint32_t memory : {Mega, 6000u}) {
        const auto [two, in_two] = draw({memory});
        EXPECT_EQ(two, 2u);
        int worst = 0;
        for (size_t i = 0; i < in_one.size(); ++i)
            worst = std::max(worst, std::abs(in_one[i] - in_two[i]));
        EXPECT_LE(worst, 8) << "one step of five bits";
    }
}

TEST_F(GlidePixelTest, GlyphsCountTexelsWhateverTheTexturesShape)
{
    Open();
    UseBluePalette();
    for (const auto& [width, height] : {std::pair(16, 16), {32, 8}, {8, 32}}) {
        const std::string name = "glyph" + std::to_string(width);
        WriteTexture(name, {.Width = width, .Height = height});
        Bytes texels(width * height);
        texels[5 * width + 3] = 9;
        Own(name)->ReplaceTexture(texels.data());

        CurGfxDevice->SetTextureMode(Own(name), DrawGlyphs, nullptr);
        const VertexT corners[] = {
            {0, 0, 1, 0, 0}, {64, 0, 1, 8, 0}, {64, 64, 1, 8, 8}, {0, 64, 1, 0, 8}};
        CurGfxDevice->TmapZbufLEPolyNoDitherTint(corners, 4);
        EXPECT_EQ(ColourAt(26, 42), 8u * 9) << name;
    }
}

TEST_F(GlidePixelTest, FogGrowsWithTheDepth)
{
    Open();
    CurGfxDevice->SetFogColor(0, 0, 255);
    CurGfxDevice->SetFogValue(1);
    CurGfxDevice->FogOn();
    CurGfxDevice->SetTextureMode(nullptr, DrawWritesDepth, nullptr);
    for (const float depth : {1.f, 64.f, 90.f, 200.f, 60000.f}) {
        const Vertex3D corners[] = {{0, 0, 1 / depth}, {8, 0, 1 / depth}, {0, 8, 1 / depth}};
        CurGfxDevice->FlatPolyZBuf(corners, 3, 0, 0, 0);
        EXPECT_NEAR(ColourAt(1, 1) + 4, 255 * (1 - std::exp(-depth / 100)), 6) << depth;
    }
}

TEST_F(GlidePixelTest, BlitsAndPixelsAreKeyedTintedAndCut)
{
    Open();
    constexpr uint16_t key = 0x1234, white = 0xFFFF;
    const uint16_t pixels[] = {white, key, white, key, white, white};
    CurGfxDevice->ChromaBlit565Tinted(pixels, 0, 0, 3, 2, 0xF800, key);
    CurGfxDevice->ChromaBlit565(pixels, 638, 479, 3, 2, key);
    PixelNode dots[] = {{5, 10, white}, {4096 + 6, 20, white}, {639, 100, white}, {9, -1, white}};
    CurGfxDevice->DrawPixels(dots, 4, 0, 0);
    const std::tuple<int, int, uint32_t> known[] = {
        {0, 0, 0xF80000},     {1, 0, 0},     {2, 0, 0xF80000},  {0, 1, 0},  {2, 1, 0xF80000},
        {638, 479, 0xF8FCF8}, {639, 479, 0}, {4, 11, 0xF8FCF8}, {6, 10, 0}, {7, 21, 0xF8FCF8},
        {0, 101, 0},          {8, 0, 0}};
    for (const auto& [x, y, colour] : known)
        EXPECT_EQ(ColourAt(x, y), colour) << x << ", " << y;

    const Bytes before = Screen();
    TheBoard.Profile.Failures = {{.Call = "grLfbLock", .Result = 1, .Times = 3}};
    CurGfxDevice->ChromaBlit565(pixels, 50, 50, 3, 2, key);
    CurGfxDevice->DrawPixels(dots, 1, 50, 50);
    EXPECT_TRUE(Screen() == Bytes(before.size()));
    EXPECT_TRUE(Screen() == before);
}

TEST_F(GlidePixelTest, NothingOffThePageIsTouched)
{
    Open(DisplayRes::Res320x240);
    const std::vector<uint16_t> pixels(16 * 16, 0xFFFF);
    for (const int x : {INT_MIN, -8, 312, 4000, INT_MAX})
        for (const int y : {INT_MIN, -8, 232, INT_MAX}) {
            CurGfxDevice->ChromaBlit565Tinted(pixels.data(), x, y, 16, 16, 0xFF, 0);
            PixelNode dot = {x, y, 1};
            CurGfxDevice->DrawPixels(&dot, 1, x, 7);
            CurGfxDevice->ClearRegion(1, 2, 3, x, y, 10, 10);
        }
    for (const float odd : {-1e30f, -500.f, 0.f, 1e6f, 1e30f, INFINITY, NAN}) {
        CurGfxDevice->TmapBlit(odd, 10, 5, odd, 1, Texture("badge"), false);
        for (float VertexT::*field : {&VertexT::X, &VertexT::Y, &VertexT::Z, &VertexT::U}) {
            VertexT corners[] = {{0, 0, 1, 0, 0}, {30, 0, 1, 255, 0}, {0, 30, 1, 0, 255}};
            corners[1].*field = odd;
            CurGfxDevice->SetTextureMode(Texture("chart"), Solid, nullptr);
            CurGfxDevice->TmapZbufLEPoly(corners, 3);
        }
    }
    EXPECT_EQ(ColourAt(160, 120), 0u);
}

} // namespace
