#include "gfx/windowed_display.h"

#include "base/bytes.h"
#include "platform/os_window.h"

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

using platform::CursorShape;
using platform::PixelFormat;

DrawTarget InvisibleBM;
std::array<uint8_t, 3 * 256> Palette{};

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

// As far as the palette has these colours.
std::span<uint8_t> PaletteRange(int start, int count)
{
    if (start < 0 || start > 255)
        return {};
    return std::span(Palette).subspan(3 * start, 3 * std::clamp(count, 0, 256 - start));
}

// A page of indices in plain colours. Only the area is up to date.
platform::Picture ThroughPalette(int x, int y, int width, int height)
{
    std::array<uint32_t, 256> colours;
    for (size_t i = 0; i < colours.size(); ++i)
        colours[i] = Format888::Pack(Palette[3 * i], Palette[3 * i + 1], Palette[3 * i + 2]);

    static std::vector<uint32_t> shown;
    const Area& page = InvisibleBM.Extent;
    shown.resize(size_t(page.Width) * page.Height);
    const int64_t right = std::min<int64_t>(int64_t(x) + width, page.Width);
    const int64_t bottom = std::min<int64_t>(int64_t(y) + height, page.Height);
    for (int row = std::max(y, 0); row < bottom; ++row) {
        const uint8_t* indices = InvisibleBM.From<uint8_t>(0, row).First;
        uint32_t* to = &shown[size_t(row) * page.Width];
        for (int column = std::max(x, 0); column < right; ++column)
            to[column] = colours[indices[column]];
    }
    return {shown.data(), page.Width * 4, {page.Width, page.Height}, PixelFormat::Rgb32};
}

} // namespace

void SetPaletteRange(int start, int count, const uint8_t* colours)
{
    const std::span<uint8_t> range = PaletteRange(start, count);
    std::copy_n(colours, range.size(), range.begin());
}

void GetPaletteRange(int start, int count, uint8_t* colours)
{
    std::ranges::copy(PaletteRange(start, count), colours);
}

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
    platform::Picture picture = {pixels, pitch, {page.Width, page.Height}, WindowFormat(format)};
    if (format == MemoryPixelFormat::Palette8)
        picture = ThroughPalette(x, y, width, height);
    platform::Present(picture, x, y, width, height);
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
