#pragma once

#include "client/shell/fonts.h"
#include "device_fixture.h"
#include "gui/event_routing.h"
#include "gui/redraw.h"

// A toolkit with one top-level object that fills a small screen.
struct ToolkitTest : DeviceTest {
    static constexpr int ScreenWidth = 200, ScreenHeight = 150;

    ToolkitTest()
    {
        OpenDevice(ScreenWidth, ScreenHeight);
        InitFonts();
    }
    ~ToolkitTest() override { KillAllGUIObjects(); }

    GUIObject* const Root = GUIObjList.emplace_back(new GUIObject(0, 0, ScreenWidth, ScreenHeight));
};
