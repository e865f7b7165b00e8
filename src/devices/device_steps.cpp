#include "devices/device_steps.h"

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

std::unique_ptr<GfxDevice> MakeNullDevice(const DisplayMode&)
{
    return std::make_unique<GfxDevice>();
}

void OfferDevices()
{
    ModeDeviceMakers = {
        {DisplayDevice::Software, MakeSoftwareDevice},
        {DisplayDevice::Glide, MakeGlideDevice},
        {DisplayDevice::Null, MakeNullDevice},
    };
}

constexpr ProgramStep start[] = {
    {"OfferDevices", OfferDevices},
    {"InitFogMappingTable", InitFogMappingTable},
};

} // namespace

const LibrarySteps DeviceSteps = {start, {}};
