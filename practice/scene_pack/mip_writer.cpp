#include "practice/scene_pack/mip_writer.h"

#include "devices/palettised/colour_tables.h"
#include "gfx/pixel_formats.h"
#include "gfx/texture_files.h"
#include "practice/scene_pack/palette_maker.h"

#include <algorithm>

namespace {

// Each pixel is the mean of four, as far as they are there.
TrueColorBitmap Halved(const TrueColorBitmap& picture)
{
    TrueColorBitmap half(std::max(picture.Width / 2, 1), std::max(picture.Height / 2, 1));
    for (int i = 0; i < half.Width * half.Height; ++i) {
        int alphas = 0, sums[3] = {};
        for (int corner = 0; corner < 4; ++corner) {
            const int x = std::min(i % half.Width * 2 + corner % 2, picture.Width - 1);
            const int y = std::min(i / half.Width * 2 + corner / 2, picture.Height - 1);
            const int from = y * picture.Width + x;
            alphas += picture.AlphaData[from];
            for (int channel = 0; channel < 3; ++channel)
                sums[channel] += picture.RGBData[3 * from + channel] * picture.AlphaData[from];
        }
        for (int channel = 0; channel < 3; ++channel)
            half.RGBData[3 * i + channel] = sums[channel] / std::max(alphas, 1);
        half.AlphaData.push_back(alphas / 4);
    }
    return half;
}

uint16_t To4444(int red, int green, int blue, bool is_there)
{
    const auto nibble = [](int channel) { return (channel + 8) / 17; };
    return (is_there ? 0xF000 : 0) | nibble(red) << 8 | nibble(green) << 4 | nibble(blue);
}

} // namespace

Members PrecomputedFiles(const TrueColorBitmap& picture, const Bytes& palette, bool soft)
{
    ByteWriter rp8, ap8, rgb565, argb4444;
    for (ByteWriter* file : {&rp8, &ap8, &rgb565, &argb4444})
        file->U32(0); // not packed

    MipMapHeader header = {.Width = picture.Width, .Height = picture.Height, .Levels = 0};
    for (TrueColorBitmap level = picture;; level = Halved(level)) {
        for (size_t i = 0; i < level.AlphaData.size(); ++i) {
            const uint8_t red = level.RGBData[3 * i], green = level.RGBData[3 * i + 1],
                          blue = level.RGBData[3 * i + 2];
            const bool is_there = level.AlphaData[i] >= LeastAlpha;
            const uint8_t index = is_there ? FindColor1(red, green, blue, palette.data()) : 0;
            rp8.U8(index);
            ap8.U8(index).U8(is_there ? 0 : 255);
            rgb565.U16(is_there ? Format565::Pack(red, green, blue) : Format565::Key);
            argb4444.U16(To4444(red, green, blue, is_there));
            if (!is_there)
                header.Flags |= MipMapHeader::Transparent;
        }
        ++header.Levels;
        if (level.AlphaData.size() == 1)
            break;
    }
    if (soft)
        header.Flags |= MipMapHeader::HasAp8;

    ByteWriter mip;
    for (const int field :
         {header.Version, header.Width, header.Height, header.Levels, header.Flags})
        mip.U32(field);
    Members files = {
        {".mip", mip.Written()},
        {".rp8", rp8.Written()},
        {".565", rgb565.Written()},
        {".444", argb4444.Written()}};
    if (soft)
        files.emplace_back(".ap8", ap8.Written());
    return files;
}

Bytes FontFile(const TrueColorBitmap& picture, int cell_width, int cell_height)
{
    constexpr int glyphs = 96;
    const int columns = picture.Width / cell_width;
    ByteWriter file;
    file.U32(0).U32(columns).U32(glyphs / columns).U32(0).U32(0).U32(glyphs);
    for (int glyph = 0; glyph < glyphs; ++glyph) {
        const int left = glyph % columns * cell_width, top = glyph / columns * cell_height;
        int first = left + cell_width, last = left;
        for (int y = top; y < top + cell_height; ++y)
            for (int x = left; x < left + cell_width; ++x)
                if (picture.AlphaData[y * picture.Width + x] >= LeastAlpha) {
                    first = std::min(first, x);
                    last = std::max(last, x);
                }
        // Both edges of a glyph are drawn, and a blank is a quarter of a cell.
        if (last < first)
            file.U32(left).U32(top).U32(cell_width / 4).U32(cell_height - 1);
        else
            file.U32(first).U32(top).U32(last - first).U32(cell_height - 1);
    }
    return file.U32(0).Written();
}
