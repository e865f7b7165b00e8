#include "devices/direct3d/d3d_hardware.h"

#include "base/fail.h"

#include <algorithm>

namespace {

constexpr size_t MAX_DISPLAY_MODES = 200;
constexpr size_t least_memory_for_mipmaps = 2560 << 10;

// By which "Init failed" names them
constexpr int step_of_screen_buffers = 9, step_of_z_buffer = 11;

struct MyDisplayModeDesc {
    int Width, Height, Bits;
    bool operator==(const MyDisplayModeDesc&) const = default;
};

int EnumDisplayModesCB(const DDSURFACEDESC& description, void* context)
{
    auto& modes = *static_cast<std::vector<MyDisplayModeDesc>*>(context);
    if (modes.size() == MAX_DISPLAY_MODES)
        Fail("inc MAX_DISPLAY_MODES!!!");
    modes.push_back({description.Width, description.Height, description.PixelFormat.Bits});
    return 1;
}

int TextureEnumCB(const DDSURFACEDESC& description, void* context)
{
    static_cast<std::vector<DDPIXELFORMAT>*>(context)->push_back(description.PixelFormat);
    return 1;
}

int BitsOf(DisplayFormat format)
{
    switch (format) {
    case DisplayFormat::Palette8:
        return 8;
    case DisplayFormat::Rgb565:
    case DisplayFormat::Rgb555:
    case DisplayFormat::Any16:
        return 16;
    case DisplayFormat::Rgb24:
        return 24;
    case DisplayFormat::Rgb32:
        return 32;
    }
    Fail("Unknown GFXPixel Format");
}

MemoryPixelFormat FormatOfScreen(const DDPIXELFORMAT& format)
{
    switch (format.Bits) {
    case 16:
        return format.RedMask == PixelFormat555.RedMask ? MemoryPixelFormat::Rgb555
                                                        : MemoryPixelFormat::Rgb565;
    case 24:
        return MemoryPixelFormat::None;
    case 32:
        return MemoryPixelFormat::Rgb888;
    }
    Fail("Unknown screen format????");
}

void LogSurfaceAttributes(IDirectDrawSurface* surface)
{
    DDSURFACEDESC description;
    MustSucceed(surface->GetSurfaceDesc(&description), "log suface desc");
}

} // namespace

D3DHardware::D3DHardware(const DisplayMode& mode) : Screen(SizeOfResolution(mode.Res))
{
    if (mode.Res == DisplayRes::Res320x400)
        Fail("Unsupported display res");
    OpenDirectDraw(mode.Driver);
    SetDisplayMode(mode.Format);
    if (!CreateScreenBuffers() || !CreateZBuffer())
        return;
    CreatePalettes();
    MustSucceed(
        lpDDrawDev2->GetAvailableVidMem(DDSCAPS_TEXTURE, &TexMemAfterScreenBuffers),
        "Couldn't get ddraw capabilities in GetHardwareTextureMem!");
    CreateDevice();
    CreateViewport();

    if (HasWeakDriver()) {
        D3DCapFlags.TableFog = false;
        D3DCapFlags.VertexFog = D3DCapFlags.MipmappingOff = true;
    }
    if (TexMemAfterScreenBuffers < least_memory_for_mipmaps)
        D3DCapFlags.MipmappingOff = true;
    if (mode.Flags & NoFogFlag)
        D3DCapFlags.TableFog = D3DCapFlags.VertexFog = false;
    D3D_CALL(lpD3DDevice2, SetCurrentViewport(lpViewport2));
}

D3DHardware::~D3DHardware()
{
    ReleaseAndClear(lpbackgroundmat);
    ReleaseAndClear(lpViewport2);
    ReleaseAndClear(lpD3DDevice2);
    ReleaseAndClear(lpD3D2);
    for (IDirectDrawPalette*& palette : lpDXPalettes)
        ReleaseAndClear(palette);
    MustSucceed(ReleaseScreen(), "failed to release directdraw");
}

// Gives the result of DirectDraw's own release.
HRESULT D3DHardware::ReleaseScreen()
{
    ReleaseAndClear(lpDDSZBuffer);
    ReleaseAndClear(lpDDSBack);
    ReleaseAndClear(lpDDSFront);
    return ReleaseAndClear(lpDDrawDev2);
}

void D3DHardware::OpenDirectDraw(void* driver)
{
    IDirectDraw* first;
    MustSucceed(DirectDrawCreate(driver, &first), "could not create primary direct draw device");
    MustSucceed(first->QueryInterface(&lpDDrawDev2), "could not query ddraw interface for DDraw2");
    MustSucceed(first->Release(), "DDraw failed to release!");
    CheckResult(
        lpDDrawDev2->SetCooperativeLevel(DDSCL_FULLSCREEN | DDSCL_EXCLUSIVE),
        "could not set ddraw co-op level exclusive mode");
}

void D3DHardware::SetDisplayMode(DisplayFormat format)
{
    const auto [width, height] = Screen;
    BPP = BitsOf(format);
    std::vector<MyDisplayModeDesc> modes;
    lpDDrawDev2->EnumDisplayModes(&modes, EnumDisplayModesCB);
    if (std::ranges::count(modes, MyDisplayModeDesc{width, height, BPP}) == 0)
        Fail(
            "Requested Display mode isn't availible (width %d height %d bits per pixel %d)", width,
            height, BPP);
    if (const HRESULT result = lpDDrawDev2->SetDisplayMode(width, height, BPP, 0, 0); result < 0)
        Fail(
            "couldn't set display mode %x  %d-> width: %d   height: %d   bits_pp: %d", result,
            LowHalf(result), width, height, BPP);
}

bool D3DHardware::CreateScreenBuffers()
{
    HRESULT result = lpDDrawDev2->CreateSurface(
        {.Flags = DDSD_CAPS | DDSD_BACKBUFFERCOUNT,
         .BackBufferCount = 1,
         .Caps = DDSCAPS_PRIMARYSURFACE | DDSCAPS_FLIP | DDSCAPS_COMPLEX | DDSCAPS_3DDEVICE |
                 DriverMemoryCaps},
        &lpDDSFront);
    if (result >= 0)
        result = lpDDSFront->GetAttachedSurface(DDSCAPS_BACKBUFFER | DriverMemoryCaps, &lpDDSBack);
    if (result < 0)
        return Abandon(step_of_screen_buffers, result);
    LogSurfaceAttributes(lpDDSFront);
    LogSurfaceAttributes(lpDDSBack);
    ScreenBufferPixelFormat = FormatOfScreen(FrontDescription().PixelFormat);
    return true;
}

bool D3DHardware::CreateZBuffer()
{
    const auto create = [&] {
        return lpDDrawDev2->CreateSurface(
            {.Flags = DDSD_CAPS | DDSD_WIDTH | DDSD_HEIGHT | DDSD_ZBUFFERBITDEPTH,
             .Width = Screen.Width,
             .Height = Screen.Height,
             .ZBufferBitDepth = ZBPP,
             .Caps = DDSCAPS_ZBUFFER | DriverMemoryCaps},
            &lpDDSZBuffer);
    };
    HRESULT result = create();
    if (result < 0 && ScreenBufferPixelFormat == MemoryPixelFormat::Rgb888) {
        ZBPP = 32; // some boards want it as deep as the screen
        result = create();
    }
    if (result >= 0)
        result = lpDDSBack->AddAttachedSurface(lpDDSZBuffer);
    if (result < 0)
        return Abandon(step_of_z_buffer, result);
    LogSurfaceAttributes(lpDDSZBuffer);
    return true;
}

// Gives false, if it returns.
bool D3DHardware::Abandon(int step, HRESULT result)
{
    ReleaseScreen();
    if (!IsOutOfMemory(result))
        Fail(
            "Init failed line %d   %d x %d x %d Z: %d (code = %x  %d)", step, Screen.Width,
            Screen.Height, BPP, ZBPP, result, LowHalf(result));
    return false;
}

DDSURFACEDESC D3DHardware::FrontDescription() const
{
    DDSURFACEDESC description;
    CheckResult(lpDDSFront->GetSurfaceDesc(&description), "could not get front surface desc");
    return description;
}

void D3DHardware::CreatePalettes()
{
    std::array<PALETTEENTRY, 256> black;
    black.fill({0, 0, 0, PaletteEntryFlags});
    for (int i = 0; i < PaletteCount; ++i)
        CheckResult(
            lpDDrawDev2->CreatePalette(DDPCAPS_8BIT | DDPCAPS_ALLOW256, black, &lpDXPalettes[i]),
            "create palette in LoadPalette failed " + std::to_string(i));
    if (FrontDescription().PixelFormat.Flags & DDPF_PALETTEINDEXED8) {
        CheckResult(lpDDSFront->SetPalette(lpDXPalettes[0]), "set palette front failed");
        CheckResult(lpDDSBack->SetPalette(lpDXPalettes[0]), "set palette back failed");
    }
}

void D3DHardware::CreateDevice()
{
    MustSucceed(lpDDrawDev2->QueryInterface(&lpD3D2), "query interface d3d2 failed!");
    D3D_CALL(lpD3D2, CreateDevice(IID_IDirect3DHALDevice,lpDDSBack,&lpD3DDevice2));

    D3DDEVICEDESC lpD3DCurHardwareCaps, lpD3DCurSoftwareCaps;
    D3D_CALL(lpD3DDevice2, GetCaps(&lpD3DCurHardwareCaps,&lpD3DCurSoftwareCaps));
    SetCapabilities(lpD3DCurSoftwareCaps.ColorModel ? lpD3DCurSoftwareCaps : lpD3DCurHardwareCaps);
    D3DCapFlags.TextureFilters = lpD3DCurHardwareCaps.TextureFilterCaps;

    void* const context = &TextureFormatsDesc;
    D3D_CALL(lpD3DDevice2, EnumTextureFormats(TextureEnumCB,context));
    MustConvertPal8ToHighColor = !IsTexFormatSupported(PixelFormatPal8);
}

void D3DHardware::SetCapabilities(const D3DDEVICEDESC& description)
{
    D3DCapFlags.AlphaTextures = description.TextureCaps & D3DPTEXTURECAPS_ALPHA;
    D3DCapFlags.ModulateAlpha = description.TextureBlendCaps & D3DPTBLENDCAPS_MODULATEALPHA;
    D3DCapFlags.BlendsOntoOne = description.DestBlendCaps & D3DPBLENDCAPS_ONE;
    D3DCapFlags.TableFog = description.RasterCaps & D3DPRASTERCAPS_FOGTABLE;
    D3DCapFlags.VertexFog =
        !D3DCapFlags.TableFog && description.RasterCaps & D3DPRASTERCAPS_FOGVERTEX;
    MustConvertToSquareTexture = description.TextureCaps & D3DPTEXTURECAPS_SQUAREONLY;
}

void D3DHardware::CreateViewport()
{
    D3D_CALL(lpD3D2, CreateViewport(&lpViewport2,NULL));
    D3D_CALL(lpD3DDevice2, AddViewport(lpViewport2));
    const float aspect = float(Screen.Width) / Screen.Height;
    const D3DVIEWPORT2 viewport = {
        .X = 0,
        .Y = 0,
        .Width = Screen.Width,
        .Height = Screen.Height,
        .ClipX = -1,
        .ClipY = aspect,
        .ClipWidth = 2,
        .ClipHeight = 2 * aspect,
        .MinZ = 0,
        .MaxZ = 1};
    CheckResult(lpViewport2->SetViewport2(viewport), "could not set the viewport!");
    D3D_CALL(lpD3D2, CreateMaterial(&lpbackgroundmat,NULL));
    SetBackground(1, 1, 1);
}

void D3DHardware::SetBackground(float red, float green, float blue)
{
    CheckResult(
        lpbackgroundmat->SetMaterial({.Red = red, .Green = green, .Blue = blue, .RampSize = 1}),
        "could not set the background material!");
    uint32_t backhandle;
    CheckResult(
        lpbackgroundmat->GetHandle(lpD3DDevice2, &backhandle),
        "could not get background material handle!");
    CheckResult(lpViewport2->SetBackground(backhandle), "could not set background material!");
}

// One that cannot make a texture with smaller levels, or cannot lock it.
bool D3DHardware::HasWeakDriver() const
{
    IDirectDrawSurface* trial;
    const HRESULT result = lpDDrawDev2->CreateSurface(
        TextureDescription(16, 16, 5, PixelFormat565, DriverMemoryCaps), &trial);
    if (result == DDERR_NOMIPMAPS)
        return true;
    CheckResult(result, "FAIL");
    DDSURFACEDESC description;
    const bool is_weak = trial->Lock(&description, DDLOCK_WAIT) == E_NOTIMPL;
    if (!is_weak)
        trial->Unlock();
    trial->Release();
    return is_weak;
}

DDSURFACEDESC D3DHardware::TextureDescription(
    int width, int height, int levels, const DDPIXELFORMAT& format, uint32_t memory)
{
    return {
        .Flags = DDSD_CAPS | DDSD_WIDTH | DDSD_HEIGHT | DDSD_PIXELFORMAT | DDSD_MIPMAPCOUNT,
        .Width = width,
        .Height = height,
        .MipMapCount = levels,
        .PixelFormat = format,
        .Caps = DDSCAPS_TEXTURE | DDSCAPS_MIPMAP | DDSCAPS_COMPLEX | memory};
}

bool D3DHardware::IsTexFormatSupported(const DDPIXELFORMAT& format) const
{
    return std::ranges::count(TextureFormatsDesc, format) > 0;
}

MemoryPixelFormat D3DHardware::HighColorFormat() const
{
    if (IsTexFormatSupported(PixelFormat565))
        return MemoryPixelFormat::Rgb565;
    if (IsTexFormatSupported(PixelFormat555))
        return MemoryPixelFormat::Rgb555;
    Fail("NO HIGH COLOR FORMATS SUPPORTED????");
}
