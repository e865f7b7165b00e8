#pragma once

#include "devices/glide_library/glide_types.h"
#include "gfx/textures.h"

class GlideTextureMemory;

// A texture of the Glide device. Beside its pixels in main memory it has a copy on one texture
// unit, on both or on none. Main thread only.

constexpr int EitherUnit = -1;

// How the board takes a picture.
struct GlideShape {
    GrTexelFormat Format;
    uint8_t Palette;
    int Aspect;
    int FullLargeLod, FullSmallLod; // its levels there
    int SkippedLevels;              // before those: too large for the board

    bool operator==(const GlideShape&) const = default;
};

// Where a unit finds what it draws. `Info` has no texels.
struct GlideSource {
    uint32_t Address;
    GrTexInfo Info;

    bool operator==(const GlideSource&) const = default;
};

class GlideTexture : public TextureMap {
public:
    // From the time that its picture has been read.
    std::optional<GlideShape> Shape;
    uint32_t TexMemRequired = 0; // by the chain of levels that is placed

    // GlideTextureMemory sets these. A large level of its own is not in the chain: it shows only
    // while it has a slot.
    std::array<std::optional<uint32_t>, MostTextureUnits> TexAddress;
    bool HasOwnLargeLod = false;
    std::optional<uint32_t> LargeLodAddress;

    GlideTexture(std::string_view path, GlideTextureMemory& memory);

    void PullIntoTextureMemory(int unit) override; // or EitherUnit
    void GetTextureMapScales(float& u, float& v) const override;

    // Overwrites the largest level that the board has of it now. Main memory stays as it is.
    void ReplaceTexture(const void* pixels);

    // The texture whose picture this one shows, with its Shape. Unlike Picture() it reads no pixels
    // that it needn't.
    static GlideTexture& Behind(TextureMap& texture);

    bool IsOn(int unit) const; // or EitherUnit
    int FirstUnit() const { return TexAddress[0] ? 0 : 1; }
    std::optional<GlideSource> SourceOn(int unit) const;

    int ChainsLargeLod() const { return HasOwnLargeLod ? 1 : Shape->FullLargeLod; }
    GrTexInfo TexInfo(int large_level) const; // without texels

    // Null if the pixels that are read anew are no longer those of Shape. Good until the next
    // texture is pulled into main memory.
    const uint8_t* TexelsOf(int level);

protected:
    void LeaveTextureMemory() override;

private:
    GlideShape ShapeOfPixels() const;

    // Brings the pixels into main memory, and Shape up to date with them. False if there are none.
    bool PullInPixels();

    GlideTextureMemory& memory_;
};

// When set, the Glide device logs each texture that it asks for.
inline bool LogFileLoads = false;
void LogTextureLoad(std::string_view name);
