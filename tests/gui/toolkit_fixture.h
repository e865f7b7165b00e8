#pragma once

#include "build_folders.h"
#include "device_fixture.h"
#include "gui/event_routing.h"
#include "gui/fonts.h"
#include "gui/redraw.h"
#include "gui/toolkit_textures.h"

// A toolkit with one top-level object that fills a small screen, and with the art of the practice
// world.
struct ToolkitTest : DeviceTest {
    static constexpr int ScreenWidth = 200, ScreenHeight = 150;

    explicit ToolkitTest(int width = ScreenWidth, int height = ScreenHeight)
        : Root(GUIObjList.emplace_back(new GUIObject(0, 0, width, height)))
    {
        std::filesystem::create_directory_symlink(WorldFolder + "/default", "default");
        OpenDevice(width, height);
        InitFonts();
        LoadToolkitTextures();
    }
    ~ToolkitTest() override { KillAllGUIObjects(); }

    GUIObject* const Root;

    // A player's click into the middle of something.
    static void ClickOn(const GUIObject* object)
    {
        ClickAt(object->AbsoluteX() + object->Width / 2, object->AbsoluteY() + object->Height / 2);
    }
    static void ClickAt(int x, int y)
    {
        GUIDoMouseButtonEvent(x, y, ButtonEventType::LeftPress, 0);
        GUIDoMouseButtonEvent(x, y, ButtonEventType::LeftRelease, 0);
    }
};
