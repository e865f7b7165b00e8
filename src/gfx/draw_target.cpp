#include "gfx/draw_target.h"

#include "gfx/gfx_device.h"

#include <algorithm>

VisibleArea ClipCoordinates(const DrawTarget& target, const Area& area)
{
    const Area& extent = target.Extent;
    const int left = std::max({area.X, extent.X, GfxDevice::clip_minx});
    const int top = std::max({area.Y, extent.Y, GfxDevice::clip_miny});
    const int right =
        std::min({area.X + area.Width, extent.X + extent.Width, GfxDevice::clip_maxx + 1});
    const int bottom =
        std::min({area.Y + area.Height, extent.Y + extent.Height, GfxDevice::clip_maxy + 1});
    return {{left, top, right - left, bottom - top}, left - area.X, top - area.Y};
}
