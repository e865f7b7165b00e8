#include "devices/d3d_fixture.h"

namespace {

using testing::Contains;
using testing::ElementsAre;

bool OpenMode(int res, int format = 1, uint32_t flags = 0)
{
    return InitDisplay(
        DisplayDevice::Direct3D, DisplayRes(res), DisplayFormat(format), nullptr, flags);
}

TEST_F(D3DTest, TheConstructionMakesTheStoredCalls)
{
    std::string record;
    for (const std::string& call : CallsOf([] { OpenMode(5); }))
        record += call + "\n";
    const std::string stored = TestsFolder + "/devices/stored/construction_direct3d.txt";
    if (std::getenv("RENEW_PICTURES"))
        std::ofstream(stored) << record;
    EXPECT_EQ(record, folder.Read(stored));
}

TEST_F(D3DTest, WithoutMemoryItTriesLowerResolutions)
{
    TheBoard.Profile.VideoMemory = ScreenMemory - 1; // the z-buffer doesn't fit
    ASSERT_TRUE(OpenMode(6));
    EXPECT_EQ(GfxDevice::Height, 400);
    EXPECT_EQ(TheBoard.UsedVideoMemory, ScreenMemory * 400 / 480);

    PlanFailure(screen_creation, E_OUTOFMEMORY);
    ASSERT_TRUE(OpenMode(4));
    EXPECT_EQ(GfxDevice::Width, 512);
    EXPECT_FALSE(OpenMode(0));
    EXPECT_EQ(TheBoard.LivingObjects, 0);
}

TEST_F(D3DTest, ADeepScreenMayGetADeepZBuffer)
{
    PlanFailure(z_buffer_creation, DDERR_INVALIDPARAMS);
    Open(DisplayFormat::Rgb32);
    EXPECT_EQ(TheBoard.UsedVideoMemory, 2 * ScreenMemory);
    PrepareChart()(0);
    const Bytes chart = Screen();
    Open(DisplayFormat::Rgb32);
    PrepareChart()(0);
    EXPECT_TRUE(Screen() == chart);
}

TEST_F(D3DTest, TheBoardDecidesFilterAndFog)
{
    const std::string table_fog = State(D3DRENDERSTATE_FOGTABLEMODE, D3DFOG_LINEAR);
    const std::string vertex_fog = FogOfLight(D3DFOG_LINEAR);
    const size_t enough = ScreenMemory + (2560 << 10);
    struct Case {
        BoardProfile Board;
        uint32_t Filter;
        Calls Fog;
        size_t Levels; // that are uploaded of a picture of 64 x 64
        uint32_t Flags = 0;
    };
    const Case cases[] = {
        {{.VideoMemory = enough}, D3DFILTER_MIPLINEAR, {table_fog}, 7},
        {{.VideoMemory = enough - 1}, D3DFILTER_LINEAR, {table_fog}, 1},
        {{.HasTableFog = false, .HasLinearLevelFilter = false},
         D3DFILTER_MIPNEAREST,
         {vertex_fog},
         7},
        {{.HasLinearFilter = false, .HasNearestLevelFilter = false, .HasLinearLevelFilter = false},
         D3DFILTER_NEAREST,
         {table_fog},
         7},
        {{.TakesSquareTexturesOnly = true}, D3DFILTER_LINEAR, {}, 7, D3DHardware::NoFogFlag},
        {{.HasVertexFog = false, .Failures = {{texture_creation, uint32_t(DDERR_NOMIPMAPS)}}},
         D3DFILTER_LINEAR,
         {vertex_fog},
         1},
        {{.Failures = {{"Surface.Lock", uint32_t(E_NOTIMPL)}}}, D3DFILTER_LINEAR, {vertex_fog}, 1},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(&row - cases);
        TheBoard.Profile = row.Board;
        EXPECT_THAT(
            CallsOf([&] { OpenMode(5, 1, row.Flags); }),
            Contains(State(D3DRENDERSTATE_TEXTUREMIN, row.Filter)));
        EXPECT_EQ(CallsOf([] { CurGfxDevice->FogOn(); }), row.Fog);
        EXPECT_EQ(CallsOf([] { Texture("chart"); }, "Surface.Blt").size(), row.Levels);
    }
}

TEST_F(D3DTest, ModesThatCannotBeHadGiveTheirMessages)
{
    EXPECT_DEATH(OpenMode(2), "Unsupported display res");
    EXPECT_DEATH(OpenMode(1), "couldn't init any d3d screen!!!");
    EXPECT_DEATH(OpenMode(5, 4), "Unknown GFXPixel Format");
    EXPECT_DEATH(OpenMode(5, 0), "Unknown screen format");
    const std::pair<BoardProfile, const char*> cases[] = {
        {{.Modes = {{640, 480, 32}}}, "isn't availible .width 640 height 480 bits per pixel 16"},
        {{.Modes = std::vector<BoardMode>(201, {640, 480, 16})}, "inc MAX_DISPLAY_MODES!!!"},
        {{.VideoMemory = 1 << 20}, "Unsupported display res"},
        {{.TextureFormats = {SurfaceFormat::Palette8}}, "NO HIGH COLOR FORMATS SUPPORTED"},
    };
    for (const auto& [profile, message] : cases) {
        TheBoard.Profile = profile;
        EXPECT_DEATH(Open(), message);
    }
}

TEST_F(D3DTest, EachKindOfFailureGivesItsMessage)
{
    const auto use = [] {
        Open(DisplayFormat::Rgb32);
        CurGfxDevice->SetTextureMode(Texture("chart"), Solid, nullptr);
        CurGfxDevice->DrawPixel(0, 0, 0);
        CurGfxDevice->PageSwap();
        CleanupDisplay();
    };
    struct Case {
        std::string Call;
        int Nth;
        const char* Message;
    };
    const Case cases[] = {
        {"DirectDrawCreate", 1, "could not create primary direct draw device"},
        {"DirectDraw2.SetCooperativeLevel", 1, "co-op level exclusive mode 80000011 17"},
        {"DirectDraw2.SetDisplayMode", 1, "80000011  17-> width: 640   height: 480   bits_pp: 32"},
        {screen_creation, 1, "Init failed line 9   640 x 480 x 32 Z: 16 .code = 80000011  17."},
        {z_buffer_creation, 1, "Init failed line 11   640 x 480 x 32 Z: 32"},
        {"DirectDraw2.CreatePalette", 3, "create palette in LoadPalette failed 2 80000011 17"},
        {"Device.AddViewport", 1,
         "D3D failure in AddViewport.lpViewport2. .-2147483631. .80000011"},
        {"Device.SetRenderState", 1, "in SetRenderState.D3DRENDERSTATE_TEXTUREHANDLE,NULL. "},
        {"Device.SetLightState", 1,
         "in SetLightState.D3DLIGHTSTATE_FOGSTART,FLOAT_INT.vfogstart.. "},
        {State(D3DRENDERSTATE_SHADEMODE, D3DSHADE_FLAT), 1, "D3DRENDERSTATE_SHADEMODE,shademode"},
        {State(D3DRENDERSTATE_TEXTUREADDRESS, D3DTADDRESS_WRAP), 2,
         "TEXTUREADDRESS, is_wrapped.D3DTADDRESS_WRAP:D3DTADDRESS_CLAMP. "},
        {"Viewport.Clear", 1, "zbuf clear in clearregion failed 80000011 17"},
        {texture_creation, 1, "FAIL 80000011 17"},
        {texture_creation, 2, "couldn't create dest texture surface:SCENE.CHART.TGA! 80000011 17"},
        {"Surface.Blt", 1, "PAL8 failed to blit victims surface from main mem to hardware mem 8"},
        {"Texture.GetHandle", 1, "gettexturehandle failed 80000011 17"},
        {"Surface.Lock", 2, "DrawPixels1 Lock failed 80000011 17"},
        {"Surface.Unlock", 2, "unlock back buf failed in DrawPixels1"},
        {"Surface.Flip", 1, "Flip failed. 80000011 17"},
        {"DirectDraw2.Release", 1, "failed to release directdraw"},
    };
    for (const auto& [call, nth, message] : cases) {
        TheBoard.Profile.Failures = {{call, 0x80000011, nth, 2}};
        EXPECT_DEATH(use(), message);
    }
}

TEST_F(D3DTest, ClearingIsCutAndChangesTheMaterialOnlyWithTheColour)
{
    Open();
    const auto clear = [] { CurGfxDevice->ClearRegion(8, 16, 24, -5, 2, 700, 500); };
    EXPECT_EQ(CallsOf(clear).size(), 4u);
    EXPECT_EQ(ColourAt(639, 479), 0x081018u);
    EXPECT_EQ(ColourAt(0, 1), 0u);

    PlanFailure("Viewport.Clear", DDERR_INVALIDPARAMS);
    EXPECT_THAT(
        CallsOf(clear), ElementsAre(
                            "Viewport.Clear 3 -5 2 640 480", "Viewport.Clear 2 -5 2 640 480",
                            "Viewport.Clear 1 -5 2 640 480"));
}

} // namespace
