#pragma once

#include "devices/board/graphics_board.h"
#include "devices/scene_fixture.h"
#include "gfx/texture_files.h"

#include <gmock/gmock.h>

using Calls = std::vector<std::string>;

// For the devices that draw on the board. Each test starts with the default board.
struct BoardTest : SceneTest {
    static constexpr int Solid = DrawTextured | DrawTestsDepth;

    ~BoardTest() override
    {
        CleanupDisplay();
        TheBoard = {};
    }

    static SceneDevice DeviceNamed(std::string_view name)
    {
        return *std::ranges::find(SceneDevices, name, &SceneDevice::Name);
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

    static constexpr int Frame = 700;
    static Bytes Painted(FramePainter (*prepare)())
    {
        prepare()(Frame);
        return Screen();
    }

    // All pages, and the effects on the small board, also as the program saves them.
    static void ExpectStoredPages(const std::string& device)
    {
        for (const ScenePage& page : ScenePages) {
            OpenSceneDevice(DeviceNamed(device));
            page.Prepare()(Frame);
            ExpectPicture(std::string(page.Name) + "_" + device);
        }
        TheBoard.Profile = SmallBoardProfile();
        OpenSceneDevice(DeviceNamed(device));
        const Bytes effects = Painted(PrepareEffects);
        ExpectPicture("effects_" + device + "_small");

        const std::string command = ProgramsFolder + "/scene --device " + device +
                                    " --board small --page effects --save shot.tga --frame " +
                                    std::to_string(Frame);
        ASSERT_EQ(std::system(command.c_str()), 0);
        EXPECT_TRUE(ReadImage("shot.tga").RGBData == effects);
    }

    // Of two screens of 640 x 480, each averaged over blocks of 8 x 8 pixels. At most 255.
    static double MeanDifference(const Bytes& one, const Bytes& other)
    {
        constexpr int width = 640, height = 480, block = 8;
        std::vector<int> sums(3 * width * height / (block * block));
        for (int i = 0; i < 3 * width * height; ++i) {
            const int x = i / 3 % width, y = i / 3 / width;
            sums[3 * (y / block * width / block + x / block) + i % 3] += one.at(i) - other.at(i);
        }
        double total = 0;
        for (const int sum : sums)
            total += std::abs(sum);
        return total / (3 * width * height);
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

    // Index i shows as 8 * i of blue.
    static void UseBluePalette()
    {
        Bytes palette(3 * 256);
        for (int i = 0; i < 256; ++i)
            palette[3 * i + 2] = uint8_t(8 * i);
        CurGfxDevice->LoadPalette(0, palette.data());
    }
};
