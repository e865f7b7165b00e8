#pragma once

#include "gfx/colour.h"
#include "gfx/gfx_device.h"

// What windows and controls have in common when they draw themselves. Places are those of the
// screen.

// While it lives, drawing also stays within this rectangle; both corners are part of it. Nothing is
// drawn when it lies outside the clip rectangle that was in force.
class NarrowClip {
public:
    NarrowClip(int x1, int y1, int x2, int y2);
    ~NarrowClip() { CurGfxDevice->SetClippingRegion(min_x_, min_y_, max_x_, max_y_); }
    NarrowClip(const NarrowClip&) = delete;
    NarrowClip& operator=(const NarrowClip&) = delete;

    // Nothing of the rectangle is to be drawn.
    bool IsEmpty() const
    {
        return GfxDevice::clip_minx > GfxDevice::clip_maxx ||
               GfxDevice::clip_miny > GfxDevice::clip_maxy;
    }

private:
    const int min_x_ = GfxDevice::clip_minx, min_y_ = GfxDevice::clip_miny;
    const int max_x_ = GfxDevice::clip_maxx, max_y_ = GfxDevice::clip_maxy;
};

// Covers an area with a texture, whose first tile begins at x, y. The last tiles may pass x2 and
// y2.
void TileTexture(TextureMap* texture, int x, int y, int x2, int y2);

// The shadow to the right of a box and below it.
void DrawShadow(int x, int y, int width, int height, int depth);

// A thin edge just inside a box that has no frame, which sets it off from what lies behind it.
void DrawBrassEdge(int x, int y, int width, int height);

// The ground of a text field or of a scroll bar's track, which looks sunken: it is darkened towards
// its upper and left edge, over so many pixels.
void DrawWell(int x1, int y1, int x2, int y2, const Colour& colour, int shade);
