#pragma once

#include "devices/board/board_triangles.h"
#include "devices/direct_draw/counted_object.h"

#include <span>

// DirectDraw as a thin front on the graphics board: just what the Direct3D device calls. The screen
// is always the main window. Main thread only.

class IDirect3D2;
class IDirect3DDevice2;
class IDirectDrawSurface;

DDPIXELFORMAT PixelFormatOf(SurfaceFormat format);

class IDirectDrawPalette : public CountedObject {
public:
    explicit IDirectDrawPalette(std::span<const PALETTEENTRY, 256> entries);
    HRESULT SetEntries(uint32_t flags, size_t first, std::span<const PALETTEENTRY> entries);

    const BoardPalette& Colours() const { return colours_; }

private:
    void Take(size_t first, std::span<const PALETTEENTRY> entries);

    BoardPalette colours_;
};

// Two other sides of a surface. They share its count of references.
class IDirect3DTexture2 {
public:
    explicit IDirect3DTexture2(IDirectDrawSurface& surface) : surface_(surface) {}
    HRESULT GetHandle(IDirect3DDevice2* device, uint32_t* handle); // if the board can draw with it
    HRESULT Release();

private:
    IDirectDrawSurface& surface_;
};

class IDirectDrawSurface3 {
public:
    explicit IDirectDrawSurface3(IDirectDrawSurface& surface) : surface_(surface) {}
    // From now on Blt reads the caller's pixels. Only for a surface in system memory.
    HRESULT SetSurfaceDesc(const DDSURFACEDESC& description);
    HRESULT Release();

private:
    IDirectDrawSurface& surface_;
};

// One picture. A front buffer has its back buffer attached, that its z-buffer, and each level of a
// texture the next smaller one.
class IDirectDrawSurface : public CountedObject {
public:
    IDirectDrawSurface(int width, int height, SurfaceFormat format, uint32_t caps);

    HRESULT QueryInterface(IDirect3DTexture2** texture);
    HRESULT QueryInterface(IDirectDrawSurface3** surface);
    HRESULT GetSurfaceDesc(DDSURFACEDESC* description);
    HRESULT GetAttachedSurface(uint32_t caps, IDirectDrawSurface** attached);
    HRESULT AddAttachedSurface(IDirectDrawSurface* attached);
    HRESULT SetPalette(IDirectDrawPalette* palette);
    HRESULT SetColorKey(uint32_t flags, const DDCOLORKEY& key);

    HRESULT Lock(DDSURFACEDESC* description, uint32_t flags); // all of it
    HRESULT Unlock();
    HRESULT Blt(IDirectDrawSurface* source, uint32_t flags); // all of one that is just the same
    HRESULT Flip(uint32_t flags);

    HRESULT IsLost();
    HRESULT Restore(); // without its picture

    // The rest is for the other objects, and stands in no record.
    HRESULT State() const; // DD_OK or DDERR_SURFACELOST
    BoardSurface& Picture() { return picture_; }
    IDirectDrawSurface* Attached() const { return attached_; }
    BoardTexture AsTexture(bool clamps) const;

private:
    friend IDirectDrawSurface3;
    friend class IDirectDraw2;

    ~IDirectDrawSurface() override;
    size_t VideoMemory() const;
    DDSURFACEDESC Description() const;

    BoardSurface picture_;
    const uint32_t caps_;
    int losses_seen_;
    bool is_locked_ = false;
    PixelRows<const uint8_t> lent_pixels_{}; // in place of the picture's

    HeldObject<IDirectDrawSurface> attached_;
    HeldObject<IDirectDrawPalette> palette_;
    IDirect3DTexture2 as_texture_{*this};
    IDirectDrawSurface3 as_surface3_{*this};
};

class IDirectDraw2 : public CountedObject {
public:
    IDirectDraw2() : CountedObject("DirectDraw2") {}

    HRESULT QueryInterface(IDirect3D2** direct3d);
    HRESULT SetCooperativeLevel(uint32_t flags);
    HRESULT EnumDisplayModes(void* context, EnumerationCallback callback);
    HRESULT SetDisplayMode(int width, int height, int bits, int refresh_rate, uint32_t flags);
    HRESULT GetAvailableVidMem(uint32_t caps, size_t* free);
    HRESULT CreateSurface(const DDSURFACEDESC& description, IDirectDrawSurface** surface);
    HRESULT CreatePalette(
        uint32_t flags, std::span<const PALETTEENTRY, 256> entries, IDirectDrawPalette** palette);

private:
    BoardMode mode_{};
};

class IDirectDraw : public CountedObject {
public:
    IDirectDraw() : CountedObject("DirectDraw") {}
    HRESULT QueryInterface(IDirectDraw2** direct_draw);
};

// There is one board, whatever the driver.
HRESULT DirectDrawCreate(void* driver, IDirectDraw** direct_draw);
