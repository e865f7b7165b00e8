#pragma once

#include "base/archive.h"
#include "base/result.h"

#include <string>

// Pictures in plain colours, and the image files they come from. Main thread only.

class TrueColorBitmap {
public:
    int Width = 0, Height = 0; // 0 when there is no picture
    Bytes RGBData;             // red, green and blue of each pixel, rows from the top
    Bytes AlphaData;           // of each pixel, 0 where nothing is; empty for a solid picture

    TrueColorBitmap() = default;
    TrueColorBitmap(int width, int height);

    // As a Targa file. False when it could not be written.
    [[nodiscard]] bool WriteTGAFile(const std::string& name) const;
};

// Archives that are searched for .png files before the folders are.
extern ArchiveList PNGPig;

// The picture of this name. Whatever its extension, a .png goes before a .tga, a .jpg and a .tif;
// only a .qrt is taken by its own. A damaged file is logged and counts as missing. Width is 0 when
// there is no picture.
TrueColorBitmap ReadImage(const std::string& name, const ArchiveList& png_archives = PNGPig);

// The name with another extension, such as ".png".
std::string WithExtension(const std::string& path, const char* extension);

// Decoders believe nothing that a file says. The name is for warnings.
constexpr int LongestImageSide = 8192;
bool IsImageSize(int64_t width, int64_t height);
Result<TrueColorBitmap> DecodePng(ByteView file, const std::string& name);
Result<TrueColorBitmap> DecodeTarga(ByteView file, const std::string& name);
Result<TrueColorBitmap> DecodeJpeg(ByteView file, const std::string& name);
Result<TrueColorBitmap> DecodeTiff(ByteView file, const std::string& name);
Result<TrueColorBitmap> DecodePackedRows(ByteView file, const std::string& name);
