#include "gfx/vga565_device.h"

#include "gfx/texture_files.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"
#include "gfx/windowed_display.h"
#include "platform/os_window.h"

#include <algorithm>

// The device's page, and what is kept for it.

namespace {

MemoryPixelFormat PageFormat()
{
    using platform::PixelFormat;
    const PixelFormat desktop = platform::GetScreenPixelFormat();
    return desktop == PixelFormat::Rgb565   ? MemoryPixelFormat::Rgb565
           : desktop == PixelFormat::Rgb555 ? MemoryPixelFormat::Rgb555
                                            : MemoryPixelFormat::Rgb888;
}

} // namespace

VGA565Device::VGA565Device(int width, int height)
{
    ScreenFormat = PageFormat();
    SetUpScreen(width, height, ScreenFormat);
    Width = InvisibleBM.Extent.Width;
    Height = InvisibleBM.Extent.Height;
    TakePage();
}

void VGA565Device::TakePage()
{
    Target = InvisibleBM;
    InitClippingRegion();
}

void VGA565Device::ResizeToWidthHeight(int width, int height)
{
    Width = width;
    Height = height;
    SetUpScreen(width, height, ScreenFormat);
    TakePage();
}

void VGA565Device::ResizeToClientWindow()
{
    ResetInvisibleBMToClientWindowSize(Width, Height);
    TakePage();
}

void VGA565Device::PageSwap()
{
    PageFlip();
}

std::unique_ptr<TrueColorBitmap> VGA565Device::ScreenCapture()
{
    return CapturePixels(InvisibleBM, Width, Height);
}

void VGA565Device::LoadPalette(int number, const uint8_t* colours)
{
    if (number != 0)
        return;
    WithPageFormat(ScreenFormat, [&](auto format) {
        for (uint32_t& colour : palette_) {
            colour = format.Pack(colours[0], colours[1], colours[2]);
            colours += 3;
        }
    });
}

PixelFile VGA565Device::GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header)
{
    const PixelFile with_palette = MemoryDevice::GetTextureFormatInfo(texture, header);
    const bool is_image = texture->Attributes & TextureFromImage;
    if (texture->Flags & TexturePaletted && !is_image)
        return with_palette;

    const bool has_wide_page = ScreenFormat == MemoryPixelFormat::Rgb888;
    const bool needs_alpha = texture->Flags & TextureNeedsAlpha;
    texture->MemFormat = !needs_alpha    ? ScreenFormat
                         : has_wide_page ? MemoryPixelFormat::Argb8888
                                         : MemoryPixelFormat::Argb4444;
    texture->MemRequired *= BytesPerPixel(texture->MemFormat);
    return has_wide_page ? PixelFile::None : needs_alpha ? PixelFile::Argb4444 : PixelFile::Rgb565;
}
