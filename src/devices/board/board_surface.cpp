#include "devices/board/board_surface.h"

#include "devices/board/board_pixels.h"
#include "gfx/windowed_display.h"

namespace {

constexpr int row_alignment = 8, bytes_between_rows = 24;

// `store` writes one pixel; the others are copies of it.
void FillWith(BoardSurface& surface, const Area& whole, auto store)
{
    const Area area = Intersection(whole, surface.Extent());
    if (area.Width <= 0)
        return;
    const int size = BytesPerPixel(surface.Format);
    uint8_t* const first_row = surface.At(area.X, area.Y);
    for (int x = 0; x < area.Width; ++x)
        store(first_row + x * size);
    for (int y = 1; y < area.Height; ++y)
        std::copy_n(first_row, area.Width * size, surface.At(area.X, area.Y + y));
}

} // namespace

BoardSurface::BoardSurface(int width, int height, SurfaceFormat format)
    : Width(width), Height(height),
      Pitch(width * BytesPerPixel(format) / row_alignment * row_alignment + bytes_between_rows),
      Format(format), Pixels(size_t(Pitch) * height)
{
}

void BoardSurface::Fill(const Area& area, const Rgba& colour)
{
    FillWith(*this, area, [&](uint8_t* at) { StorePixel(Format, at, colour); });
}

void BoardSurface::FillDepth(const Area& area, float depth)
{
    FillWith(*this, area, [&](uint8_t* at) { StoreDepth(Format, at, DepthWord(Format, depth)); });
}

void BoardSurface::Show() const
{
    // The window knows no pixels of three bytes.
    const MemoryPixelFormat shown = Format == SurfaceFormat::Rgb565   ? MemoryPixelFormat::Rgb565
                                    : Format == SurfaceFormat::Rgb555 ? MemoryPixelFormat::Rgb555
                                                                      : MemoryPixelFormat::Rgb888;
    const Area& page = InvisibleBM.Extent;
    if (InvisibleBM.Format != shown || page.Width != Width || page.Height != Height)
        SetUpScreen(Width, Height, shown);

    const int size = BytesPerPixel(Format);
    for (int y = 0; y < Height; ++y) {
        const uint8_t* const from = &Pixels[size_t(y) * Pitch];
        uint8_t* const to = InvisibleBM.Pixels + size_t(y) * InvisibleBM.Pitch;
        if (size == BytesPerPixel(shown))
            std::copy_n(from, Width * size, to);
        else
            for (int x = 0; x < Width; ++x)
                StorePixel(
                    SurfaceFormat::Rgb32, to + 4 * x, LoadPixel(Format, from + x * size, nullptr));
    }
    PageFlip();
}
