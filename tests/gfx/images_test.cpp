#include "base/log.h"
#include "damaged.h"
#include "device_fixture.h"
#include "gfx/watched_log.h"
#include "practice/pack/packer.h"

#include <gmock/gmock.h>
#include <png.h>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using Decoder = Result<TrueColorBitmap> (*)(ByteView file, const std::string& name);

// Makes a small PNG file, interlaced.
struct PngWriter {
    int type, depth;
    std::vector<png_color> palette = {};
    Bytes transparent = {}; // of the palette's colours
    bool has_transparent_colour = false;

    Bytes Write(Bytes row, int width) const
    {
        Bytes file;
        png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
        png_infop info = png_create_info_struct(png);
        png_set_write_fn(
            png, &file,
            [](png_structp to, png_bytep bytes, size_t size) {
                auto& written = *static_cast<Bytes*>(png_get_io_ptr(to));
                written.insert(written.end(), bytes, bytes + size);
            },
            nullptr);
        png_set_IHDR(png, info, width, 1, depth, type, PNG_INTERLACE_ADAM7, 0, 0);
        if (!palette.empty())
            png_set_PLTE(png, info, palette.data(), int(palette.size()));
        png_color_16 colour{.red = 1, .green = 2, .blue = 3};
        if (!transparent.empty() || has_transparent_colour)
            png_set_tRNS(png, info, transparent.data(), int(transparent.size()), &colour);
        png_bytep rows[] = {row.data()};
        png_set_rows(png, info, rows);
        png_write_png(png, info, PNG_TRANSFORM_IDENTITY, nullptr);
        png_destroy_write_struct(&png, &info);
        return file;
    }
};

TEST(ImagesTest, EachKindOfPngGivesItsColours)
{
    const struct {
        const char* kind;
        PngWriter writer;
        Bytes row;
        Bytes colours, alpha; // of two pixels
    } cases[] = {
        {"RGB", {PNG_COLOR_TYPE_RGB, 8}, {1, 2, 3, 4, 5, 6}, {1, 2, 3, 4, 5, 6}, {}},
        {"RGB with a transparent colour",
         {.type = PNG_COLOR_TYPE_RGB, .depth = 8, .has_transparent_colour = true},
         {1, 2, 3, 4, 5, 6},
         {1, 2, 3, 4, 5, 6},
         {}},
        {"RGB of 16 bits",
         {PNG_COLOR_TYPE_RGB, 16},
         {1, 99, 2, 99, 3, 99, 4, 99, 5, 99, 6, 99},
         {1, 2, 3, 4, 5, 6},
         {}},
        {"RGBA",
         {PNG_COLOR_TYPE_RGB_ALPHA, 8},
         {1, 2, 3, 0, 4, 5, 6, 77},
         {1, 2, 3, 4, 5, 6},
         {0, 77}},
        {"grey", {PNG_COLOR_TYPE_GRAY, 8}, {7, 200}, {7, 7, 7, 200, 200, 200}, {}},
        {"black and white", {PNG_COLOR_TYPE_GRAY, 1}, {0x40}, {0, 0, 0, 255, 255, 255}, {}},
        {"grey with alpha",
         {PNG_COLOR_TYPE_GRAY_ALPHA, 8},
         {7, 0, 200, 255},
         {7, 7, 7, 200, 200, 200},
         {0, 255}},
        {"palette",
         {PNG_COLOR_TYPE_PALETTE, 4, {{1, 2, 3}, {4, 5, 6}}},
         {0x10},
         {4, 5, 6, 1, 2, 3},
         {}},
        {"palette with alpha",
         {PNG_COLOR_TYPE_PALETTE, 8, {{1, 2, 3}, {4, 5, 6}}, {0, 128}},
         {1, 0},
         {4, 5, 6, 1, 2, 3},
         {128, 0}},
        {"5-6-5 as grey",
         {PNG_COLOR_TYPE_GRAY, 16},
         {0xF8, 0x1F, 0x07, 0xE0},
         {248, 0, 248, 0, 252, 0},
         {}},
    };
    for (const auto& [kind, writer, row, colours, alpha] : cases) {
        auto image = DecodePng(writer.Write(row, 2), kind);
        ASSERT_TRUE(image) << kind << ": " << image.Reason();
        EXPECT_EQ(image->RGBData, colours) << kind;
        EXPECT_EQ(image->AlphaData, alpha) << kind;
    }
}

// A Targa file of 3 x 2 pixels.
Bytes Targa(int type, int depth, int descriptor, const Bytes& pixels)
{
    ByteWriter file;
    file.U8(2).U8(0).U8(uint8_t(type)).At(12).U16(3).U16(2).U8(uint8_t(depth));
    file.U8(uint8_t(descriptor)).U8('h').U8('i').Raw(pixels);
    return file.Written();
}

TEST(ImagesTest, TargaRowsAndPackets)
{
    const Bytes picture = {3, 2, 1, 6, 5, 4, 9, 8, 7, 12, 11, 10, 15, 14, 13, 18, 17, 16};
    const struct {
        const char* kind;
        Bytes file;
    } cases[] = {
        {"from the top",
         Targa(2, 24, 0x20, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18})},
        {"from the bottom",
         Targa(2, 24, 0, {10, 11, 12, 13, 14, 15, 16, 17, 18, 1, 2, 3, 4, 5, 6, 7, 8, 9})},
        {"in packets, one too long",
         Targa(10, 24, 0x20, {2, 1,  2,  3,  4,  5,  6,  7, 8, 9, 0, 10, 11, 12,
                              3, 13, 14, 15, 16, 17, 18, 0, 0, 0, 0, 0,  0})},
    };
    for (const auto& [kind, file] : cases) {
        auto image = DecodeTarga(file, "");
        ASSERT_TRUE(image) << kind << ": " << image.Reason();
        EXPECT_EQ(image->RGBData, picture) << kind;
    }

    auto repeated = DecodeTarga(Targa(10, 32, 0x20, {0x82, 1, 2, 3, 4, 0x85, 5, 6, 7, 8}), "");
    ASSERT_TRUE(repeated);
    EXPECT_THAT(repeated->AlphaData, ElementsAre(4, 4, 4, 8, 8, 8));
    for (const Bytes& refused : {Targa(1, 24, 0, Bytes(99)), Targa(2, 16, 0, Bytes(99))})
        EXPECT_FALSE(DecodeTarga(refused, ""));
}

TEST(ImagesTest, ATiffMayHaveSmallTiles)
{
    constexpr uint16_t side = 16, grey = 77, pixels_at = 8, tags_at = pixels_at + side * side;
    const std::pair<uint16_t, uint16_t> tags[] = {
        {256, side}, {257, side}, {258, 8},         {259, 1},
        {262, 1},                                                       // grey, not compressed
        {322, side}, {323, side}, {324, pixels_at}, {325, side * side}, // one tile
    };
    ByteWriter file;
    file.U8('I').U8('I').U16(42).U32(tags_at).Raw(Bytes(side * side, grey)).U16(std::size(tags));
    for (const auto& [tag, value] : tags)
        file.U16(tag).U16(3).U32(1).U32(value);
    auto image = DecodeTiff(file.U32(0).Written(), "");
    ASSERT_TRUE(image) << image.Reason();
    EXPECT_EQ(image->RGBData, Bytes(3 * side * side, grey));
}

TEST(ImagesTest, AGreyJpegHasThreeEqualChannels)
{
    auto image = DecodeJpeg(TestFile("gfx/grey.jpg"), "");
    ASSERT_TRUE(image);
    const Bytes& colours = image->RGBData;
    ASSERT_EQ(colours.size(), 16 * 8 * 3u);
    for (size_t i = 0; i < colours.size(); ++i)
        EXPECT_NEAR(colours[i], i / (16 * 3) * 255 / 7, 12);
}

TEST(ImagesTest, DamagedFilesAreRefused)
{
    const struct {
        const char* name;
        Decoder decode;
    } cases[] = {
        {"gallery/pictures/photopng.png", DecodePng},
        {"gallery/pictures/photojpg.jpg", DecodeJpeg},
        {"gallery/pictures/phototif.tif", DecodeTiff},
        {"gallery/pictures/phototga.tga", DecodeTarga},
    };
    LogEnabled = false;
    for (const auto& [name, decode] : cases) {
        const Bytes good = TestFile(name);
        ASSERT_TRUE(decode(good, name)) << name;
        const size_t remarks = good.size() / 100; // may stand behind the picture
        ForEachDamaged(good, 500, [&](const Bytes& damaged) {
            const auto image = decode(damaged, name);
            EXPECT_FALSE(image && damaged.size() + remarks < good.size()) << name;
            EXPECT_TRUE(image || !image.Reason().empty()) << name;
        });
    }
    LogEnabled = true;
}

struct ImageFilesTest : DeviceTest {
    // A picture of one pixel.
    static Bytes Dot(uint8_t red) { return PngWriter{PNG_COLOR_TYPE_RGB, 8}.Write({red, 0, 0}, 1); }

    void Write(const std::string& name, const Bytes& content) const
    {
        folder.Write(name, {content.begin(), content.end()});
    }

    static int Red(const std::string& name)
    {
        const TrueColorBitmap image = ReadImage(name);
        return image.Width ? image.RGBData[0] : -1;
    }
};

TEST_F(ImageFilesTest, APngComesFirstAndFromTheArchivesBeforeTheFolders)
{
    const WatchedLog log;
    TrueColorBitmap targa(1, 1);
    targa.RGBData = {30, 0, 0};
    ASSERT_TRUE(targa.WriteTGAFile("both.tga"));
    ASSERT_TRUE(targa.WriteTGAFile("damaged.tga"));
    Write("both.png", Dot(20));
    Write("damaged.png", Bytes(50));
    Write("cards.pig", PackArchive({{"both.png", Dot(10)}}));

    EXPECT_EQ(Red("both.tga"), 20);
    EXPECT_EQ(Red("both.jpg"), 20);
    EXPECT_EQ(Red("damaged.png"), 30);
    EXPECT_THAT(log.Text(), HasSubstr("PNG ERROR damaged.png - "));
    EXPECT_EQ(Red("missing.png"), -1);
    Write("default/damaged.png", Dot(40));
    EXPECT_EQ(Red("damaged.png"), 40);
    PNGPig = LoadArchiveList("cards.pig");
    EXPECT_EQ(Red("both.tga"), 10);
    PNGPig.clear();
}

TEST_F(ImageFilesTest, ATargaWithAColourMapCountsAsMissing)
{
    Bytes targa = Targa(2, 24, 0, Bytes(99));
    targa[1] = 1;
    Write("map.tga", targa);
    const WatchedLog log;
    EXPECT_EQ(Red("map.png"), -1);
    EXPECT_THAT(log.Text(), HasSubstr("TGA ERROR map.tga - Colormapped"));
}

TEST_F(ImageFilesTest, AWrittenTargaHasAlphaOnlyWhereItCounts)
{
    TrueColorBitmap picture(2, 1);
    picture.RGBData = {1, 2, 3, 4, 5, 6};
    picture.AlphaData = {255, 255};
    ASSERT_TRUE(picture.WriteTGAFile("solid.tga"));
    EXPECT_EQ(folder.Read("solid.tga").size(), 18 + 6u);
    picture.AlphaData = {255, 9};
    ASSERT_TRUE(picture.WriteTGAFile("clear.tga"));

    const TrueColorBitmap read = ReadImage("clear.tga");
    EXPECT_EQ(read.RGBData, picture.RGBData);
    EXPECT_EQ(read.AlphaData, picture.AlphaData);
}

TEST_F(ImageFilesTest, PackedRowsHoldOnePlaneBehindTheOther)
{
    const Bytes file = {2, 0, 2, 0, 9, 9, 1, 2, 3, 4, 5, 6, 9, 9, 7, 8, 9, 10, 11, 12};
    Write("rows.qrt", file);
    EXPECT_THAT(ReadImage("rows.qrt").RGBData, ElementsAre(1, 3, 5, 2, 4, 6, 7, 9, 11, 8, 10, 12));
    Write("rows.qrt", Bytes(file.begin(), file.end() - 1));
    EXPECT_EQ(ReadImage("rows.qrt").Width, 0);
}

} // namespace
