#include "practice/scene_pack/mip_writer.h"

#include "devices/palettised/colour_tables.h"
#include "gfx/pixel_formats.h"
#include "practice/scene_pack/palette_maker.h"

#include <algorithm>
#include <unordered_map>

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

// Searches a palette once for each colour.
class NearestIndices {
public:
    explicit NearestIndices(const Bytes& palette) : palette_(palette) {}

    uint8_t Of(uint8_t red, uint8_t green, uint8_t blue)
    {
        const auto [entry, is_new] = known_.try_emplace(Format888::Pack(red, green, blue));
        if (is_new)
            entry->second = FindColor1(red, green, blue, palette_.data());
        return entry->second;
    }

private:
    const Bytes& palette_;
    std::unordered_map<uint32_t, uint8_t> known_;
};

} // namespace

Members PrecomputedFiles(const TrueColorBitmap& picture, const Palettes& palettes, PixelFile extra)
{
    ByteWriter rp8, ap8, own_p8, rgb565, argb4444;
    for (ByteWriter* file : {&rp8, &ap8, &own_p8, &rgb565, &argb4444})
        file->U32(0); // not packed

    const bool has_own_palette = extra == PixelFile::Lp8 || extra == PixelFile::Cp8;
    NearestIndices common(palettes[0]), own(palettes[has_own_palette ? size_t(extra) : 0]);

    MipMapHeader header = {.Width = picture.Width, .Height = picture.Height, .Levels = 0};
    for (TrueColorBitmap level = picture;; level = Halved(level)) {
        for (size_t i = 0; i < level.AlphaData.size(); ++i) {
            const uint8_t red = level.RGBData[3 * i], green = level.RGBData[3 * i + 1],
                          blue = level.RGBData[3 * i + 2];
            const bool is_there = level.AlphaData[i] >= LeastAlpha;
            const uint8_t index = is_there ? common.Of(red, green, blue) : 0;
            rp8.U8(index);
            if (has_own_palette)
                own_p8.U8(is_there ? own.Of(red, green, blue) : 0);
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
    if (extra == PixelFile::Ap8)
        header.Flags |= MipMapHeader::HasAp8;
    if (extra == PixelFile::Lp8)
        header.Flags |= MipMapHeader::HasLp8;

    ByteWriter mip;
    for (const int field :
         {header.Version, header.Width, header.Height, header.Levels, header.Flags})
        mip.U32(field);
    Members files = {
        {".mip", mip.Written()},
        {".rp8", rp8.Written()},
        {".565", rgb565.Written()},
        {".444", argb4444.Written()}};
    if (extra == PixelFile::Ap8)
        files.emplace_back(".ap8", ap8.Written());
    if (has_own_palette)
        files.emplace_back(extra == PixelFile::Lp8 ? ".lp8" : ".cp8", own_p8.Written());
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
