#pragma once

#include "gfx/display_modes.h"

#include <functional>
#include <span>

// What the devices for scenes show, written once for all of them. Main thread only.

struct SceneDevice {
    std::string_view Name;
    DisplayDevice Kind;
    DisplayFormat Format;
};
extern const std::span<const SceneDevice> SceneDevices;

// Opens it with the scene's palettes. DeviceSteps must have run. The clocks stand still from then
// on.
void OpenSceneDevice(const SceneDevice& device, DisplayRes res = DisplayRes::Res640x480);

// Draws a frame, which depends on its number alone, for as long as the device lasts. It is shown,
// and the next may be drawn, after PageSwap.
using FramePainter = std::function<void(uint32_t frame)>;
constexpr int FramesASecond = 64;

struct ScenePage {
    std::string_view Name;
    FramePainter (*Prepare)();
};
extern const std::span<const ScenePage> ScenePages;

FramePainter PrepareFlight();  // round an island
FramePainter PrepareChart();   // a few polygons whose places are known
FramePainter PrepareEffects(); // what only the devices for boards can do
