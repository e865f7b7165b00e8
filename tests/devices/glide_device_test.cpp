#include "base/fail.h"
#include "base/process.h"
#include "devices/glide/glide_binding.h"
#include "devices/glide_fixture.h"
#include "gfx/windowed_display.h"

#include <thread>

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(GlideTest, TheConstructionMakesTheseCalls)
{
    EXPECT_THAT(
        CallsOf([] { Open(); }), testing::ElementsAreArray({
                                     "grGlideInit",
                                     "grSstQueryHardware",
                                     "grSstSelect 0",
                                     "grGlideShamelessPlug 0",
                                     "grSstWinOpen 7 0 0 0 2 1",
                                     "grTexMinAddress 0",
                                     "grTexMaxAddress 0",
                                     "grTexMinAddress 1",
                                     "grTexMaxAddress 1",
                                     "grTexFilterMode 0 1 1",
                                     "grTexMipMapMode 0 1 0",
                                     "grTexClampMode 0 0 0",
                                     "grTexFilterMode 1 1 1",
                                     "grTexMipMapMode 1 1 0",
                                     "grTexClampMode 1 0 0",
                                     "grDepthBufferMode 2",
                                     "grDepthBufferFunction 1",
                                     "grDepthMask 1",
                                     "guColorCombineFunction 1",
                                     "grTexCombineFunction 0 1",
                                     "grAlphaCombine 3 8 0 1 0",
                                     "grAlphaCombine 3 8 0 1 0",
                                     "grAlphaTestReferenceValue 0",
                                     "grColorCombine 3 8 1 1 0",
                                     "grColorCombine 3 8 1 1 0",
                                     "grAlphaBlendFunction 4 0 4 0",
                                     "grAlphaBlendFunction 4 0 4 0",
                                     "grRenderBuffer 1",
                                     "grGammaCorrectionValue 1.2",
                                 }));

    EXPECT_THAT(
        CallsOf([] { Open(DisplayRes::Res320x200); }),
        testing::IsSupersetOf({"grGlideShutdown", "grSstWinOpen 7 0 0 0 2 1"}));
    EXPECT_EQ(Screen().size(), 320u * 200 * 3);
    EXPECT_EQ(InvisibleBM.Extent.Width, 640);
}

TEST_F(GlideTest, EachFailureGivesItsMessage)
{
    const auto failing = [](const char* call) {
        return [=](BoardProfile& board) { board.Failures = {{call, 1}}; };
    };
    const std::pair<std::function<void(BoardProfile&)>, const char*> cases[] = {
        {[](auto& board) { board.HasLibrary = false; }, "Can't open glide2x.dll"},
        {[](auto& board) { board.MissingEntryPoint = "_guTexSource@4"; }, "Can't open glide2x.dll"},
        {failing("grSstQueryHardware"), "Failed to detect graphics hardware"},
        {[](auto& board) { board.TextureUnits = {}; }, "No Texture Units detected on 3dfx card"},
        {failing("grSstWinOpen"), "Hardware init failed. 3dfx not present\\?"},
    };
    for (const auto& [spoil, message] : cases) {
        TheBoard = {};
        spoil(TheBoard.Profile);
        EXPECT_DEATH(Open(), message);
    }
    TheBoard = {};
    EXPECT_DEATH(Open(DisplayRes::Res320x400), "bad glide resolution");
    EXPECT_DEATH(Open(DisplayRes::Res1024x768), "bad glide resolution");

    OpenWithUnits({1000});
    const uint8_t texels[64] = {};
    const GrTexInfo info = {5, 5, SquareAspect, GrTexelFormat::Palette8, texels};
    EXPECT_DEATH(grTexDownloadMipMap(0, 944, GrLevels::EvenAndOdd, &info), "pass the end");
    EXPECT_DEATH(grSplash(), "that it doesn't have");
}

TEST_F(GlideTest, OnlyChangesReachTheBoard)
{
    Open();
    GfxDevice& device = *CurGfxDevice;
    EXPECT_THAT(
        CallsOf([&] { device.FogOff(), device.SetConstColorVal(255, 255, 255); }), IsEmpty());
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { device.SetConstColorVal(1, 2, 3); }, "grConstantColorValue 4278256131"},
        {[&] { device.SetFogColor(0, 0, 0); }, "grFogColorValue 0"},
        {[&] { device.FogOn(); }, "grFogMode 2"},
        {[&] { device.FogOff(); }, "grFogMode 0"},
    };
    for (const auto& [set, call] : cases) {
        EXPECT_THAT(CallsOf(set), ElementsAre(call));
        EXPECT_THAT(CallsOf(set), IsEmpty());
    }
    EXPECT_THAT(CallsOf([&] { device.SetFogValue(250); }), Contains("guFogGenerateExp 1"));

    TheBoard.Profile.ChipRevision = 0x1001;
    ASSERT_TRUE(InitDisplay(
        DisplayDevice::Glide, DisplayRes::Res320x240, {}, nullptr, GlideDevice::NeverFogs));
    EXPECT_THAT(CallsOf([] { CurGfxDevice->FogOn(); }), IsEmpty());
    EXPECT_THAT(
        CallsOf([] { CurGfxDevice->SetTextureMode(nullptr, 0, nullptr); }, "grSst"), IsEmpty());
}

TEST_F(GlideTest, ModesMakeTheseCalls)
{
    UseControlFile("TEXTURE road\nUNLIT\nNOTWRAP\nTEXTURE wall\nTINT 255 0 0 255\nMODULATE\n"
                   "TEXTURE badge\nALTALPHA\n");
    struct Case {
        int Mode;
        const char* Texture;
        Calls Made;
    };
    const Case cases[] = {
        {0x4040, nullptr, {"grColorCombine 1 0 1 2 0"}},
        {0x10004, nullptr, {"grColorCombine 1 0 1 2 0", "grCullMode 2", "grDepthBufferFunction 7"}},
        {0x20020,
         nullptr,
         {"grColorCombine 1 0 0 2 0", "grCullMode 1", "grDepthMask 0", "grDepthBufferMode 0"}},
        {0x860, nullptr, {"grColorCombine 3 3 0 2 0"}},
        {0x8860, nullptr, {"grColorCombine 3 1 0 2 0"}},
        {0x4C0, "chart", {"grFogMode 1"}}, // it has no row
        {0x18C0, "chart", {"grColorCombine 3 1 1 1 0", "grDitherMode 0"}},
        {0x800E0, "chart", {"grColorCombine 3 3 1 1 0"}},
        {0xE0, "road", {"grTexClampMode 0 0 1", "grColorCombine 3 1 1 1 0"}},
        {0xE0, "wall", {"grConstantColorValue 4278190335", "grColorCombine 3 1 0 1 0"}},
        {0xC8,
         "wall",
         {"grConstantColorValue 4278190335", "grAlphaBlendFunction 2 2 4 4",
          "grColorCombine 3 1 1 1 0"}},
        {0x80E0, "chart", {"grColorCombine 3 1 0 1 0"}},
        {0x880E0, "chart", {"grColorCombine 5 1 0 1 0"}},
        {0xD0,
         "badge",
         {"grAlphaTestFunction 4", "grAlphaBlendFunction 4 5 4 0", "grColorCombine 3 1 1 1 0"}},
        {0x20C0,
         "chart",
         {"grAlphaCombine 3 1 0 1 0", "grAlphaBlendFunction 1 5 4 0", "grColorCombine 3 1 1 1 0"}},
        {0x402C0,
         "chart",
         {"grHints 0 31", "grTexDownloadMipMap 1 0 3 8 2 3 5", "grTexDownloadTable 1 2",
          "grTexCombine 1 1 0 1 0 0 0", "grTexCombine 0 4 9 4 8 0 0", "grAlphaCombine 3 1 1 1 0",
          "grAlphaBlendFunction 1 5 0 0", "grColorCombine 3 1 1 1 0"}},
    };
    for (const auto& [mode, name, made] : cases) {
        // From a mode that leaves the colour combine as no row has it.
        Open();
        CurGfxDevice->FogOn();
        TextureMap* const chart = Texture("chart");
        TextureMap* const texture = name ? Texture(name) : nullptr;
        CurGfxDevice->SetTextureMode(chart, Solid | 1, nullptr);
        Calls calls = CallsOf([&] {
            CurGfxDevice->SetTextureMode(texture, mode, mode & DrawTwoTextures ? chart : nullptr);
        });
        std::erase_if(calls, [](const std::string& call) {
            return call == "grSstStatus" || call.starts_with("grTexSource");
        });
        EXPECT_EQ(calls, made) << std::hex << mode;
        EXPECT_EQ(GfxDevice::CurDrawMode, mode & ~DrawSmallLevelsOnly);
    }
    EXPECT_DEATH(CurGfxDevice->SetTextureMode(nullptr, 0x80, nullptr), "specified for mode=80");
}

TEST_F(GlideTest, ClearingReachesTheDepthsWhateverTheMode)
{
    Open();
    const auto draw_at = [](float depth, float red) {
        const Vertex3D corners[] = {{0, 0, 1 / depth}, {40, 0, 1 / depth}, {0, 40, 1 / depth}};
        CurGfxDevice->SetTextureMode(nullptr, DrawTestsDepth, nullptr);
        CurGfxDevice->FlatPolyZBuf(corners, 3, red, 0, 0);
    };
    CurGfxDevice->ClearScreen(0, 0, 0);
    draw_at(10, 8);
    CurGfxDevice->SetTextureMode(nullptr, 0, nullptr);
    EXPECT_THAT(
        CallsOf([] { CurGfxDevice->ClearRegion(0, 0, 64, 2, 2, 5, 5); }),
        ElementsAre(
            "grDepthMask 1", "grDepthBufferMode 2", "grClipWindow 2 2 5 5",
            "grBufferClear 64 0 65535", "grClipWindow 0 0 640 480", "grDepthBufferMode 0",
            "grDepthMask 0"));
    draw_at(20, 16);
    EXPECT_EQ(ColourAt(5, 5), 0x100000u);
    EXPECT_EQ(ColourAt(6, 5), 0x080000u);
}

TEST_F(GlideTest, TheWindowShowsTheFrontBuffer)
{
    Open();
    const auto shown = [] { return *InvisibleBM.From<uint16_t>(1, 1).First; };
    CurGfxDevice->ClearScreen(0, 0, 255);
    EXPECT_EQ(shown(), 0);
    CurGfxDevice->PageSwap();
    EXPECT_EQ(shown(), 0x001F);
    CurGfxDevice->RenderToVisiblePage(true);
    CurGfxDevice->ClearScreen(255, 0, 0);
    EXPECT_EQ(shown(), 0xF800);
    EXPECT_THAT(CallsOf([] { CurGfxDevice->PassThru(false); }), Contains("grSstControl 1"));
    EXPECT_EQ(shown(), 0);
}

TEST_F(GlideTest, TheProgramSleepsWhileTheWindowHasNoKeyboard)
{
    Open();
    const Calls calls = CallsOf([] {
        OurWindowProc(platform::Activated{false});
        EXPECT_TRUE(ProgramNeedsToSleep);
        const std::jthread player([] { platform::PostEvent(platform::Activated{true}); });
        DoVeryOften();
    });
    EXPECT_EQ(calls.front(), "grSstControl 2");
    EXPECT_EQ(calls.back(), "grSstControl 1");

    OurWindowProc(platform::Activated{false});
    CleanupDisplay();
    EXPECT_FALSE(ProgramNeedsToSleep);
    EXPECT_THAT(CallsOf([] { OurWindowProc(platform::Activated{false}); }), IsEmpty());
    EXPECT_FALSE(ProgramNeedsToSleep);
}

// A process opens its log once, so this needs one of its own.
TEST_F(GlideTest, TheLogTellsOfTheKeyboardAndOfTextures)
{
    const auto show_log = [&] {
        Open();
        OurWindowProc(platform::Activated{false});
        OurWindowProc(platform::Activated{true});
        LogFileLoads = true;
        CurGfxDevice->LoadTexture("scene/chart");
        Fail("%s", folder.Read("game.log").c_str());
    };
    EXPECT_DEATH(
        show_log(), "gdeactivate.*gactivate.*attempting texture load name=scene/chart.mip");
}

} // namespace
