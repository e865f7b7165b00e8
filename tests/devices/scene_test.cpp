#include "base/ticks.h"
#include "devices/scene_fixture.h"
#include "devices/texture_choice.h"

#include <gmock/gmock.h>

namespace {

TEST_F(SceneTest, TheFlightLooksAsStoredInAnyOrder)
{
    const FramePainter paint = PrepareFlight();
    for (const int frame : {700, 0, 1500}) {
        paint(frame);
        ExpectPicture("flight_8bit_" + std::to_string(frame));
        CurGfxDevice->PageSwap();
    }
}

TEST_F(SceneTest, TheProgramSavesTheSameFrame)
{
    const std::string command = ProgramsFolder + "/scene --device 8bit --frame 333 --save shot.tga";
    ASSERT_EQ(std::system(command.c_str()), 0);
    EXPECT_THAT(folder.Read("game.log"), testing::HasSubstr("start InitFogMappingTable"));
    CurGfxDevice->SetTextureCacheAttributes(1); // each texture pushes out all others
    PrepareFlight()(333);
    EXPECT_TRUE(ReadImage("shot.tga").RGBData == Screen());
}

TEST_F(SceneTest, DevicesFollowEachOther)
{
    PrepareChart()(0);
    ExpectPicture("chart_8bit");
    const Bytes chart = Screen();
    FrozenTexture = Texture("badge");
    CurGfxDevice->DisableZBuffer();

    ASSERT_TRUE(InitDisplay(
        DisplayDevice::Software, DisplayRes::Res320x200, DisplayFormat::Rgb565, nullptr, 0));
    CurGfxDevice->ClearScreen(8, 16, 24);
    EXPECT_EQ(Screen().size(), 320u * 200 * 3);
    EXPECT_EQ(Screen().back(), 24);
    EXPECT_EQ(GfxDevice::MaxZValue, 0);

    OpenSceneDevice(SceneDevices[0], DisplayRes::Res800x600);
    PrepareChart()(0);
    const Bytes larger = Screen();
    for (int y = 0; y < 480; ++y)
        ASSERT_TRUE(
            std::equal(&chart[y * 640 * 3], &chart[y * 640 * 3] + 640 * 3, &larger[y * 800 * 3]))
            << y;
}

TEST_F(SceneTest, UnknownModesGiveTheirMessages)
{
    const auto open = [](DisplayDevice kind, int res, int format) {
        return InitDisplay(kind, DisplayRes(res), DisplayFormat(format), nullptr, 0);
    };
    EXPECT_DEATH(open(DisplayDevice::Software, 10, 0), "Unsupported display res");
    EXPECT_DEATH(open(DisplayDevice::Software, 5, 8), "Unsupported VGA Pixel format 8");
    EXPECT_TRUE(open(DisplayDevice::Null, 5, 0));
    EXPECT_FALSE(open(DisplayDevice::None, 5, 0));
}

TEST_F(SceneTest, TexturesMoveOnceAPage)
{
    UseControlFile("TEXTURE chart\nPULSE 33 0.5 1\nSCROLL 64 -64\nROTATE 16384\nTEXTURE "
                   "road\nPULSE 1 0.1 0.7\n");
    struct Moment {
        int Ticks;
        float Pulse, U, V, Sin;
    };
    const Moment moments[] = {
        {0, 0.5, 0, 0, 0}, {32, 1, 0.125, 0.875, 0.7071}, {64, 0.53125, 0.25, 0.75, 1}};
    uint32_t page = 0;
    for (const auto& [ticks, pulse, u, v, sin] : moments) {
        ResetTimer();
        platform::AdvanceClocks(platform::milliseconds(ticks * 1000 / 64));
        const TextureMap* texture = ChooseTexture(Texture("chart"), page);
        platform::AdvanceClocks(platform::milliseconds(100));
        ChooseTexture(Texture("chart"), page++);
        EXPECT_FLOAT_EQ(texture->PulseIntensity, pulse) << ticks;
        EXPECT_FLOAT_EQ(texture->ScrollOffsetU, u) << ticks;
        EXPECT_FLOAT_EQ(texture->ScrollOffsetV, v) << ticks;
        EXPECT_NEAR(texture->RotateSin, sin, 0.002) << ticks;
    }
    FrozenTexture = Texture("road");
    EXPECT_FLOAT_EQ(ChooseTexture(Texture("chart"), 0)->PulseIntensity, 0.7);
}

TEST_F(SceneTest, TheViewTellsWhereBoxesLie)
{
    // From x = 10 along the x axis. One unit of the world is 100 of depth.
    const mat3 turned = {{0, 0, 1}, {0, 1, 0}, {-1, 0, 0}};
    Set3DViewWindow(320, 240, 320, 240, {10, 0, 0}, turned, 327.67f, 1, 2);

    using enum ObjectClipStatus;
    struct Box {
        vec3 Min, Max;
        ObjectClipStatus Status;
        float Size;
    };
    const Box boxes[] = {
        {{19, -1, -0.5}, {21, 1, 0.5}, Inside, 0.96},
        {{19, 4, -0.5}, {21, 6, 0.5}, Crossing, 0.96}, // the view is half as high as wide
        {{19, 6, 0}, {21, 8, 1}, Outside, -1},
        {{0, -1, -1}, {9, 1, 1}, Outside, -1},
        {{400, 0, 0}, {401, 1, 1}, Outside, -1},
        {{10, 0, 0}, {12, 0, 0}, Inside, 6.4}, // through the near plane alone
        {{5, 0, 0}, {12, 0, 0}, Crossing, 1e20},
    };
    for (const Box& box : boxes) {
        float size = -1;
        EXPECT_EQ(Get3DCubeInfo(box.Min, box.Max, &size), box.Status) << &box - boxes;
        EXPECT_NEAR(size / box.Size, 1, 0.001) << &box - boxes;
    }
    EXPECT_LT(Length(ViewSpaceToWorldSpace({-300, 400, 500}) - vec3{15, 2, 3}), 0.001);
    EXPECT_LT(Length(AlwaysFacesYouY - vec3{0, -200, 0}), 0.01);

    Set3DViewWindow(0, 0, 1, 1, {}, {{2, 0, 0}, {0, 1, 0}, {0, 0, 1}}, 100, 1, 1);
    EXPECT_DEATH(ViewSpaceToWorldSpace({10, 0, 0}), "ViewSpaceToWorldSpace off by (30|29.9)");
}

TEST_F(SceneTest, FogThickensFromTheMiddleOn)
{
    const std::pair<int, int> known[] = {{0, 255},   {128, 255}, {129, 253}, {191, 129},
                                         {192, 127}, {254, 3},   {255, 0},   {256, 0}};
    for (const auto& [depth, clearness] : known)
        EXPECT_EQ(FogCoeffTable[depth], clearness) << depth;
}

} // namespace
