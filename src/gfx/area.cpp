#include "gfx/area.h"

#include <algorithm>
#include <cstdint>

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

Area Intersection(const Area& a, const Area& b)
{
    // Places may come from a packet, so their sums don't fit into an int.
    const auto end = [](int64_t start, int64_t size) { return start + size; };
    const int left = std::max(a.X, b.X), top = std::max(a.Y, b.Y);
    const int64_t right = std::min(end(a.X, a.Width), end(b.X, b.Width));
    const int64_t bottom = std::min(end(a.Y, a.Height), end(b.Y, b.Height));
    if (right <= left || bottom <= top)
        return {};
    return {left, top, int(right - left), int(bottom - top)};
}
