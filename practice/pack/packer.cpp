#include "practice/pack/packer.h"

#include "base/lzs.h"

#include <algorithm>

Bytes PackFile(ByteView content)
{
    constexpr std::string_view mask = "Packed data header mask, set 2, ";
    constexpr size_t block_size = 16'384;

    ByteWriter header;
    header.Text("ZTSI Compressed Fil2").At(24).U32(uint32_t(content.size()));
    uint32_t sum = 0;
    for (const uint8_t byte : header.Written())
        sum = 2 * sum + byte;
    header.U32(sum);

    ByteWriter file;
    for (size_t i = 0; i < mask.size(); ++i)
        file.U8(header.Written()[i] ^ uint8_t(mask[i]));
    do { // an empty file has one empty block
        const ByteView block = content.first(std::min(block_size, content.size()));
        const Bytes packed = LZSEncode(block);
        file.U32(uint32_t(packed.size())).Raw(packed);
        content = content.subspan(block.size());
    } while (!content.empty());
    return file.Written();
}

Bytes PackArchive(const Members& members)
{
    ByteWriter names;
    for (const auto& [name, content] : members)
        names.Text(name);

    ByteWriter file;
    file.U32(uint32_t(members.size())).U32(uint32_t(names.Written().size())).Raw(names.Written());
    size_t offset = 8 + names.Written().size() + 4 * members.size();
    for (const auto& [name, content] : members) {
        file.U32(uint32_t(offset));
        offset += 4 + content.size();
    }
    for (const auto& [name, content] : members)
        file.U32(uint32_t(content.size())).Raw(content);
    return file.Written();
}
