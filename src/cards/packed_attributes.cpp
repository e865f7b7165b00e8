#include "cards/packed_attributes.h"

#include "base/text_format.h"
#include "cards/string_constants.h"

// A list is a row of attributes and a zero. An attribute is its id, then its text, its number and
// its sub-list, as far as the id says that it has them.

namespace {

constexpr uint32_t wide_number = 0x02000000; // in the id: the number takes four bytes, not one
constexpr uint16_t text_by_number = 0xFFFF;  // in place of the text's length

// Deeper nesting is no list that anybody sent.
constexpr int deepest = 1000;

Result<AttrList> Unpack(ByteReader& packed, const std::string& name, int depth)
{
    AttrList list;
    auto last = list.before_begin();
    while (const uint32_t id = packed.U32()) {
        last = list.emplace_after(last, id & ~wide_number);
        if (id & ATTR_IS_STRING) {
            const uint16_t size = packed.U16();
            if (size == text_by_number) {
                const uint16_t number = packed.U16();
                const SharedText* const text = ConstantStringTable.Find(number);
                if (!text && packed.Ok())
                    return Error{StringPrintF("out of range string number %d", number)};
                if (text)
                    last->StrValue = *text;
            } else if (size > 0) {
                last->StrValue = std::make_shared<const std::string>(packed.Part(size).Text());
            }
        }
        if (id & ATTR_IS_INT)
            last->Value = id & wide_number ? packed.I32() : packed.I8();
        if (id & ATTR_IS_LIST) {
            if (depth == deepest)
                return Error{"damaged " + name};
            auto sub_list = Unpack(packed, name, depth + 1);
            if (!sub_list)
                return sub_list;
            last->ListValue = std::move(*sub_list);
        }
    }
    if (!packed.Ok())
        return Error{"damaged " + name};
    return list;
}

void PackText(ByteWriter& packed, const SharedText& text, bool by_value)
{
    const int number = text && !by_value ? ConstantStringTable.FindEqual(text) : -1;
    if (number >= 0 && number <= 0xFFFF) {
        packed.U16(text_by_number).U16(uint16_t(number));
        return;
    }
    const std::string_view value =
        text ? std::string_view(*text).substr(0, text_by_number - 1) : std::string_view();
    packed.U16(uint16_t(value.size()));
    packed.Raw({reinterpret_cast<const uint8_t*>(value.data()), value.size()});
}

} // namespace

Result<AttrList> UnpackAttrList(ByteReader& packed, const std::string& name)
{
    return Unpack(packed, name, 0);
}

void PackAttrList(ByteWriter& packed, const AttrList& list, bool by_value)
{
    for (const AttributeElement& element : list) {
        const uint32_t id = element.AttrType;
        const bool wide = id & ATTR_IS_INT && (element.Value < -127 || element.Value > 127);
        packed.U32(wide ? id | wide_number : id);
        if (id & ATTR_IS_STRING)
            PackText(packed, element.StrValue, by_value);
        if (wide)
            packed.U32(uint32_t(element.Value));
        else if (id & ATTR_IS_INT)
            packed.U8(uint8_t(element.Value));
        if (id & ATTR_IS_LIST)
            PackAttrList(packed, element.ListValue);
    }
    packed.U32(0);
}
