#pragma once

#include "devices/direct3d/d3d_results.h"
#include "gfx/display_modes.h"

// The objects of DirectDraw and Direct3D that the Direct3D device draws with, and what it has found
// out about the board. This class makes and releases them; the others of the device read it. Main
// thread only.
class D3DHardware {
public:
    static constexpr uint32_t DriverMemoryCaps = DDSCAPS_VIDEOMEMORY;
    static constexpr uint32_t NoFogFlag = 0x1; // of the mode
    static constexpr int PaletteCount = 3;

    // Every failure is fatal, but for a board whose memory is too small for the screen: then
    // nothing is held afterwards.
    explicit D3DHardware(const DisplayMode& mode);
    ~D3DHardware();
    D3DHardware(const D3DHardware&) = delete;
    D3DHardware& operator=(const D3DHardware&) = delete;

    bool IsOpen() const { return lpD3DDevice2; }

    IDirectDraw2* lpDDrawDev2 = nullptr;
    IDirectDrawSurface *lpDDSFront = nullptr, *lpDDSBack = nullptr, *lpDDSZBuffer = nullptr;
    std::array<IDirectDrawPalette*, PaletteCount> lpDXPalettes{};
    IDirect3DDevice2* lpD3DDevice2 = nullptr;
    IDirect3DViewport2* lpViewport2 = nullptr;

    platform::Size Screen{};
    MemoryPixelFormat ScreenBufferPixelFormat{}; // None for 24 bits, which the device doesn't write
    size_t TexMemAfterScreenBuffers = 0;

    struct {
        bool AlphaTextures, ModulateAlpha, BlendsOntoOne;
        bool TableFog, VertexFog; // one at most
        bool MipmappingOff;
        uint32_t TextureFilters;
    } D3DCapFlags{};
    bool MustConvertToSquareTexture = false, MustConvertPal8ToHighColor = false;

    bool IsTexFormatSupported(const DDPIXELFORMAT& format) const;
    MemoryPixelFormat HighColorFormat() const; // fatal when there is none

    // Of a surface for a texture in this memory.
    static DDSURFACEDESC TextureDescription(
        int width, int height, int levels, const DDPIXELFORMAT& format, uint32_t memory);

    static constexpr uint8_t PaletteEntryFlags = 0x44; // read only, and not to be merged

    // What the viewport clears with. Channels run from 0 to 1.
    void SetBackground(float red, float green, float blue);

private:
    void OpenDirectDraw(void* driver);
    void SetDisplayMode(DisplayFormat format);
    bool CreateScreenBuffers();
    bool CreateZBuffer();
    bool Abandon(int step, HRESULT result);
    HRESULT ReleaseScreen();
    DDSURFACEDESC FrontDescription() const;
    void CreatePalettes();
    void CreateDevice();
    void SetCapabilities(const D3DDEVICEDESC& description);
    void CreateViewport();
    bool HasWeakDriver() const;

    IDirect3D2* lpD3D2 = nullptr;
    IDirect3DMaterial2* lpbackgroundmat = nullptr;
    int BPP = 0, ZBPP = 16;
    std::vector<DDPIXELFORMAT> TextureFormatsDesc;
};
