#include "platform/os_fonts.h"

#include "platform/code_page.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>

namespace platform {
namespace {

// Glyphs are copied in pieces of a fixed size, which is much faster than at their own width: the
// next glyph covers what is too much.
constexpr int piece = 16, glyph_pitch = 2 * piece;

constexpr char system_folder[] = "/usr/share/wine/fonts/";

FT_Library Library()
{
    static const FT_Library library = [] {
        FT_Library opened = nullptr;
        FT_Init_FreeType(&opened);
        return opened;
    }();
    return library;
}

using Face = std::unique_ptr<FT_FaceRec, decltype(&FT_Done_Face)>;

// Each strike of a font file is a face of its own.
Face OpenStrike(const std::string& path, int height)
{
    Face best(nullptr, FT_Done_Face);
    const auto Miss = [&](const Face& face) {
        return std::abs(face->available_sizes[0].height - height);
    };
    FT_Long count = 1;
    for (FT_Long i = 0; i < count; ++i) {
        FT_Face opened;
        if (FT_New_Face(Library(), path.c_str(), i, &opened) != 0)
            break;
        count = opened->num_faces;
        Face face(opened, FT_Done_Face);
        if (face->num_fixed_sizes > 0 && (!best || Miss(face) < Miss(best)))
            best = std::move(face);
    }
    return best;
}

} // namespace

std::unique_ptr<RasterFont> RasterFont::Open(const std::string& file, unsigned style, int height)
{
    std::error_code error;
    const bool own = std::filesystem::exists(file, error);
    const Face face = OpenStrike(own ? file : system_folder + file, height);
    if (!face)
        return nullptr;
    // The characters are the program's own bytes, which FreeType doesn't take for a known set.
    FT_Set_Charmap(face.get(), face->charmaps[0]);
    FT_Select_Size(face.get(), 0);

    auto font = std::make_unique<RasterFont>();
    font->height_ = face->available_sizes[0].height;
    const int ascender = int(face->size->metrics.ascender / 64);
    const int bold = style & Bold ? 1 : 0;
    for (int character = 0; character < 256; ++character) {
        if (FT_Load_Char(face.get(), FT_ULong(character), FT_LOAD_TARGET_MONO | FT_LOAD_RENDER))
            continue;
        const FT_GlyphSlot slot = face->glyph;
        const FT_Bitmap& bitmap = slot->bitmap;
        Glyph& glyph = font->glyphs_[character];
        glyph.Width = std::min(int(slot->advance.x / 64) + bold, glyph_pitch);
        glyph.Mask.resize(size_t(glyph_pitch) * font->height_);
        const auto Set = [&](int x, int y) {
            if (x >= 0 && x < glyph.Width && y >= 0 && y < font->height_)
                glyph.Mask[size_t(y) * glyph_pitch + x] = 255;
        };
        for (int row = 0; row < int(bitmap.rows); ++row) {
            const int y = ascender - slot->bitmap_top + row;
            const int slant = style & Italic ? (font->height_ - 1 - y) / 4 : 0;
            for (int column = 0; column < int(bitmap.width); ++column) {
                if (!(bitmap.buffer[row * bitmap.pitch + column / 8] & 0x80 >> column % 8))
                    continue;
                for (int x = 0; x <= bold; ++x)
                    Set(slot->bitmap_left + column + slant + x, y);
            }
        }
        for (int x = 0; x < glyph.Width; ++x) {
            if (style & Underlined)
                Set(x, ascender + 1);
            if (style & StruckOut)
                Set(x, ascender * 2 / 3);
        }
    }
    return font;
}

const RasterFont::Glyph& RasterFont::Find(std::string_view& run, bool wide) const
{
    const uint8_t low = run[0];
    if (!wide) {
        run.remove_prefix(1);
        return glyphs_[low];
    }
    const char16_t character = low | (run.size() > 1 ? uint8_t(run[1]) << 8 : 0);
    run.remove_prefix(std::min<size_t>(2, run.size()));
    return glyphs_[ToCodePage(character)];
}

int RasterFont::Width(std::string_view run, bool wide) const
{
    int width = 0;
    while (!run.empty())
        width += Find(run, wide).Width;
    return width;
}

int RasterFont::Draw(std::string_view run, bool wide, std::span<uint8_t> mask, int pitch) const
{
    const int rows = std::min(height_, int(mask.size()) / pitch);
    int x = 0;
    while (!run.empty()) {
        const Glyph& glyph = Find(run, wide);
        const uint8_t* from = glyph.Mask.data();
        uint8_t* to = mask.data() + x;
        const int room = pitch - x;
        if (glyph.Width <= piece && room >= piece) {
            for (int row = 0; row < rows; ++row, from += glyph_pitch, to += pitch)
                std::memcpy(to, from, piece);
        } else if (room > 0) {
            for (int row = 0; row < rows; ++row, from += glyph_pitch, to += pitch)
                std::memcpy(to, from, std::min(glyph.Width, room));
        }
        x += glyph.Width;
    }
    return x;
}

} // namespace platform
