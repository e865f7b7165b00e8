#include "devices/direct_draw/direct_draw.h"

#include "devices/direct_draw/direct3d_objects.h"

#include <algorithm>

namespace {

constexpr struct FormatRow {
    SurfaceFormat OnBoard;
    DDPIXELFORMAT Described;
} formats[] = {
    {SurfaceFormat::Rgb565, PixelFormat565},
    {SurfaceFormat::Rgb555, PixelFormat555},
    {SurfaceFormat::Palette8, PixelFormatPal8},
    {SurfaceFormat::Argb4444, PixelFormat4444},
    {SurfaceFormat::Rgb24, {32, DDPF_RGB, 24, 0xFF0000, 0xFF00, 0xFF}},
    {SurfaceFormat::Rgb32, {32, DDPF_RGB, 32, 0xFF0000, 0xFF00, 0xFF}},
    {SurfaceFormat::Depth16, {.Bits = 16}},
    {SurfaceFormat::Depth32, {.Bits = 32}},
};

SurfaceFormat ScreenFormatWith(int bits)
{
    return bits == 8    ? SurfaceFormat::Palette8
           : bits == 16 ? TheBoard.Profile.HighColour
           : bits == 24 ? SurfaceFormat::Rgb24
                        : SurfaceFormat::Rgb32;
}

std::optional<SurfaceFormat> FormatOf(const DDPIXELFORMAT& pixel_format)
{
    const auto row = std::ranges::find(formats, pixel_format, &FormatRow::Described);
    return row == std::end(formats) ? std::nullopt : std::optional(row->OnBoard);
}

// One of the surfaces that a description asks for.
struct Link {
    int Width, Height;
    SurfaceFormat Format;
    uint32_t Caps;
};

// Each is attached to the one before. None when the description makes no sense.
std::vector<Link> ChainOf(const DDSURFACEDESC& wanted, const BoardMode& mode)
{
    const uint32_t caps = wanted.Caps;
    if (caps & DDSCAPS_PRIMARYSURFACE) {
        if (!mode.Bits || wanted.BackBufferCount != 1)
            return {};
        const SurfaceFormat format = ScreenFormatWith(mode.Bits);
        const uint32_t back_caps = (caps & ~DDSCAPS_PRIMARYSURFACE) | DDSCAPS_BACKBUFFER;
        return {
            {mode.Width, mode.Height, format, caps}, {mode.Width, mode.Height, format, back_caps}};
    }
    if (wanted.Width <= 0 || wanted.Height <= 0)
        return {};
    if (caps & DDSCAPS_ZBUFFER) {
        const bool is_deep = wanted.ZBufferBitDepth == 32;
        const SurfaceFormat format = is_deep ? SurfaceFormat::Depth32 : SurfaceFormat::Depth16;
        return {{wanted.Width, wanted.Height, format, caps}};
    }
    std::vector<Link> levels;
    if (const auto format = FormatOf(wanted.PixelFormat))
        for (int level = 0; level < wanted.MipMapCount; ++level)
            levels.push_back(
                {std::max(wanted.Width >> level, 1), std::max(wanted.Height >> level, 1), *format,
                 caps});
    return levels;
}

size_t FreeVideoMemory()
{
    return TheBoard.Profile.VideoMemory -
           std::min(TheBoard.UsedVideoMemory, TheBoard.Profile.VideoMemory);
}

} // namespace

DDPIXELFORMAT PixelFormatOf(SurfaceFormat format)
{
    return std::ranges::find(formats, format, &FormatRow::OnBoard)->Described;
}

HRESULT DirectDrawCreate(void*, IDirectDraw** direct_draw)
{
    return MakeObject(NoteCall("DirectDrawCreate"), direct_draw);
}

HRESULT IDirectDraw::QueryInterface(IDirectDraw2** direct_draw)
{
    return MakeObject(NoteCall("DirectDraw.QueryInterface"), direct_draw);
}

HRESULT IDirectDraw2::QueryInterface(IDirect3D2** direct3d)
{
    return MakeObject(NoteCall("DirectDraw2.QueryInterface"), direct3d);
}

HRESULT IDirectDraw2::SetCooperativeLevel(uint32_t flags)
{
    return NoteCall("DirectDraw2.SetCooperativeLevel", flags);
}

HRESULT IDirectDraw2::EnumDisplayModes(void* context, EnumerationCallback callback)
{
    if (const HRESULT failure = NoteCall("DirectDraw2.EnumDisplayModes"))
        return failure;
    for (const auto& [width, height, bits] : TheBoard.Profile.Modes) {
        const DDPIXELFORMAT format = PixelFormatOf(ScreenFormatWith(bits));
        if (callback({.Width = width, .Height = height, .PixelFormat = format}, context) != 1)
            break;
    }
    return DD_OK;
}

HRESULT
IDirectDraw2::SetDisplayMode(int width, int height, int bits, int refresh_rate, uint32_t flags)
{
    const HRESULT result =
        NoteCall("DirectDraw2.SetDisplayMode", width, height, bits, refresh_rate, flags);
    if (result == DD_OK)
        mode_ = {width, height, bits};
    return result;
}

HRESULT IDirectDraw2::GetAvailableVidMem(uint32_t caps, size_t* free)
{
    *free = FreeVideoMemory();
    return NoteCall("DirectDraw2.GetAvailableVidMem", caps);
}

HRESULT IDirectDraw2::CreateSurface(const DDSURFACEDESC& wanted, IDirectDrawSurface** surface)
{
    *surface = nullptr;
    if (const HRESULT failure = NoteCall(
            "DirectDraw2.CreateSurface", wanted.Caps, wanted.Flags, wanted.Width, wanted.Height,
            wanted.ZBufferBitDepth, wanted.PixelFormat.Bits, wanted.MipMapCount))
        return failure;
    const std::vector<Link> chain = ChainOf(wanted, mode_);
    if (chain.empty())
        return DDERR_INVALIDPARAMS;

    size_t size = 0;
    for (const Link& link : chain)
        size += size_t(link.Width) * link.Height * BytesPerPixel(link.Format);
    if (wanted.Caps & DDSCAPS_VIDEOMEMORY && size > FreeVideoMemory())
        return DDERR_OUTOFVIDEOMEMORY;

    for (auto link = chain.rbegin(); link != chain.rend(); ++link) {
        IDirectDrawSurface* const next = *surface;
        *surface = new IDirectDrawSurface(link->Width, link->Height, link->Format, link->Caps);
        (*surface)->attached_ = next;
        if (next)
            next->Drop();
    }
    return DD_OK;
}

HRESULT IDirectDraw2::CreatePalette(
    uint32_t flags, std::span<const PALETTEENTRY, 256> entries, IDirectDrawPalette** palette)
{
    return MakeObject(NoteCall("DirectDraw2.CreatePalette", flags), palette, entries);
}

IDirectDrawPalette::IDirectDrawPalette(std::span<const PALETTEENTRY, 256> entries)
    : CountedObject("Palette")
{
    Take(0, entries);
}

HRESULT
IDirectDrawPalette::SetEntries(uint32_t flags, size_t first, std::span<const PALETTEENTRY> entries)
{
    if (const HRESULT failure = NoteCall("Palette.SetEntries", flags, first, entries.size()))
        return failure;
    if (first + entries.size() > colours_.size())
        return DDERR_INVALIDPARAMS;
    Take(first, entries);
    return DD_OK;
}

void IDirectDrawPalette::Take(size_t first, std::span<const PALETTEENTRY> entries)
{
    for (const PALETTEENTRY& entry : entries)
        colours_[first++] = Format888::Pack(entry.Red, entry.Green, entry.Blue);
}
