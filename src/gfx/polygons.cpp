#include "gfx/draw_target.h"
#include "gfx/textures.h"
#include "gfx/vga565_device.h"

#include <algorithm>
#include <span>

// Textured polygons: pie charts, the hands of clocks, arrows.
//
// A polygon is a fan of triangles. The edges of a triangle give the ends of its rows, and between
// these the texture is stretched. All numbers are whole.

namespace {

template <class Rule>
void FillRows(
    const DrawTarget& target, const VisibleArea& visible, const TextureMap& texture,
    std::span<const EdgeRecord> rows, Rule rule)
{
    // The masks keep every texel inside the texture, which so repeats itself.
    const int texel_size = BytesPerPixel(texture.MemFormat);
    const uint32_t columns = texel_size * (texture.Width - 1);
    const uint32_t lines = texel_size * texture.Width * (texture.Height - 1);
    WithPageFormat(target.Format, [&](auto format) {
        using Pixel = typename decltype(format)::Pixel;
        for (const auto& [y, left, right] : rows) {
            // What is cut off at the sides squeezes the texture.
            const int first = int(std::max(left.X, int64_t(visible.X)));
            const int last = int(std::min(right.X, int64_t(visible.X + visible.Width - 1)));
            const int steps = std::max(last - first, 1);
            const int64_t du = (right.U - left.U) / steps, dv = (right.V - left.V) / steps;
            Pixel* page = target.From<Pixel>(first, y).First;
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
    const EdgeRequest request = {visible.Y, visible.Y + visible.Height - 1, EdgeTexture};
    for (int i = 1; i + 1 < n; ++i) {
        const auto rows = edges_.GenerateEdgeRecordsForTriangle(
            ToCompatible(v[0]), ToCompatible(v[i]), ToCompatible(v[i + 1]), request);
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
