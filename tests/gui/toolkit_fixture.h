#pragma once

#include "client/shell/fonts.h"
#include "client/shell/toolkit_textures.h"
#include "device_fixture.h"
#include "gui/event_routing.h"
#include "gui/redraw.h"

// A toolkit with one top-level object that fills a small screen, and with the art of the practice
// world.
struct ToolkitTest : DeviceTest {
    static constexpr int ScreenWidth = 200, ScreenHeight = 150;

    ToolkitTest()
    {
        std::filesystem::create_directory_symlink(WORLD_FOLDER, "default");
        OpenDevice(ScreenWidth, ScreenHeight);
        InitFonts();
        LoadToolkitTextures();
    }
    ~ToolkitTest() override { KillAllGUIObjects(); }

    GUIObject* const Root = GUIObjList.emplace_back(new GUIObject(0, 0, ScreenWidth, ScreenHeight));
};
