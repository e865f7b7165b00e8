#include "cards/packed_attributes.h"
#include "cards/string_constants.h"
#include "damaged.h"

#include <gtest/gtest.h>

namespace {

Bytes FromHex(std::string_view hex)
{
    Bytes bytes;
    for (size_t i = 0; i < hex.size(); i += 2)
        bytes.push_back(uint8_t(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
    return bytes;
}

Result<AttrList> Unpack(const Bytes& bytes)
{
    ByteReader reader(bytes);
    return UnpackAttrList(reader, "list");
}

Bytes Pack(const AttrList& list, bool by_value = false)
{
    ByteWriter packed;
    PackAttrList(packed, list, by_value);
    return packed.Written();
}

TEST(PackedAttributesTest, AnObjectOfADuel)
{
    // As a game server sends it, behind the 12 bytes of its header.
    const Bytes packet =
        FromHex("3c0000000500000000450f00015e0f40140c550f42e903000004600f4200440f00"
                "11550f4000004e0f10014f0f800400506c61790000000000000000");
    ByteReader reader(packet);
    auto list = UnpackAttrList(reader.Skip(12), "object");
    ASSERT_TRUE(bool(list)) << list.Reason();
    EXPECT_EQ(reader.Left(), 0u);
    EXPECT_EQ(GetAttrValue(ATTR_THING_ID, 0, *list), 20);
    EXPECT_EQ(GetAttrValue(ATTR_CARD_ID, 0, *list), 1001);
    EXPECT_EQ(GetAttrValue(ATTR_ZONE, 0, *list), ZONE_HAND);
    EXPECT_EQ(GetAttrValue(ATTR_CONTROLLER, -1, *list), 0);
    const AttrList& action = GetAttrValueList(ATTR_ACTION, *list);
    EXPECT_EQ(GetAttrValueString(ATTR_ACTION_TEXT, action), "Play");
    EXPECT_EQ(Pack(*list), Bytes(packet.begin() + 12, packet.end()));
}

TEST(PackedAttributesTest, NumbersTakeAsManyBytesAsTheyNeed)
{
    const struct {
        int number;
        const char* packed;
    } cases[] = {
        {0, "010000400000000000"},         {127, "010000407f00000000"},
        {-127, "010000408100000000"},      {-128, "0100004280ffffff00000000"},
        {128, "010000428000000000000000"},
    };
    for (const auto& [number, packed] : cases) {
        EXPECT_EQ(Pack(MKALIST({{ATTR_IS_INT | 1, number}})), FromHex(packed));
        auto list = Unpack(FromHex(packed));
        ASSERT_TRUE(bool(list));
        EXPECT_EQ(GetAttrValue(ATTR_IS_INT | 1, 99, *list), number);
    }
}

// An attribute may carry a text, a number and a list at once, in this order. Constants go by number
// unless they are asked for by value, which never reaches into sub-lists.
TEST(PackedAttributesTest, TextsOfTheConstantsGoByNumber)
{
    const auto constant = std::make_shared<const std::string>("Goat");
    ConstantStringTable.Add(constant);
    ConstantStringTable.Add(std::make_shared<const std::string>("Forest")); // its bucket is first

    AttrList list;
    AttributeElement& element = list.emplace_front(ATTR_IS_STRING | ATTR_IS_INT | ATTR_IS_LIST | 1);
    element.StrValue = constant;
    element.Value = 2;
    element.ListValue.emplace_front(ATTR_IS_STRING | 3).StrValue = constant;
    element.ListValue.emplace_front(ATTR_IS_STRING | 4); // none
    const std::string sub_list = "040000800000"
                                 "03000080ffff0100"
                                 "00000000";
    const Bytes by_number = FromHex("010000d0ffff010002" + sub_list + "00000000");
    EXPECT_EQ(Pack(list), by_number);
    EXPECT_EQ(Pack(list, true), FromHex("010000d00400476f617402" + sub_list + "00000000"));

    auto unpacked = Unpack(by_number);
    ASSERT_TRUE(bool(unpacked));
    EXPECT_EQ(unpacked->front().StrValue, constant) << "the text is not shared";
    EXPECT_EQ(Pack(*unpacked), by_number);

    ConstantStringTable.Kill();
    EXPECT_EQ(Unpack(by_number).Reason(), "out of range string number 1");
    EXPECT_EQ(GetAttrValueString(unpacked->front().AttrType, *unpacked), "Goat");
}

TEST(PackedAttributesTest, DamagedListsHaveAReason)
{
    AttrList list = MKALIST({{ATTR_IS_INT | 1, 1000}});
    SetAttrValue(ATTR_IS_STRING | 2, "text", list);
    SetAttrValue(ATTR_IS_LIST | 3, MKALIST({{ATTR_IS_INT | 1, 1}}), list);
    const Bytes good = Pack(list);
    ForEachDamaged(good, 5000, [&](const Bytes& damaged) {
        auto unpacked = Unpack(damaged);
        if (damaged.size() < good.size()) {
            EXPECT_EQ(unpacked.Reason(), "damaged list");
        } else if (!unpacked) {
            EXPECT_FALSE(unpacked.Reason().empty());
        }
    });
}

TEST(PackedAttributesTest, NestingHasALimit)
{
    for (const int depth : {1000, 1001, 1'000'000}) {
        ByteWriter packed;
        for (int i = 0; i < depth; ++i)
            packed.U32(ATTR_IS_LIST | 1);
        for (int i = 0; i <= depth; ++i)
            packed.U32(0);
        EXPECT_EQ(bool(Unpack(packed.Written())), depth == 1000) << depth;
    }
}

} // namespace
