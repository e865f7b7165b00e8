#include "base/packed_file.h"

#include "base/lzs.h"

#include <algorithm>

namespace {

constexpr size_t sum_at = 28;
constexpr size_t block_size = 16'384, largest_packed_block = 18'432;
constexpr std::string_view mask = "Packed data header mask, set 2, ";
constexpr std::string_view signature = "ZTSI Compressed Fil2",
                           old_signature = "ZTSI Compressed File";
static_assert(mask.size() == PackedHeaderSize);

using Header = std::array<uint8_t, PackedHeaderSize>;

Header TakeHeader(ByteReader& reader)
{
    Header header = reader.Array<PackedHeaderSize>();
    for (size_t i = 0; i < PackedHeaderSize; ++i)
        header[i] ^= uint8_t(mask[i]);
    return header;
}

bool Carries(const Header& header, std::string_view text)
{
    return std::equal(text.begin(), text.end(), header.begin());
}

bool SumIsRight(const Header& header)
{
    uint32_t sum = 0;
    for (const uint8_t byte : std::span(header).first(sum_at))
        sum = 2 * sum + byte;
    return ByteReader(header).At(sum_at).U32() == sum;
}

} // namespace

bool IsPackedFile(ByteView content)
{
    ByteReader reader(content);
    const Header header = TakeHeader(reader);
    return (Carries(header, signature) || Carries(header, old_signature)) && SumIsRight(header);
}

Result<Bytes> UnpackFile(ByteView packed)
{
    ByteReader reader(packed);
    const Header header = TakeHeader(reader);
    if (!reader.Ok())
        return Error{"bad read of header"};
    if (!Carries(header, signature))
        return Error{"bad header"};
    if (!SumIsRight(header))
        return Error{"really bad header"};

    // The content grows with the blocks that are really there. An empty file has one, too.
    const size_t total = ByteReader(header).At(24).U32();
    Bytes content;
    do {
        const size_t packed_size = reader.U32();
        if (!reader.Ok())
            return Error{"bad compressed file"};
        if (packed_size > largest_packed_block)
            return Error{"bad buffer fill"};
        const ByteView block = reader.Raw(packed_size);
        const size_t start = content.size();
        const size_t size = std::min(block_size, total - start);
        content.resize(start + size);
        if (!reader.Ok() || LZSDecode(block, std::span(content).subspan(start)) != size)
            return Error{"bad buffer fill"};
    } while (content.size() < total);
    return content;
}
