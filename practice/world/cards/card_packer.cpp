#include "practice/world/cards/card_packer.h"

#include "base/random_numbers.h"
#include "cards/packed_attributes.h"
#include "cards/string_constants.h"

#include <unordered_map>

namespace {

Bytes PackRecords(ByteWriter file, const std::vector<AttrList>& records, uint32_t length_mask)
{
    file.U32(uint32_t(records.size()));
    for (const AttrList& record : records) {
        ByteWriter packed;
        PackAttrList(packed, record);
        file.U32(uint32_t(packed.Written().size()) ^ length_mask).Raw(packed.Written());
    }
    return file.Written();
}

} // namespace

void ShareTexts(std::vector<AttrList>& records)
{
    static std::unordered_map<std::string, SharedText> shared;
    for (AttrList& record : records) {
        for (AttributeElement& element : record) {
            if (!element.StrValue)
                continue;
            SharedText& text = shared[*element.StrValue];
            if (!text)
                ConstantStringTable.Add(text = element.StrValue);
            element.StrValue = text;
        }
    }
}

Bytes PackStringConstants()
{
    size_t size = 0;
    for (int i = 0; i < ConstantStringTable.N(); ++i)
        size += (*ConstantStringTable.Find(i))->size();
    Bytes key(size);
    SeededRand(0x6D2B83F1, key);

    size_t used = 0;
    ByteWriter file;
    file.U32(ConstantStringTable.N());
    for (int i = 0; i < ConstantStringTable.N(); ++i) {
        const std::string& text = **ConstantStringTable.Find(i);
        file.U32(uint32_t(text.size() + 1));
        for (const char letter : text)
            file.U8(uint8_t(letter) ^ key[used++]);
        file.U8(0);
    }
    return file.Written();
}

Bytes PackCards(const std::vector<AttrList>& records)
{
    return PackRecords(ByteWriter(), records, 0);
}

Bytes PackExtraCards(const std::vector<AttrList>& records)
{
    return PackRecords(ByteWriter().U32(0), records, 0x2C9E47B3);
}

Bytes PackCTypes(const std::vector<std::string>& types)
{
    ByteWriter file;
    file.U32(uint32_t(types.size()));
    for (size_t i = 0; i < types.size(); ++i) {
        file.U32(uint32_t(i)).U32(uint32_t(types[i].size()));
        for (const char letter : types[i])
            file.U8(uint8_t(letter) ^ 0x5C);
        file.U8(0);
    }
    return file.Written();
}
