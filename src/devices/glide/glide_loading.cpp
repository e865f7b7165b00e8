#include "base/log.h"
#include "devices/colour_channels.h"
#include "devices/glide/glide_binding.h"
#include "devices/glide/glide_device.h"
#include "gfx/texture_cache.h"
#include "gfx/texture_files.h"

// How the Glide device gets its textures and palettes.

std::unique_ptr<TextureMap> GlideDevice::MakeTexture(std::string_view path)
{
    return std::make_unique<GlideTexture>(path, memory_);
}

TextureMap* GlideDevice::LoadTexture(std::string_view name)
{
    TextureMap* texture = FindTexture(name);
    for (TextureMap* frame = texture; frame; frame = frame->NextAnimFrame)
        GlideTexture::Behind(*frame).PullIntoTextureMemory(EitherUnit);
    if (!texture) {
        texture = GfxDevice::LoadTexture(name);
        GlideTexture::Behind(*texture); // whatever the load mode, it gets its shape now
    }
    if (!texture->Alias)
        LogTextureLoad(name);
    return texture;
}

PixelFile GlideDevice::GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header)
{
    GfxDevice::GetTextureFormatInfo(texture, header); // levels, alpha, and a byte for each texel
    const auto with_16_bits = [&](MemoryPixelFormat format, PixelFile file) {
        texture->MemFormat = format;
        texture->MemRequired *= BytesPerPixel(format);
        return file;
    };
    if (header.Flags & MipMapHeader::Transparent)
        return with_16_bits(MemoryPixelFormat::Argb4444, PixelFile::Argb4444);

    const bool has_indices = !(texture->Attributes & TextureFromImage);
    if (has_indices && texture->Flags & TextureColorCycles)
        return PixelFile::Cp8;
    if (!has_indices || forces_high_colour_)
        return with_16_bits(MemoryPixelFormat::Rgb565, PixelFile::Rgb565);
    return header.Flags & MipMapHeader::HasLp8 ? PixelFile::Lp8 : PixelFile::Rp8;
}

void GlideDevice::SetTextureCacheAttributes(size_t size, TextureLoadMode mode)
{
    CurTextureLoadMode = mode;
    if (TextureList)
        return; // the cache is in use
    MainMemTextureCacheSize = size;
    Log("Texture cache size set to %dK\n", int(size / 1024));
}

void GlideDevice::FreeTextureMaps()
{
    memory_.Open(memory_.Units());
    GarbageCollectMainMemory();
}

void GlideDevice::LoadPalette(int number, const uint8_t* colours)
{
    if (number < 0 || number >= int(palettes_.size()))
        return;
    for (UnitInUse& unit : units_)
        if (unit.Palette == number)
            unit.Palette = TextureMap::NoPalette;
    for (uint32_t& entry : palettes_[number]) {
        entry = JoinChannels(0, colours[0], colours[1], colours[2]);
        colours += 3;
    }
}

void GlideDevice::SetPalette(uint32_t texture_unit, uint32_t* colours)
{
    grTexDownloadTable(int(texture_unit), GrTable::Palette, colours);
}
