#include "devices/locked_screen.h"

namespace {

auto From565(auto format, uint16_t colour)
{
    const auto [red, green, blue] = Format565::Unpack(colour);
    return format.Pack(red, green, blue);
}

} // namespace

void KeyedBlit(
    const DrawTarget& screen, const uint16_t* pixels, const Area& area, uint16_t key, uint16_t tint)
{
    const Area visible = Intersection(area, screen.Extent);
    WithPageFormat(screen.Format, [&](auto format) {
        using Pixel = typename decltype(format)::Pixel;
        for (int y = visible.Y; y < visible.Y + visible.Height; ++y) {
            const uint16_t* from =
                pixels + ptrdiff_t(y - area.Y) * area.Width + (visible.X - area.X);
            Pixel* const to = screen.From<Pixel>(visible.X, y).First;
            for (int x = 0; x < visible.Width; ++x)
                if (from[x] != key)
                    to[x] = From565(format, from[x] & tint);
        }
    });
}

void PaintDot(const DrawTarget& screen, int64_t x, int64_t y, uint16_t colour)
{
    if (BytesPerPixel(screen.Format) == 2)
        x &= ~1;
    const uint16_t block[] = {colour, colour, colour, colour};
    KeyedBlit(screen, block, {WholePixels(x), WholePixels(y), 2, 2}, ~colour);
}
