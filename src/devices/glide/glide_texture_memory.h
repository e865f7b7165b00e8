#pragma once

#include "devices/cached.h"
#include "devices/glide/glide_texture.h"

#include <vector>

// Where the Glide device's textures lie in the memory of the texture units. Main thread only.
//
// A texture takes fresh space while there is some; else the place of the least recently used one of
// its size; else the unit is purged. Nothing is given back singly.
//
// A board with one small unit keeps only the smaller levels of its largest palettised textures.
// Their level of 256 x 256 takes turns in a few slots.
class GlideTextureMemory {
public:
    // All of these units' memory is free, and no texture has a place.
    void Open(int units);
    int Units() const { return units_; }

    // For a texture that has just got its shape. Every fourth that does reserves a slot.
    bool KeepsLargeLodApart(const GlideTexture& texture);

    // Finds a place on this unit, or on either, and downloads the texture, whose pixels are there.
    void Place(GlideTexture& texture, int unit);

    // Gives a placed texture a slot if it wants one and may have it, and tells the unit whether its
    // levels lie apart.
    void GetMultibase(int unit, GlideTexture& texture, bool no_load);

    void BeginFrame() { loaded_this_frame_ = 0; }

private:
    struct Space {
        uint32_t Next = 0, End = 0;
    };

    bool IsSmall() const;
    void Purge(int unit);

    // Both give the unit on which the texture now has an address.
    std::optional<int> TakeFreshSpace(GlideTexture& texture, int unit);
    std::optional<int> TakeVictimsPlace(GlideTexture& texture, int unit);
    void TurnToOtherUnit();

    void AllocateALargeLod();
    std::optional<uint32_t> VacateSlot();
    void PullLargeLodIntoTextureMemory(int unit, GlideTexture& texture);

    int units_ = 1;
    std::array<Space, MostTextureUnits> free_;
    int next_unit_ = 0; // tried first by a texture that may go on either

    std::vector<uint32_t> slots_; // their addresses; a texture knows the one that it has
    int large_textures_ = 0;
    uint32_t loaded_this_frame_ = 0; // bytes
    std::array<Cached<bool>, MostTextureUnits> is_multibase_;
};
