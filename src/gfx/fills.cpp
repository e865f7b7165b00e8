#include "gfx/pixel_loops.h"
#include "gfx/vga565_device.h"

// Colours, shadows and highlights.

void VGA565Device::ClearRegion(int red, int green, int blue, int x1, int y1, int x2, int y2)
{
    ChangePixels(Target, AreaBetween(x1, y1, x2, y2), [=](auto format, auto) {
        return format.Pack(red, green, blue);
    });
}

void VGA565Device::ClearScreen(int red, int green, int blue)
{
    ClearRegion(red, green, blue, 0, 0, Width - 1, Height - 1);
}

void VGA565Device::DarkenRect(int x, int y, int width, int height)
{
    ChangePixels(
        Target, {x, y, width, height}, [](auto format, auto page) { return format.Half(page); });
}

void VGA565Device::DarkenRect25Percent(int x, int y, int width, int height)
{
    ChangePixels(Target, {x, y, width, height}, [](auto format, auto page) {
        return format.ThreeQuarters(page);
    });
}

void VGA565Device::LightenRect(int x, int y, int width, int height)
{
    ChangePixels(
        Target, {x, y, width, height}, [](auto format, auto page) { return format.Lighten(page); });
}

void VGA565Device::BlitColor(
    int red, int green, int blue, int x, int y, int width, int height, int pitch,
    const uint8_t* mask)
{
    CombinePixels(
        Target, {x, y, width, height}, PixelRows{mask, pitch},
        [=](auto format, auto page, uint8_t inside) {
            return inside ? format.Pack(red, green, blue) : page;
        });
}

void VGA565Device::BlitDarken(
    int x, int y, int width, int height, int pitch, const uint8_t* mask, bool to_three_quarters)
{
    CombinePixels(
        Target, {x, y, width, height}, PixelRows{mask, pitch},
        [=](auto format, auto page, uint8_t inside) {
            const auto dark = to_three_quarters ? format.ThreeQuarters(page) : format.Half(page);
            return inside ? dark : page;
        });
}
