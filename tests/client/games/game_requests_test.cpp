#include "card_views/card_collection.h"
#include "card_views/card_fixture.h"
#include "client/decks/deck_file.h"
#include "client/games/game_requests.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

struct DeckNumbersTest : CardsTest {
    void Own(int card_id, uint32_t first_serial, uint32_t count = 1)
    {
        std::vector<CardCopy> copies;
        for (uint32_t i = 0; i < count; ++i)
            copies.push_back({first_serial + i, card_id});
        Collection.AddNewCardsToCollection(copies);
    }

    DeckNumbers NumbersOf(const std::string& main, const std::string& side, DeckRules rules = {})
    {
        ValdrinDeck deck;
        EXPECT_TRUE(
            deck.ReadText("Valdrin deck 1\n[deck] list\n" + main + "[sideboard] list\n" + side));
        return {std::move(deck), rules, Collection};
    }

    CardCollection Collection;
};

TEST_F(DeckNumbersTest, EachEntryTakesACopyOfItsOwnEachTime)
{
    Own(Gull, 10, 3);
    for (int time = 0; time < 2; ++time) {
        const DeckNumbers numbers = NumbersOf("2 1005 -\n", "1 1005 -\n");
        EXPECT_THAT(numbers.Main, ElementsAre(10, 11));
        EXPECT_THAT(numbers.Sideboard, ElementsAre(12));
        EXPECT_EQ(numbers.Unowned, "");
    }
    EXPECT_EQ(NumbersOf("4 1005 -\n", "1 1029 -\n").Unowned, " Gull with a Plan, Forest");
}

TEST_F(DeckNumbersTest, TheFormatSaysWhatStandsForACard)
{
    Own(QueueWarden + Reprint, 7);
    EXPECT_THAT(NumbersOf("1 1001 -\n", "").Main, ElementsAre(7));
    EXPECT_EQ(NumbersOf("1 1001 -\n", "", {.IsTheme = true}).Unowned, " Queue Warden");

    const DeckNumbers ids = NumbersOf("2 1001 -\n", "1 1029 -\n", {.SendsCardIDs = true});
    EXPECT_THAT(ids.Main, ElementsAre(1001, 1001));
    EXPECT_THAT(ids.Sideboard, ElementsAre(1029));
    EXPECT_EQ(ids.Unowned, "");
}

TEST_F(DeckNumbersTest, ACardThatTheDatabaseLacksIsUnowned)
{
    for (const bool sends_ids : {false, true})
        EXPECT_EQ(
            NumbersOf("2 77777 - Next Year's Card\n", "1 77778 -\n", {sends_ids}).Unowned,
            " Next Year's Card, 1 77778 -");
}

TEST_F(DeckNumbersTest, ManyUnownedCardsEndInOneEllipsis)
{
    const std::string names = NumbersOf("100 1029 -\n", "100 1027 -\n").Unowned;
    EXPECT_THAT(names, StartsWith(" Forest, Forest"));
    EXPECT_THAT(names, EndsWith("Forest..."));
    EXPECT_LT(names.size(), 450u);
}

TEST_F(DeckNumbersTest, ADeckIsCutAtWhatAPacketHolds)
{
    Own(Forest, 1, 1500);
    const DeckNumbers numbers = NumbersOf("1400 1029 -\n", "200 1029 -\n");
    EXPECT_EQ(numbers.Main.size(), 1400u);
    EXPECT_EQ(numbers.Sideboard.size(), 100u);
    EXPECT_THAT(numbers.Unowned, IsEmpty());
    EXPECT_EQ(JoinGamePacket({}, numbers).Written().size(), 60u + 4 * 1500);
}

TEST(GamePackets, HaveTheirKnownBytes)
{
    GlobalPrefs.BackgroundName = "felt01.png";
    GlobalPrefs.MyTurnStops = 0x11;
    GlobalPrefs.OthersTurnStops = 0x22;
    GlobalPrefs.AutoYields = 0x33;
    DeckNumbers deck;
    deck.Main = {0x0102, 3};
    deck.Sideboard = {4};

    const GameOptions options = {0x84, 27, 2, false, true, 0x0385, "Hi"};
    // clang-format off
    Bytes create = {
        0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 40, 0,
        0x84, 0, 0, 0,  27, 0, 0, 0,  2, 0, 0, 0,  2, 0, 0, 0,  1, 0, 0, 0,
        'f', 'e', 'l', 't', '0', '1', '.', 'p', 'n', 'g', 0, 0, 0, 0, 0, 0,
        0x11, 0, 0, 0,  0x22, 0, 0, 0,  0x33, 0, 0, 0,  0x85, 3, 0, 0,  2,  'H', 'i'};
    create.resize(116);
    create.insert(create.end(), {2, 1, 0, 0,  3, 0, 0, 0,  4, 0, 0, 0});
    const Bytes join = {
        0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 43, 0,
        0x20, 3, 0, 0,  0, 0, 0, 0,  2, 0, 0, 0,  1, 0, 0, 0,
        'f', 'e', 'l', 't', '0', '1', '.', 'p', 'n', 'g', 0, 0, 0, 0, 0, 0,
        0x11, 0, 0, 0,  0x22, 0, 0, 0,  0x33, 0, 0, 0,  1, 0, 0, 0,
        2, 1, 0, 0,  3, 0, 0, 0,  4, 0, 0, 0};
    // clang-format on
    EXPECT_EQ(CreateGamePacket(options, deck).Written(), create);
    EXPECT_EQ(JoinGamePacket({.GameID = 800, .Flag = 1}, deck).Written(), join);
}

} // namespace
