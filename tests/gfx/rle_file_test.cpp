#include "gfx/run_length.h"
#include "practice/room_pack/rle_file.h"

#include <gtest/gtest.h>

TEST(RleFile, TheClientReadsBackRunsAndLiteralsLongerThanOneCode)
{
    constexpr int width = 300;
    TrueColorBitmap sheet(width + 1, 3);
    sheet.AlphaData.assign(sheet.RGBData.size() / 3, 0xFF);
    // In its cell, the first row changes with every pixel and the second with none.
    const auto red = [](int x, int y) { return y == 0 ? x % 16 : 7; };
    for (int y = 0; y < 2; ++y)
        for (int x = 0; x < width; ++x)
            sheet.RGBData[3 * ((y + 1) * sheet.Width + x + 1)] = uint8_t(red(x, y) * 0x11);

    const auto picture = ReadRunLengthFile(RleFile(sheet, {1, 1, width, 2}, {2, 3, width + 7, 9}));
    ASSERT_TRUE(picture);
    EXPECT_TRUE(picture->HasAlpha);
    EXPECT_EQ(picture->Height, 9);

    ByteReader runs(picture->Runs);
    for (int y = -3; y < 6; ++y) {
        std::vector<uint16_t> row(picture->Width), expected(width + 7);
        for (int x = 0; x < width && (y == 0 || y == 1); ++x)
            expected[x + 2] = uint16_t(0xF000 | red(x, y) << 8);
        ASSERT_TRUE(ReadRow(runs, row));
        EXPECT_EQ(row, expected) << "row " << y;
    }
}
