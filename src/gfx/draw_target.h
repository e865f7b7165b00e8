#pragma once

#include "gfx/area.h"
#include "gfx/pixel_formats.h"

#include <cstddef>
#include <memory>

class TrueColorBitmap;

// Where drawing goes, and what of it may be drawn on. Places are those of the page.

// Pixels in rows, from one on.
template <class Pixel>
struct PixelRows {
    Pixel* First;
    ptrdiff_t Pitch; // pixels from row to row; negative when the rows lie upward in memory

    PixelRows From(int x, int y) const { return {First + y * Pitch + x, Pitch}; }
};

// The page, or a texture that stands in for a part of it.
struct DrawTarget {
    uint8_t* Pixels = nullptr;
    int Pitch = 0; // bytes from row to row
    Area Extent{};
    MemoryPixelFormat Format = MemoryPixelFormat::None;

    template <class Pixel>
    PixelRows<Pixel> From(int x, int y) const
    {
        const PixelRows<Pixel> rows{
            reinterpret_cast<Pixel*>(Pixels), Pitch / ptrdiff_t(sizeof(Pixel))};
        return rows.From(x - Extent.X, y - Extent.Y);
    }
};

// Its upper left corner in plain colours, whose low bits may be 0. Black unless it has a page
// format.
std::unique_ptr<TrueColorBitmap> CapturePixels(const DrawTarget& target, int width, int height);

// One that is known to have a byte for each pixel, an index of the palette.
struct IndexTarget : DrawTarget {};

// What is left of an area inside the target and the device's clip rectangle; false when that is
// nothing.
struct VisibleArea : Area {
    int SkippedColumns, SkippedRows; // at the area's left and at its top

    explicit operator bool() const { return Width > 0 && Height > 0; }
};
VisibleArea ClipCoordinates(const DrawTarget& target, const Area& area);
