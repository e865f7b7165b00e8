#include "gfx/texture_files.h"

#include "base/files.h"
#include "base/log.h"
#include "base/lzs.h"
#include "gfx/true_color_bitmap.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr const char* extensions[] = {".rp8", ".lp8", ".cp8", ".565", ".444", ".ap8"};

constexpr size_t member_header_size = 40; // the sizes of the blocks and a .mip file

constexpr int most_levels = 14;
constexpr size_t most_memory = 256 << 20;

// A copy of 18 bytes takes 17 bits.
constexpr size_t best_compression = 9;

} // namespace

int NumberOfPixelFile(PixelFile file)
{
    constexpr int numbers[] = {3, 2, 1, 4, 5, 6, 0};
    return numbers[size_t(file)];
}

size_t MipMapHeader::PixelCount() const
{
    size_t count = 0;
    for (int level = 0; level < Levels; ++level)
        count += size_t(std::max(Width >> level, 1)) * std::max(Height >> level, 1);
    return count;
}

bool MipMapHeader::IsSound() const
{
    return IsImageSize(Width, Height) && Levels >= 1 && Levels <= most_levels;
}

MipMapHeader ReadMipMapHeader(ByteReader& file)
{
    MipMapHeader header;
    for (int* field :
         {&header.Version, &header.Width, &header.Height, &header.Levels, &header.Flags})
        *field = file.I32();
    return header;
}

std::optional<Bytes> UnpackPixels(ByteView file, size_t size)
{
    ByteReader reader(file);
    const size_t packed_size = reader.U32();
    const ByteView content = reader.Raw(packed_size ? packed_size : size);
    if (!reader.Ok() || size > most_memory || size > best_compression * content.size())
        return {};
    if (!packed_size)
        return Bytes(content.begin(), content.end());
    Bytes pixels(size);
    if (LZSDecode(content, pixels) != size)
        return {};
    return pixels;
}

std::optional<PrecomputedTexture>
PrecomputedTexture::Find(const std::string& path, const ArchiveList& archives)
{
    PrecomputedTexture texture;
    texture.path_ = path;
    texture.member_ = FindFileInArchive(path, archives);
    const std::string mip = WithExtension(path, ".mip");
    const auto file = texture.member_ ? texture.member_ : ReadFile(mip);
    if (!file)
        return {};

    ByteReader reader(*file);
    if (texture.member_)
        for (uint32_t& size : texture.block_sizes_)
            size = reader.U32();
    texture.Header = ReadMipMapHeader(reader);
    if (!texture.member_ && reader.Ok() && texture.Header.Version != 1)
        Log("obsolete mip file %s", mip.c_str());
    else if (reader.Ok() && texture.Header.IsSound())
        return texture;
    else
        Log("MIP ERROR %s - damaged!", mip.c_str());
    return {};
}

std::optional<Bytes> PrecomputedTexture::Read(PixelFile file) const
{
    if (!member_ || size_t(file) >= block_sizes_.size())
        return ReadFile(WithExtension(path_, extensions[size_t(file)]));
    const auto block = block_sizes_.begin() + size_t(file);
    ByteReader reader(*member_);
    reader.At(std::accumulate(block_sizes_.begin(), block, member_header_size));
    const ByteView content = reader.Raw(*block);
    return content.empty() ? std::nullopt : std::optional(Bytes(content.begin(), content.end()));
}
