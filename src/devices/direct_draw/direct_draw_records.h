#pragma once

#include <cstdint>

// The results, flags and descriptions that DirectDraw's objects take and give.

using HRESULT = int32_t; // below 0 for a failure

constexpr HRESULT DD_OK = 0;
constexpr HRESULT E_NOTIMPL = HRESULT(0x80004001);
constexpr HRESULT E_OUTOFMEMORY = HRESULT(0x8007000E);
constexpr HRESULT DDERR_INVALIDPARAMS = HRESULT(0x80070057);
constexpr HRESULT DDERR_OUTOFVIDEOMEMORY = HRESULT(0x8876017C);
constexpr HRESULT DDERR_SURFACELOST = HRESULT(0x887601C2);
constexpr HRESULT DDERR_NOTLOCKED = HRESULT(0x88760248);
constexpr HRESULT DDERR_NOMIPMAPS = HRESULT(0x8876024F);

constexpr uint32_t DDSCL_FULLSCREEN = 0x10, DDSCL_EXCLUSIVE = 0x1;
constexpr uint32_t DDLOCK_WAIT = 0x1, DDFLIP_WAIT = 0x1;
constexpr uint32_t DDBLT_WAIT = 0x1, DDBLT_ALPHASRC = 0x2;
constexpr uint32_t DDCKEY_SRCBLT = 0x1;
constexpr uint32_t DDPCAPS_8BIT = 0x40, DDPCAPS_ALLOW256 = 0x4;

constexpr uint32_t DDPF_ALPHAPIXELS = 0x1, DDPF_PALETTEINDEXED8 = 0x20, DDPF_RGB = 0x40;

struct DDPIXELFORMAT {
    uint32_t Size = 32;
    uint32_t Flags = 0;
    int Bits = 0;
    uint32_t RedMask = 0, GreenMask = 0, BlueMask = 0, AlphaMask = 0;

    bool operator==(const DDPIXELFORMAT& other) const // whatever their sizes say
    {
        return Flags == other.Flags && Bits == other.Bits && RedMask == other.RedMask &&
               GreenMask == other.GreenMask && BlueMask == other.BlueMask &&
               AlphaMask == other.AlphaMask;
    }
};

constexpr DDPIXELFORMAT PixelFormat565 = {32, DDPF_RGB, 16, 0xF800, 0x07E0, 0x001F};
constexpr DDPIXELFORMAT PixelFormat555 = {32, DDPF_RGB, 16, 0x7C00, 0x03E0, 0x001F};
constexpr DDPIXELFORMAT PixelFormatPal8 = {32, DDPF_RGB | DDPF_PALETTEINDEXED8, 8};
constexpr DDPIXELFORMAT PixelFormat4444 = {
    32, DDPF_RGB | DDPF_ALPHAPIXELS, 16, 0x0F00, 0x00F0, 0x000F, 0xF000};

// What a surface is for, and where it lies
enum : uint32_t {
    DDSCAPS_TEXTURE = 0x1,
    DDSCAPS_MIPMAP = 0x2,
    DDSCAPS_ZBUFFER = 0x4,
    DDSCAPS_3DDEVICE = 0x8,
    DDSCAPS_COMPLEX = 0x10,
    DDSCAPS_BACKBUFFER = 0x20,
    DDSCAPS_SYSTEMMEMORY = 0x40,
    DDSCAPS_FLIP = 0x200,
    DDSCAPS_PRIMARYSURFACE = 0x2000,
    DDSCAPS_VIDEOMEMORY = 0x4000,
};

// Which fields of a description count
enum : uint32_t {
    DDSD_CAPS = 0x1,
    DDSD_WIDTH = 0x2,
    DDSD_HEIGHT = 0x4,
    DDSD_PITCH = 0x8,
    DDSD_BACKBUFFERCOUNT = 0x10,
    DDSD_ZBUFFERBITDEPTH = 0x20,
    DDSD_MIPMAPCOUNT = 0x40,
    DDSD_LPSURFACE = 0x800,
    DDSD_PIXELFORMAT = 0x1000,
};

struct DDSURFACEDESC {
    uint32_t Size = 108;
    uint32_t Flags = 0;
    int Width = 0, Height = 0;
    int Pitch = 0; // bytes from row to row
    int BackBufferCount = 0, ZBufferBitDepth = 0, MipMapCount = 0;
    uint8_t* Surface = nullptr;
    DDPIXELFORMAT PixelFormat;
    uint32_t Caps = 0;
};

struct DDCOLORKEY {
    uint32_t Low, High;
};

struct PALETTEENTRY {
    uint8_t Red, Green, Blue, Flags;
};

// Is told of one thing after the other for as long as it gives 1.
using EnumerationCallback = int (*)(const DDSURFACEDESC& description, void* context);
