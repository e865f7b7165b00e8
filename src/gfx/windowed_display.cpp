#include "gfx/windowed_display.h"

#include "base/bytes.h"
#include "platform/os_window.h"

#include <algorithm>
#include <utility>

using platform::CursorShape;
using platform::PixelFormat;

DrawTarget InvisibleBM;

namespace {

void MakePage(int width, int height, MemoryPixelFormat format)
{
    static Bytes pixels;
    const int pixel_size = BytesPerPixel(format);
    const int pitch = (width * pixel_size + 7) & ~7;
    pixels.assign(size_t(pitch) * height, 0);
    InvisibleBM = {pixels.data(), pitch, {0, 0, pitch / pixel_size, height}, format};
}

PixelFormat WindowFormat(MemoryPixelFormat format)
{
    return format == MemoryPixelFormat::Rgb565   ? PixelFormat::Rgb565
           : format == MemoryPixelFormat::Rgb555 ? PixelFormat::Rgb555
                                                 : PixelFormat::Rgb32;
}

} // namespace

void SetUpScreen(int width, int height, MemoryPixelFormat format)
{
    MakePage(width, height, format);
    const platform::WindowPlace place = platform::GetWindowPlace();
    const Area& page = InvisibleBM.Extent;
    if (place.Width != page.Width || place.Height != page.Height)
        platform::SetWindowSize({page.Width, page.Height});
}

void ResetInvisibleBMToClientWindowSize(int& width, int& height)
{
    const platform::WindowPlace place = platform::GetWindowPlace();
    width = std::max(place.Width, 1);
    height = std::max(place.Height, 1);
    MakePage(width, height, InvisibleBM.Format);
}

void PageFlip()
{
    BlitBackRegionToVisiblePage(0, 0, InvisibleBM.Extent.Width, InvisibleBM.Extent.Height);
}

void BlitBackRegionToVisiblePage(int x, int y, int width, int height)
{
    const auto& [pixels, pitch, page, format] = InvisibleBM;
    platform::Present(
        {pixels, pitch, {page.Width, page.Height}, WindowFormat(format)}, x, y, width, height);
}

void GUISetCursor(uint32_t code)
{
    constexpr std::pair<uint32_t, CursorShape> shapes[] = {
        {2, CursorShape::Cross},        {3, CursorShape::Wait},
        {0x101, CursorShape::SizeWE},   {0x102, CursorShape::SizeWE},
        {0x104, CursorShape::SizeNS},   {0x108, CursorShape::SizeNS},
        {0x105, CursorShape::SizeNWSE}, {0x10A, CursorShape::SizeNWSE},
        {0x106, CursorShape::SizeNESW}, {0x109, CursorShape::SizeNESW},
    };
    const auto found = std::ranges::find(shapes, code, &std::pair<uint32_t, CursorShape>::first);
    platform::SetCursor(found == std::end(shapes) ? CursorShape::Arrow : found->second);
}
