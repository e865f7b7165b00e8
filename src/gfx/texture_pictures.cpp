#include "base/fail.h"
#include "base/files.h"
#include "base/log.h"
#include "gfx/gfx_device.h"
#include "gfx/texture_cache.h"
#include "gfx/texture_files.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"

#include <algorithm>

// How a texture gets its pixels.

ArchiveList TexturePig;
ArchiveList RLEPig;

void LoadTexturePig()
{
    TexturePig = LoadArchiveList("thepig.pig");
}

namespace {

template <class Pixel, class Convert>
Bytes ConvertPixels(const TrueColorBitmap& image, Convert convert)
{
    const size_t count = size_t(image.Width) * image.Height;
    Bytes pixels(count * sizeof(Pixel));
    Pixel* to = reinterpret_cast<Pixel*>(pixels.data());
    const uint8_t* colour = image.RGBData.data();
    for (size_t i = 0; i < count; ++i, colour += 3) {
        const int alpha = image.AlphaData.empty() ? 255 : image.AlphaData[i];
        to[i] = convert(colour[0], colour[1], colour[2], alpha);
    }
    return pixels;
}

Bytes ToFormat(const TrueColorBitmap& image, MemoryPixelFormat format)
{
    if (format == MemoryPixelFormat::Argb4444)
        return ConvertPixels<uint16_t>(image, [](int red, int green, int blue, int alpha) {
            return alpha >> 4 << 12 | red >> 4 << 8 | green >> 4 << 4 | blue >> 4;
        });
    if (format == MemoryPixelFormat::Argb8888)
        return ConvertPixels<uint32_t>(image, [](int red, int green, int blue, int alpha) {
            return uint32_t(alpha) << 24 | red << 16 | green << 8 | blue;
        });
    Bytes pixels(size_t(image.Width) * image.Height); // for a device without colours
    WithPageFormat(format, [&](auto page) {
        using Pixel = typename decltype(page)::Pixel;
        pixels = ConvertPixels<Pixel>(image, [=](int red, int green, int blue, int alpha) {
            const Pixel colour = page.Pack(red, green, blue);
            return alpha == 0 ? page.Key : sizeof(Pixel) == 4 ? alpha << 24 | colour : colour;
        });
    });
    return pixels;
}

// Texture files know no 5-5-5.
void TurnInto555(Bytes& pixels)
{
    for (size_t i = 0; i + 1 < pixels.size(); i += 2) {
        uint16_t& pixel = reinterpret_cast<uint16_t&>(pixels[i]);
        pixel = (pixel >> 1 & 0x7FE0) | (pixel & 0x1F);
    }
}

} // namespace

const ArchiveList& TextureMap::Archives(const ArchiveList& archives) const
{
    static const ArchiveList none;
    return PathName == OrigPathName ? archives : none;
}

void TextureMap::ReadPicture()
{
    Attributes &= ~(TextureTransparent | TextureFromImage | TexturePlaceholder);
    Flags &= ~TextureHasAlpha;
    NotePixelFile(PixelFile::None);
    const auto take_file = [this] {
        return HasSoundName() && (IsOfRuns() ? TakeRuns() : TakePrecomputed() || TakeImageFile());
    };
    bool found = take_file();
    if (!found && PathName != OrigPathName) { // the skin's is damaged
        PathName = OrigPathName;
        found = take_file();
    }
    if (!found)
        TakePlaceholder();
    if (AddMode || Flags & TextureModulated)
        Attributes |= TextureTransparent;
}

void TextureMap::NotePixelFile(PixelFile file)
{
    PixelFileCode = file;
    PaletteNumber = file <= PixelFile::Cp8 ? uint8_t(file) : NoPalette;
}

bool TextureMap::TakeRuns()
{
    auto file = FindFileInArchive(PathName, Archives(RLEPig));
    if (!file)
        file = ReadFile(PathName);
    if (!file)
        return false;
    auto picture = ReadRunLengthFile(*file);
    if (!picture) {
        Log("RLE ERROR %s - damaged!", PathName.c_str());
        return false;
    }
    static_cast<PictureMargins&>(*this) = *picture;
    Width = picture->Width;
    Height = picture->Height;
    MemFormat = picture->HasAlpha ? MemoryPixelFormat::Rle4444 : MemoryPixelFormat::Rle565;
    TakePixels(std::move(picture->Runs));
    return true;
}

bool TextureMap::TakePrecomputed()
{
    const auto files = PrecomputedTexture::Find(PathName, Archives(TexturePig));
    if (!files)
        return false;
    Width = files->Header.Width;
    Height = files->Header.Height;
    PixelFile kind = CurGfxDevice->GetTextureFormatInfo(this, files->Header);
    if (kind == PixelFile::None) {
        const bool found = TakeImageFile();
        if (!found && PathName == OrigPathName)
            Fail("unsupported mipmap format for file %s", PathName.c_str());
        return found;
    }
    auto file = files->Read(kind);
    if (!file && kind == PixelFile::Rgb565) {
        kind = files->Header.Flags & MipMapHeader::HasLp8 ? PixelFile::Lp8 : PixelFile::Rp8;
        file = files->Read(kind);
        MemFormat = MemoryPixelFormat::Palette8;
        MemRequired = files->Header.PixelCount();
    }
    auto pixels = file ? UnpackPixels(*file, MemRequired) : std::nullopt;
    if (!pixels) {
        Log("MIP ERROR %s - its pixels are missing or damaged!", PathName.c_str());
        return false;
    }
    if (MemFormat == MemoryPixelFormat::Rgb555)
        TurnInto555(*pixels);
    NotePixelFile(kind);
    TakePixels(std::move(*pixels));
    return true;
}

bool TextureMap::TakeImageFile()
{
    const TrueColorBitmap image = ReadImage(PathName, Archives(PNGPig));
    if (!image.Width)
        return false;
    TakeImage(image);
    return true;
}

void TextureMap::TakeImage(const TrueColorBitmap& image)
{
    const bool has_alpha = !image.AlphaData.empty();
    Width = image.Width;
    Height = image.Height;
    Attributes |= TextureFromImage;
    NotePixelFile(CurGfxDevice->GetTextureFormatInfo(
        this,
        {.Width = Width, .Height = Height, .Flags = has_alpha ? MipMapHeader::Transparent : 0}));
    TakePixels(ToFormat(image, MemFormat));

    // Only pixels that have become the key colour need to be looked for.
    const bool has_key = MemFormat == GfxDevice::ScreenFormat &&
                         std::ranges::find(image.AlphaData, 0) != image.AlphaData.end();
    if (!has_key)
        Attributes &= ~TextureTransparent;
}

void TextureMap::TakePixels(Bytes pixels)
{
    MakeRoomForTexture(pixels.size());
    Pixels = std::move(pixels);
}

void TextureMap::TakePlaceholder()
{
    if (!(Attributes & TextureOfPlayer))
        notgahook(this);
    if (IsOfRuns()) {
        Width = Height = 1;
        MemFormat = MemoryPixelFormat::Rle565;
        Pixels = {0x80, 0, 0}; // a run of one pixel
    } else {
        TrueColorBitmap nothing(1, 1);
        nothing.AlphaData = {0};
        TakeImage(nothing);
    }
    Attributes |= TexturePlaceholder;
}
