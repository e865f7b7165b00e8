#include "devices/device_steps.h"

#include "base/fail.h"
#include "devices/direct3d/d3d_device.h"
#include "devices/glide/glide_device.h"
#include "devices/palettised/vgapal8_device.h"
#include "devices/scene_view.h"
#include "gfx/display_modes.h"
#include "gfx/vga565_device.h"

namespace {

std::unique_ptr<GfxDevice> MakeSoftwareDevice(const DisplayMode& mode)
{
    if (mode.Format == DisplayFormat::Palette8)
        return std::make_unique<VGAPAL8Device>(mode.Res);
    if (mode.Format != DisplayFormat::Rgb565)
        Fail("Unsupported VGA Pixel format %d", int(mode.Format));
    const platform::Size size = SizeOfResolution(mode.Res);
    return std::make_unique<VGA565Device>(size.Width, size.Height);
}

std::unique_ptr<GfxDevice> MakeGlideDevice(const DisplayMode& mode)
{
    return std::make_unique<GlideDevice>(mode.Res, mode.Flags);
}

// Down through the resolutions, until the screen fits into the board's memory.
std::unique_ptr<GfxDevice> MakeDirect3DDevice(const DisplayMode& wanted)
{
    DisplayMode mode = wanted;
    for (; mode.Res > DisplayRes::Res320x240; mode.Res = DisplayRes(int(mode.Res) - 1)) {
        auto device = std::make_unique<D3DDevice>(mode);
        if (GfxDevice::Width != 0)
            return device;
    }
    if (mode.Res == DisplayRes::Res320x240)
        Fail("couldn't init any d3d screen!!!");
    return nullptr;
}

std::unique_ptr<GfxDevice> MakeNullDevice(const DisplayMode&)
{
    return std::make_unique<GfxDevice>();
}

void OfferDevices()
{
    ModeDeviceMakers = {
        {DisplayDevice::Software, MakeSoftwareDevice},
        {DisplayDevice::Glide, MakeGlideDevice},
        {DisplayDevice::Direct3D, MakeDirect3DDevice},
        {DisplayDevice::Null, MakeNullDevice},
    };
}

constexpr ProgramStep start[] = {
    {"OfferDevices", OfferDevices},
    {"InitFogMappingTable", InitFogMappingTable},
};

} // namespace

const LibrarySteps DeviceSteps = {start, {}};
