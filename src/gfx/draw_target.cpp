#include "gfx/draw_target.h"

#include "gfx/gfx_device.h"

#include <algorithm>

namespace {

constexpr int far = 1 << 29;

} // namespace

int WholePixels(double place)
{
    return place > -far ? int(std::min(place, double(far))) : -far;
}

Area AreaBetween(int x1, int y1, int x2, int y2)
{
    for (int* place : {&x1, &y1, &x2, &y2})
        *place = std::clamp(*place, -far, far);
    return {x1, y1, x2 - x1 + 1, y2 - y1 + 1};
}

VisibleArea ClipCoordinates(const DrawTarget& target, const Area& area)
{
    // Places may come from a packet, so their sums don't fit into an int.
    const auto end = [](int64_t start, int64_t size) { return start + size; };
    const Area& extent = target.Extent;
    const int left = std::max({area.X, extent.X, GfxDevice::clip_minx});
    const int top = std::max({area.Y, extent.Y, GfxDevice::clip_miny});
    const int64_t right = std::min(
        {end(area.X, area.Width), end(extent.X, extent.Width), end(GfxDevice::clip_maxx, 1)});
    const int64_t bottom = std::min(
        {end(area.Y, area.Height), end(extent.Y, extent.Height), end(GfxDevice::clip_maxy, 1)});
    if (right <= left || bottom <= top)
        return {};
    return {{left, top, int(right - left), int(bottom - top)}, left - area.X, top - area.Y};
}
