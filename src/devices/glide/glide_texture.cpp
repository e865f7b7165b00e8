#include "devices/glide/glide_texture.h"

#include "base/fail.h"
#include "base/log.h"
#include "devices/glide/glide_binding.h"
#include "devices/glide/glide_texture_memory.h"
#include "gfx/texture_files.h"

#include <algorithm>
#include <bit>

namespace {

constexpr int most_aspect = 8;

int Log2(int number)
{
    return std::bit_width(unsigned(number)) - 1;
}

std::optional<GrTexelFormat> TexelFormatOf(MemoryPixelFormat format)
{
    switch (format) {
    case MemoryPixelFormat::Palette8:
        return GrTexelFormat::Palette8;
    case MemoryPixelFormat::Rgb565:
        return GrTexelFormat::Rgb565;
    case MemoryPixelFormat::Argb4444:
        return GrTexelFormat::Argb4444;
    default:
        return {};
    }
}

int AspectOf(const TextureMap& texture)
{
    const auto [shorter, longer] = std::minmax(texture.Width, texture.Height);
    const int ratio = longer / shorter;
    if (ratio * shorter != longer || ratio > most_aspect || !std::has_single_bit(unsigned(ratio)))
        Fail(
            "Invalid aspect ratio for texture %s width: %d height %d aspect %d",
            texture.PathName.c_str(), texture.Width, texture.Height, ratio);
    return SquareAspect + (texture.Width > texture.Height ? -Log2(ratio) : Log2(ratio));
}

} // namespace

void LogTextureLoad(std::string_view name)
{
    if (LogFileLoads)
        Log("attempting texture load name=%s.mip",
            std::string(name.substr(0, name.find('.'))).c_str());
}

GlideTexture::GlideTexture(std::string_view path, GlideTextureMemory& memory)
    : TextureMap(path), memory_(memory)
{
}

GlideShape GlideTexture::ShapeOfPixels() const
{
    const int level = SmallestGlideLevel - Log2(std::max(Width, Height));
    const int skipped = std::max(-level, 0), largest = std::max(level, 0);
    const auto format = TexelFormatOf(MemFormat);
    if (!format || skipped >= MipLevels)
        Fail("unsupported mipmap format for file %s", PathName.c_str());
    const int smallest = std::min(largest + MipLevels - skipped - 1, SmallestGlideLevel);
    return {*format, PaletteNumber, AspectOf(*this), largest, smallest, skipped};
}

bool GlideTexture::PullInPixels()
{
    PullIntoMainMemory();
    if (Pixels.empty())
        return false;
    if (const GlideShape shape = ShapeOfPixels(); shape != Shape) {
        LeaveTextureMemory();
        Shape = shape;
        HasOwnLargeLod = memory_.KeepsLargeLodApart(*this);
        const GrTexInfo chain = TexInfo(ChainsLargeLod());
        TexMemRequired = grTexTextureMemRequired(GrLevels::EvenAndOdd, &chain);
    }
    return true;
}

const uint8_t* GlideTexture::TexelsOf(int level)
{
    PullIntoMainMemory();
    if (ShapeOfPixels() != Shape)
        return nullptr;
    const int levels_before = Shape->SkippedLevels + level - Shape->FullLargeLod;
    const MipMapHeader before = {.Width = Width, .Height = Height, .Levels = levels_before};
    return Pixels.data() + before.PixelCount() * BytesPerPixel(MemFormat);
}

GrTexInfo GlideTexture::TexInfo(int large_level) const
{
    return {Shape->FullSmallLod, large_level, Shape->Aspect, Shape->Format};
}

GlideTexture& GlideTexture::Behind(TextureMap& texture)
{
    auto& own = static_cast<GlideTexture&>(texture);
    if (!own.Alias && !own.Shape)
        own.PullInPixels(); // one that was forgotten may turn out to have an alias
    return own.Alias ? Behind(*own.Alias) : own;
}

bool GlideTexture::IsOn(int unit) const
{
    return unit == EitherUnit ? TexAddress[0] || TexAddress[1] : TexAddress[unit].has_value();
}

std::optional<GlideSource> GlideTexture::SourceOn(int unit) const
{
    if (!TexAddress[unit])
        return {};
    if (LargeLodAddress)
        return {{*LargeLodAddress, TexInfo(0)}};
    return {{*TexAddress[unit], TexInfo(ChainsLargeLod())}};
}

void GlideTexture::PullIntoTextureMemory(int unit)
{
    LogTextureLoad(PathName);
    LRUStamp = CurLRUCtr;

    // A texture that is read for the first time may come here by itself meanwhile.
    if (!IsOn(unit) && PullInPixels() && !IsOn(unit))
        memory_.Place(*this, unit);
}

void GlideTexture::LeaveTextureMemory()
{
    Shape.reset();
    TexAddress = {};
    LargeLodAddress.reset();
}

void GlideTexture::ReplaceTexture(const void* pixels)
{
    PullIntoTextureMemory(EitherUnit);
    const int unit = FirstUnit();
    if (const auto source = SourceOn(unit))
        grTexDownloadMipMapLevel(
            unit, source->Address, source->Info.LargeLevel, source->Info.LargeLevel, Shape->Aspect,
            Shape->Format, GrLevels::EvenAndOdd, pixels);
}

void GlideTexture::GetTextureMapScales(float& u, float& v) const
{
    const int longer = std::max({Width, Height, 1});
    u = Width * GlideTextureSide / longer - 1;
    v = Height * GlideTextureSide / longer - 1;
}
