#include "gallery/png_file.h"

#include <png.h>

bool WritePng(const TrueColorBitmap& picture, const std::string& path)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = picture.Width;
    image.height = picture.Height;
    image.format = PNG_FORMAT_RGB;
    return png_image_write_to_file(&image, path.c_str(), 0, picture.RGBData.data(), 0, nullptr);
}
