#include "gfx/gfx_device.h"

#include "base/fail.h"
#include "base/linked_lists.h"
#include "base/ticks.h"
#include "gfx/draw_target.h"
#include "gfx/texture_cache.h"
#include "gfx/texture_files.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"

#include <cstdarg>
#include <cstdio>

GfxDevice* CurGfxDevice = nullptr;
std::map<DisplayDevice, DeviceMaker> DeviceMakers;

GfxDevice::GfxDevice()
{
    Width = 640;
    Height = 480;
    CoordOffsetX = CoordOffsetY = 0;
    MinZValue = MaxZValue = 0;
    CurDitherMode = 0;
    CurTextureLoadMode = TextureLoadMode::OnDemand;
}

GfxDevice::~GfxDevice()
{
    FrozenTexture = nullptr;
    TexturesByName.clear();
    WipeList(TextureList);
    SkinDirName.clear();
}

void GfxDevice::SetClippingRegion(int min_x, int min_y, int max_x, int max_y)
{
    clip_minx = min_x;
    clip_miny = min_y;
    clip_maxx = max_x;
    clip_maxy = max_y;
}

void GfxDevice::InitClippingRegion()
{
    SetClippingRegion(0, 0, Width - 1, Height - 1);
}

void GfxDevice::TmapBlit(float x1, float x2, float y1, float y2, float, TextureMap* texture, int)
{
    TmapBlit(WholePixels(x1), WholePixels(x2), WholePixels(y1), WholePixels(y2), texture);
}

void GfxDevice::SetTextureMode(TextureMap*, int mode, TextureMap*)
{
    CurDrawMode = mode & ~0x34008;
}

std::unique_ptr<TrueColorBitmap> GfxDevice::ScreenCapture()
{
    return nullptr;
}

PixelFile GfxDevice::GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header)
{
    if (header.Flags & MipMapHeader::Transparent) {
        texture->Flags |= TextureHasAlpha;
        texture->Attributes |= TextureTransparent;
    }
    texture->MipLevels = header.Levels;
    texture->MemFormat = MemoryPixelFormat::Palette8;
    texture->MemRequired = header.PixelCount();
    return PixelFile::Rp8;
}

uint32_t GfxDevice::GetFrameCount()
{
    return GetTimerCount();
}

void GfxDevice::PrintF(int x, int y, const char* format, ...)
{
    char text[200];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    DrawTextA(text, x, y);
}

void InitDisplay(DisplayDevice device, int width, int height)
{
    CleanupDisplay();
    const auto maker = DeviceMakers.find(device);
    if (maker == DeviceMakers.end())
        Fail("Unsupported device %d for given constructor!", int(device));
    CurGfxDevice = maker->second(width, height).release();
}

void CleanupDisplay()
{
    delete CurGfxDevice;
    CurGfxDevice = nullptr;
}
