#include "gui/painting.h"

#include "gfx/textures.h"

#include <algorithm>

NarrowClip::NarrowClip(int x1, int y1, int x2, int y2)
{
    CurGfxDevice->SetClippingRegion(
        std::max(x1, min_x_), std::max(y1, min_y_), std::min(x2, max_x_), std::min(y2, max_y_));
}

void TileTexture(TextureMap* texture, int x, int y, int x2, int y2)
{
    // The one pixel that stands in for a missing picture would be drawn half a million times.
    if (texture->Attributes & TexturePlaceholder)
        return;
    // Tiles before the clip rectangle are left out.
    const int width = std::max(texture->Width, 1), height = std::max(texture->Height, 1);
    x += std::max(0, GfxDevice::clip_minx - x) / width * width;
    y += std::max(0, GfxDevice::clip_miny - y) / height * height;
    x2 = std::min(x2, GfxDevice::clip_maxx);
    y2 = std::min(y2, GfxDevice::clip_maxy);
    for (int tile_x = x; tile_x <= x2; tile_x += width)
        for (int tile_y = y; tile_y <= y2; tile_y += height)
            CurGfxDevice->CopyTMap(tile_x, tile_y, texture);
}

void DrawShadow(int x, int y, int width, int height, int depth)
{
    CurGfxDevice->DarkenRect25Percent(x + width, y + depth, depth, height);
    CurGfxDevice->DarkenRect25Percent(x + depth, y + height, width - depth, depth);
}

void DrawBrassEdge(int x, int y, int width, int height)
{
    constexpr Colour ink = {11, 14, 17}, brass = {161, 126, 58};
    int right = x + width - 1, bottom = y + height - 1;
    for (const auto& [red, green, blue] : {ink, brass}) {
        CurGfxDevice->ClearRegion(red, green, blue, x, y, right, y);
        CurGfxDevice->ClearRegion(red, green, blue, x, bottom, right, bottom);
        CurGfxDevice->ClearRegion(red, green, blue, x, y, x, bottom);
        CurGfxDevice->ClearRegion(red, green, blue, right, y, right, bottom);
        ++x, ++y, --right, --bottom;
    }
}

void DrawWell(int x1, int y1, int x2, int y2, const Colour& colour, int shade)
{
    CurGfxDevice->ClearRegion(colour.Red, colour.Green, colour.Blue, x1, y1, x2, y2);
    for (int i = 0; i < shade; ++i) {
        const auto Shaded = [&](int channel) {
            return channel + (channel / 3 - channel) * (shade - i) / shade;
        };
        const int red = Shaded(colour.Red), green = Shaded(colour.Green),
                  blue = Shaded(colour.Blue);
        CurGfxDevice->ClearRegion(red, green, blue, x1 + i, y1 + i, x2, y1 + i);
        CurGfxDevice->ClearRegion(red, green, blue, x1 + i, y1 + i, x1 + i, y2);
    }
}
