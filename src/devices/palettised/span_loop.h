#pragma once

#include "gfx/draw_target.h"
#include "gfx/edge_records.h"
#include "gfx/textures.h"

#include <algorithm>

// The one loop that fills the rows of all polygons on a page of indices with a depth buffer.

// Where polygons go. Each pixel has a depth, and smaller is nearer.
struct DepthTarget : IndexTarget {
    static constexpr uint16_t Farthest = 0xFFFF;

    uint16_t* Depths = nullptr;

    PixelRows<uint16_t> DepthsFrom(int x, int y) const
    {
        return PixelRows<uint16_t>{Depths, Extent.Width}.From(x - Extent.X, y - Extent.Y);
    }
};

// What changes along a row, in the units of an EdgePoint. The depth is held to its range.
struct SpanValues {
    int64_t U, V, Depth, Shade;
};
struct SpanEnds {
    SpanValues Left, Right;
};

// Which pixels may be drawn. Those that are take the new depth, except with Ignored.
enum class DepthRule { Ignored, Always, Nearer, NotFarther };

// The texels of a texture of indices, which repeats itself.
class RepeatedTexels {
public:
    explicit RepeatedTexels(const TextureMap& picture)
        : texels_(picture.Pixels.data()), columns_(picture.Width - 1),
          rows_((picture.Height - 1) * picture.Width)
    {
    }

    // u is a column times 256, and v the offset of a row.
    uint8_t At(const SpanValues& at) const
    {
        return texels_[(uint32_t(at.V) & rows_) + (uint32_t(at.U >> 8) & columns_)];
    }

private:
    const uint8_t* texels_;
    uint32_t columns_, rows_;
};

// `ends_of` makes a row's SpanEnds from its record. `paint` gets the page's pixel and the values
// there, and tells whether it has drawn:
//     [](uint8_t& page, const SpanValues& at) { page = ...; return true; }
// The rows lie within the target; what leaves it at the sides is cut off.
template <DepthRule Rule, class EndsOf, class Paint>
void FillSpans(
    const DepthTarget& target, std::span<const EdgeRecord> rows, EndsOf ends_of, Paint paint)
{
    for (const EdgeRecord& row : rows) {
        const int first = std::max(int(row.Left.X), target.Extent.X);
        const int last = std::min(int(row.Right.X), target.Extent.X + target.Extent.Width - 1);
        if (last < first)
            continue;

        const auto [left, right] = ends_of(row);
        const int64_t length = std::max<int64_t>(row.Right.X - row.Left.X, 1);
        const SpanValues step = {
            (right.U - left.U) / length, (right.V - left.V) / length,
            (right.Depth - left.Depth) / length, (right.Shade - left.Shade) / length};
        SpanValues at = left;
        const auto advance = [&](int64_t pixels) {
            at.U += pixels * step.U;
            at.V += pixels * step.V;
            at.Depth += pixels * step.Depth;
            at.Shade += pixels * step.Shade;
        };
        advance(first - row.Left.X);

        uint8_t* const page = target.From<uint8_t>(first, row.Y).First;
        uint16_t* const depths = target.DepthsFrom(first, row.Y).First;
        for (int x = 0; x <= last - first; ++x, advance(1)) {
            const auto depth = uint16_t(at.Depth >> DepthFractionBits);
            const bool is_hidden = (Rule == DepthRule::Nearer && depth >= depths[x]) ||
                                   (Rule == DepthRule::NotFarther && depth > depths[x]);
            if (!is_hidden && paint(page[x], at) && Rule != DepthRule::Ignored)
                depths[x] = depth;
        }
    }
}
