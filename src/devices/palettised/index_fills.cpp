#include "devices/palettised/vgapal8_device.h"
#include "gfx/pixel_loops.h"
#include "gfx/windowed_display.h"

// Colours, shadows and pixels on a page of indices.

namespace {

constexpr int half_dark = 10, quarter_dark = 12; // levels of light

// While it lives, only the target clips.
class WithoutClipRectangle {
public:
    explicit WithoutClipRectangle(GfxDevice& device) : device_(device)
    {
        device.SetClippingRegion(INT32_MIN, INT32_MIN, INT32_MAX, INT32_MAX);
    }
    ~WithoutClipRectangle() { device_.SetClippingRegion(left_, top_, right_, bottom_); }

private:
    GfxDevice& device_;
    const int left_ = GfxDevice::clip_minx, top_ = GfxDevice::clip_miny;
    const int right_ = GfxDevice::clip_maxx, bottom_ = GfxDevice::clip_maxy;
};

void Fill(const IndexTarget& target, const Area& area, uint8_t colour)
{
    ChangePixels(target, area, [=](auto, uint8_t) { return colour; });
}

} // namespace

void VGAPAL8Device::ClearScreen(int red, int green, int blue)
{
    ClearRegion(red, green, blue, 0, 0, Width - 1, Height - 1);
}

void VGAPAL8Device::ClearRegion(int red, int green, int blue, int x1, int y1, int x2, int y2)
{
    const VisibleArea visible = ClipCoordinates(target_, AreaBetween(x1, y1, x2, y2));
    Fill(target_, visible, tables_.IndexOf(red, green, blue));
    if (!z_buffer_enabled_)
        return;
    for (int y = visible.Y; y < visible.Y + visible.Height; ++y)
        std::fill_n(target_.DepthsFrom(visible.X, y).First, visible.Width, DepthTarget::Farthest);
}

void VGAPAL8Device::Darken(int level, const Area& area)
{
    const IndexTable& darker = tables_.LightingTables[level];
    ChangePixels(target_, area, [&](auto, uint8_t page) { return darker[page]; });
}

void VGAPAL8Device::DarkenScreen(uint8_t level)
{
    const WithoutClipRectangle unclipped(*this);
    if (level >> 4)
        Darken(level >> 4, target_.Extent);
}

void VGAPAL8Device::DarkenRect(int x, int y, int width, int height)
{
    Darken(half_dark, {x, y, width, height});
}

void VGAPAL8Device::DarkenRect25Percent(int x, int y, int width, int height)
{
    Darken(quarter_dark, {x, y, width, height});
}

void VGAPAL8Device::BlitColor(
    int red, int green, int blue, int x, int y, int width, int height, int pitch,
    const uint8_t* mask)
{
    const uint8_t colour = FindColor1(red, green, blue, Palette.data());
    CombinePixels(
        target_, {x, y, width, height}, PixelRows{mask, pitch},
        [=](auto, uint8_t page, uint8_t inside) { return inside ? colour : page; });
}

void VGAPAL8Device::ChromaBlit565(
    const uint16_t* pixels, int x, int y, int width, int height, uint16_t key)
{
    const WithoutClipRectangle unclipped(*this);
    CombinePixels(
        target_, {x, y, width, height}, PixelRows{pixels, width},
        [&](auto, uint8_t page, uint16_t pixel) {
            return pixel == key ? page : tables_.Map565ToByte[pixel];
        });
}

void VGAPAL8Device::DrawPixels(PixelNode* pixels, int n, int x, int y)
{
    // On a fine screen they would be too small to see.
    const int width = Width > 320 ? 2 : 1, height = Height > 240 ? 2 : 1;
    const WithoutClipRectangle unclipped(*this);
    const Area& extent = target_.Extent;
    for (int i = 0; i < n; ++i) {
        const int left = WholePixels(double(pixels[i].X) + x);
        const int top = WholePixels(double(pixels[i].Y) + y);
        if (left >= extent.X && top >= extent.Y)
            Fill(target_, {left, top, width, height}, tables_.Map565ToByte[pixels[i].Color]);
    }
}
