#pragma once

#include "devices/device_steps.h"
#include "gfx/texture_control.h"
#include "scene/scene_corners.h"
#include "scene/scene_pages.h"
#include "stored_pictures.h"
#include "temp_folder.h"

// The 8-bit device with the scene's art, in a folder of the test's own.
struct SceneTest : testing::Test {
    const TempFolder folder;

    SceneTest()
    {
        GTEST_FLAG_SET(death_test_style, "threadsafe");
        std::filesystem::current_path(folder.Path());
        setenv("FAKECD", WorldFolder.c_str(), 1);
        setenv("VALDRIN_SETTINGS", folder.Path("settings").c_str(), 1);
        EXPECT_EQ(platform::OpenWindow("Test", {0, 0, 8, 8}, {}), nullptr);
        for (const ProgramStep& step : DeviceSteps.Start)
            step.Run();
        ReadTextureControlFile("scene/txtr.ctl");
        OpenSceneDevice(SceneDevices[0]);
    }
    ~SceneTest() override
    {
        CleanupDisplay();
        platform::FollowSystemClocks();
        std::filesystem::current_path("/");
    }

    static TextureMap* Texture(const std::string& name)
    {
        return CurGfxDevice->LoadTexture("scene/" + name + ".tga");
    }

    static Bytes Screen() { return CurGfxDevice->ScreenCapture()->RGBData; }
    static void ExpectPicture(const std::string& name) { ExpectStoredPicture("devices", name); }

    void Write(const std::string& name, ByteView content) const
    {
        folder.Write(name, {content.begin(), content.end()});
    }
    void UseControlFile(const std::string& content) const
    {
        folder.Write("test.ctl", content);
        ReadTextureControlFile("test.ctl");
    }
};
