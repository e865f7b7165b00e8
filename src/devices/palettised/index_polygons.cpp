#include "devices/palettised/vgapal8_device.h"
#include "gfx/vectors.h"

// Polygons on a page of indices. Each operation chooses what the ends of a row are, a depth rule
// and a pixel rule for FillSpans. Perspective is right at the ends of a row and even in between.

namespace {

constexpr int64_t farthest = int64_t(DepthTarget::Farthest) << DepthFractionBits;
constexpr int level_shift = ShadeFractionBits + 4; // from a shade to a level of light

// Without its fraction, and within bounds that leave room for sums. No number counts as `least`.
int64_t Held(double number, double least, double most)
{
    return int64_t(number > least ? std::min(number, most) : least);
}

// Where an end lies in the texture, and its depth, when it has this reciprocal depth.
SpanValues Projected(const EdgePoint& end, double q)
{
    constexpr double reach = 1e15;
    return {
        .U = Held(end.UQ / q, -reach, reach),
        .V = Held(end.VQ / q, -reach, reach),
        .Depth = Held((1 << DepthFractionBits) / q, 0, farthest)};
}

constexpr auto as_walked = [](const EdgeRecord& row) {
    const auto values = [](const EdgePoint& end) {
        return SpanValues{end.U, end.V, end.Depth, end.Shade};
    };
    return SpanEnds{values(row.Left), values(row.Right)};
};
constexpr auto in_perspective = [](const EdgeRecord& row) {
    return SpanEnds{Projected(row.Left, row.Left.Q), Projected(row.Right, row.Right.Q)};
};
constexpr auto at_depth_of_left_end = [](const EdgeRecord& row) {
    return SpanEnds{Projected(row.Left, row.Left.Q), Projected(row.Right, row.Left.Q)};
};

// The same ends, behind everything.
constexpr auto Farthest(auto ends_of)
{
    return [=](const EdgeRecord& row) {
        SpanEnds ends = ends_of(row);
        ends.Left.Depth = ends.Right.Depth = farthest;
        return ends;
    };
}

// Pixel rules. `colour` makes the new pixel of a texel and the old one.
constexpr auto unlit = [](uint8_t texel, uint8_t) { return texel; };

auto EveryTexel(const TextureMap& picture, auto colour)
{
    return [=, texels = RepeatedTexels(picture)](uint8_t& page, const SpanValues& at) {
        page = colour(texels.At(at), page);
        return true;
    };
}

auto TexelsBut0(const TextureMap& picture, auto colour)
{
    return [=, texels = RepeatedTexels(picture)](uint8_t& page, const SpanValues& at) {
        const uint8_t texel = texels.At(at);
        if (texel)
            page = colour(texel, page);
        return texel != 0;
    };
}

// `make` gives corner number i.
std::vector<CompatibleVertex> Corners(int count, auto make)
{
    std::vector<CompatibleVertex> corners(std::max(count, 0));
    for (int i = 0; i < count; ++i)
        corners[i] = make(i);
    return corners;
}

// With the first of their textures, whose reciprocal depth is in `depth`.
std::vector<CompatibleVertex> Corners(const VertexTTF* v, int count, float VertexTTF::*depth)
{
    return Corners(count, [&](int i) {
        return ToCompatible({v[i].X, v[i].Y, v[i].*depth, v[i].U0, v[i].V0});
    });
}

} // namespace

std::span<const EdgeRecord>
VGAPAL8Device::RowsOf(std::span<const CompatibleVertex> corners, unsigned values)
{
    const Area& extent = target_.Extent;
    const auto rows = edges_.GenerateEdgeRecordsForPolygon(
        corners, {extent.Y, extent.Y + extent.Height - 1, values, scroll_u_, scroll_v_});
    if (!rows.empty())
        ++NPolys;
    return rows;
}

template <DepthRule OpaqueRule, class Light>
void VGAPAL8Device::DrawInPerspective(std::span<const CompatibleVertex> corners, Light light)
{
    const TextureMap* picture = IndicesOf(frame_);
    if (!picture)
        return;
    const auto rows = RowsOf(corners, EdgePerspective);
    const PairTable& halves = tables_.BlendTable[ColourTables::HalfAndHalf];
    const auto blend = [&halves, light](uint8_t texel, uint8_t page) {
        return halves[light(texel, page)][page];
    };
    if (frame_->Flags & TextureFiftyFifty)
        FillSpans<DepthRule::Nearer>(target_, rows, in_perspective, TexelsBut0(*picture, blend));
    else if (picture->Attributes & TextureTransparent)
        FillSpans<DepthRule::Nearer>(target_, rows, in_perspective, TexelsBut0(*picture, light));
    else
        FillSpans<OpaqueRule>(target_, rows, in_perspective, EveryTexel(*picture, light));
}

void VGAPAL8Device::DrawZBufLETriangle(
    const CompatibleVertex& a, const CompatibleVertex& b, const CompatibleVertex& c)
{
    DrawInPerspective<DepthRule::NotFarther>(std::array{a, b, c}, unlit);
}

void VGAPAL8Device::TmapZbufLEPoly(const VertexT* v, int n)
{
    for (int i = 1; i + 1 < n; ++i)
        DrawZBufLETriangle(ToCompatible(v[0]), ToCompatible(v[i]), ToCompatible(v[i + 1]));
}

void VGAPAL8Device::TmapZbufLEPolyNoDitherTint(const VertexT* v, int n)
{
    TmapZbufLEPoly(v, n);
}

void VGAPAL8Device::DrawZBufLEIndexedTriStrip(
    uint16_t* indices, int n_indices, int, CompatibleVertex* v)
{
    // A triangle that has a corner twice has no area: so a strip starts anew.
    for (int i = 0; i + 2 < n_indices; ++i)
        DrawZBufLETriangle(v[indices[i]], v[indices[i + 1]], v[indices[i + 2]]);
}

void VGAPAL8Device::TMapFSZBufIndexedPoly(
    const CompatibleVertex* v, const uint16_t* indices, int sides, const vec3& light, int)
{
    if (!frame_)
        return;
    const int64_t level =
        Held(light.X * frame_->PulseIntensity / 16, 0, ColourTables::LightLevels - 1);
    const IndexTable& lit = tables_.LightingTables[level];
    DrawInPerspective<DepthRule::Nearer>(
        Corners(sides, [&](int i) { return v[indices[i]]; }),
        [&lit](uint8_t texel, uint8_t) { return lit[texel]; });
}

void VGAPAL8Device::TmapLEPoly(const VertexT* v, int n)
{
    const TextureMap* picture = IndicesOf(frame_);
    if (!picture)
        return;
    for (int i = 1; i + 1 < n; ++i) {
        const std::array corners = {ToCompatible(v[0]), ToCompatible(v[i]), ToCompatible(v[i + 1])};
        const auto rows = RowsOf(corners, EdgeTexture);
        if (picture->Attributes & TextureTransparent)
            FillSpans<DepthRule::Ignored>(target_, rows, as_walked, TexelsBut0(*picture, unlit));
        else
            FillSpans<DepthRule::Ignored>(target_, rows, as_walked, EveryTexel(*picture, unlit));
    }
}

void VGAPAL8Device::TmapZbufClearLETwoTexturesPoly(const VertexTTF* v, int n)
{
    if (const TextureMap* picture = IndicesOf(frame_))
        FillSpans<DepthRule::Always>(
            target_, RowsOf(Corners(v, n, &VertexTTF::Z), EdgePerspective), at_depth_of_left_end,
            EveryTexel(*picture, unlit));
}

void VGAPAL8Device::TmapZbufClearLETwoTexturesAlphaFogPoly(const VertexTTF* v, int n)
{
    if (const TextureMap* picture = IndicesOf(frame_))
        FillSpans<DepthRule::Always>(
            target_, RowsOf(Corners(v, n, &VertexTTF::W0), EdgePerspective),
            Farthest(in_perspective), EveryTexel(*picture, unlit));
}

void VGAPAL8Device::FlatPolyZBufClear(const Vertex3D* v, int n, float r, float g, float b)
{
    const auto corners = Corners(n, [&](int i) { return CompatibleVertex{v[i].X, v[i].Y}; });
    const uint8_t colour = tables_.IndexOf(WholePixels(r), WholePixels(g), WholePixels(b));
    FillSpans<DepthRule::Always>(
        target_, RowsOf(corners, 0), Farthest(as_walked), [=](uint8_t& page, const SpanValues&) {
            page = colour;
            return true;
        });
}

void VGAPAL8Device::GZBufTintedIndexedPolyList(
    const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int,
    uint32_t colour)
{
    const auto shaded = [&](uint8_t& page, const SpanValues& at) {
        page = tables_.LightingTables[at.Shade >> level_shift][uint8_t(colour)];
        return true;
    };
    for (; sides > 0 && polygons > 0; --polygons, indices += sides) {
        const auto corners = Corners(sides, [&](int i) { return v[indices[i]]; });
        FillSpans<DepthRule::Nearer>(
            target_, RowsOf(corners, EdgeDepth | EdgeShade), as_walked, shaded);
    }
}

void VGAPAL8Device::DrawDisplacementMesh(
    const vec3& origin, const vec3& column_step, const vec3& row_step, unsigned height_stride,
    const uint8_t* heights, const float* uv, unsigned uv_stride, const vec3* offsets, int columns,
    int rows, float centre_x, float centre_y)
{
    const Area& extent = target_.Extent;
    if (columns < 2 || extent.Width == 0)
        return;

    // What leaves the target is pulled to its edge.
    const auto project = [&](const vec3& point, const float* texel) {
        const float q = 1 / point.Z;
        const float x =
            std::clamp<float>(point.X * q + centre_x, extent.X, extent.X + extent.Width - 1);
        const float y =
            std::clamp<float>(point.Y * q + centre_y, extent.Y, extent.Y + extent.Height - 1);
        return ToCompatible({x, y, q, texel[0], texel[1]});
    };

    std::vector<CompatibleVertex> before(columns), current(columns);
    vec3 row_start = origin;
    for (int row = 0; row < rows; ++row, row_start = row_start + row_step) {
        const uint8_t* row_heights = heights + size_t(row) * height_stride;
        const float* row_uv = uv + size_t(row) * uv_stride;
        vec3 point = row_start;
        for (int i = 0; i < columns; ++i, point = point + column_step)
            current[i] = project(point + offsets[row_heights[i]], row_uv + 2 * i);
        for (int i = 1; row > 0 && i < columns; ++i) {
            DrawZBufLETriangle(current[i - 1], before[i], before[i - 1]);
            DrawZBufLETriangle(current[i], before[i], current[i - 1]);
        }
        before.swap(current);
    }
}
