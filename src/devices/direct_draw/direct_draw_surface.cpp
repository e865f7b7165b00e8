#include "devices/direct_draw/direct_draw.h"

#include <algorithm>
#include <utility>

namespace {

// How often the board has lost all that is in its memory.
int Losses()
{
    static int losses = 0;
    return losses += std::exchange(TheBoard.Profile.SurfacesAreLost, false);
}

} // namespace

IDirectDrawSurface::IDirectDrawSurface(int width, int height, SurfaceFormat format, uint32_t caps)
    : CountedObject("Surface"), picture_(width, height, format), caps_(caps), losses_seen_(Losses())
{
    TheBoard.UsedVideoMemory += VideoMemory();
}

IDirectDrawSurface::~IDirectDrawSurface()
{
    TheBoard.UsedVideoMemory -= VideoMemory();
}

size_t IDirectDrawSurface::VideoMemory() const
{
    const size_t size = size_t(picture_.Width) * picture_.Height * BytesPerPixel(picture_.Format);
    return caps_ & DDSCAPS_VIDEOMEMORY ? size : 0;
}

DDSURFACEDESC IDirectDrawSurface::Description() const
{
    return {
        .Flags = DDSD_CAPS | DDSD_WIDTH | DDSD_HEIGHT | DDSD_PITCH | DDSD_PIXELFORMAT,
        .Width = picture_.Width,
        .Height = picture_.Height,
        .Pitch = picture_.Pitch,
        .PixelFormat = PixelFormatOf(picture_.Format),
        .Caps = caps_};
}

HRESULT IDirectDrawSurface::State() const
{
    return caps_ & DDSCAPS_VIDEOMEMORY && losses_seen_ != Losses() ? DDERR_SURFACELOST : DD_OK;
}

BoardTexture IDirectDrawSurface::AsTexture(bool clamps) const
{
    const auto& [width, height, pitch, format, pixels] = picture_;
    const BoardPalette* const colours = palette_ ? &palette_->Colours() : nullptr;
    return {pixels.data(), width, height, pitch, format, colours, clamps, clamps};
}

HRESULT IDirectDrawSurface::QueryInterface(IDirect3DTexture2** texture)
{
    if (const HRESULT failure = NoteCall("Surface.QueryInterface Texture"))
        return failure;
    Hold();
    *texture = &as_texture_;
    return DD_OK;
}

HRESULT IDirectDrawSurface::QueryInterface(IDirectDrawSurface3** surface)
{
    if (const HRESULT failure = NoteCall("Surface.QueryInterface Surface3"))
        return failure;
    Hold();
    *surface = &as_surface3_;
    return DD_OK;
}

HRESULT IDirectDrawSurface::GetSurfaceDesc(DDSURFACEDESC* description)
{
    *description = Description();
    return NoteCall("Surface.GetSurfaceDesc");
}

HRESULT IDirectDrawSurface::GetAttachedSurface(uint32_t caps, IDirectDrawSurface** attached)
{
    *attached = nullptr;
    if (const HRESULT failure = NoteCall("Surface.GetAttachedSurface", caps))
        return failure;
    if (!attached_ || (attached_->caps_ & caps) != caps)
        return DDERR_INVALIDPARAMS;
    attached_->Hold();
    *attached = attached_;
    return DD_OK;
}

HRESULT IDirectDrawSurface::AddAttachedSurface(IDirectDrawSurface* attached)
{
    if (const HRESULT failure = NoteCall("Surface.AddAttachedSurface"))
        return failure;
    const BoardSurface& other = attached->picture_;
    if (attached_ || other.Width != picture_.Width || other.Height != picture_.Height)
        return DDERR_INVALIDPARAMS;
    attached_ = attached;
    return DD_OK;
}

HRESULT IDirectDrawSurface::SetPalette(IDirectDrawPalette* palette)
{
    if (const HRESULT failure = NoteCall("Surface.SetPalette"))
        return failure;
    palette_ = palette;
    return DD_OK;
}

HRESULT IDirectDrawSurface::SetColorKey(uint32_t flags, const DDCOLORKEY& key)
{
    return NoteCall("Surface.SetColorKey", flags, key.Low, key.High);
}

HRESULT IDirectDrawSurface::Lock(DDSURFACEDESC* description, uint32_t flags)
{
    if (const HRESULT failure = NoteCall("Surface.Lock", flags))
        return failure;
    if (const HRESULT lost = State())
        return lost;
    is_locked_ = true;
    *description = Description();
    description->Surface = picture_.Pixels.data();
    return DD_OK;
}

HRESULT IDirectDrawSurface::Unlock()
{
    const bool was_locked = std::exchange(is_locked_, false);
    if (const HRESULT failure = NoteCall("Surface.Unlock"))
        return failure;
    return was_locked ? State() : DDERR_NOTLOCKED;
}

HRESULT IDirectDrawSurface::Blt(IDirectDrawSurface* source, uint32_t flags)
{
    if (const HRESULT failure = NoteCall("Surface.Blt", picture_.Width, picture_.Height, flags))
        return failure;
    const auto& [width, height, pitch, format, pixels] = source->picture_;
    if (width != picture_.Width || height != picture_.Height || format != picture_.Format)
        return DDERR_INVALIDPARAMS;
    PixelRows<const uint8_t> rows = source->lent_pixels_;
    if (!rows.First)
        rows = {pixels.data(), pitch};
    for (int y = 0; y < height; ++y)
        std::copy_n(rows.From(0, y).First, width * BytesPerPixel(format), picture_.At(0, y));
    return DD_OK;
}

HRESULT IDirectDrawSurface::Flip(uint32_t flags)
{
    if (const HRESULT failure = NoteCall("Surface.Flip", flags))
        return failure;
    if (!(caps_ & DDSCAPS_PRIMARYSURFACE))
        return DDERR_INVALIDPARAMS;
    if (const HRESULT lost = State())
        return lost;
    std::swap(picture_, attached_->picture_);
    picture_.Show();
    return DD_OK;
}

HRESULT IDirectDrawSurface::IsLost()
{
    const HRESULT failure = NoteCall("Surface.IsLost");
    return failure ? failure : State();
}

HRESULT IDirectDrawSurface::Restore()
{
    if (const HRESULT failure = NoteCall("Surface.Restore"))
        return failure;
    if (State() != DD_OK)
        std::ranges::fill(picture_.Pixels, 0);
    losses_seen_ = Losses();
    return DD_OK;
}

HRESULT IDirectDrawSurface3::SetSurfaceDesc(const DDSURFACEDESC& description)
{
    if (const HRESULT failure =
            NoteCall("Surface3.SetSurfaceDesc", description.Flags, description.Pitch))
        return failure;
    if (!(surface_.caps_ & DDSCAPS_SYSTEMMEMORY))
        return DDERR_INVALIDPARAMS;
    surface_.lent_pixels_ = {description.Surface, description.Pitch};
    return DD_OK;
}

HRESULT IDirectDrawSurface3::Release()
{
    const HRESULT failure = NoteCall("Surface3.Release");
    return failure ? failure : surface_.Drop();
}

HRESULT IDirect3DTexture2::GetHandle(IDirect3DDevice2*, uint32_t* handle)
{
    if (const HRESULT failure = NoteCall("Texture.GetHandle"))
        return failure;
    const BoardProfile& profile = TheBoard.Profile;
    const BoardSurface& picture = surface_.Picture();
    if (std::ranges::count(profile.TextureFormats, picture.Format) == 0 ||
        (profile.TakesSquareTexturesOnly && picture.Width != picture.Height))
        return DDERR_INVALIDPARAMS;
    *handle = surface_.Handle();
    return DD_OK;
}

HRESULT IDirect3DTexture2::Release()
{
    const HRESULT failure = NoteCall("Texture.Release");
    return failure ? failure : surface_.Drop();
}
