#include "practice/room_pack/rle_file.h"

#include "base/lzs.h"

#include <algorithm>
#include <span>
#include <vector>

namespace {

using Pixels = std::span<const uint16_t>;

constexpr size_t shortest_repeat = 3, longest_repeat = 130, longest_literal = 128;
constexpr size_t literal_code = 0x7F; // plus the count
constexpr uint8_t kind_with_alpha = 1;

uint16_t PixelAt(const TrueColorBitmap& sheet, int x, int y)
{
    const auto four_bits = [](int level) { return (level + 8) / 17; };
    const size_t index = size_t(y) * sheet.Width + x;
    const int alpha = four_bits(sheet.AlphaData.empty() ? 255 : sheet.AlphaData[index]);
    if (alpha == 0)
        return 0;
    const uint8_t* rgb = &sheet.RGBData[3 * index];
    return uint16_t(
        alpha << 12 | four_bits(rgb[0]) << 8 | four_bits(rgb[1]) << 4 | four_bits(rgb[2]));
}

// How often the first pixel stands at the start, up to `most`.
size_t Repeats(Pixels pixels, size_t most)
{
    size_t count = 1;
    while (count < std::min(most, pixels.size()) && pixels[count] == pixels[0])
        ++count;
    return count;
}

void WriteRow(ByteWriter& runs, Pixels row)
{
    while (!row.empty()) {
        size_t count = Repeats(row, longest_repeat);
        if (count >= shortest_repeat) {
            runs.U8(uint8_t(count - shortest_repeat)).U16(row[0]);
        } else {
            while (count < std::min(longest_literal, row.size()) &&
                   Repeats(row.subspan(count), shortest_repeat) < shortest_repeat)
                ++count;
            runs.U8(uint8_t(literal_code + count));
            for (const uint16_t pixel : row.first(count))
                runs.U16(pixel);
        }
        row = row.subspan(count);
    }
}

} // namespace

Bytes RleFile(const TrueColorBitmap& sheet, SheetCell cell, CellPlace place)
{
    std::vector<uint16_t> row(place.Width);
    ByteWriter clear_row;
    WriteRow(clear_row, row);

    ByteWriter runs;
    for (int y = -place.Y; y < place.Height - place.Y; ++y) {
        if (y < 0 || y >= cell.Height) {
            runs.Raw(clear_row.Written());
            continue;
        }
        for (int x = 0; x < cell.Width; ++x)
            row[place.X + x] = PixelAt(sheet, cell.Left + x, cell.Top + y);
        WriteRow(runs, row);
    }

    const Bytes packed = LZSEncode(runs.Written());
    ByteWriter file;
    file.U16(uint16_t(place.Width)).U16(uint16_t(place.Height)).U8(kind_with_alpha);
    file.U32(uint32_t(runs.Written().size())).U32(uint32_t(packed.size())).Raw(packed);
    return file.Written();
}
