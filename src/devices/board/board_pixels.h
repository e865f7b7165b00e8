#pragma once

#include "devices/board/board_surface.h"

#include <cstring>

// Single pixels of the board's formats.

template <class Word>
Word LoadWord(const uint8_t* at)
{
    Word word;
    std::memcpy(&word, at, sizeof word);
    return word;
}

template <class Word>
void StoreWord(uint8_t* at, Word word)
{
    std::memcpy(at, &word, sizeof word);
}

// A channel of so many bits as one of 8, so that its largest value gives 255.
constexpr int Widened(int channel, int bits)
{
    return channel << (8 - bits) | channel >> (2 * bits - 8);
}

// Only indices need the palette.
inline Rgba LoadPixel(SurfaceFormat format, const uint8_t* at, const BoardPalette* palette)
{
    switch (format) {
    case SurfaceFormat::Rgb565: {
        const int word = LoadWord<uint16_t>(at);
        return {Widened(word >> 11, 5), Widened(word >> 5 & 63, 6), Widened(word & 31, 5)};
    }
    case SurfaceFormat::Rgb555: {
        const int word = LoadWord<uint16_t>(at);
        return {Widened(word >> 10 & 31, 5), Widened(word >> 5 & 31, 5), Widened(word & 31, 5)};
    }
    case SurfaceFormat::Argb4444: {
        const int word = LoadWord<uint16_t>(at);
        return {
            Widened(word >> 8 & 15, 4), Widened(word >> 4 & 15, 4), Widened(word & 15, 4),
            Widened(word >> 12, 4)};
    }
    case SurfaceFormat::Palette8:
        return palette ? Rgba::FromArgb((*palette)[*at] | 0xFF000000) : Rgba();
    default:
        return {at[2], at[1], at[0]};
    }
}

// Into a screen. One of indices shows nothing.
inline void StorePixel(SurfaceFormat format, uint8_t* at, const Rgba& colour)
{
    switch (format) {
    case SurfaceFormat::Rgb565:
        return StoreWord(at, Format565::Pack(colour.Red, colour.Green, colour.Blue));
    case SurfaceFormat::Rgb555:
        return StoreWord(at, Format555::Pack(colour.Red, colour.Green, colour.Blue));
    case SurfaceFormat::Rgb32:
        return StoreWord(at, Format888::Pack(colour.Red, colour.Green, colour.Blue));
    case SurfaceFormat::Rgb24:
        at[0] = colour.Blue;
        at[1] = colour.Green;
        at[2] = colour.Red;
        return;
    default:
        return;
    }
}

// A depth as a depth buffer keeps it. What lies beyond 0 or 1 counts as that end.
inline uint32_t DepthWord(SurfaceFormat format, float depth)
{
    const double held = depth > 0 ? std::min(depth, 1.f) : 0;
    return uint32_t(held * (format == SurfaceFormat::Depth16 ? 0xFFFF : 0xFFFFFFFF) + 0.5);
}

inline uint32_t LoadDepth(SurfaceFormat format, const uint8_t* at)
{
    return format == SurfaceFormat::Depth16 ? LoadWord<uint16_t>(at) : LoadWord<uint32_t>(at);
}

inline void StoreDepth(SurfaceFormat format, uint8_t* at, uint32_t word)
{
    format == SurfaceFormat::Depth16 ? StoreWord(at, uint16_t(word)) : StoreWord(at, word);
}
