#include "devices/font/gfx_font.h"

#include "base/files.h"
#include "gfx/draw_target.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"

#include <algorithm>
#include <cmath>
#include <utility>

// The font's glyphs and its state.

GFXFont* CurrentGameFont = nullptr;

GFXFont* SetGameFont(std::string_view texture_name, const std::string& file_name)
{
    GFXFont* const before = std::exchange(CurrentGameFont, new GFXFont(texture_name, file_name));
    return before ? before : CurrentGameFont;
}

GFXFont::GFXFont(std::string_view texture_name, const std::string& file_name)
    : texture_(CurGfxDevice->LoadTexture(texture_name))
{
    ReadGlyphs(ReadRequiredFile(file_name));
    SetFontColor(255, 255, 255);
}

GFXFont::GFXFont(
    int cell_width, int cell_height, int columns, int rows, std::string_view texture_name)
    : texture_(CurGfxDevice->LoadTexture(texture_name)), average_width_(cell_width),
      line_height_(cell_height), space_width_(cell_width)
{
    constexpr int glyphs_a_row = 10;
    const float width = cell_width, height = cell_height;
    for (int row = 0, first = 0; row < rows && first < GlyphCount; ++row, first += glyphs_a_row)
        for (int column = 0; column < columns && first + column < GlyphCount; ++column)
            glyphs_[first + column] = {column * width, row * height, width, height};
    SetFontColor(255, 255, 255);
}

void GFXFont::ReadGlyphs(ByteView file)
{
    constexpr size_t count_offset = 20; // nothing before it matters here
    ByteReader reader(file);
    const int count = std::clamp(reader.At(count_offset).I32(), 0, GlyphCount);
    double widths = 0;
    for (Glyph& glyph : std::span(glyphs_).first(count)) {
        for (float* field : {&glyph.U, &glyph.V, &glyph.Width, &glyph.Height})
            *field = float(reader.I32());
        widths += glyph.Width;
        line_height_ = std::max(line_height_, glyph.Height);
    }
    average_width_ = count ? std::trunc(widths / count) : 0;
    space_width_ = glyphs_[0].Width;
}

GFXFont::Glyph GFXFont::GlyphOf(char character) const
{
    const uint8_t number = GlyphNumber(character);
    return number < GlyphCount ? glyphs_[number] : Glyph{};
}

void GFXFont::SetFontColor(int red, int green, int blue)
{
    red_ = red;
    green_ = green;
    blue_ = blue;
    ApplyColour();
}

void GFXFont::ApplyColour() const
{
    CurGfxDevice->SetConstColorVal(red_, green_, blue_);
}

void GFXFont::SetFontWindow(int x, int y, int width, int height)
{
    window_ = {WholePixels(x), WholePixels(y), WholePixels(width), WholePixels(height)};
    FontWindowOn();
}

void GFXFont::UseTexture() const
{
    CurGfxDevice->SetTextureMode(texture_, DrawGlyphs, nullptr);
}

int GFXFont::OutChar(int x, int y, uint8_t glyph, float scale)
{
    if (glyph >= GlyphCount)
        return 0;
    const Glyph& shape = glyphs_[glyph];
    const float width = shape.Width * scale, slant = Slant(scale);
    const auto draw = [&](float dx, float dy, float z) {
        const float top = y + dy, bottom = std::trunc(y + shape.Height * scale) + dy;
        const float last_u = shape.U + shape.Width, last_v = shape.V + shape.Height;
        const VertexT corners[] = {
            {std::trunc(x + slant) + dx, top, z, shape.U, shape.V},
            {std::trunc(x + slant + width) + dx, top, z, last_u, shape.V},
            {std::trunc(x + width) + dx, bottom, z, last_u, last_v},
            {x + dx, bottom, z, shape.U, last_v},
        };
        CurGfxDevice->TmapZbufLEPolyNoDitherTintUnrotated(corners);
    };
    constexpr float shadow_z = 1, glyph_z = 1.02f; // which is nearer
    if (glyph != GlyphNumber(' ')) {
        if (shadowmode) {
            CurGfxDevice->SetConstColorVal(ShadowColor.Red, ShadowColor.Green, ShadowColor.Blue);
            draw(ShadowXOffset, ShadowYOffset, shadow_z);
        }
        ApplyColour();
        draw(0, 0, glyph_z);
    }
    return WholePixels(width + 1);
}

float GFXFont::VOutChar(float x, float y, float z, uint8_t glyph, float scale)
{
    if (glyph >= GlyphCount)
        return 0;
    const Glyph& shape = glyphs_[glyph];
    const float width = shape.Width * scale, height = shape.Height * scale, slant = Slant(scale);

    // A page of indices takes these corners as those of any polygon, not as texels.
    const bool is_scaled = GfxDevice::ScreenFormat == MemoryPixelFormat::Palette8;
    const float column = is_scaled ? 256 : 1, row = is_scaled ? texture_->Width : 1;
    const float u = shape.U * column, last_u = (shape.U + shape.Width) * column;
    const float v = shape.V * row, last_v = (shape.V + shape.Height) * row;
    const VertexT corners[] = {
        {x, y - width, z, last_u, v},
        {x + height, y - width + slant, z, last_u, last_v},
        {x + height, y + slant, z, u, last_v},
        {x, y, z, u, v},
    };
    CurGfxDevice->TmapZbufLEPolyNoDitherTint(corners, std::size(corners));
    return width;
}
