#include "gfx/run_length.h"

#include "gfx/texture_files.h"
#include "gfx/true_color_bitmap.h"

#include <algorithm>

namespace {

bool IsSeen(uint16_t pixel)
{
    return pixel >= 0x1000;
}

} // namespace

std::optional<RunLengthPicture> ReadRunLengthFile(ByteView file)
{
    ByteReader reader(file);
    RunLengthPicture picture;
    const int width = picture.Width = reader.U16();
    picture.Height = reader.U16();
    picture.HasAlpha = reader.U8() == 1;
    const size_t size = reader.U32();
    auto runs = UnpackPixels(reader.Raw(reader.Left()), size);
    if (!runs || !IsImageSize(width, picture.Height))
        return {};
    picture.Runs = std::move(*runs);

    ByteReader rows(picture.Runs);
    std::vector<uint16_t> row(width);
    int left = width, right = width;
    bool begun = false; // a row with something to see has come
    for (int y = 0; y < picture.Height; ++y) {
        if (!ReadRow(rows, row))
            return {};
        const auto first = std::ranges::find_if(row, IsSeen);
        if (first == row.end()) {
            ++(begun ? picture.BottomMargin : picture.TopMargin);
            continue;
        }
        begun = true;
        picture.BottomMargin = 0;
        if (first != row.begin())
            left = std::min(left, int(first - row.begin()));
        const auto last = std::find_if(row.rbegin(), row.rend(), IsSeen);
        right = std::min(right, int(last - row.rbegin()));
    }
    picture.LeftMargin = left % width;
    picture.RightMargin = right % width;
    return picture;
}

bool ReadRow(ByteReader& runs, std::span<uint16_t> row)
{
    while (!row.empty()) {
        const int code = runs.U8();
        const bool repeats = code < 0x80;
        const size_t count = repeats ? code + 3 : code - 0x7F;
        const ByteView pixels = runs.Raw(repeats ? 2 : count * 2);
        if (!runs.Ok() || count > row.size())
            return false;
        for (size_t i = 0; i < count; ++i) {
            const uint8_t* pixel = &pixels[repeats ? 0 : i * 2];
            row[i] = uint16_t(pixel[0] | pixel[1] << 8);
        }
        row = row.subspan(count);
    }
    return true;
}
