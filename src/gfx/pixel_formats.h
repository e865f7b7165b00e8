#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

// How pixels are stored, and the arithmetic that drawing does with them.

enum class MemoryPixelFormat : uint8_t {
    None,
    Rgb565, // of a page and its textures
    Rgb555, // likewise
    Palette8,
    Argb4444,
    Rgb888, // of a page with 32 bits; its textures keep their alpha in the top byte
    Argb8888,
    Rle4444, // runs: see gfx/run_length.h
    Rle565,
};

// 0 for pictures of runs.
inline int BytesPerPixel(MemoryPixelFormat format)
{
    constexpr int bytes[] = {0, 2, 2, 1, 2, 4, 4, 0, 0};
    return bytes[size_t(format)];
}

// A page format: the widths of its channels, and what a highlight adds to them.
template <class Word, int RedBits, int GreenBits, int BlueBits, Word LightStep>
struct PackedRgb {
    using Pixel = Word;

    static constexpr int GreenShift = BlueBits, RedShift = BlueBits + GreenBits;
    static constexpr int MaxRed = (1 << RedBits) - 1, MaxGreen = (1 << GreenBits) - 1,
                         MaxBlue = (1 << BlueBits) - 1;

    // From channels of their stored width.
    static constexpr Pixel Join(int red, int green, int blue)
    {
        return Pixel(red << RedShift | green << GreenShift | blue);
    }
    static constexpr int Red(Pixel pixel) { return pixel >> RedShift & MaxRed; }
    static constexpr int Green(Pixel pixel) { return pixel >> GreenShift & MaxGreen; }
    static constexpr int Blue(Pixel pixel) { return pixel & MaxBlue; }

    // From channels of 8 bits.
    static constexpr Pixel Pack(uint8_t red, uint8_t green, uint8_t blue)
    {
        return Join(red >> (8 - RedBits), green >> (8 - GreenBits), blue >> (8 - BlueBits));
    }

    // To channels of 8 bits, the lowest of which may be 0.
    static constexpr std::array<uint8_t, 3> Unpack(Pixel pixel)
    {
        return {
            uint8_t(Red(pixel) << (8 - RedBits)), uint8_t(Green(pixel) << (8 - GreenBits)),
            uint8_t(Blue(pixel) << (8 - BlueBits))};
    }

    // The colour that stands for "nothing here" in textures.
    static constexpr Pixel Key = Pack(255, 0, 255);

    static constexpr Pixel Half(Pixel pixel)
    {
        return pixel >> 1 & Join(MaxRed >> 1, MaxGreen >> 1, MaxBlue >> 1);
    }
    static constexpr Pixel ThreeQuarters(Pixel pixel)
    {
        return Half(pixel) + (pixel >> 2 & Join(MaxRed >> 2, MaxGreen >> 2, MaxBlue >> 2));
    }
    static constexpr Pixel Add(Pixel a, Pixel b)
    {
        return Join(
            std::min(Red(a) + Red(b), MaxRed), std::min(Green(a) + Green(b), MaxGreen),
            std::min(Blue(a) + Blue(b), MaxBlue));
    }
    static constexpr Pixel Lighten(Pixel pixel) { return Add(pixel, LightStep); }

    // Three quarters of the texel and one of the page. Each half drops the lowest bits.
    static constexpr Pixel Blend7525(Pixel page, Pixel texel)
    {
        return Half(texel) + Half(Half(texel) + Half(page));
    }

    // A texel with alpha over the page: 8888 on a 32-bit page, else 4444.
    static constexpr Pixel Blend(Pixel page, Pixel texel)
    {
        if constexpr (sizeof(Pixel) == 2)
            return Blend4444(page, texel);
        else
            return Mix(page, texel >> 16 & 255, texel >> 8 & 255, texel & 255, texel >> 24, 255);
    }

    static constexpr Pixel Blend4444(Pixel page, uint16_t texel)
    {
        const int alpha = texel >> 12;
        const int red = texel >> 8 & 15, green = texel >> 4 & 15, blue = texel & 15;
        if (alpha < 2)
            return page;
        if constexpr (sizeof(Pixel) == 4)
            return Mix(page, red << 4, green << 4, blue << 4, alpha, 15);

        // 16-bit pages know five degrees. In the middle three the texel's channels are not widened
        // to those of the page, so that soft edges come out dark.
        if (alpha >= 14)
            return Join(red << (RedBits - 4), green << (GreenBits - 4), blue << (BlueBits - 4));
        const double part = alpha < 6 ? 0.23333333f : alpha < 10 ? 0.5f : 0.76666665f;
        return Join(
            int(Red(page) * (1 - part)) + int(red * part),
            int(Green(page) * (1 - part)) + int(green * part),
            int(Blue(page) * (1 - part)) + int(blue * part) / 2);
    }

private:
    // `alpha` is opaque when it is `most`.
    static constexpr Pixel Mix(Pixel page, int red, int green, int blue, int alpha, int most)
    {
        const int rest = most - alpha;
        return Join(
            red + (Red(page) - red) * rest / most, green + (Green(page) - green) * rest / most,
            blue + (Blue(page) - blue) * rest / most);
    }
};

using Format565 = PackedRgb<uint16_t, 5, 6, 5, 0x2104>;
using Format555 = PackedRgb<uint16_t, 5, 5, 5, 0x1084>;
using Format888 = PackedRgb<uint32_t, 8, 8, 8, 0x101010>;

// Calls `draw` with the page format that has this number.
template <class Draw>
void WithPageFormat(MemoryPixelFormat format, Draw draw)
{
    switch (format) {
    case MemoryPixelFormat::Rgb565:
        return draw(Format565());
    case MemoryPixelFormat::Rgb555:
        return draw(Format555());
    case MemoryPixelFormat::Rgb888:
        return draw(Format888());
    default:
        return;
    }
}
