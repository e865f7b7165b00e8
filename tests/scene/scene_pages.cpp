#include "scene/scene_pages.h"

#include "base/fail.h"
#include "base/files.h"
#include "base/process.h"
#include "base/ticks.h"
#include "gfx/texture_control.h"
#include "platform/os_clock.h"
#include "scene/effects_page.h"
#include "scene/island_flight.h"
#include "scene/scene_corners.h"

namespace {

constexpr SceneDevice devices[] = {
    {"8bit", DisplayDevice::Software, DisplayFormat::Palette8},
    {"glide", DisplayDevice::Glide, DisplayFormat::Rgb565},
    {"direct3d", DisplayDevice::Direct3D, DisplayFormat::Rgb565},
};
constexpr ScenePage pages[] = {
    {"flight", PrepareFlight}, {"chart", PrepareChart}, {"effects", PrepareEffects}};

// Textures move by the timer, which gets a tick for each frame, and by the first of their clocks.
void SetClocks(uint32_t frame)
{
    if (frame < GetTimerCount())
        ResetTimer();
    const platform::nanoseconds time = platform::seconds(frame - GetTimerCount());
    platform::AdvanceClocks(time / FramesASecond);
    AnimTextureClocks[0] = int(frame);
}

void DrawChart(uint32_t)
{
    TextureMap* const texture = CurGfxDevice->LoadTexture("scene/chart.tga");
    CurGfxDevice->ClearScreen(0, 0, 64);
    CurGfxDevice->TmapBlit(16, 271, 16, 271, texture);

    const TextureScales scales = UseTexture(texture, DrawTextured | DrawTestsDepth);
    const auto corner = [&](float x, float y, float u, float v, float depth) {
        return VertexT{
            GfxDevice::CoordOffsetX + x, GfxDevice::CoordOffsetY + y,
            1 / (depth * GfxDevice::MaxZValue), u * scales.U, v * scales.V};
    };
    const VertexT floor[] = {
        corner(408, 16, 0, 0, 0.8f), corner(552, 16, 1, 0, 0.8f), corner(624, 272, 1, 1, 0.4f),
        corner(336, 272, 0, 1, 0.4f)};
    CurGfxDevice->TmapZbufLEPoly(floor, 4);

    constexpr float side = 128;
    constexpr vec3 squares[] = {{96, 320, 0.5f}, {32, 288, 0.7f}, {160, 344, 0.3f}};
    for (const auto& [x, y, depth] : squares) {
        const VertexT square[] = {
            corner(x, y, 0, 0, depth), corner(x + side, y, 1, 0, depth),
            corner(x + side, y + side, 1, 1, depth), corner(x, y + side, 0, 1, depth)};
        CurGfxDevice->TmapZbufLEPoly(square, 4);
    }
}

} // namespace

const std::span<const SceneDevice> SceneDevices = devices;
const std::span<const ScenePage> ScenePages = pages;

void OpenSceneDevice(const SceneDevice& device, DisplayRes res)
{
    if (!InitDisplay(device.Kind, res, device.Format, nullptr, 0))
        Fail("cannot open the device %s", std::string(device.Name).c_str());
    const char* const palettes[] = {
        "scene/palette.rgb", "scene/palette1.rgb", "scene/palette2.rgb"};
    for (int number = 0; const char* name : palettes) {
        const Bytes palette = ReadRequiredFile(name);
        if (palette.size() < 3 * 256)
            Fail("%s is too short", name);
        CurGfxDevice->LoadPalette(number++, palette.data());
    }

    constexpr int divisor_for_64_ticks = 18532;
    SetTimerRate(divisor_for_64_ticks);
    platform::StopClocks();
    ResetTimer();
}

FramePainter PrepareFlight()
{
    ReadTextureControlFile("scene/txtr.ctl");
    return [flight = std::make_shared<IslandFlight>()](uint32_t frame) {
        SetClocks(frame);
        flight->Draw(frame);
    };
}

FramePainter PrepareChart()
{
    return DrawChart;
}

FramePainter PrepareEffects()
{
    ReadTextureControlFile("scene/txtr.ctl");
    return [page = std::make_shared<EffectsPage>()](uint32_t frame) {
        SetClocks(frame);
        page->Draw();
    };
}
