#include "devices/d3d_fixture.h"
#include "gfx/windowed_display.h"

#include <climits>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

void SetMode(const char* texture, int mode, const char* second = nullptr)
{
    const auto find = [](const char* name) { return name ? SceneTest::Texture(name) : nullptr; };
    CurGfxDevice->SetTextureMode(find(texture), mode, find(second));
}

TEST_F(D3DTest, TheSameModeAgainAddsOnlyTheHandle)
{
    Open();
    const auto again = [](const char* texture, int mode) {
        SetMode(texture, mode);
        return CallsOf([&] { SetMode(texture, mode | DrawSmallLevelsOnly); });
    };
    const auto handle = [](uint32_t number) { return State(D3DRENDERSTATE_TEXTUREHANDLE, number); };
    EXPECT_THAT(again(nullptr, 0x60), ElementsAre(handle(0)));
    EXPECT_THAT(again("chart", 0xE0), ElementsAre("Texture.GetHandle", handle(2)));
    EXPECT_THAT(again("flag0", 0xC0), ElementsAre(handle(3))); // its clock has not moved

    EXPECT_DEATH(SetMode(nullptr, 0x80), "no texture map specified for mode=80");
    EXPECT_DEATH(SetMode("chart", 0x284), "2-texture mode called with no second map!");
    EXPECT_DEATH(SetMode("chart", 0xC0, "chart"), "2 textures passed for 1");
}

TEST_F(D3DTest, ModesSetTheirStatesInOrder)
{
    const Calls with_depth = {
        State(D3DRENDERSTATE_ZENABLE, 1), State(D3DRENDERSTATE_ZWRITEENABLE, 1),
        State(D3DRENDERSTATE_ZFUNC, D3DCMP_LESSEQUAL)};
    const auto then_depth = [&](Calls calls) {
        calls.insert(calls.end(), with_depth.begin(), with_depth.end());
        return calls;
    };
    const std::string modulate = State(D3DRENDERSTATE_TEXTUREMAPBLEND, D3DTBLEND_MODULATE);
    const std::string clamp = State(D3DRENDERSTATE_TEXTUREADDRESS, D3DTADDRESS_CLAMP);
    struct Case {
        const char* Texture; // that was drawn with before
        int Mode;
        Calls Made;
    };
    const Case cases[] = {
        {"chart", 0xE0, then_depth({modulate, State(D3DRENDERSTATE_SHADEMODE, D3DSHADE_GOURAUD)})},
        {"badge", 0xD0, with_depth},
        {"chart", 0x18C0, then_depth({modulate})},
        {"chart", 0x100C0 | DrawVertexFog, // it has no row
         then_depth({State(D3DRENDERSTATE_CULLMODE, D3DCULL_CW)})},
        {"badge",
         0x180,
         {clamp, clamp, State(D3DRENDERSTATE_TEXTUREMAPBLEND, D3DTBLEND_MODULATEALPHA),
          State(D3DRENDERSTATE_ZFUNC, D3DCMP_ALWAYS), State(D3DRENDERSTATE_ZENABLE, 0),
          State(D3DRENDERSTATE_ZWRITEENABLE, 0)}},
    };
    for (const auto& [texture, mode, made] : cases) {
        Open(DisplayFormat::Rgb565, DisplayRes::Res512x384);
        SetMode(texture, Solid);
        const Calls calls = CallsOf([&] { SetMode(texture, mode); }, "Device");
        EXPECT_EQ(Calls(calls.begin() + 1, calls.end()), made) << mode; // after the handle
    }
    EXPECT_THAT(
        CallsOf([] { SetMode("chart", DrawGlyphs), SetMode("chart", Solid); }),
        testing::Contains(State(D3DRENDERSTATE_DITHERENABLE, 1)));
}

TEST_F(D3DTest, ATransparentTextureStaysSoAfterAModeWithTwo)
{
    Open(DisplayFormat::Rgb32);
    const auto corner_of_badge = [] {
        CurGfxDevice->ClearScreen(0, 0, 248);
        SetMode("badge", Solid);
        CurGfxDevice->TmapZbufLEPoly(Square, 4);
        return ColourAt(0, 0);
    };
    EXPECT_EQ(corner_of_badge(), 0x0000F8u);
    SetMode("flag0", Solid); // from its clock on, the current frame counts as chosen
    SetMode("chart", Solid);
    SetMode("badge", 0x284, "chart");
    EXPECT_EQ(corner_of_badge(), 0x0000F8u);
}

TEST_F(D3DTest, FogIsSetOnceAndEnabledOnlyAfterAModeWithout)
{
    Open();
    GfxDevice& device = *CurGfxDevice;
    EXPECT_THAT(CallsOf([&] { device.FogOff(), device.SetFogColor(0, 256.9f, NAN); }), IsEmpty());
    EXPECT_THAT(
        CallsOf([&] { device.FogOn(), device.FogOn(); }),
        ElementsAre(State(D3DRENDERSTATE_FOGTABLEMODE, D3DFOG_LINEAR)));

    const std::string enabling = "Device.SetRenderState 9 ";
    EXPECT_THAT(CallsOf([] { SetMode("chart", Solid); }, enabling), IsEmpty());
    EXPECT_THAT(
        CallsOf([] { SetMode("chart", DrawBlit), SetMode("chart", Solid); }, enabling),
        ElementsAre(State(D3DRENDERSTATE_FOGENABLE, 0), State(D3DRENDERSTATE_FOGENABLE, 1)));
    EXPECT_THAT(
        CallsOf([&] { device.FogOff(); }),
        ElementsAre(FogOfLight(D3DFOG_NONE), State(D3DRENDERSTATE_FOGTABLEMODE, D3DFOG_NONE)));
}

TEST_F(D3DTest, ColoursAreRoundedAndTinted)
{
    Open(DisplayFormat::Rgb32);
    const Vertex3D triangle[] = {{0, 0, 1}, {9, 0, 1}, {0, 9, 1}};
    SetMode("badge", Solid); // whose alpha test would stop a colour with an alpha of 0
    SetMode(nullptr, 0);
    CurGfxDevice->FlatPolyZBufClear(triangle, 3, 300, 600, 2.5);
    EXPECT_EQ(ColourAt(0, 0), 0xFF5802u);

    EXPECT_EQ(CurGfxDevice->SetTintMask(0x0F00FF), 0xFFFFFFFF);
    CurGfxDevice->FlatPoly(triangle, 3, -1, 255, 1e30f);
    EXPECT_EQ(ColourAt(0, 0), 0x0F0000u);

    // It has become the constant colour.
    CurGfxDevice->ClearScreen(0, 0, 0);
    CurGfxDevice->TmapZbufLEPolyNoDitherTint(Square, 4);
    EXPECT_EQ(ColourAt(15, 15), 0x0F0000u);
    EXPECT_EQ(ColourAt(16, 15), 0u);
}

// The edge between the fan's two triangles runs from its start through the middle of the screen,
// which therefore has the fog of that corner and of the opposite one.
TEST_F(D3DTest, TheSkyStartsAtAnUpperCornerOfTheScreen)
{
    TheBoard.Profile.HasTableFog = false;
    Open(DisplayFormat::Rgb32, DisplayRes::Res512x384);
    CurGfxDevice->SetFogColor(0, 0, 0);
    CurGfxDevice->FogOn();
    SetMode("chart", DrawBlit);
    SetMode("chart", 0x684, "chart");

    struct Case {
        float Left, Top;
        int First, Start; // counted clockwise from the upper left
    };
    for (const auto [left, top, first, start] :
         {Case{0, 0, 3, 0}, {1, 0, 0, 1}, {0, 1, 3, 3}, {0, 1, 2, 2}}) {
        std::vector<VertexTTF> sky = {{left, top}, {512, top}, {512, 384}, {left, 384}};
        for (VertexTTF& corner : sky)
            corner.W0 = 1;
        sky[start].Fog = sky[(start + 2) % 4].Fog = 255;
        std::ranges::rotate(sky, sky.begin() + first);
        CurGfxDevice->ClearScreen(255, 0, 0);
        CurGfxDevice->TmapZbufClearLETwoTexturesAlphaFogPoly(sky.data(), 4);
        EXPECT_LT(ColourAt(256, 192) >> 16, 8u) << left << " " << top << " " << first;
    }
}

TEST_F(D3DTest, ListsMakeOneCallForAllTrianglesAndNoneForNothing)
{
    Open();
    SetMode("chart", Solid);
    CompatibleVertex corners[2] = {};
    const uint16_t indices[40] = {};
    const auto calls = [&](int sides, int polygons) {
        return CallsOf(
            [&] { CurGfxDevice->TMapGZBufIndexedPolyList(corners, indices, sides, polygons, 1); });
    };
    EXPECT_THAT(calls(3, 10), ElementsAre("Device.DrawIndexedPrimitive 1 1 30 12"));
    EXPECT_EQ(calls(4, 10), Calls(10, "Device.DrawIndexedPrimitive 3 1 4 12"));
    EXPECT_THAT(calls(3, 0), IsEmpty());
    EXPECT_THAT(calls(2, 5), IsEmpty());
    EXPECT_THAT(CallsOf([] { CurGfxDevice->TmapZbufLEPoly(Square, 2); }), IsEmpty());

    // A strip scrolls again at each call.
    platform::AdvanceClocks(platform::seconds(1));
    SetMode("sliding", Solid);
    corners[0].Sz = 2;
    for (int call = 0; call < 2; ++call)
        CurGfxDevice->TmapZbufClearLEStrip(corners, 2);
    EXPECT_FLOAT_EQ(corners[0].Tu, 0.5);
    EXPECT_EQ(corners[0].Sz, 1);
}

TEST_F(D3DTest, PixelsAreConvertedForTheScreen)
{
    struct Case {
        SurfaceFormat HighColour;
        DisplayFormat Format;
        uint32_t Cyan;
        int FirstColumnOfDot;
    };
    const Case cases[] = {
        {SurfaceFormat::Rgb565, DisplayFormat::Any16, 0x00FCF8, 4},
        {SurfaceFormat::Rgb555, DisplayFormat::Any16, 0x00F8F8, 4},
        {SurfaceFormat::Rgb565, DisplayFormat::Rgb32, 0x00FCF8, 5},
        {SurfaceFormat::Rgb565, DisplayFormat::Rgb24, 0, 5},
    };
    for (const auto& [high_colour, format, cyan, column] : cases) {
        TheBoard.Profile.HighColour = high_colour;
        Open(format, DisplayRes::Res512x384);
        CurGfxDevice->ClearScreen(0, 0, 0);
        const uint16_t key = 0x1234, picture[] = {0x07FF, key, key, key, key, 0x07FF};
        CurGfxDevice->ChromaBlit565(picture, -1, 0, 3, 2, key);
        CurGfxDevice->DrawPixel(5, 4, 0x07FF);
        PixelNode node = {3, 2, 0x07FF};
        CurGfxDevice->DrawPixels(&node, 1, 2, 4);

        Bytes expected(512 * 384 * 3);
        const auto paint = [&](int x, int y) {
            std::ranges::copy(Format888::Unpack(cyan), &expected[3 * (y * 512 + x)]);
        };
        paint(1, 1);
        for (int i = 0; i < 8; ++i)
            paint(column + i % 2, 4 + i / 2);
        EXPECT_TRUE(Screen() == expected) << int(format);
    }
    EXPECT_THAT(CallsOf([] { CurGfxDevice->ChromaBlit565(nullptr, 0, 0, 1, 1, 0); }), IsEmpty());
}

TEST_F(D3DTest, TheWindowShowsThePageOrItsDepths)
{
    for (const DisplayFormat format :
         {DisplayFormat::Any16, DisplayFormat::Rgb24, DisplayFormat::Rgb32}) {
        const auto shown = [&] {
            Open(format, DisplayRes::Res512x384);
            SetMode(nullptr, DrawTestsDepth);
            constexpr float z = 1 / 1344.f; // 10.5 steps of green
            const Vertex3D triangle[] = {{0, 0, z}, {9, 0, z}, {0, 9, z}};
            CurGfxDevice->FlatTriangleZbuf(triangle, 248, 0, 8);
            CurGfxDevice->PageSwap();
            return CapturePixels(InvisibleBM, 1, 1)->RGBData;
        };
        EXPECT_THAT(shown(), ElementsAre(248, 0, 8));
        ShowZValues = true;
        EXPECT_THAT(shown(), ElementsAre(0, 40, 0));
        ShowZValues = false;
    }
}

// The sanitizers judge this one.
TEST_F(D3DTest, NothingIsDrawnOffThePage)
{
    Open(DisplayFormat::Rgb565, DisplayRes::Res512x384);
    GfxDevice& device = *CurGfxDevice;
    const std::vector<uint16_t> picture(20 * 20, 1);
    for (const int x : {INT_MIN, -10, 511, INT_MAX})
        for (const int y : {INT_MIN, -1, 383, INT_MAX}) {
            device.ChromaBlit565(picture.data(), x, y, 20, 20, 0);
            device.DrawPixel(x, y, 1);
            PixelNode node = {x, y, 1};
            device.DrawPixels(&node, 1, x, y);
            device.ClearRegion(1, 2, 3, x, y, y, x);
            device.TmapBlit(x, 500, y, 370, Texture("chart"));
        }

    SetMode("turning", Solid);
    for (const float odd : {NAN, INFINITY, -1e38f, 1e-38f, 0.f})
        for (float VertexT::*field : {&VertexT::X, &VertexT::Y, &VertexT::Z, &VertexT::U}) {
            std::array corners = std::to_array(Square);
            corners[2].*field = odd;
            device.TmapZbufLEPoly(corners.data(), 4);
            device.TmapZbufFSPoly(corners.data(), 4, odd);
        }

    const std::vector<VertexT> many(1000, Square[0]);
    device.TmapLEPoly(many.data(), int(many.size()));
    const std::vector<uint8_t> heights(300);
    const std::vector<float> uv(600);
    const vec3 level = {0, 0, 0};
    for (const auto& [columns, rows] : {std::pair{300, 3}, {2, 600}, {1, 5}, {5, 1}, {-1, -1}})
        device.DrawDisplacementMesh(
            {-9, -9, 0.5}, {1, 0, 0}, {0, 1, 0}, 0, heights.data(), uv.data(), 0, &level, columns,
            rows, 0, 0);
}

} // namespace
