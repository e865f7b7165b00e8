#include "devices/glide_fixture.h"

namespace {

TEST_F(GlideTest, ThePagesLookAsStored)
{
    ExpectStoredPages("glide");
}

TEST_F(GlideTest, ItShowsWhatTheOtherDevicesShow)
{
    Open();
    const Bytes flight = Painted(PrepareFlight), chart = Painted(PrepareChart);
    for (const char* other : {"8bit", "direct3d"}) {
        OpenSceneDevice(DeviceNamed(other));
        EXPECT_LE(MeanDifference(Painted(PrepareFlight), flight), 6) << other;
        EXPECT_LE(MeanDifference(Painted(PrepareChart), chart), 6) << other;
    }
}

TEST_F(GlideTest, TheFlightIsRightOnBoardsWithLittleMemory)
{
    Open();
    const Bytes flight = Painted(PrepareFlight);
    constexpr uint32_t cramped = 200 << 10; // for one quarter of the ground at a time
    for (const auto& units : {SmallBoardProfile().TextureUnits, {cramped}, {cramped, cramped}}) {
        TheBoard.Profile.TextureUnits = units;
        Open();
        const FramePainter paint = PrepareFlight();
        paint(0);
        CurGfxDevice->PageSwap();
        const Calls downloads = CallsOf([&] { paint(Frame); }, "grTexDownloadMipMap ");
        EXPECT_EQ(downloads.size() > 10, units[0] == cramped);
        EXPECT_LE(MeanDifference(Screen(), flight), 10);
    }
}

TEST_F(GlideTest, AllDevicesFollowEachOtherTwice)
{
    // The client's own device takes a precomputed texture only as a palettised one, and of the
    // chart it has the blit alone.
    UseControlFile("TEXTURE chart\nPALETTED\nTEXTURE light\nPALETTED\nADDMODE\n");
    const SceneDevice live = {"live", DisplayDevice::Software, DisplayFormat::Rgb565};
    const SceneDevice devices[] = {
        DeviceNamed("8bit"), DeviceNamed("direct3d"), DeviceNamed("glide"), live};

    for (int round = 0; round < 2; ++round)
        for (const SceneDevice& device : devices) {
            OpenSceneDevice(device);
            PrepareChart()(Frame);
            ExpectPicture("chart_" + std::string(device.Name));

            // None of this may reach the next one.
            CurGfxDevice->PageSwap();
            CurGfxDevice->SetTintMask(0);
            CurGfxDevice->ForceHighColor();
            CurGfxDevice->SetFogValue(100);
            CurGfxDevice->FogOn();
            CurGfxDevice->SetTextureMode(Texture("light"), Solid | DrawCullsClockwise, nullptr);
        }
}

} // namespace
