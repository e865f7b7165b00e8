#include "gfx/true_color_bitmap.h"

#include <jerror.h>
#include <jpeglib.h>

#include <csetjmp>
#include <cstdio>

namespace {

struct Errors : jpeg_error_mgr {
    std::jmp_buf back;
    char message[JMSG_LENGTH_MAX];
};

void TakeError(j_common_ptr info)
{
    auto& errors = static_cast<Errors&>(*info->err);
    errors.format_message(info, errors.message);
    std::longjmp(errors.back, 1);
}

// Of the warnings only one means that a part of the picture is missing.
void TakeWarning(j_common_ptr info, int)
{
    if (info->err->msg_code == JWRN_JPEG_EOF)
        TakeError(info);
}

// Errors lead back to setjmp, so nothing here may have a destructor.
bool ReadPixels(jpeg_decompress_struct& info, Errors& errors, ByteView file, Bytes& pixels)
{
    if (setjmp(errors.back))
        return false;
    jpeg_create_decompress(&info);
    jpeg_mem_src(&info, file.data(), file.size());
    jpeg_read_header(&info, TRUE);
    if (info.image_width > LongestImageSide || info.image_height > LongestImageSide)
        ERREXIT1(&info, JERR_IMAGE_TOO_BIG, LongestImageSide);
    info.out_color_space = JCS_RGB;
    jpeg_start_decompress(&info);
    pixels.resize(size_t(info.output_width) * info.output_height * 3);
    while (info.output_scanline < info.output_height) {
        JSAMPROW row = &pixels[size_t(info.output_scanline) * info.output_width * 3];
        jpeg_read_scanlines(&info, &row, 1);
    }
    jpeg_finish_decompress(&info);
    return true;
}

} // namespace

Result<TrueColorBitmap> DecodeJpeg(ByteView file, const std::string&)
{
    Errors errors{};
    jpeg_decompress_struct info{};
    info.err = jpeg_std_error(&errors);
    errors.error_exit = TakeError;
    errors.emit_message = TakeWarning;

    TrueColorBitmap image;
    const bool read = ReadPixels(info, errors, file, image.RGBData);
    image.Width = int(info.output_width);
    image.Height = int(info.output_height);
    jpeg_destroy_decompress(&info);
    if (!read)
        return Error{errors.message};
    return image;
}
