#include "devices/glide/glide_texture_memory.h"

#include "base/fail.h"
#include "base/log.h"
#include "devices/glide/glide_binding.h"
#include "devices/texture_victims.h"

#include <algorithm>
#include <cstdio>
#include <utility>

namespace {

constexpr uint32_t bank_size = 2 << 20; // no texture may lie in two banks
constexpr uint32_t alignment = 8;

constexpr uint32_t small_unit_limit = 4 << 20;
constexpr uint32_t slot_size = 256 * 256;
constexpr size_t most_slots = 8;
constexpr int textures_a_slot = 4;
constexpr uint32_t busy_frame_bytes = 0x8000; // a frame that has downloaded more fills no slot

// Where levels 1, 2 and 3 start in the chain of a texture with a slot.
constexpr uint32_t level_offsets[] = {0, 0x4000, 0x5000};

constexpr char purge_text[] = "%s: No Victim. Try Texture purge\n";

uint32_t RoundedUp(uint32_t address, uint32_t step)
{
    return (address + step - 1) / step * step;
}

void SetGlideMultibaseTexture(int unit, const GlideTexture& texture)
{
    GrTexInfo info = texture.TexInfo(0);
    info.SmallLevel = 0;
    grTexMultibaseAddress(unit, 0, *texture.LargeLodAddress, GrLevels::EvenAndOdd, &info);
    for (int level = 1; const uint32_t offset : level_offsets) {
        info = texture.TexInfo(level);
        grTexMultibaseAddress(
            unit, level++, *texture.TexAddress[unit] + offset, GrLevels::EvenAndOdd, &info);
    }
}

} // namespace

void GlideTextureMemory::Open(int units)
{
    units_ = units;
    Purge(EitherUnit);
}

bool GlideTextureMemory::IsSmall() const
{
    return units_ == 1 && free_[0].End < small_unit_limit;
}

void GlideTextureMemory::Purge(int purged)
{
    const std::vector<GlideTexture*> textures = TexturesOfDevice<GlideTexture>();
    for (int unit = 0; unit < units_; ++unit) {
        if (purged != EitherUnit && purged != unit)
            continue;
        free_[unit] = {grTexMinAddress(unit), grTexMaxAddress(unit)};
        for (GlideTexture* texture : textures)
            texture->TexAddress[unit].reset();
    }
    for (GlideTexture* texture : textures)
        texture->LargeLodAddress.reset();
    slots_.clear();
    large_textures_ = 0;
}

void GlideTextureMemory::Place(GlideTexture& texture, int wanted_unit)
{
    std::optional<int> unit = TakeFreshSpace(texture, wanted_unit);
    if (!unit)
        unit = TakeVictimsPlace(texture, wanted_unit);
    if (!unit) {
        Log(purge_text, texture.PathName.c_str());
        std::printf("No Victim. Try Texture purge %s\n", texture.PathName.c_str());
        Purge(wanted_unit);
        TurnToOtherUnit();
        unit = TakeFreshSpace(texture, wanted_unit);
    }
    if (!unit)
        Fail(purge_text, texture.PathName.c_str());

    GrTexInfo info = texture.TexInfo(texture.ChainsLargeLod());
    info.Texels = texture.TexelsOf(info.LargeLevel);
    loaded_this_frame_ += texture.TexMemRequired;
    grTexDownloadMipMap(*unit, *texture.TexAddress[*unit], GrLevels::EvenAndOdd, &info);
}

std::optional<int> GlideTextureMemory::TakeFreshSpace(GlideTexture& texture, int wanted_unit)
{
    const bool may_choose = wanted_unit == EitherUnit;
    const uint32_t size = texture.TexMemRequired;
    for (int attempt = 0; attempt < (may_choose ? units_ : 1); ++attempt) {
        const int unit = may_choose ? (next_unit_ + attempt) % units_ : wanted_unit;
        uint32_t start = free_[unit].Next;
        const bool crosses_banks = ((start + size - 1) ^ start) > bank_size;
        start = RoundedUp(start, crosses_banks ? bank_size : alignment);
        if (start + size >= free_[unit].End)
            continue;
        texture.TexAddress[unit] = start;
        free_[unit].Next = start + size;
        TurnToOtherUnit();
        return unit;
    }
    return {};
}

std::optional<int> GlideTextureMemory::TakeVictimsPlace(GlideTexture& texture, int wanted_unit)
{
    GlideTexture* const victim = FindVictim<GlideTexture>([&](const GlideTexture& other) {
        const bool is_friend = other.TexMemRequired == texture.TexMemRequired &&
                               other.MemRequired == texture.MemRequired;
        return is_friend && other.IsOn(wanted_unit) && !(other.Flags & TextureStopsAtLastFrame);
    });
    if (!victim)
        return {};
    const int unit = wanted_unit == EitherUnit ? victim->FirstUnit() : wanted_unit;
    victim->LargeLodAddress.reset();
    texture.TexAddress[unit] = std::exchange(victim->TexAddress[unit], std::nullopt);
    return unit;
}

void GlideTextureMemory::TurnToOtherUnit()
{
    next_unit_ = (next_unit_ + 1) % units_;
}

bool GlideTextureMemory::KeepsLargeLodApart(const GlideTexture& texture)
{
    const bool is_large = texture.MemFormat == MemoryPixelFormat::Palette8 &&
                          texture.MipLevels > 1 && texture.Width == GlideTextureSide &&
                          texture.Height == GlideTextureSide;
    if (!is_large || !IsSmall())
        return false;
    if (++large_textures_ % textures_a_slot == 0)
        AllocateALargeLod();
    return true;
}

void GlideTextureMemory::AllocateALargeLod()
{
    Space& space = free_[0];
    if (slots_.size() == most_slots || space.Next + slot_size >= space.End)
        return;
    slots_.push_back(space.Next);
    space.Next += slot_size;
}

// The first that is empty, or that of the least recently used texture.
std::optional<uint32_t> GlideTextureMemory::VacateSlot()
{
    const std::vector<GlideTexture*> textures = TexturesOfDevice<GlideTexture>();
    for (const uint32_t slot : slots_)
        if (std::ranges::find(textures, slot, &GlideTexture::LargeLodAddress) == textures.end())
            return slot;
    GlideTexture* const holder = FindVictim<GlideTexture>(
        [](const GlideTexture& texture) { return texture.LargeLodAddress.has_value(); });
    return holder ? std::exchange(holder->LargeLodAddress, std::nullopt) : std::nullopt;
}

void GlideTextureMemory::PullLargeLodIntoTextureMemory(int unit, GlideTexture& texture)
{
    if (loaded_this_frame_ > busy_frame_bytes)
        return;
    const uint8_t* const texels = texture.TexelsOf(0);
    if (!texels)
        return;
    AllocateALargeLod();
    texture.LargeLodAddress = VacateSlot();
    if (!texture.LargeLodAddress)
        return;
    loaded_this_frame_ += slot_size;
    grTexDownloadMipMapLevel(
        unit, *texture.LargeLodAddress, 0, 0, texture.Shape->Aspect, texture.Shape->Format,
        GrLevels::EvenAndOdd, texels);
}

void GlideTextureMemory::GetMultibase(int unit, GlideTexture& texture, bool no_load)
{
    if (texture.HasOwnLargeLod && !texture.LargeLodAddress && !no_load)
        PullLargeLodIntoTextureMemory(unit, texture);
    const bool has_slot = texture.LargeLodAddress.has_value();
    if (is_multibase_[unit].Changes(has_slot))
        grTexMultibase(unit, has_slot);
    if (has_slot)
        SetGlideMultibaseTexture(unit, texture);
}
