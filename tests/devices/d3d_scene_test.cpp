#include "devices/d3d_fixture.h"

#include <thread>

namespace {

using testing::Contains;

TEST_F(D3DTest, ThePagesLookAsStored)
{
    ExpectStoredPages("direct3d");
}

TEST_F(D3DTest, EachScreenShowsWhatThe8BitDeviceShows)
{
    const Bytes flight = Painted(PrepareFlight), chart = Painted(PrepareChart);
    const std::pair<SurfaceFormat, DisplayFormat> screens[] = {
        {SurfaceFormat::Rgb565, DisplayFormat::Any16},
        {SurfaceFormat::Rgb555, DisplayFormat::Rgb555},
        {SurfaceFormat::Rgb565, DisplayFormat::Rgb32}};
    for (const auto& [high_colour, format] : screens) {
        TheBoard.Profile.HighColour = high_colour;
        Open(format);
        EXPECT_LE(MeanDifference(Painted(PrepareFlight), flight), 6) << int(format);
        EXPECT_LE(MeanDifference(Painted(PrepareChart), chart), 6) << int(format);
    }
}

TEST_F(D3DTest, TheFlightIsRightOnBoardsWithLittleMemory)
{
    Open();
    const Bytes flight = Painted(PrepareFlight);
    const BoardProfile cramped = {.VideoMemory = ScreenMemory + (200 << 10)};
    for (const BoardProfile& profile : {SmallBoardProfile(), cramped}) {
        TheBoard.Profile = profile;
        Open();
        const FramePainter paint = PrepareFlight();
        paint(0);
        CurGfxDevice->PageSwap();
        EXPECT_THAT(CallsOf([&] { paint(Frame); }), Contains("Texture.Release"));
        EXPECT_LE(MeanDifference(Screen(), flight), 10);
    }
}

TEST_F(D3DTest, ADeviceLeavesNothingBehind)
{
    Open();
    const Bytes first = Painted(PrepareEffects);
    CurGfxDevice->SetTintMask(0);
    CurGfxDevice->ForceHighColor();
    CurGfxDevice->FogOn();
    CleanupDisplay();
    EXPECT_EQ(TheBoard.UsedVideoMemory, 0u);
    EXPECT_EQ(TheBoard.LivingObjects, 0);
    EXPECT_THAT(folder.Read("game.log"), testing::Not(testing::HasSubstr("ref count")));

    ProgramNeedsToSleep = true;
    OurWindowProc(platform::Activated{true});
    EXPECT_TRUE(std::exchange(ProgramNeedsToSleep, false));

    Open();
    EXPECT_TRUE(Painted(PrepareEffects) == first);
}

TEST_F(D3DTest, LostSurfacesComeBackWhenTheWindowIsActive)
{
    Open();
    const FramePainter paint = PrepareFlight();
    paint(Frame);
    const Bytes flight = Screen();
    DoVeryOften();

    TheBoard.Profile.SurfacesAreLost = true;
    PlanFailure("Surface.Restore", DDERR_SURFACELOST, 1, 1'000'000);
    const WindowEventHandler give_back = [](const platform::Event& event) {
        if (const auto* activated = std::get_if<platform::Activated>(&event);
            activated && activated->Active)
            TheBoard.Profile.Failures[0].Times = 1; // the board needs a moment longer
    };
    AddWindozeMessageHandler(give_back);
    std::jthread player([] {
        for (const bool active : {false, true}) {
            std::this_thread::sleep_for(std::chrono::milliseconds(30));
            platform::PostEvent(platform::Activated{active});
        }
    });
    // It tries once, sleeps, tries again in vain, and then restores all three.
    EXPECT_EQ(CallsOf([] { CurGfxDevice->PageSwap(); }, "Surface.Restore").size(), 5u);
    RemoveWindozeMessageHandler(give_back);
    EXPECT_FALSE(ProgramNeedsToSleep);
    EXPECT_EQ(TheBoard.UsedVideoMemory, ScreenMemory);

    paint(Frame);
    EXPECT_TRUE(Screen() == flight);
    const auto swap = [] { CurGfxDevice->PageSwap(); };
    EXPECT_EQ(CallsOf(swap, "Viewport.Clear").size(), 1u); // the page after a loss is black
    EXPECT_EQ(CallsOf(swap, "Viewport.Clear").size(), 0u);

    TheBoard.Profile.SurfacesAreLost = true;
    CurGfxDevice->DrawPixel(0, 0, 0x001F); // locks again
    EXPECT_EQ(ColourAt(1, 1), 0xF8u);
}

} // namespace
