#pragma once

#include "gfx/gfx_device.h"
#include "platform/os_window.h"

// Opening a device by the codes of a screen mode. The screen is always a window. Main thread only.

enum class DisplayRes : uint8_t {
    Res320x200,
    Res320x240,
    Res320x400,
    Res512x384,
    Res640x400,
    Res640x480,
    Res800x600,
    Res1024x768,
    Res1280x1024,
    Res1600x1200,
};

// An unknown code is fatal.
platform::Size SizeOfResolution(DisplayRes res);

enum class DisplayFormat : uint8_t {
    Palette8 = 0,
    Rgb565 = 1,
    Rgb555 = 2,
    Any16 = 3,
    Rgb24 = 7,
    Rgb32 = 8,
};

struct DisplayMode {
    DisplayRes Res;
    DisplayFormat Format;
    void* Driver; // these two mean what the device makes of them
    uint32_t Flags;
};

// The devices that a program offers by mode: DeviceSteps fills it. A maker may give null.
using ModeDeviceMaker = std::unique_ptr<GfxDevice> (*)(const DisplayMode& mode);
extern std::map<DisplayDevice, ModeDeviceMaker> ModeDeviceMakers;

inline bool ShowZValues = false; // the Direct3D device shows its depths in place of each page

// Ends the current device and makes a new one. False when there is none afterwards.
[[nodiscard]] bool InitDisplay(
    DisplayDevice device, DisplayRes res, DisplayFormat format, void* driver, uint32_t flags);
