#pragma once

#include "devices/board_fixture.h"
#include "devices/direct3d/d3d_device.h"

// The Direct3D device with the scene's art. It isn't open yet.
struct D3DTest : BoardTest {
    // Front, back and z-buffer of a screen with 16 bits
    static constexpr size_t ScreenMemory = 3 * 2 * 640 * 480;

    static void
    Open(DisplayFormat format = DisplayFormat::Rgb565, DisplayRes res = DisplayRes::Res640x480)
    {
        OpenSceneDevice({"direct3d", DisplayDevice::Direct3D, format}, res);
    }

    // Lines of the record
    static std::string State(D3DRENDERSTATETYPE state, uint32_t value)
    {
        return "Device.SetRenderState " + std::to_string(state) + " " + std::to_string(value);
    }
    static std::string FogOfLight(uint32_t mode)
    {
        return "Device.SetLightState 1 " + std::to_string(mode);
    }
    static std::string Creation(uint32_t caps)
    {
        return "DirectDraw2.CreateSurface " + std::to_string(caps);
    }
    static constexpr uint32_t TextureCaps = DDSCAPS_TEXTURE | DDSCAPS_MIPMAP | DDSCAPS_COMPLEX;
    const std::string screen_creation = Creation(0x6218);
    const std::string z_buffer_creation = Creation(DDSCAPS_ZBUFFER | DDSCAPS_VIDEOMEMORY);
    const std::string texture_creation = Creation(TextureCaps | DDSCAPS_VIDEOMEMORY);

    static void PlanFailure(const std::string& call, HRESULT result, int nth = 1, int times = 1)
    {
        TheBoard.Profile.Failures.push_back({call, uint32_t(result), nth, times});
    }

    // From 0, 0 to 16, 16.
    static constexpr VertexT Square[] = {
        {0, 0, 2, 0, 0}, {16, 0, 2, 1, 0}, {16, 16, 2, 1, 1}, {0, 16, 2, 0, 1}};
};
