#pragma once

#include "devices/board/graphics_board.h"
#include "devices/glide/glide_device.h"
#include "devices/scene_fixture.h"
#include "gfx/texture_files.h"

#include <gmock/gmock.h>

using Calls = std::vector<std::string>;

// The Glide device with the scene's art. It isn't open yet.
struct GlideTest : SceneTest {
    static constexpr int Solid = DrawTextured | DrawTestsDepth;
    static constexpr uint32_t Mega = 1 << 20;

    ~GlideTest() override
    {
        CleanupDisplay();
        TheBoard = {};
    }

    static void Open(DisplayRes res = DisplayRes::Res640x480)
    {
        OpenSceneDevice(*std::ranges::find(SceneDevices, "glide", &SceneDevice::Name), res);
    }
    static void OpenWithUnits(const std::vector<uint32_t>& memories)
    {
        TheBoard.Profile.TextureUnits = memories;
        Open(DisplayRes::Res320x240);
    }

    // The calls that `act` makes whose lines start so.
    static Calls CallsOf(const std::function<void()>& act, std::string_view start = "")
    {
        TheBoard.Record.emplace();
        act();
        Calls calls = *std::exchange(TheBoard.Record, std::nullopt);
        std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(start); });
        return calls;
    }

    static uint32_t ColourAt(int x, int y)
    {
        const Bytes screen = Screen();
        const uint8_t* const pixel = &screen[3 * (y * GfxDevice::Width + x)];
        return Format888::Pack(pixel[0], pixel[1], pixel[2]);
    }

    // With the current texture, over the square from 0, 0 to 16, 16.
    static void DrawSquare()
    {
        const VertexT corners[] = {
            {0, 0, 1, 0, 0}, {16, 0, 1, 255, 0}, {16, 16, 1, 255, 255}, {0, 16, 1, 0, 255}};
        CurGfxDevice->TmapZbufLEPoly(corners, 4);
    }

    // A precomputed texture. All bytes of its first level are `fill`, and those of each further
    // level one more.
    void WriteTexture(const std::string& name, MipMapHeader header, uint8_t fill = 0) const
    {
        ByteWriter mip;
        mip.U32(1).U32(header.Width).U32(header.Height).U32(header.Levels).U32(header.Flags);
        Write(name + ".mip", mip.Written());

        const bool has_alpha = header.Flags & MipMapHeader::Transparent;
        Bytes pixels(4); // not packed
        const int levels = header.Levels;
        for (header.Levels = 1; header.Levels <= levels; ++header.Levels)
            pixels.resize(4 + header.PixelCount() * (has_alpha ? 2 : 1), fill++);
        Write(name + (has_alpha ? ".444" : ".rp8"), pixels);
    }
    static GlideTexture* Own(const std::string& name)
    {
        return static_cast<GlideTexture*>(CurGfxDevice->LoadTexture(name + ".tga"));
    }

    // Index i shows as 8 * i of blue.
    static void UseBluePalette()
    {
        Bytes palette(3 * 256);
        for (int i = 0; i < 256; ++i)
            palette[3 * i + 2] = uint8_t(8 * i);
        CurGfxDevice->LoadPalette(0, palette.data());
    }
    static int IndexShown()
    {
        DrawSquare();
        return ColourAt(8, 8) / 8;
    }
};
