#include "gfx/draw_target.h"

#include "gfx/gfx_device.h"
#include "gfx/true_color_bitmap.h"

#include <algorithm>

std::unique_ptr<TrueColorBitmap> CapturePixels(const DrawTarget& target, int width, int height)
{
    auto capture = std::make_unique<TrueColorBitmap>(width, height);
    uint8_t* to = capture->RGBData.data();
    WithPageFormat(target.Format, [&](auto format) {
        using Pixel = typename decltype(format)::Pixel;
        for (int y = 0; y < height; ++y) {
            const Pixel* row = target.From<Pixel>(0, y).First;
            for (int x = 0; x < width; ++x)
                to = std::ranges::copy(format.Unpack(row[x]), to).out;
        }
    });
    return capture;
}

VisibleArea ClipCoordinates(const DrawTarget& target, const Area& area)
{
    const Area clip = AreaBetween(
        GfxDevice::clip_minx, GfxDevice::clip_miny, GfxDevice::clip_maxx, GfxDevice::clip_maxy);
    const Area visible = Intersection(area, Intersection(target.Extent, clip));
    if (!visible.Width)
        return {};
    return {visible, visible.X - area.X, visible.Y - area.Y};
}
