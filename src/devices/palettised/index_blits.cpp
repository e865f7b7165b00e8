#include "base/fail.h"
#include "devices/palettised/vgapal8_device.h"
#include "gfx/pixel_loops.h"
#include "gfx/texture_files.h"

#include <algorithm>
#include <cmath>

// Pictures on a page of indices: as they are, stretched, or at a depth.

namespace {

constexpr auto copy = [](auto, uint8_t, uint8_t texel) { return texel; };
constexpr auto copy_but_0 = [](auto, uint8_t page, uint8_t texel) { return texel ? texel : page; };

// Both ends belong to it.
struct Range {
    int64_t First, Last;
};
struct Rectangle {
    Range Columns, Rows;
};

Rectangle WholeOf(const TextureMap& picture)
{
    return {{0, picture.Width - 1}, {0, picture.Height - 1}};
}

bool AreFinite(std::initializer_list<float> numbers)
{
    return std::ranges::all_of(numbers, [](float number) { return std::isfinite(number); });
}

// How the first visible texel is found when a picture's start is cut off.
enum class Start { BySteps, Exactly };

// The column of a texture of `size` columns that each of `count` columns of the page shows, from
// `visible` on; or likewise with rows.
std::vector<int>
StepThrough(Range texels, int size, Range page, int visible, int count, Start start)
{
    // In 1/65536
    const int64_t whole = (texels.Last - texels.First) << 16;
    const int64_t length = page.Last - page.First, skipped = visible - page.First;
    const int64_t step = length ? whole / length : 0;
    int64_t at = texels.First << 16;
    at += start == Start::Exactly && length ? whole * skipped / length : step * skipped;
    std::vector<int> shown(count);
    for (int& column : shown) {
        column = int(std::clamp<int64_t>(at >> 16, 0, size - 1));
        at += step;
    }
    return shown;
}

// A part of a picture over a rectangle of the page: the texel at RowOffsets[y] + Columns[x] falls
// on each pixel that is visible.
struct Stretch {
    VisibleArea Visible;
    std::vector<int> RowOffsets, Columns;

    Stretch(
        const DrawTarget& target, const TextureMap& picture, const Rectangle& part,
        const Rectangle& page, Start start)
        : Visible(ClipCoordinates(
              target,
              AreaBetween(page.Columns.First, page.Rows.First, page.Columns.Last, page.Rows.Last)))
    {
        if (!Visible)
            return;
        Columns =
            StepThrough(part.Columns, picture.Width, page.Columns, Visible.X, Visible.Width, start);
        RowOffsets =
            StepThrough(part.Rows, picture.Height, page.Rows, Visible.Y, Visible.Height, start);
        for (int& row : RowOffsets)
            row *= picture.Width;
    }
};

// A sprite: index 0 is left out, and so is what lies behind something nearer. `tint` may be null.
void ZScale(
    const DepthTarget& target, const TextureMap& picture, uint16_t depth, const Rectangle& part,
    const Rectangle& page, const IndexTable* tint)
{
    const Stretch stretch(target, picture, part, page, Start::BySteps);
    int y = stretch.Visible.Y;
    for (const int row : stretch.RowOffsets) {
        const uint8_t* texels = &picture.Pixels[row];
        uint8_t* pixel = target.From<uint8_t>(stretch.Visible.X, y).First;
        uint16_t* stored = target.DepthsFrom(stretch.Visible.X, y++).First;
        for (const int column : stretch.Columns) {
            if (const uint8_t texel = texels[column]; texel && depth <= *stored) {
                *stored = depth;
                *pixel = tint ? (*tint)[texel] : texel;
            }
            ++pixel;
            ++stored;
        }
    }
}

template <class Texel, class Rule>
void ScaledPal8ClippedBlit(
    const IndexTarget& target, const TextureMap& picture, const Rectangle& page, Rule rule)
{
    const Stretch stretch(target, picture, WholeOf(picture), page, Start::Exactly);
    const PixelRows texels{reinterpret_cast<const Texel*>(picture.Pixels.data()), picture.Width};
    if (stretch.Visible)
        PickPixels(target, stretch.Visible, texels, stretch.RowOffsets, stretch.Columns, rule);
}

// Of an .ap8 file
struct CoveredTexel {
    static constexpr int LeastCovered = 4;

    uint8_t Index, Coverage;
};

} // namespace

void VGAPAL8Device::CopyTMap(int x, int y, TextureMap* texture)
{
    SetTextureMode(texture, DrawBlit, nullptr);
    const TextureMap* picture = IndicesOf(frame_);
    if (!picture)
        return;
    const Area area = {x, y, picture->Width, picture->Height};
    const PixelRows texels{picture->Pixels.data(), picture->Width};
    if (picture->Attributes & TextureTransparent)
        CombinePixels(target_, area, texels, copy_but_0);
    else
        CombinePixels(target_, area, texels, copy);
}

void VGAPAL8Device::TmapBlit(int x1, int x2, int y1, int y2, TextureMap* texture)
{
    TmapBlit(float(x1), float(x2), float(y1), float(y2), 1, texture, 1);
}

void VGAPAL8Device::TmapBlit(
    float x1, float x2, float y1, float y2, float z, TextureMap* texture, int)
{
    if (!AreFinite({x1, x2, y1, y2, z}))
        return;
    const int left = WholePixels(x1), right = WholePixels(x2);
    const int top = WholePixels(y1), bottom = WholePixels(y2);
    const Rectangle page = {{left, right}, {top, bottom}};
    if (z_buffer_enabled_) {
        SetTextureMode(texture, DrawBlit, nullptr);
        if (const TextureMap* picture = IndicesOf(frame_)) {
            const auto [red, green, blue] = Format888::Unpack(frame_->Tint);
            const IndexTable* tint = tables_.TintFor(red, green, blue);
            ZScale(target_, *picture, uint16_t(WholePixels(z)), WholeOf(*picture), page, tint);
        }
        return;
    }

    const TextureMap& picture = texture->Picture();
    if (right - left + 1 == picture.Width && bottom - top + 1 == picture.Height)
        return CopyTMap(left, top, texture);

    const PairTable& halves = tables_.BlendTable[ColourTables::HalfAndHalf];
    const auto blend_uncovered = [&](auto, uint8_t pixel, CoveredTexel texel) {
        return texel.Coverage < CoveredTexel::LeastCovered ? halves[pixel][texel.Index] : pixel;
    };
    const auto add = [&](auto, uint8_t pixel, uint8_t texel) {
        return texel ? tables_.AddTable[pixel][texel] : pixel;
    };
    if (picture.PixelFileCode == PixelFile::Ap8)
        ScaledPal8ClippedBlit<CoveredTexel>(target_, picture, page, blend_uncovered);
    else if (picture.PixelFileCode != PixelFile::Rp8)
        Fail("unrecognized texture format %d", NumberOfPixelFile(picture.PixelFileCode));
    else if (texture->AddMode)
        ScaledPal8ClippedBlit<uint8_t>(target_, picture, page, add);
    else if (picture.Attributes & TextureTransparent)
        ScaledPal8ClippedBlit<uint8_t>(target_, picture, page, copy_but_0);
    else
        ScaledPal8ClippedBlit<uint8_t>(target_, picture, page, copy);
}

void VGAPAL8Device::CopyTextureMapWithTransparency(TextureMap* texture, int x, int y, int depth)
{
    const TextureMap& picture = texture->Picture();
    const int left = WholePixels(x), top = WholePixels(y);
    ScaleTextureMapWithTransparency(
        texture, left, top, left + picture.Width - 1, top + picture.Height - 1, depth);
}

void VGAPAL8Device::ScaleTextureMapWithTransparency(
    TextureMap* texture, int x1, int y1, int x2, int y2, int depth)
{
    const auto held = uint16_t(std::clamp<int>(depth, 0, DepthTarget::Farthest));
    if (const TextureMap* picture = IndicesOf(texture))
        ZScale(target_, *picture, held, WholeOf(*picture), {{x1, x2}, {y1, y2}}, nullptr);
}

void VGAPAL8Device::TmapZbufLEPolyNoDitherTintUnrotated(const VertexT* v)
{
    const VertexT &first = v[0], &last = v[2];
    const TextureMap* picture = IndicesOf(frame_);
    if (!picture ||
        !AreFinite({first.X, first.Y, first.U, first.V, last.X, last.Y, last.U, last.V}))
        return;
    const auto range = [&](float VertexT::*field) {
        return Range{WholePixels(first.*field), WholePixels(last.*field)};
    };
    const Rectangle part = {range(&VertexT::U), range(&VertexT::V)};
    ZScale(target_, *picture, 0, part, {range(&VertexT::X), range(&VertexT::Y)}, tint_);
}
