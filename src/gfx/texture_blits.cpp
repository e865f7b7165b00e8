#include "base/fail.h"
#include "gfx/pixel_loops.h"
#include "gfx/textures.h"
#include "gfx/vga565_device.h"

#include <algorithm>
#include <vector>

// Textures on the page: as they are, stretched, turned or blended.

namespace {

constexpr auto copy = [](auto, auto, auto texel) { return texel; };
constexpr auto copy_but_key = [](auto format, auto page, auto texel) {
    return texel == format.Key ? page : texel;
};
constexpr auto add = [](auto format, auto page, auto texel) {
    return texel == format.Key ? page : format.Add(page, texel);
};
constexpr auto blend = [](auto format, auto page, auto texel) { return format.Blend(page, texel); };
constexpr auto blend_7525 = [](auto format, auto page, auto texel) {
    return format.Blend7525(page, texel);
};

// The same for textures with a palette, where index 0 may mean "nothing here".
auto CopyIndex(const uint32_t* palette)
{
    return [=](auto, auto page, uint8_t index) { return decltype(page)(palette[index]); };
}
auto CopyIndexBut0(const uint32_t* palette)
{
    return [=](auto, auto page, uint8_t index) {
        return index ? decltype(page)(palette[index]) : page;
    };
}
auto AddIndex(const uint32_t* palette)
{
    return [=](auto format, auto page, uint8_t index) {
        return index ? format.Add(page, palette[index]) : page;
    };
}

PageTexels TexelsOf(const TextureMap& texture)
{
    return {texture.Pixels.data(), texture.Width};
}

PixelRows<const uint8_t> IndicesOf(const TextureMap& texture)
{
    return {texture.Pixels.data(), texture.Width};
}

// How a stretched texture steps through its columns and rows.
enum class Steps {
    Plain,
    Keyed,        // may come to the last column and row a little early
    Proportional, // from what the clip rectangle leaves, with equal parts for all
};

// The column of the texture that each visible column shows, or likewise with rows. The rectangle
// reaches from `first` to `last`.
std::vector<int>
StepThrough(int size, Steps steps, int64_t first, int64_t last, int visible, int count)
{
    // In 1/65536
    const int64_t whole = int64_t(size) << 16;
    int64_t step = (steps == Steps::Plain ? whole - 1 : whole) / (last - first);
    int64_t at = step * (visible - first);
    if (steps == Steps::Proportional) {
        const auto place = [&](int column) {
            return whole * (column - first) / (last - first + 1);
        };
        at = place(visible);
        step = (place(visible + count - 1) - at) / std::max(count - 1, 1);
    }
    std::vector<int> shown(count);
    for (int& column : shown) {
        column = std::min(int(at >> 16), size - 1);
        at += step;
    }
    return shown;
}

// A texture over a rectangle whose last column and row belong to it.
struct Stretched {
    const DrawTarget& target;
    const TextureMap& texture;
    int x1, x2, y1, y2;

    template <class Texels, class Rule>
    void Draw(const Texels& texels, Steps steps, Rule rule) const
    {
        const VisibleArea visible = ClipCoordinates(target, AreaBetween(x1, y1, x2, y2));
        if (!visible)
            return;
        auto rows = StepThrough(texture.Height, steps, y1, y2, visible.Y, visible.Height);
        for (int& row : rows)
            row *= texture.Width;
        const auto columns = StepThrough(texture.Width, steps, x1, x2, visible.X, visible.Width);
        PickPixels(target, visible, texels, rows, columns, rule);
    }
};

// A texture's corner, turned by a quarter.
template <class Rule>
void DrawTurned(
    const DrawTarget& target, Area area, const TextureMap& texture, bool counter_clockwise,
    Rule rule)
{
    area.Width = std::min(area.Width, texture.Height);
    area.Height = std::min(area.Height, texture.Width);
    const VisibleArea visible = ClipCoordinates(target, area);
    if (!visible || texture.MemFormat != target.Format)
        return;
    std::vector<int> rows(visible.Height), columns(visible.Width);
    for (int i = 0; i < visible.Height; ++i) {
        const int row = visible.SkippedRows + i;
        rows[i] = counter_clockwise ? area.Height - 1 - row : row;
    }
    for (int i = 0; i < visible.Width; ++i) {
        const int column = visible.SkippedColumns + i;
        columns[i] = (counter_clockwise ? column : area.Width - 1 - column) * texture.Width;
    }
    PickPixels(target, visible, TexelsOf(texture), rows, columns, rule);
}

void DrawRuns(const DrawTarget& target, int x, int y, const TextureMap& texture)
{
    if (!ClipCoordinates(target, {x, y, texture.Width, texture.Height}))
        return;
    ByteReader runs(texture.Pixels);
    std::vector<uint16_t> row(texture.Width);
    for (int i = 0; i < texture.Height && ReadRow(runs, row); ++i)
        CombinePixels(
            target, {x, y + i, texture.Width, 1}, PixelRows<const uint16_t>{row.data(), 0},
            [](auto format, auto page, uint16_t texel) { return format.Blend4444(page, texel); });
}

} // namespace

void VGA565Device::CopyTMap(int x, int y, TextureMap* texture)
{
    const TextureMap& picture = texture->CurrentFrame().Picture();
    const bool has_key = picture.Attributes & TextureTransparent;
    const auto draw = [&](const auto& texels, auto rule) {
        CombinePixels(Target, {x, y, picture.Width, picture.Height}, texels, rule);
    };
    switch (picture.MemFormat) {
    case MemoryPixelFormat::Rgb565:
    case MemoryPixelFormat::Rgb555:
        return picture.AddMode ? draw(TexelsOf(picture), add)
               : has_key       ? draw(TexelsOf(picture), copy_but_key)
                               : draw(TexelsOf(picture), copy);
    case MemoryPixelFormat::Rgb888:
        return has_key ? draw(TexelsOf(picture), copy_but_key) : draw(TexelsOf(picture), copy);
    case MemoryPixelFormat::Argb4444:
    case MemoryPixelFormat::Argb8888:
        return draw(TexelsOf(picture), blend);
    case MemoryPixelFormat::Palette8:
        return picture.AddMode ? draw(IndicesOf(picture), AddIndex(palette_.data()))
                               : draw(IndicesOf(picture), CopyIndexBut0(palette_.data()));
    case MemoryPixelFormat::Rle4444:
        return DrawRuns(Target, x, y, picture);
    default:
        return;
    }
}

void VGA565Device::TmapBlit(int x1, int x2, int y1, int y2, TextureMap* texture)
{
    if (int64_t(x2) - x1 + 1 == texture->Width && int64_t(y2) - y1 + 1 == texture->Height)
        return CopyTMap(x1, y1, texture);
    const TextureMap& picture = texture->Picture();
    if (x1 == x2 || y1 == y2 || picture.Attributes & TexturePlaceholder)
        return;
    const Stretched stretched{Target, picture, x1, x2, y1, y2};
    const bool has_key = picture.Attributes & TextureTransparent;
    switch (picture.MemFormat) {
    case MemoryPixelFormat::Rgb565:
    case MemoryPixelFormat::Rgb555:
        return picture.AddMode ? stretched.Draw(TexelsOf(picture), Steps::Proportional, add)
               : has_key       ? stretched.Draw(TexelsOf(picture), Steps::Keyed, copy_but_key)
                               : stretched.Draw(TexelsOf(picture), Steps::Plain, copy);
    case MemoryPixelFormat::Rgb888:
        return has_key && !picture.AddMode ? stretched.Draw(TexelsOf(picture), Steps::Plain, blend)
                                           : stretched.Draw(TexelsOf(picture), Steps::Plain, copy);
    case MemoryPixelFormat::Argb4444:
        return stretched.Draw(TexelsOf(picture), Steps::Proportional, blend);
    case MemoryPixelFormat::Argb8888:
        return stretched.Draw(TexelsOf(picture), Steps::Plain, blend);
    case MemoryPixelFormat::Palette8: {
        const uint32_t* palette = palette_.data();
        return picture.AddMode
                   ? stretched.Draw(IndicesOf(picture), Steps::Proportional, AddIndex(palette))
               : has_key
                   ? stretched.Draw(IndicesOf(picture), Steps::Proportional, CopyIndexBut0(palette))
                   : stretched.Draw(IndicesOf(picture), Steps::Proportional, CopyIndex(palette));
    }
    case MemoryPixelFormat::Rle4444:
    case MemoryPixelFormat::Rle565:
        return; // runs cannot be stretched
    default:
        Fail("unrec pixel format");
    }
}

void VGA565Device::DarkenRectWithTransparency(int x1, int x2, int y1, int y2, TextureMap* texture)
{
    const TextureMap& picture = texture->Picture();
    if (x1 == x2 || y1 == y2 || BytesPerPixel(picture.MemFormat) != BytesPerPixel(ScreenFormat))
        return;
    Stretched{Target, picture, x1, x2, y1, y2}.Draw(
        TexelsOf(picture), Steps::Keyed, [](auto format, auto page, auto texel) {
            return texel == format.Key ? page : format.Half(page);
        });
}

void VGA565Device::CopyTMapRot90(
    int x, int y, int width, int height, TextureMap* texture, bool counter_clockwise)
{
    DrawTurned(Target, {x, y, width, height}, texture->Picture(), counter_clockwise, copy);
}

void VGA565Device::CopyTMapRot90Trans7525(int x, int y, int width, int height, TextureMap* texture)
{
    DrawTurned(Target, {x, y, width, height}, texture->Picture(), false, blend_7525);
}

void VGA565Device::CopyTMapTrans7525(int x, int y, int width, int height, TextureMap* texture)
{
    const TextureMap& picture = texture->Picture();
    if (picture.MemFormat != Target.Format)
        return;
    const Area area{x, y, std::min(width, picture.Width), std::min(height, picture.Height)};
    CombinePixels(Target, area, TexelsOf(picture), blend_7525);
}
