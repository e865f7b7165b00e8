#include "devices/palettised/vgapal8_device.h"

#include "base/files.h"
#include "base/log.h"
#include "devices/texture_choice.h"
#include "gfx/texture_files.h"
#include "gfx/true_color_bitmap.h"
#include "gfx/windowed_display.h"

#include <cerrno>

namespace {

std::vector<uint16_t> ClearDepths(const Area& area)
{
    return std::vector<uint16_t>(size_t(area.Width) * area.Height, DepthTarget::Farthest);
}

} // namespace

VGAPAL8Device::VGAPAL8Device(DisplayRes res) : res_(res)
{
    MinZValue = 1;
    MaxZValue = 32767;
    ScreenFormat = MemoryPixelFormat::Palette8;
    SetUpMode(res);
}

void VGAPAL8Device::SetUpMode(DisplayRes res)
{
    const platform::Size size = SizeOfResolution(res);
    SetUpScreen(size.Width, size.Height, ScreenFormat);
    Width = size.Width;
    Height = size.Height;
    InitClippingRegion();
    if (PageDepths().empty())
        PageDepths() = ClearDepths(InvisibleBM.Extent);
    RenderToTexture(nullptr, 0, 0);
}

void VGAPAL8Device::TempSwitchTo640x480()
{
    if (is_switched_ || res_ == DisplayRes::Res640x480)
        return;
    is_switched_ = true;
    SetUpMode(DisplayRes::Res640x480);
}

void VGAPAL8Device::RestoreRes()
{
    if (!is_switched_)
        return;
    is_switched_ = false;
    SetUpMode(res_);
    switched_depths_ = std::vector<uint16_t>();
}

void VGAPAL8Device::RenderToTexture(TextureMap* texture, int x, int y)
{
    if (!texture && Rendered())
        Rendered()->Flags |= TextureClampsU;
    MemoryDevice::RenderToTexture(texture, WholePixels(x), WholePixels(y));
    if (Target.Format != ScreenFormat)
        Target.Extent = {}; // a picture of runs takes no drawing
    if (texture)
        texture_depths_ = ClearDepths(Target.Extent);
    target_ = {{Target}, (texture ? texture_depths_ : PageDepths()).data()};
}

void VGAPAL8Device::PageSwap()
{
    AnimTextureClocks[0] = int(++pages_shown_);
    PageFlip();
}

void VGAPAL8Device::PageSwap(void*)
{
    PageSwap();
}

std::unique_ptr<TrueColorBitmap> VGAPAL8Device::ScreenCapture()
{
    auto capture = std::make_unique<TrueColorBitmap>(Width, Height);
    uint8_t* to = capture->RGBData.data();
    for (int y = 0; y < Height; ++y)
        for (const uint8_t index : std::span(InvisibleBM.From<uint8_t>(0, y).First, Width))
            to = std::copy_n(&Palette[3 * index], 3, to);
    return capture;
}

void VGAPAL8Device::LoadPalette(int number, const uint8_t* colours)
{
    if (number != 0)
        return;
    constexpr char name[] = "ltables.dat";
    if (!tables_.Read(ReadRequiredFile(name)))
        FailToRead(name, ENODATA);
    SetPaletteRange(0, 256, colours);
    Log("read alpha tables");
    Log("read blend tables");
    Log("DONE!");
}

uint32_t VGAPAL8Device::MapARGBToColorHandleForGZBufTinted(uint32_t argb)
{
    const auto [red, green, blue] = Format888::Unpack(argb);
    return FindColor1(red, green, blue, Palette.data());
}

PixelFile VGAPAL8Device::GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header)
{
    const PixelFile indices = MemoryDevice::GetTextureFormatInfo(texture, header);
    if (!(header.Flags & MipMapHeader::HasAp8))
        return indices;
    texture->MemRequired *= 2;
    return PixelFile::Ap8;
}

void VGAPAL8Device::SetTextureMode(TextureMap* texture, int mode, TextureMap* second)
{
    MemoryDevice::SetTextureMode(texture, mode, second);
    TextureMap* const frame = ChooseTexture(texture, pages_shown_);
    if (!frame)
        return;
    frame_ = frame;
    float u_scale, v_scale;
    frame->Picture().GetTextureMapScales(u_scale, v_scale);
    scroll_u_ = int(frame->ScrollOffsetU * u_scale);
    scroll_v_ = int(frame->ScrollOffsetV * v_scale);
}

void VGAPAL8Device::SetConstColorVal(int red, int green, int blue)
{
    tint_ = tables_.TintFor(red, green, blue);
}

const TextureMap* VGAPAL8Device::IndicesOf(TextureMap* texture)
{
    const TextureMap* picture = texture ? &texture->Picture() : nullptr;
    return picture && picture->MemFormat == MemoryPixelFormat::Palette8 ? picture : nullptr;
}
