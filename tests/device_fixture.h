#pragma once

#include "build_folders.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"
#include "gfx/vga565_device.h"
#include "platform/os_window.h"
#include "temp_folder.h"

#include <gtest/gtest.h>

#include <string>

// A file that lies with the tests.
inline Bytes TestFile(const std::string& name)
{
    std::ifstream file(TestsFolder + "/" + name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

// A drawing device with a small page, in a folder of the test's own.
struct DeviceTest : testing::Test {
    static constexpr char letters[] = ".RGYBPCW";

    const TempFolder folder;

    DeviceTest()
    {
        // The display has threads; what ends the program is tested in a new process, not a copy.
        GTEST_FLAG_SET(death_test_style, "threadsafe");
        std::filesystem::current_path(folder.Path());
        unsetenv("FAKECD");
        setenv("VALDRIN_SETTINGS", folder.Path("settings").c_str(), 1);
        EXPECT_EQ(platform::OpenWindow("Test", {0, 0, 8, 8}, {}), nullptr);
        DeviceMakers[DisplayDevice::Software] = MakeDevice<VGA565Device>;
        notgahook = AcceptMissingTexture;
        OpenDevice(8, 8);
    }
    ~DeviceTest() override
    {
        CleanupDisplay();
        std::filesystem::current_path("/");
    }

    // The format is "565", "555" or "32".
    void OpenDevice(int width, int height, const std::string& format = "32")
    {
        folder.Write("settings", "PixelFormat=" + format + "\n");
        InitDisplay(DisplayDevice::Software, width, height);
    }

    // Makes an image file from letters as Page gives them; "_" is empty.
    static void WritePicture(const std::string& name, const std::vector<std::string>& rows)
    {
        TrueColorBitmap picture(int(rows[0].size()), int(rows.size()));
        picture.RGBData.clear();
        for (const std::string& row : rows)
            for (const char letter : row) {
                const size_t channels = std::string(letters).find(letter);
                for (int i = 0; i < 3; ++i)
                    picture.RGBData.push_back(channels >> i & 1 ? 255 : 0);
                picture.AlphaData.push_back(letter == '_' ? 0 : 255);
            }
        std::filesystem::create_directories("./" + name.substr(0, name.rfind('/') + 1));
        EXPECT_TRUE(picture.WriteTGAFile(name));
    }

    // The page as a text, with a line for each row: W white, R, G, B, "." black and so on by the
    // channels that are more than half full.
    static std::string Page()
    {
        const auto picture = CurGfxDevice->ScreenCapture();
        std::string page;
        for (size_t i = 0; i < picture->RGBData.size(); i += 3) {
            const uint8_t* colour = &picture->RGBData[i];
            page += letters[(colour[0] > 127) + 2 * (colour[1] > 127) + 4 * (colour[2] > 127)];
            if ((i / 3 + 1) % picture->Width == 0)
                page += '\n';
        }
        return page;
    }
};
