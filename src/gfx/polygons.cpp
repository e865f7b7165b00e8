#include "gfx/draw_target.h"
#include "gfx/textures.h"
#include "gfx/vga565_device.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <vector>

// Textured polygons: pie charts, the hands of clocks, arrows.
//
// A polygon is a fan of triangles. The edges of a triangle give the ends of its rows, and between
// these the texture is stretched. All numbers are whole.

namespace {

// A place on an edge. X is in 1/65536 while an edge is walked; U and V are as
// TextureMap::GetTextureMapScales has them.
struct Place {
    int64_t X, Y, U, V;
};

struct Row {
    Place Left, Right;
};

// False also for what is no number.
bool IsWithinReach(const VertexT& corner)
{
    constexpr float farthest = 1e6f, farthest_in_texture = 1e12f;
    return std::abs(corner.X) <= farthest && std::abs(corner.Y) <= farthest &&
           std::abs(corner.U) <= farthest_in_texture && std::abs(corner.V) <= farthest_in_texture;
}

Place ToPlace(const VertexT& corner)
{
    return {int64_t(corner.X) << 16, int64_t(corner.Y), int64_t(corner.U), int64_t(corner.V)};
}

// Notes one side of the rows from `top` on that the edge passes, its ends included.
void WalkEdge(
    const Place& from, const Place& to, std::span<Row> rows, int64_t top, Place Row::*side)
{
    const int64_t height = to.Y - from.Y;
    if (height == 0)
        return;
    const int64_t dx = (to.X - from.X) / height;
    const int64_t du = (to.U - from.U) / height, dv = (to.V - from.V) / height;
    const int64_t end = std::min(to.Y + 1, top + int64_t(rows.size()));
    for (int64_t y = std::max(from.Y, top); y < end; ++y) {
        const int64_t n = y - from.Y;
        rows[y - top].*side = {(from.X + n * dx) >> 16, y, from.U + n * du, from.V + n * dv};
    }
}

// The triangle's rows inside the visible area. Where edges meet, the later one counts.
std::vector<Row> RowsOf(std::array<VertexT, 3> corners, const VisibleArea& visible)
{
    if (!std::ranges::all_of(corners, IsWithinReach))
        return {};
    std::ranges::stable_sort(corners, {}, &VertexT::Y);
    const Place a = ToPlace(corners[0]);
    Place b = ToPlace(corners[1]), c = ToPlace(corners[2]);
    const int64_t area = (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y);
    if (area == 0)
        return {};
    if (area < 0) // b belongs to the right
        std::swap(b, c);

    const int64_t top = std::max(a.Y, int64_t(visible.Y));
    const int64_t end = std::min(std::max(b.Y, c.Y) + 1, int64_t(visible.Y + visible.Height));
    std::vector<Row> rows(std::max(end - top, int64_t(0)));
    WalkEdge(a, b, rows, top, &Row::Right);
    if (b.Y < c.Y)
        WalkEdge(b, c, rows, top, &Row::Right);
    else
        WalkEdge(c, b, rows, top, &Row::Left);
    WalkEdge(a, c, rows, top, &Row::Left);
    return rows;
}

template <class Rule>
void FillRows(
    const DrawTarget& target, const VisibleArea& visible, const TextureMap& texture,
    std::span<const Row> rows, Rule rule)
{
    // The masks keep every texel inside the texture, which so repeats itself.
    const int texel_size = BytesPerPixel(texture.MemFormat);
    const uint32_t columns = texel_size * (texture.Width - 1);
    const uint32_t lines = texel_size * texture.Width * (texture.Height - 1);
    WithPageFormat(target.Format, [&](auto format) {
        using Pixel = typename decltype(format)::Pixel;
        for (const auto& [left, right] : rows) {
            // What is cut off at the sides squeezes the texture.
            const int first = int(std::max(left.X, int64_t(visible.X)));
            const int last = int(std::min(right.X, int64_t(visible.X + visible.Width - 1)));
            const int steps = std::max(last - first, 1);
            const int64_t du = (right.U - left.U) / steps, dv = (right.V - left.V) / steps;
            Pixel* page = target.From<Pixel>(first, int(left.Y)).First;
            int64_t u = left.U, v = left.V;
            for (int x = first; x <= last; ++x, ++page, u += du, v += dv) {
                const uint8_t* texel = &texture.Pixels[(u >> 8 & columns) + (v & lines)];
                *page = rule(format, *page, *reinterpret_cast<const Pixel*>(texel));
            }
        }
    });
}

} // namespace

void VGA565Device::SetTextureMode(TextureMap* texture, int, TextureMap*)
{
    polygon_tint_ = ~0u;
    if (texture)
        polygon_texture_ = texture;
}

void VGA565Device::SetConstColorVal(int red, int green, int blue)
{
    const int kept = ScreenFormat == MemoryPixelFormat::Rgb888 ? 0xFF : 0xF0;
    WithPageFormat(ScreenFormat, [&](auto format) {
        polygon_tint_ = format.Pack(red & kept, green & kept, blue & kept);
    });
}

void VGA565Device::TmapLEPoly(const VertexT* v, int n)
{
    const VisibleArea visible = ClipCoordinates(Target, Target.Extent);
    if (!visible || !polygon_texture_)
        return;
    const TextureMap& texture = polygon_texture_->CurrentFrame().Picture();
    const bool has_key = texture.Attributes & TextureTransparent;
    const uint32_t tint = polygon_tint_;
    for (int i = 1; i + 1 < n; ++i) {
        const std::vector<Row> rows = RowsOf({v[0], v[i], v[i + 1]}, visible);
        if (rows.empty())
            continue;
        ++NPolys;
        const auto fill = [&](auto rule) { FillRows(Target, visible, texture, rows, rule); };
        if (texture.MemFormat == MemoryPixelFormat::Argb4444 ||
            texture.MemFormat == MemoryPixelFormat::Argb8888)
            fill([](auto format, auto page, auto texel) { return format.Blend(page, texel); });
        else if (texture.MemFormat != ScreenFormat)
            return;
        else if (texture.AddMode)
            fill([=](auto format, auto page, decltype(page) texel) {
                return texel == format.Key ? page : format.Add(page, texel & tint);
            });
        else
            fill([=](auto format, auto page, decltype(page) texel) {
                return has_key && texel == format.Key ? page : decltype(page)(texel & tint);
            });
    }
}
