#pragma once

#include "devices/direct3d/d3d_hardware.h"
#include "gfx/texture_files.h"
#include "gfx/textures.h"

// The Direct3D device keeps a texture twice: in main memory, and in a surface on the board. When
// the board is full, a texture takes the surface of the least recently used one of its shape, and
// when there is none, all textures give theirs up. Main thread only.

// What a texture's surface is like.
struct SurfaceShape {
    int Width = 0, Height = 0, Levels = 0;
    MemoryPixelFormat Format{};

    bool operator==(const SurfaceShape&) const = default;
};

class D3DTextureMemory;

class DirectXTexture : public TextureMap {
public:
    DirectXTexture(std::string_view path, D3DTextureMemory& memory)
        : TextureMap(path), memory_(memory)
    {
    }
    ~DirectXTexture() override { ReleaseSurface(); }

    void PullIntoTextureMemory(int texture_unit) override;
    void GetTextureMapScales(float& u, float& v) const override { u = v = 1; }

    // The end of a texture's aliases, which has the surface.
    static DirectXTexture& Behind(TextureMap& texture);

    IDirectDrawSurface* Surface = nullptr; // null while it is not on the board
    IDirect3DTexture2* D3DTexture = nullptr;
    SurfaceShape Shape;        // of Surface
    bool SkipTopLevel = false; // a picture of 256 x 256 is on the board from 128 x 128 on
    uint32_t Upload = 0;       // the number of its last; a handle is good until the next

    void ReleaseSurface();

private:
    void LeaveTextureMemory() override { ReleaseSurface(); }

    D3DTextureMemory& memory_;
};

class D3DTextureMemory {
public:
    explicit D3DTextureMemory(const D3DHardware& hardware) : hardware_(hardware) {}

    void ForceHighColor() { force_high_color_ = true; }
    PixelFile ChooseFormat(DirectXTexture& texture, const MipMapHeader& header) const;
    void LoadPalette(int number, const uint8_t* colours);

    // Gives a surface to a texture without one, whose pixels are in main memory, and fills it.
    void Place(DirectXTexture& texture);
    void PurgeTextureMemory();

private:
    bool IsMadeSquare(const TextureMap& texture) const;
    SurfaceShape ShapeOf(const DirectXTexture& texture) const;
    HRESULT CreateSurface(DirectXTexture& texture);
    bool TakeSurfaceOfFriend(DirectXTexture& texture) const;

    void Upload(DirectXTexture& texture) const;
    void UploadLevel(
        const DirectXTexture& texture, int level, IDirectDrawSurface* staging,
        IDirectDrawSurface* target) const;
    Bytes TexelsOfLevel(const DirectXTexture& texture, int level, int pitch) const;

    const D3DHardware& hardware_;
    bool force_high_color_ = false;
    uint32_t uploads_ = 0;

    // Until the next purge, no surface of this size or more is asked for.
    static constexpr size_t NoFailedAllocation = 0x40000000;
    size_t smallest_failed_allocation_ = NoFailedAllocation;

    // For a board without palettes: the first, and whichever other was loaded last.
    std::array<std::array<uint16_t, 256>, 2> high_colour_palettes_{};
};
