#include "gfx/display_modes.h"

#include "base/fail.h"
#include "base/process.h"

std::map<DisplayDevice, ModeDeviceMaker> ModeDeviceMakers;

platform::Size SizeOfResolution(DisplayRes res)
{
    constexpr platform::Size sizes[] = {
        {320, 200}, {320, 240}, {320, 400},  {512, 384},   {640, 400},
        {640, 480}, {800, 600}, {1024, 768}, {1280, 1024}, {1600, 1200},
    };
    if (size_t(res) >= std::size(sizes))
        Fail("Unsupported display res");
    return sizes[size_t(res)];
}

bool InitDisplay(
    DisplayDevice device, DisplayRes res, DisplayFormat format, void* driver, uint32_t flags)
{
    CleanupDisplay();
    const auto maker = ModeDeviceMakers.find(device);
    if (maker != ModeDeviceMakers.end())
        CurGfxDevice = maker->second({res, format, driver, flags}).release();
    return CurGfxDevice != nullptr;
}
