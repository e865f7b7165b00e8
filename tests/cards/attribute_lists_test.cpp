#include "cards/attribute_changes.h"
#include "cards/attribute_lists.h"
#include "cards/game_things.h"

#include <gtest/gtest.h>

namespace {

constexpr uint32_t number = ATTR_IS_INT | 100, text = ATTR_IS_STRING | 200,
                   sub = ATTR_IS_LIST | 300;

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
    const struct {
        MatchOperator how;
        int value;
        bool matches_5, matches_nothing;
    } cases[] = {
        {MatchEqual, 5, true, false},    {MatchEqual, 0, false, true},
        {MatchUnequal, 5, false, true},  {MatchAbove, 4, true, false},
        {MatchAbove, 5, false, false},   {MatchAbove, -1, true, true},
        {MatchBelow, 6, true, true},     {MatchBelow, 5, false, true},
        {MatchAnyBit, 6, true, false},   {MatchAnyBit, 2, false, false},
        {MatchNoBit, 2, true, true},     {MatchNoBit, 4, false, true},
        {MatchInFamily, 5, true, false}, {MatchInFamily, 0, false, false},
        {MatchInFamily, 8, true, false}, {MatchInFamily, 9, false, false},
        {MatchAnything, 9, true, true},
    };
    // The family of 5 and 8 ends before 9.
    const AttrList list = MKALIST({{number, 5}, {number + 1, 8}, {number + 3, 9}});
    for (const auto& [how, value, matches_5, matches_nothing] : cases) {
        const AttrList pattern = MKALIST({{number | how, value}});
        EXPECT_EQ(AttributeMatch(pattern, list), matches_5) << how << " " << value;
        EXPECT_EQ(AttributeMatch(pattern, NoAttributes), matches_nothing) << how << " " << value;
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
    const struct {
        UpdateOperator change;
        int value;
        const char *of_5, *of_nothing;
    } cases[] = {
        {UpdateCopy, 3, "100=3", "100=3"},
        {UpdateAdd, 3, "100=8", "100=3"},
        {UpdateAdd, 0x7FFFFFFF, "100=-2147483644", "100=2147483647"},
        {UpdateOr, 3, "100=7", "100=3"},
        {UpdateAnd, 3, "100=1", "100=0"},
        {UpdateAppend, 3, "101=3 100=5", "100=3"},
        {UpdateMax, 3, "100=5", "100=3"},
        {UpdateMax, -3, "100=5", "100=0"},
        {UpdateMin, 3, "100=3", "100=0"},
        {UpdateNothing, 3, "100=5", "100=0"},
    };
    for (const auto& [change, value, of_5, of_nothing] : cases) {
        const AttrList update = MKALIST({{number | change, value}});
        AttrList list = MKALIST({{number, 5}}), nothing;
        AddAttributes(list, update);
        AddAttributes(nothing, update);
        EXPECT_EQ(Show(list), of_5) << change;
        EXPECT_EQ(Show(nothing), of_nothing) << change;
    }
}

TEST(AttributeListsTest, UpdatesJoinTextsAndCopyLists)
{
    const std::string long_text(300, 'x');
    AttrList update, list;
    SetAttrValue(text | UpdateAdd, long_text, update);
    SetAttrValue(text | UpdateOr, "none of this", update);
    SetAttrValue(sub | UpdateAppend, MKALIST({{number, 1}}), update);
    AddAttributes(list, update);
    AddAttributes(list, update);
    EXPECT_EQ(GetAttrValueString(text, list), long_text + long_text);
    EXPECT_TRUE(DeleteAttr(text, list));
    EXPECT_EQ(Show(list), "301=(100=1) 300=(100=1)");
}

TEST(AttributeListsTest, News)
{
    AttrList known = MKALIST({{number, 1}, {number + 1, 1}, {number + 2, 1}});
    AttrList list = MKALIST({{number, 1}, {number + 1, 2}, {number + 2, 1}, {number + 3, 0}});
    SetAttrValue(text, "a", known);
    SetAttrValue(text, "b", list);
    SetAttrValue(text + 1, "not asked for", list);
    const uint32_t ids[] = {number, number + 1, number + 2, number + 3, text},
                   zeros[] = {number + 3};
    EXPECT_EQ(Show(FilterAttrList(list, ids, known)), "101=2 103=0 200=b");
    EXPECT_EQ(Show(FilterAttrList(list, ids, known, number + 2, zeros)), "101=2 102=1 200=b");

    EXPECT_TRUE(AttributeMatchV(list, {{number, 1}, {number + 3, 0}}));
    EXPECT_FALSE(AttributeMatchV(list, {{number, 1}, {number + 4, 0}}));

    AttrList family = MKALIST({{number + 3, 1}, {number + 1, 1}, {number, 1}});
    ResetAttributesToZero(family, MKALIST({{number | UpdateAppend, 9}, {number + 3, 9}}));
    EXPECT_EQ(Show(family), "103=0");
}

// Whatever works on a family must find its members in the buckets beside its first one's.
TEST(AttributeListsTest, FamiliesReachAcrossBuckets)
{
    constexpr uint32_t last_bucket = ATTR_IS_INT | 111;
    AttributeList list;
    ModTimeStamp = 7;
    list.Set(MKALIST({{last_bucket, 5}, {last_bucket + 1, 8}, {last_bucket + 16, 1}}));
    EXPECT_EQ(list.Stamp, 7u);
    EXPECT_EQ(Show(list.Bucket(last_bucket)), "111=5 127=1");
    EXPECT_EQ(Show(list.Bucket(last_bucket + 1)), "112=8");
    EXPECT_TRUE(AttributeMatch(MKALIST({{last_bucket | MatchInFamily, 8}}), list));
    EXPECT_FALSE(AttributeMatch(MKALIST({{last_bucket | MatchInFamily, 1}}), list));

    AttributeList update;
    update.Set(MKALIST({{last_bucket | UpdateAppend, 9}, {last_bucket | UpdateAdd, 1}}));
    AddAttributes(list, update);
    const uint32_t ids[] = {last_bucket, last_bucket + 1, last_bucket + 2};
    EXPECT_EQ(Show(FilterAttrList(list, ids, {})), "111=6 113=9 112=8");

    ModTimeStamp = 8;
    ResetAttributesToZero(list, MKALIST({{last_bucket | UpdateAppend, 0}}));
    EXPECT_EQ(list.Stamp, 8u);
    EXPECT_EQ(Show(FilterAttrList(list, ids, {})), "");
    EXPECT_EQ(Show(list.Bucket(last_bucket)), "127=1");
}

TEST(AttributeListsTest, TablesOfNumbers)
{
    const int numbers[] = {IntListStart, number, 1,           int(sub),   IntListStart,
                           number,       2,      IntListEnd,  number + 1, 3,
                           IntListEnd,   4,      IntListStart};
    const uint32_t skip[] = {number + 1};
    std::span<const int> table = numbers;
    EXPECT_EQ(Show(ExpandIntList(table, skip)), "300=(100=2) 100=1");
    EXPECT_EQ(table.size(), 2u);
    EXPECT_TRUE(ExpandIntList(table).empty());
    EXPECT_EQ(table.size(), 1u);
    EXPECT_TRUE(ExpandIntList(table).empty()) << "a table that is cut";
}

TEST(AttributeListsTest, AThingGoesWithTheLastAttributeThatRefersToIt)
{
    AttrList list = MKALIST({{number, 1}}), other;
    list.front().ThingRef = std::make_shared<GameThing>();
    new ContinuousEffect(GThingList.front());
    delete new ContinuousEffect(GThingList.front());
    const auto unowned = std::make_unique<ContinuousEffect>(nullptr);
    CopyAttr(number, other, list);
    list.clear();
    EXPECT_EQ(GThingList.size(), 1u);
    EXPECT_EQ(ContinuousEffectList.size(), 2u);
    other.clear();
    EXPECT_TRUE(GThingList.empty());
    EXPECT_EQ(ContinuousEffectList, std::vector{unowned.get()});
}

} // namespace
