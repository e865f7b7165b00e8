#include "gfx/true_color_bitmap.h"

#include <tiffio.h>

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <memory>

namespace {

struct Decoding {
    ByteView file;
    uint64_t position = 0;
    std::string error;
};

tmsize_t Read(thandle_t handle, void* destination, tmsize_t size)
{
    auto& decoding = *static_cast<Decoding*>(handle);
    ByteReader rest(decoding.file);
    rest.At(decoding.position);
    const ByteView bytes = rest.Raw(std::min(size_t(size), rest.Left()));
    std::ranges::copy(bytes, static_cast<uint8_t*>(destination));
    decoding.position += bytes.size();
    return tmsize_t(bytes.size());
}

tmsize_t Write(thandle_t, void*, tmsize_t)
{
    return 0;
}

toff_t Seek(thandle_t handle, toff_t offset, int whence)
{
    auto& decoding = *static_cast<Decoding*>(handle);
    const uint64_t from[] = {0, decoding.position, decoding.file.size()}; // by SEEK_SET and so on
    return decoding.position = from[whence] + offset;
}

int Close(thandle_t)
{
    return 0;
}

toff_t Size(thandle_t handle)
{
    return static_cast<Decoding*>(handle)->file.size();
}

// Without this, libtiff refuses small tiles that are not compressed. It only reads them.
int Map(thandle_t handle, void** bytes, toff_t* size)
{
    const ByteView file = static_cast<Decoding*>(handle)->file;
    *bytes = const_cast<uint8_t*>(file.data());
    *size = file.size();
    return 1;
}

void Unmap(thandle_t, void*, toff_t) {}

int TakeError(TIFF*, void* decoding, const char*, const char* format, va_list arguments)
{
    char message[200];
    std::vsnprintf(message, sizeof message, format, arguments);
    static_cast<Decoding*>(decoding)->error = message;
    return 1; // it is dealt with
}

int IgnoreWarning(TIFF*, void*, const char*, const char*, va_list)
{
    return 1;
}

} // namespace

Result<TrueColorBitmap> DecodeTiff(ByteView file, const std::string& name)
{
    Decoding decoding{file};
    const std::unique_ptr<TIFFOpenOptions, void (*)(TIFFOpenOptions*)> options(
        TIFFOpenOptionsAlloc(), TIFFOpenOptionsFree);
    TIFFOpenOptionsSetErrorHandlerExtR(options.get(), TakeError, &decoding);
    TIFFOpenOptionsSetWarningHandlerExtR(options.get(), IgnoreWarning, nullptr);
    const std::unique_ptr<TIFF, void (*)(TIFF*)> tiff(
        TIFFClientOpenExt(
            name.c_str(), "r", &decoding, Read, Write, Seek, Close, Size, Map, Unmap,
            options.get()),
        TIFFClose);
    if (!tiff)
        return Error{decoding.error};

    uint32_t width = 0, height = 0;
    TIFFGetField(tiff.get(), TIFFTAG_IMAGEWIDTH, &width);
    TIFFGetField(tiff.get(), TIFFTAG_IMAGELENGTH, &height);
    if (!IsImageSize(width, height))
        return Error{"its size is out of bounds"};
    std::vector<uint32_t> pixels(size_t(width) * height);
    if (!TIFFReadRGBAImageOriented(
            tiff.get(), width, height, pixels.data(), ORIENTATION_TOPLEFT, /*stop on error*/ 1))
        return Error{decoding.error};

    TrueColorBitmap image{int(width), int(height)};
    uint8_t* to = image.RGBData.data();
    for (const uint32_t pixel : pixels) {
        *to++ = TIFFGetR(pixel);
        *to++ = TIFFGetG(pixel);
        *to++ = TIFFGetB(pixel);
    }
    return image;
}
