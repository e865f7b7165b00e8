#include "card_views/card_fixture.h"
#include "cards/play_formats.h"
#include "client/decks/deck_figures.h"

#include <gmock/gmock.h>

using testing::Each;
using testing::ElementsAre;

namespace {

constexpr int tip_jar = 1024, stapler = 2013, otter = 2019, fireworks = 1014;

struct DeckFiguresTest : CardsTest {
    DeckFiguresTest() { LoadPlayFormats(); }

    struct Copies {
        int Count, CardID;
    };
    static ValdrinCardList List(const std::vector<Copies>& cards)
    {
        ValdrinCardList list;
        for (const auto [count, id] : cards)
            list.Entries.insert(list.Entries.end(), count, ValdrinCardEntry(id));
        return list;
    }
};

TEST_F(DeckFiguresTest, FacesAreCountedByTheirCosts)
{
    ValdrinCardList deck =
        List({{1, SplitCard}, {1, otter}, {1, fireworks}, {1, Forest}, {1, PettyCash}});
    const AttrList odd_cards[] = {
        Card(Dragon, {{ATTR_MANA_COST, "g4RR"}}), Card(SplitCard, {{ATTR_SPLIT_RIGHT, 777}}),
        Card(0, {{ATTR_ARTIFACT, 1}})};
    for (const AttrList& card : odd_cards)
        deck.Entries.emplace_back(0).Record = &card;

    const DeckCounts counts = CountDeck(deck);
    EXPECT_THAT(counts.Types, ElementsAre(1, 3, 0, 0, 1, 2, 0));
    EXPECT_THAT(counts.Colours, ElementsAre(1, 2, 0, 2, 1, 1, 1));
    EXPECT_THAT(counts.Symbols, ElementsAre(1, 3, 0, 3, 2));
    std::array<int, 20> curve = {1, 1, 3, 2};
    curve.back() = 1;
    EXPECT_EQ(counts.Curve, curve);
}

TEST_F(DeckFiguresTest, VerdictsGiveTheirReasons)
{
    ASSERT_EQ(ListedFormats().size(), 2u);
    LegalityFormat format = *ListedFormats()[1];
    format.MAX_CARDS = 70;
    const struct {
        std::vector<Copies> Deck, Sideboard;
        std::string Reasons;
    } cases[] = {
        {{{60, Forest}}, {{15, Swamp}}, ""},
        {{}, {}, "Less than 60 cards"},
        {{{71, Forest}},
         {{7, Swamp}},
         "Deck is too big, Maximum Deck size is 70, Sideboard must contain 0 or 15 cards"},
        {{{60, Forest}, {5, Goat}}, {}, "More then 4 copies of Goat of Civic Pride"},
        {{{60, Forest}, {1, PettyCash}},
         {{14, Swamp}, {1, PettyCash}},
         "More then 1 copy of Petty Cash"},
        {{{1, stapler}, {60, Forest}, {1, stapler}},
         {{14, Swamp}, {1, stapler}},
         "Illegal cards (The Original Stapler, The Original Stapler), The Original Stapler"},
    };
    for (const auto& [deck, sideboard, reasons] : cases)
        EXPECT_EQ(JudgeDeck(format, List(deck), List(sideboard)).Reasons, reasons);

    format.SIDEBOARD_SIZE = 10;
    EXPECT_TRUE(JudgeDeck(format, List({{60, Forest}}), List({{3, Swamp}})).IsLegal());
    EXPECT_EQ(
        JudgeDeck(format, List({{60, Forest}}), List({{11, Swamp}})).Reasons,
        "Sideboard must contain no more then 10 cards");

    std::vector<Copies> foreign = {{50, Forest}};
    for (int i = 0; i < 12; ++i)
        foreign.push_back({1, 700 + i}); // unknown, and so in no format
    const std::string reasons = JudgeDeck(format, List(foreign), List({})).Reasons;
    EXPECT_THAT(reasons, testing::MatchesRegex(R"(Illegal cards \(([^,]+, ){9}[^,]+\.\.\.\))"));
}

TEST_F(DeckFiguresTest, ChancesAreTheKnownOnes)
{
    // The matching cards must sort first, but lie last in the list.
    int matching = Goat, other = tip_jar;
    if (ValdrinCardEntry(matching).NameToken > ValdrinCardEntry(other).NameToken)
        std::swap(matching, other);
    const struct {
        int Matching, Wanted;
        TurnHits Hits;
    } cases[] = {
        {24, 1, {9752, 9887, 9915, 9976, 9976, 9994, 10000, 10000, 10000, 10000}},
        {24, 3, {5945, 6896, 7850, 8547, 9055, 9334, 9669, 9750, 9857, 9919}},
        {4, 1, {3994, 4413, 4892, 5249, 5735, 5976, 6316, 6643, 6945, 7198}},
    };
    for (const auto& [count, wanted, hits] : cases) {
        const Criterion criteria[] = {{Criterion::NamedCard, wanted, CardnameFromId(matching)}};
        EXPECT_EQ(DrawChances(List({{60 - count, other}, {count, matching}}), criteria), hits);
    }
}

TEST_F(DeckFiguresTest, OneWholeGroupMustBeDrawn)
{
    using enum Criterion::Kinds;
    const struct {
        std::vector<Criterion> Criteria;
        bool Met;
    } cases[] = {
        {{}, false},
        {{{Land, 2}, {NamedCard, 1, "goat of civic pride"}}, true},
        {{{Land, 3}}, false},
        {{{Creature}, {NamedCard, 1, "Goat of Civic Pride"}}, false}, // a card serves once
        {{{Sorcery}, {Or}, {Creature}}, true},
        {{{Sorcery}, {Or}, {Or}}, false},
        {{{Or}, {Sorcery}}, true},
        {{{Sorcery, 32}, {Or}, {Instant}}, false},
        {{{Sorcery, 40}, {Or}, {Or}, {Instant}}, true},
        {{{Sorcery, 30}, {Or}, {Land, 9}}, true}, // the last seven don't count
    };
    for (const auto& it : cases)
        EXPECT_THAT(
            DrawChances(List({{2, Forest}, {1, Goat}}), it.Criteria),
            Each(it.Met ? SampledHands : 0))
            << &it - cases;
    EXPECT_THAT(DrawChances(List({}), std::vector<Criterion>{{Or}, {Land}}), Each(0));
}

} // namespace
