#include "gfx/true_color_bitmap.h"

#include "base/files.h"
#include "base/log.h"
#include "base/text_edit.h"

ArchiveList PNGPig;

namespace {

constexpr struct {
    const char *kind, *extension;
    Result<TrueColorBitmap> (*decode)(ByteView file, const std::string& name);
} formats[] = {
    {"PNG", ".png", DecodePng},   {"TGA", ".tga", DecodeTarga},      {"JPEG", ".jpg", DecodeJpeg},
    {"TIFF", ".tif", DecodeTiff}, {"QRT", ".qrt", DecodePackedRows},
};

} // namespace

TrueColorBitmap::TrueColorBitmap(int width, int height)
    : Width(width), Height(height), RGBData(size_t(width) * height * 3)
{
}

std::string WithExtension(const std::string& path, const char* extension)
{
    const size_t name = path.size() - BaseName(path).size();
    const size_t dot = path.rfind('.');
    return path.substr(0, dot == path.npos || dot < name ? path.npos : dot) + extension;
}

bool IsImageSize(int64_t width, int64_t height)
{
    return width >= 1 && height >= 1 && width <= LongestImageSide && height <= LongestImageSide;
}

TrueColorBitmap ReadImage(const std::string& name, const ArchiveList& png_archives)
{
    const bool wants_packed_rows = LowerCase(name).ends_with(".qrt");
    for (const auto& [kind, extension, decode] : formats) {
        if ((decode == DecodePackedRows) != wants_packed_rows)
            continue;
        const std::string path = WithExtension(name, extension);
        std::optional<Bytes> file;
        if (decode == DecodePng)
            file = FindFileInArchive(path, png_archives);
        if (!file)
            file = ReadFile(path);
        if (!file)
            continue;
        Result<TrueColorBitmap> image = decode(*file, path);
        if (image)
            return std::move(*image);
        Log("%s ERROR %s - %s!", kind, path.c_str(), image.Reason().c_str());
        if (const auto given = ReadFile(GetCDPath() + path))
            image = decode(*given, path);
        if (image)
            return std::move(*image);
    }
    return {};
}
