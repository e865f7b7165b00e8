#include "card_views/card_fixture.h"
#include "card_views/card_lists.h"
#include "card_views/card_order.h"
#include "card_views/card_rows.h"
#include "card_views/card_window.h"
#include "gui/columnar_text_box.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::StartsWith;

namespace {

struct CardListsTest : CardsTest {
    static constexpr int Warden = QueueWarden, OtherWarden = QueueWarden + Reprint;

    CardListSwitches switches;
    ValdrinCardList list;

    CardListsTest() { list.Switches = &switches; }

    ValdrinCardEntry* Add(int card_id, uint32_t serial = 0, bool unlimited = false)
    {
        return list.AddCardToList(card_id, serial, unlimited, 0, 0);
    }

    std::vector<int> IDs() const
    {
        std::vector<int> ids;
        for (const ValdrinCardEntry& entry : list.Entries)
            ids.push_back(entry.CardID);
        return ids;
    }

    // In the place of a practice card.
    static void Replace(int card_id, const Values& values)
    {
        auto changed = std::make_unique<AttrList>(Card(card_id, values));
        CardData[FindAttributeFromCardID(card_id)] = std::move(changed);
    }
};

TEST_F(CardListsTest, CopiesOfANameStayTogether)
{
    for (const int id : {Warden, Goat, OtherWarden, Warden, Gull})
        Add(id);
    EXPECT_THAT(IDs(), ElementsAre(Gull, Goat, OtherWarden, Warden, Warden));
    EXPECT_EQ(list.ChangeFlags, ValdrinCardList::AllChanged);
    EXPECT_EQ(list.NumCardsInList(true), 5);
    EXPECT_EQ(list.NumCardsInList(false), 4);
    EXPECT_EQ(list.PileQuantity(0, 0), 5);
    EXPECT_EQ(list.PileQuantity(0, 1), 0);
    EXPECT_GT(list.FindCardEntry(Warden)->ZOrder, list.Entries.back().ZOrder);
    EXPECT_EQ(list.FindCardEntry(Dragon), nullptr);
    EXPECT_EQ(list.FindCardEntry(nullptr), nullptr);

    list.Sort(ValdrinCardList::ByZOrder);
    EXPECT_THAT(IDs(), ElementsAre(Warden, Goat, OtherWarden, Warden, Gull));
}

TEST_F(CardListsTest, PrintingsAreSortedPlainFirstAndFromTheHighestID)
{
    Add(Dragon, 1);
    Add(Dragon, 2);
    for (const int id : {Dragon | FOIL_CARD, OtherWarden, Warden})
        Add(id);
    list.Sort(ValdrinCardList::ByCardID);
    EXPECT_THAT(IDs(), ElementsAre(OtherWarden, Warden, Dragon, Dragon, Dragon | FOIL_CARD));
    EXPECT_EQ(list.FindCardEntry(Dragon)->SerialID, 2u);
}

TEST_F(CardListsTest, ThePoolFollowsTheFilter)
{
    list.IsCardPool = list.AllowsUnlimited = true;
    EXPECT_EQ(Add(Goat, 7)->SerialID, 0u);
    const ValdrinCardEntry* const supply = Add(Forest, 0, true);
    EXPECT_EQ(Add(Forest), supply);
    EXPECT_NE(Add(Forest | FOIL_CARD), supply);
    switches.OnlyOwned = 1;
    EXPECT_EQ(Add(Gull), nullptr);
    EXPECT_EQ(Add(Gull, 7)->SerialID, 7u);
    EXPECT_THAT(IDs(), ElementsAre(Gull, Forest | FOIL_CARD, Forest, Goat));
}

TEST_F(CardListsTest, Quantities)
{
    Add(Warden)->Shown = false;
    for (const int id : {Warden, Warden, OtherWarden, Goat})
        Add(id);
    const int name = list.FindCardEntry(Warden)->NameToken;
    const struct {
        bool Pool;
        CardListSwitches Switches;
        int Key, All, Shown;
    } cases[] = {
        {false, {}, name, 4, 3},
        {false, {}, OtherWarden, 0, 0},
        {false, {.MultipleSets = 1}, Warden, 3, 2},
        {true, {}, name, 1, 1},
        {true, {.MultipleSets = 1}, Warden, 1, 1},
        {true, {.OnlyOwned = 1}, name, 4, 3},
        {true, {1, 1}, Warden, 3, 2},
    };
    for (const auto& row : cases) {
        list.IsCardPool = row.Pool;
        switches = row.Switches;
        EXPECT_EQ(list.GetQuantity(row.Key, false), row.All) << &row - cases;
        EXPECT_EQ(list.GetQuantity(row.Key, true), row.Shown) << &row - cases;
    }
}

TEST_F(CardListsTest, WindowsGoWithTheirEntries)
{
    const auto GiveWindow = [&](ValdrinCardEntry* entry) {
        entry->CardPtr = new CardWindow;
        Root->AddChild(entry->CardPtr);
        return entry;
    };
    const KeepDestroyed in_a_handler;
    const ValdrinCardEntry* const goat = GiveWindow(Add(Goat, 7));
    const ValdrinCardEntry* const gull = GiveWindow(Add(Gull));
    EXPECT_EQ(list.FindCardEntry(goat->CardPtr), goat);
    {
        ValdrinCardList other;
        ValdrinCardEntry* const moved = other.AddCardToList(list.TakeOut(*goat), 2, 3);
        EXPECT_EQ(std::tuple(moved->SerialID, moved->PileColumn), std::tuple(7u, 2));
        EXPECT_THAT(IDs(), ElementsAre(Gull));
        EXPECT_EQ(Root->Children().size(), 1u);
        GiveWindow(moved);
    }
    list.Clear();
    EXPECT_TRUE(Root->Children().empty());
    EXPECT_EQ(goat->CardID + gull->CardID, Goat + Gull) << "the handler may still read them";
}

TEST_F(CardListsTest, Costs)
{
    const std::tuple<const char*, int, int> costs[] = {
        {"", 0, 0},        {"3", 3000, 3},   {"2GG", 4042, 4},  {"2WW", 4048, 4},
        {"XR", 21022, 10}, {"g", 16000, 10}, {"{B}", 1020, 10},
    };
    for (const auto& [cost, value, pile] : costs) {
        EXPECT_EQ(GetCostValue(cost), value) << cost;
        EXPECT_EQ(GetTotalConvertedCost(Card(0, {{ATTR_MANA_COST, cost}})), pile) << cost;
    }
    EXPECT_EQ(GetTotalConvertedCost(Card(SplitCard)), 2);
    EXPECT_EQ(GetTotalConvertedCost(Card(SplitCard, {{ATTR_SPLIT_LEFT, SplitCard}})), 0);
}

TEST_F(CardListsTest, InAPileCreaturesComeLast)
{
    const ValdrinCardEntry goat(Goat), gull(Gull), land(Forest), mana_source(PettyCash);
    EXPECT_EQ(PileSortTypeCompare(mana_source, land), -1);
    EXPECT_EQ(PileSortTypeCompare(goat, land), 1);
    EXPECT_EQ(PileSortTypeCompare(goat, ValdrinCardEntry(Dragon)), 0);
    EXPECT_EQ(PileSortNameCompare(goat, gull), -1);
}

TEST_F(CardListsTest, Rows)
{
    EXPECT_EQ(
        GetLineText(Goat, "4"),
        "4&@KGoat of Civic Pride@K&Summon&{2G}&3&2&Goat &GT&Common&Trample");
    EXPECT_EQ(
        GetLineText(SplitCard, "1"), "1&@KSign Here/And Here@K&Instant&{2U}/{1W}&&&&MM&Uncommon&");
    EXPECT_THAT(GetLineText(PettyCash, "1", true), StartsWith("1&@RPetty Cash@K&"));
    EXPECT_EQ(GetLineText(5, "1"), "1&& &&&&&&&");

    Replace(SplitCard, {{ATTR_SPLIT_LEFT, 5}});
    EXPECT_THAT(GetLineText(SplitCard, "1"), StartsWith("1&@K/And Here@K& &?/{1W}&"));

    const std::string long_text(20'000, 't');
    Replace(Gull, {{ATTR_CARD_NAME, "Fish & Chips"}, {ATTR_RULES_TEXT, "A&B\n" + long_text}});
    EXPECT_EQ(GetNthField(1, GetLineText(Gull, "1")), "@KFish & Chips@K");
    EXPECT_EQ(GetNthField(9, GetLineText(Gull, "1")), "A&B " + long_text);
}

TEST_F(CardListsTest, ARowTellsOfTheCopiesBehindIt)
{
    const int foil = Forest | FOIL_CARD;
    const ValdrinCardEntry& owned = *Add(foil, 1);
    Add(foil);
    const ValdrinCardEntry& first = *Add(foil, 2, true);
    EXPECT_THAT(GetLineText(first, 3, list), StartsWith("3&@BForest@K{q}&"));
    EXPECT_THAT(GetLineText(owned, 1, list), StartsWith("1&@KForest"));
    list.IsCardPool = list.AllowsUnlimited = true;
    EXPECT_THAT(GetLineText(first, 3, list), StartsWith("&@KForest"));
    switches.OnlyOwned = 1;
    EXPECT_THAT(GetLineText(first, 3, list), StartsWith("3&"));
}

TEST_F(CardListsTest, ATableSortsByWhatItsColumnsMean)
{
    auto* const table = new ColumnarTextBox(0, 0, 800, 200);
    Root->AddChild(table);
    AddCardColumns(*table);
    constexpr int fireworks = 1014;
    int quantity = 1;
    for (const int id : {PettyCash, Goat, fireworks, Gull, Dragon})
        table->AddLineAtBottom(GetLineText(id, std::to_string(quantity++)), id);
    const auto Sorted = [&] {
        std::vector<int> ids;
        for (const TextLine* line : table->Lines())
            ids.push_back(int(line->Data));
        return ids;
    };
    table->Sort();
    EXPECT_THAT(Sorted(), ElementsAre(Dragon, Goat, Gull, PettyCash, fireworks));
    constexpr int cost = 3, power = 4, rarity = 8;
    table->SortBy(rarity, 1); // commons by name, not by quantity
    EXPECT_THAT(Sorted(), ElementsAre(Goat, Gull, PettyCash, fireworks, Dragon));
    table->SortBy(cost, 1);
    EXPECT_THAT(Sorted(), ElementsAre(PettyCash, Gull, Goat, Dragon, fireworks));
    table->SortBy(power, 1);
    EXPECT_THAT(Sorted(), ElementsAre(Gull, Goat, Dragon, PettyCash, fireworks));
    table->SortBy(power, 0);
    EXPECT_THAT(Sorted(), ElementsAre(Dragon, Goat, Gull, fireworks, PettyCash));
}

} // namespace
