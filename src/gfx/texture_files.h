#pragma once

#include "base/archive.h"

#include <array>
#include <optional>
#include <string>

// Precomputed textures: a .mip file with the size, and beside it a file with the pixels for each
// format that a device may want. A texture archive has all of them in one member.

struct MipMapHeader {
    int Version = 1, Width = 0, Height = 0;
    int Levels = 1; // the texture itself and its smaller copies, each half as wide and high
    int Flags = 0;

    static constexpr int Transparent = 1, HasLp8 = 4, HasAp8 = 8;

    size_t PixelCount() const; // of all levels
    bool IsSound() const;      // sizes are within bounds
};
MipMapHeader ReadMipMapHeader(ByteReader& file);

// The files with pixels, in the order of an archive member's blocks. The first three have
// indices of the palettes 0, 1 and 2. Ap8 has an index and its coverage, and is in no archive.
enum class PixelFile : uint8_t { Rp8, Lp8, Cp8, Rgb565, Argb4444, Ap8, None };

int NumberOfPixelFile(PixelFile file); // by which messages name it

// The content of such a file, or nothing unless it unpacks to exactly this size.
std::optional<Bytes> UnpackPixels(ByteView file, size_t size);

class PrecomputedTexture {
public:
    // Nothing when there is none or its header is damaged. The archives go first.
    static std::optional<PrecomputedTexture>
    Find(const std::string& path, const ArchiveList& archives);

    MipMapHeader Header;

    // The content of one of its files, or nothing when it is missing.
    std::optional<Bytes> Read(PixelFile file) const;

private:
    std::string path_;
    std::optional<Bytes> member_; // of an archive
    std::array<uint32_t, 5> block_sizes_{};
};
