#pragma once

#include "devices/board_fixture.h"
#include "devices/glide/glide_device.h"

// The Glide device with the scene's art. It isn't open yet.
struct GlideTest : BoardTest {
    static constexpr uint32_t Mega = 1 << 20;

    static void Open(DisplayRes res = DisplayRes::Res640x480)
    {
        OpenSceneDevice(DeviceNamed("glide"), res);
    }
    static void OpenWithUnits(const std::vector<uint32_t>& memories)
    {
        TheBoard.Profile.TextureUnits = memories;
        Open(DisplayRes::Res320x240);
    }

    // One that WriteTexture has made.
    static GlideTexture* Own(const std::string& name)
    {
        return static_cast<GlideTexture*>(CurGfxDevice->LoadTexture(name + ".tga"));
    }

    // With the current texture, over the square from 0, 0 to 16, 16.
    static void DrawSquare()
    {
        const VertexT corners[] = {
            {0, 0, 1, 0, 0}, {16, 0, 1, 255, 0}, {16, 16, 1, 255, 255}, {0, 16, 1, 0, 255}};
        CurGfxDevice->TmapZbufLEPoly(corners, 4);
    }

    // By the blue palette.
    static int IndexShown()
    {
        DrawSquare();
        return ColourAt(8, 8) / 8;
    }
};
