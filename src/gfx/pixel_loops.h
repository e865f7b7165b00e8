#pragma once

#include "gfx/draw_target.h"

#include <span>
#include <vector>

// The loops over pixels, each written once for all page formats. They clip first and then run
// without tests. What happens to a pixel is a rule: it gets the format, the page's pixel and the
// texel that falls on it, and gives the new pixel:
//     [](auto format, auto page, auto texel) { return format.Add(page, texel); }

// One source for two kinds of processors, chosen when the program starts.
#if defined(__x86_64__) && !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
#define PIXEL_LOOP [[gnu::target_clones("default", "arch=x86-64-v3")]]
#else
#define PIXEL_LOOP
#endif

template <class Format, class Pixel, class Rule>
PIXEL_LOOP void ChangeRows(Format format, PixelRows<Pixel> page, Area size, Rule rule)
{
    for (; size.Height > 0; --size.Height, page.First += page.Pitch)
        for (int x = 0; x < size.Width; ++x)
            page.First[x] = rule(format, page.First[x]);
}

template <class Format, class Pixel, class Texel, class Rule>
PIXEL_LOOP void CombineRows(
    Format format, PixelRows<Pixel> page, Area size, PixelRows<const Texel> texels, Rule rule)
{
    for (; size.Height > 0; --size.Height, page.First += page.Pitch, texels.First += texels.Pitch)
        for (int x = 0; x < size.Width; ++x)
            page.First[x] = rule(format, page.First[x], texels.First[x]);
}

template <class Format, class Pixel, class Texel, class Rule>
PIXEL_LOOP void PickRows(
    Format format, PixelRows<Pixel> page, const Texel* texels, std::span<const int> rows,
    std::span<const int> columns, Rule rule)
{
    std::vector<Texel> picked(columns.size()); // serves for several rows of a magnified picture
    for (size_t y = 0; y < rows.size(); ++y, page.First += page.Pitch) {
        if (y == 0 || rows[y] != rows[y - 1])
            for (size_t x = 0; x < columns.size(); ++x)
                picked[x] = texels[rows[y] + columns[x]];
        for (size_t x = 0; x < columns.size(); ++x)
            page.First[x] = rule(format, page.First[x], picked[x]);
    }
}

// The pixels of a texture that are as wide as those of the page.
struct PageTexels {
    const uint8_t* First;
    ptrdiff_t Pitch;
};

template <class Pixel>
PixelRows<const Pixel> TexelsFor(const PageTexels& texels)
{
    return {reinterpret_cast<const Pixel*>(texels.First), texels.Pitch};
}

template <class Pixel, class Texel>
PixelRows<const Texel> TexelsFor(const PixelRows<const Texel>& texels)
{
    return texels;
}

template <class Draw>
void WithFormatOf(const DrawTarget& target, Draw draw)
{
    WithPageFormat(target.Format, draw);
}

// Indices of a palette have no arithmetic: their rules look colours up in tables.
struct FormatIndex {
    using Pixel = uint8_t;
};

template <class Draw>
void WithFormatOf(const IndexTarget&, Draw draw)
{
    draw(FormatIndex());
}

// Changes an area of the page by itself. The rule gets no texel.
template <class Target, class Rule>
void ChangePixels(const Target& target, const Area& area, Rule rule)
{
    if (const VisibleArea visible = ClipCoordinates(target, area))
        WithFormatOf(target, [&](auto format) {
            using Pixel = typename decltype(format)::Pixel;
            ChangeRows(format, target.template From<Pixel>(visible.X, visible.Y), visible, rule);
        });
}

// Puts texels, which are PageTexels or PixelRows of any kind, on an area of the page.
template <class Target, class Texels, class Rule>
void CombinePixels(const Target& target, const Area& area, const Texels& texels, Rule rule)
{
    if (const VisibleArea visible = ClipCoordinates(target, area))
        WithFormatOf(target, [&](auto format) {
            using Pixel = typename decltype(format)::Pixel;
            CombineRows(
                format, target.template From<Pixel>(visible.X, visible.Y), visible,
                TexelsFor<Pixel>(texels).From(visible.SkippedColumns, visible.SkippedRows), rule);
        });
}

// Fills a visible area with texels from anywhere: each stands at its row's offset plus its
// column's.
template <class Target, class Texels, class Rule>
void PickPixels(
    const Target& target, const VisibleArea& visible, const Texels& texels,
    std::span<const int> rows, std::span<const int> columns, Rule rule)
{
    WithFormatOf(target, [&](auto format) {
        using Pixel = typename decltype(format)::Pixel;
        PickRows(
            format, target.template From<Pixel>(visible.X, visible.Y),
            TexelsFor<Pixel>(texels).First, rows, columns, rule);
    });
}
