#include "base/fail.h"
#include "devices/glide_library/glide_front.h"

#include <algorithm>
#include <cstring>
#include <map>

// The texture units and their memory.

namespace {

constexpr size_t memory_granule = 8;

const std::map<GrTexelFormat, SurfaceFormat> surface_formats = {
    {GrTexelFormat::Palette8, SurfaceFormat::Palette8},
    {GrTexelFormat::Rgb565, SurfaceFormat::Rgb565},
    {GrTexelFormat::Argb4444, SurfaceFormat::Argb4444},
};

// Without its texels.
BoardTexture LevelOf(int level, int aspect, GrTexelFormat format)
{
    const int longer = 1 << (SmallestGlideLevel - level);
    const int shorter = std::max(longer >> std::abs(aspect - SquareAspect), 1);
    BoardTexture texture{};
    texture.Width = aspect <= SquareAspect ? longer : shorter;
    texture.Height = aspect <= SquareAspect ? shorter : longer;
    texture.Format = surface_formats.at(format);
    texture.Pitch = texture.Width * BytesPerPixel(texture.Format);
    return texture;
}

size_t BytesOfLevels(int large_level, int small_level, int aspect, GrTexelFormat format)
{
    size_t bytes = 0;
    for (int level = large_level; level <= small_level; ++level) {
        const BoardTexture texture = LevelOf(level, aspect, format);
        bytes += size_t(texture.Pitch) * texture.Height;
    }
    return bytes;
}

size_t BytesOf(const GrTexInfo& info)
{
    return BytesOfLevels(info.LargeLevel, info.SmallLevel, info.Aspect, info.Format);
}

} // namespace

GlideFront::Unit& GlideFront::UnitAt(int unit)
{
    if (unit < 0 || unit >= std::min(int(units_.size()), MostTextureUnits))
        Fail("Glide has no texture unit %d", unit);
    return units_[unit];
}

std::span<uint8_t> GlideFront::Unit::Part(size_t address, size_t size)
{
    if (address + size > Memory.size())
        Fail("%zu bytes at %zx pass the end of Glide's texture memory", size, address);
    return std::span(Memory).subspan(address, size);
}

std::optional<BoardTexture> GlideFront::Unit::Texture() const
{
    std::optional<BoardTexture> texture = Source;
    if (texture) {
        texture->Palette = &Palette;
        texture->ClampsS = ClampsS;
        texture->ClampsT = ClampsT;
    }
    return texture;
}

uint32_t GlideFront::grTexTextureMemRequired(GrLevels, const GrTexInfo* info)
{
    return uint32_t((BytesOf(*info) + memory_granule - 1) / memory_granule * memory_granule);
}

void GlideFront::grTexDownloadMipMap(int unit, uint32_t address, GrLevels, const GrTexInfo* info)
{
    const std::span<uint8_t> place = UnitAt(unit).Part(address, BytesOf(*info));
    std::memcpy(place.data(), info->Texels, place.size());
}

void GlideFront::grTexDownloadMipMapLevel(
    int unit, uint32_t address, int level, int large_level, int aspect, GrTexelFormat format,
    GrLevels, const void* texels)
{
    const size_t before = BytesOfLevels(large_level, level - 1, aspect, format);
    const std::span<uint8_t> place =
        UnitAt(unit).Part(address + before, BytesOfLevels(level, level, aspect, format));
    std::memcpy(place.data(), texels, place.size());
}

void GlideFront::grTexDownloadTable(int unit, GrTable, const uint32_t* palette)
{
    BoardPalette& own = UnitAt(unit).Palette;
    std::copy_n(palette, own.size(), own.begin());
}

void GlideFront::grTexSource(int unit, uint32_t address, GrLevels, const GrTexInfo* info)
{
    BoardTexture texture = LevelOf(info->LargeLevel, info->Aspect, info->Format);
    texture.Texels = UnitAt(unit).Part(address, size_t(texture.Pitch) * texture.Height).data();
    UnitAt(unit).Source = texture;
}

void GlideFront::grTexClampMode(int unit, GrEdge s, GrEdge t)
{
    UnitAt(unit).ClampsS = s == GrEdge::Clamp;
    UnitAt(unit).ClampsT = t == GrEdge::Clamp;
}

void GlideFront::grTexCombine(
    int unit, GrFunction colour_function, GrFactor colour_factor, GrFunction alpha_function,
    GrFactor alpha_factor, bool, bool)
{
    UnitAt(unit); // it has to be there
    combines_.Units[unit] = {{colour_function, colour_factor}, {alpha_function, alpha_factor}};
}
