#include "cards/attribute_lists.h"

#include <gtest/gtest.h>

namespace {

constexpr uint32_t number = ATTR_IS_INT | 100, text = ATTR_IS_STRING | 200,
                   sub = ATTR_IS_LIST | 300;

template <class Operator>
uint32_t With(Operator change, uint32_t id)
{
    return id | uint32_t(change) << ATTR_OP_SHIFT;
}

// A list as "100=5 200=abc 300=(...)", whatever its ids carry by their symbols.
std::string Show(const AttrList& list)
{
    std::string shown;
    for (const AttributeElement& element : list) {
        shown += (shown.empty() ? "" : " ") + std::to_string(element.AttrType & 0x3FFFFF) + "=";
        if (element.AttrType & ATTR_IS_INT)
            shown += std::to_string(element.Value);
        if (element.AttrType & ATTR_IS_STRING)
            shown += element.StrValue ? *element.StrValue : "none";
        if (element.AttrType & ATTR_IS_LIST)
            shown += "(" + Show(element.ListValue) + ")";
    }
    return shown;
}

TEST(AttributeListsTest, IdsCompareWholeAndTheFirstOneCounts)
{
    AttrList list = MKALIST({{number, 1}, {number + 1, 2}, {number, 3}});
    SetAttrValue(text, "a", list);
    SetAttrValue(sub, MKALIST({{number, 4}, {number + 1, 5}}), list);
    EXPECT_EQ(Show(list), "300=(101=5 100=4) 200=a 100=3 101=2 100=1");
    EXPECT_EQ(GetAttrValue(number, 9, list), 3);
    EXPECT_EQ(GetAttrValue(number ^ ATTR_IS_STRING, 9, list), 9);
    EXPECT_EQ(GetAttrValue(number, 9, GetAttrValueList(sub, list)), 4);
    EXPECT_EQ(GetAttrValue(number, 9, GetAttrValueList(sub + 1, list)), 9);

    const AttrList clone = CloneAttributeList(list);
    EXPECT_TRUE(DeleteAttr(number, list));
    SetAttrValue(number, 7, list);
    SetAttrValue(text, "b", list);
    EXPECT_FALSE(DeleteAttr(number + 2, list));
    EXPECT_EQ(Show(list), "300=(101=5 100=4) 200=b 101=2 100=7");
    EXPECT_EQ(Show(clone), "100=1 101=2 100=3 200=a 300=(100=4 101=5)");
}

TEST(AttributeListsTest, LocalizedTextsComeFirstEvenWhenEmpty)
{
    AttrList base, localized;
    SetAttrValue(text, "name", base);
    SetAttrValue(text + 1, "text", base);
    SetAttrValue(text + 1, "", localized);
    EXPECT_EQ(GetAttrValueString(text, localized, base), "name");
    EXPECT_EQ(GetAttrValueString(text + 1, localized, base), "");
}

TEST(AttributeListsTest, PatternsCompareNumbers)
{
    using enum MatchOperator;
    const struct {
        MatchOperator how;
        int value;
        bool matches_5, matches_nothing;
    } cases[] = {
        {Equal, 5, true, false},       {Equal, 0, false, true},
        {Unequal, 5, false, true},     {Above, 4, true, false},
        {Above, 5, false, false},      {Above, -1, true, true},
        {Below, 6, true, true},        {Below, 5, false, true},
        {SharesBits, 6, true, false},  {SharesBits, 2, false, false},
        {SharesNoBits, 2, true, true}, {SharesNoBits, 4, false, true},
        {InFamily, 5, true, false},    {InFamily, 0, false, false},
        {InFamily, 8, true, false},    {InFamily, 9, false, false},
        {Anything, 9, true, true},
    };
    // The family of 5 and 8 ends before 9.
    const AttrList list = MKALIST({{number, 5}, {number + 1, 8}, {number + 3, 9}});
    for (const auto& [how, value, matches_5, matches_nothing] : cases) {
        const AttrList pattern = MKALIST({{With(how, number), value}});
        EXPECT_EQ(AttributeMatch(pattern, list), matches_5) << int(how) << " " << value;
        EXPECT_EQ(AttributeMatch(pattern, {}), matches_nothing) << int(how) << " " << value;
    }
    EXPECT_TRUE(AttributeMatch({}, list));
    EXPECT_FALSE(AttributeMatch(MKALIST({{number, 5}, {number + 1, 5}}), list));
}

// A text in a pattern asks whether there is one, too.
TEST(AttributeListsTest, PatternsDoNotCompareTexts)
{
    AttrList pattern, list;
    SetAttrValue(text, "a", pattern);
    EXPECT_FALSE(AttributeMatch(pattern, list));
    SetAttrValue(text, "b", list);
    EXPECT_TRUE(AttributeMatch(pattern, list));
}

TEST(AttributeListsTest, OnlyTheFirstAlternativeCounts)
{
    const auto pattern = [](int first, int second, int rest) {
        AttrList made = MKALIST({{number, rest}});
        made.emplace_front(ATTR_OR_GROUP).ListValue = MKALIST({{number, second}});
        made.emplace_front(ATTR_OR_GROUP).ListValue = MKALIST({{number, first}});
        return made;
    };
    const AttrList list = MKALIST({{number, 5}});
    EXPECT_TRUE(AttributeMatch(pattern(5, 0, 0), list));
    EXPECT_TRUE(AttributeMatch(pattern(0, 0, 5), list));
    EXPECT_FALSE(AttributeMatch(pattern(0, 5, 0), list));
}

TEST(AttributeListsTest, UpdatesChangeNumbers)
{
    using enum UpdateOperator;
    const struct {
        UpdateOperator change;
        int value;
        const char *of_5, *of_nothing;
    } cases[] = {
        {Copy, 3, "100=3", "100=3"},
        {Add, 3, "100=8", "100=3"},
        {Add, 0x7FFFFFFF, "100=-2147483644", "100=2147483647"},
        {Or, 3, "100=7", "100=3"},
        {And, 3, "100=1", "100=0"},
        {Append, 3, "101=3 100=5", "100=3"},
        {Max, 3, "100=5", "100=3"},
        {Max, -3, "100=5", "100=0"},
        {Min, 3, "100=3", "100=0"},
        {Nothing, 3, "100=5", "100=0"},
    };
    for (const auto& [change, value, of_5, of_nothing] : cases) {
        const AttrList update = MKALIST({{With(change, number), value}});
        AttrList list = MKALIST({{number, 5}}), nothing;
        AddAttributes(list, update);
        AddAttributes(nothing, update);
        EXPECT_EQ(Show(list), of_5) << int(change);
        EXPECT_EQ(Show(nothing), of_nothing) << int(change);
    }
}

TEST(AttributeListsTest, UpdatesJoinTextsAndCopyLists)
{
    const std::string long_text(300, 'x');
    AttrList update, list;
    SetAttrValue(With(UpdateOperator::Add, text), long_text, update);
    SetAttrValue(With(UpdateOperator::Or, text), "none of this", update);
    SetAttrValue(With(UpdateOperator::Append, sub), MKALIST({{number, 1}}), update);
    AddAttributes(list, update);
    AddAttributes(list, update);
    EXPECT_EQ(GetAttrValueString(text, list), long_text + long_text);
    EXPECT_TRUE(DeleteAttr(text, list));
    EXPECT_EQ(Show(list), "301=(100=1) 300=(100=1)");
}

} // namespace
