#include "base/log.h"
#include "gfx/true_color_bitmap.h"

#include <png.h>

#include <algorithm>
#include <csetjmp>

namespace {

// What libpng's handlers need.
struct Decoding {
    ByteReader file;
    const std::string& name;
    std::string error;
};

void GiveBytes(png_structp png, png_bytep destination, size_t size)
{
    const ByteView bytes = static_cast<Decoding*>(png_get_io_ptr(png))->file.Raw(size);
    if (bytes.size() < size)
        png_error(png, "the file ends too early");
    std::ranges::copy(bytes, destination);
}

void TakeError(png_structp png, png_const_charp message)
{
    static_cast<Decoding*>(png_get_error_ptr(png))->error = message;
    png_longjmp(png, 1);
}

void TakeWarning(png_structp png, png_const_charp message)
{
    const auto& decoding = *static_cast<Decoding*>(png_get_error_ptr(png));
    Log("PNG warning %s - %s!", decoding.name.c_str(), message);
}

// Errors lead back to setjmp, so nothing here may have a destructor.
bool ReadPixels(png_structp png, png_infop info, Bytes& pixels, std::vector<png_bytep>& rows)
{
    if (setjmp(png_jmpbuf(png)))
        return false;
    png_set_user_limits(png, LongestImageSide, LongestImageSide);
    png_read_info(png, info);
    const int type = png_get_color_type(png, info);

    // Pictures of cards keep 5-6-5 colours in what looks like 16 bits of grey. All others become
    // RGB or RGBA with 8 bits.
    if (type != PNG_COLOR_TYPE_GRAY || png_get_bit_depth(png, info) != 16) {
        png_set_strip_16(png);
        png_set_gray_to_rgb(png);
        if (type != PNG_COLOR_TYPE_RGB) // whose one transparent colour doesn't count
            png_set_expand(png);
    }
    png_set_interlace_handling(png);
    png_read_update_info(png, info);

    const size_t pitch = png_get_rowbytes(png, info);
    rows.resize(png_get_image_height(png, info));
    pixels.resize(pitch * rows.size());
    for (size_t y = 0; y < rows.size(); ++y)
        rows[y] = pixels.data() + y * pitch;
    png_read_image(png, rows.data());
    png_read_end(png, nullptr);
    return true;
}

TrueColorBitmap ToBitmap(Bytes pixels, int width, int height, int channels)
{
    TrueColorBitmap image;
    image.Width = width;
    image.Height = height;
    if (channels == 3) {
        image.RGBData = std::move(pixels);
        return image;
    }
    image.RGBData.resize(size_t(width) * height * 3);
    if (channels == 4)
        image.AlphaData.resize(size_t(width) * height);
    const uint8_t* from = pixels.data();
    uint8_t* to = image.RGBData.data();
    for (size_t i = 0; i < size_t(width) * height; ++i, to += 3) {
        if (channels == 1) {
            const int colour = from[0] << 8 | from[1];
            to[0] = colour >> 8 & 0xF8;
            to[1] = colour >> 3 & 0xFC;
            to[2] = colour << 3 & 0xF8;
            from += 2;
            continue;
        }
        std::copy_n(from, 3, to);
        image.AlphaData[i] = from[3];
        from += 4;
    }
    return image;
}

} // namespace

Result<TrueColorBitmap> DecodePng(ByteView file, const std::string& name)
{
    Decoding decoding{ByteReader(file), name, {}};
    Bytes pixels;
    std::vector<png_bytep> rows;
    png_structp png =
        png_create_read_struct(PNG_LIBPNG_VER_STRING, &decoding, TakeError, TakeWarning);
    png_infop info = png_create_info_struct(png);
    png_set_read_fn(png, &decoding, GiveBytes);

    const bool read = ReadPixels(png, info, pixels, rows);
    const int width = int(png_get_image_width(png, info)), channels = png_get_channels(png, info);
    png_destroy_read_struct(&png, &info, nullptr);
    if (!read)
        return Error{decoding.error};
    return ToBitmap(std::move(pixels), width, int(rows.size()), channels);
}
