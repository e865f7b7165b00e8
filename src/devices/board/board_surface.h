#pragma once

#include "base/bytes.h"
#include "gfx/draw_target.h"

#include <array>

// What the graphics board draws on and with: screens, depth buffers and textures.

enum class SurfaceFormat { Rgb565, Rgb555, Palette8, Argb4444, Rgb24, Rgb32, Depth16, Depth32 };

constexpr int BytesPerPixel(SurfaceFormat format)
{
    constexpr int bytes[] = {2, 2, 1, 2, 3, 4, 2, 4};
    return bytes[size_t(format)];
}

// Channels from 0 to 255.
struct Rgba {
    int Red = 0, Green = 0, Blue = 0, Alpha = 255;

    static Rgba FromArgb(uint32_t argb)
    {
        return {int(argb >> 16 & 255), int(argb >> 8 & 255), int(argb & 255), int(argb >> 24)};
    }
};

// The product of two channels, of which 255 stands for one.
inline int ChannelProduct(int a, int b)
{
    return (a * b + 127) / 255;
}

using BoardPalette = std::array<uint32_t, 256>; // 0x00RRGGBB

class BoardSurface {
public:
    int Width = 0, Height = 0;
    int Pitch = 0; // bytes from row to row, more than a row has
    SurfaceFormat Format{};
    Bytes Pixels;

    BoardSurface() = default;
    BoardSurface(int width, int height, SurfaceFormat format); // all 0

    uint8_t* At(int x, int y) { return &Pixels[size_t(y) * Pitch + x * BytesPerPixel(Format)]; }
    Area Extent() const { return {0, 0, Width, Height}; }

    // Both are cut to the surface. Depths run from 0, the nearest, to 1.
    void Fill(const Area& area, const Rgba& colour);
    void FillDepth(const Area& area, float depth);

    // Hands it to the windowed display, which takes its size: there is no full screen.
    void Show() const;
};
