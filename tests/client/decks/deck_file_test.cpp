#include "card_views/card_fixture.h"
#include "client/decks/deck_file.h"
#include "client/decks/piles.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

using testing::HasSubstr;

namespace {

using DeckFileTest = CardsTest;

constexpr std::string_view sample = "Valdrin deck 1\n"
                                    "[deck] piles\n"
                                    "2 1001 0,0 Queue Warden\n"
                                    "1 1005 0,0 Gull with a Plan\n"
                                    "2 1001 0,0 Queue Warden\n"
                                    "20 1025 1,12 Plains\n"
                                    "3 777 2,0 A Card of Next Year\n"
                                    "[sideboard] list\n"
                                    "2 1006 - Second Opinion\n";

TEST_F(DeckFileTest, IsWrittenAsItWasRead)
{
    ValdrinDeck deck;
    ASSERT_TRUE(deck.ReadText(sample));
    EXPECT_EQ(deck.Main.Entries.size(), 25u);
    EXPECT_EQ(deck.Main.NCopies(), 28);
    EXPECT_EQ(deck.Main.GetQuantity(deck.Main.FindCardEntry(QueueWarden)->NameToken, false), 4);
    EXPECT_EQ(deck.Text(), sample);
}

TEST_F(DeckFileTest, TakesWhatPeopleWrite)
{
    ValdrinDeck deck;
    ASSERT_TRUE(deck.ReadText("Valdrin deck 1\r\n; mine\r\n\r\n[deck] list\r\n1 1027 3,0\r\n"
                              "2 0 - queue warden\r\n1 0 - Nobody Knows"));
    EXPECT_EQ(
        deck.Text(), "Valdrin deck 1\n[deck] list\n2 1001 - Queue Warden\n1 1027 3,0 Swamp\n"
                     "1 0 - Nobody Knows\n[sideboard] list\n");
}

TEST_F(DeckFileTest, AWrongLineRefusesTheWholeFile)
{
    ValdrinDeck deck;
    ASSERT_TRUE(deck.ReadText(sample));
    for (const char* line :
         {"0 1001 -", "-1 1001 -", "1 -5 -", "1 1001", "1 1001 0", "1 1001 0,", "1 1001 0,0x",
          "99999999999 1001 -", "2147483647 1001 -", "[deck]", "[deck] heaps", "[hand] list", " ",
          "2 1001 -", "2 777 -"}) {
        const auto read =
            deck.ReadText("Valdrin deck 1\n[deck] list\n1499 778 -\n" + std::string(line));
        ASSERT_FALSE(read) << line;
        EXPECT_THAT(read.Reason(), HasSubstr("Line 4 ")) << line;
    }
    EXPECT_THAT(deck.ReadText("Valdrin deck 2\n").Reason(), HasSubstr("Line 1 "));
    EXPECT_THAT(deck.ReadText("Valdrin deck 1\n1 1001 -").Reason(), HasSubstr("Line 2 "));
    EXPECT_EQ(deck.Text(), sample);
}

TEST_F(DeckFileTest, ACutFileIsRefusedOrShorter)
{
    int shorter = 0;
    for (size_t size = 0; size < sample.size(); ++size) {
        ValdrinDeck deck;
        if (!deck.ReadText(sample.substr(0, size)))
            continue;
        ++shorter;
        EXPECT_LE(deck.Main.NCopies() + deck.Sideboard.NCopies(), 30) << size;
        EXPECT_LE(deck.Main.UnknownCopies, 3) << "a cut id is no card: " << size;
    }
    EXPECT_GT(shorter, 0);
}

TEST_F(DeckFileTest, FilesThatCannotBeUsedGiveReasons)
{
    const std::string path = folder.Path();
    std::ofstream(path + "/huge.dec") << "Valdrin deck 1\n" << std::string(2 << 20, '\n');
    ValdrinDeck deck;
    EXPECT_THAT(deck.Read(path + "/none.dec").Reason(), HasSubstr("no file"));
    EXPECT_THAT(deck.Read(path + "/huge.dec").Reason(), HasSubstr("too large"));
    EXPECT_THAT(deck.Write(path + "/huge.dec/inside.dec").Reason(), HasSubstr("cannot be written"));
}

// Piles

struct PilesTest : CardsTest {
    ValdrinDeck deck;
    DeckList& list = deck.Main;

    void Fill(const std::string& lines)
    {
        ASSERT_TRUE(deck.ReadText("Valdrin deck 1\n[deck] piles\n" + lines));
    }

    // The card lines without their names, with a slash between them.
    std::string Lines() const
    {
        std::istringstream text(deck.Text());
        std::string lines, count, id, pile;
        for (std::string line; std::getline(text, line);)
            if (std::isdigit(line[0]) && std::istringstream(line) >> count >> id >> pile)
                lines += (lines.empty() ? "" : " / ") + count + ' ' + id + ' ' + pile;
        return lines;
    }
};

TEST_F(PilesTest, TheFourRules)
{
    const struct {
        PileRule Rule;
        const char *Cards, *Piles;
    } cases[] = {
        {PileRule::Colour,
         "1 1025 -\n1 1029 -\n1 1030 -\n1 2016 -\n1 2019 -\n1 1021 -\n1 1016 -\n1 1005 -\n1 1001 -",
         "1 1001 0,0 / 1 1005 1,0 / 1 1016 2,0 / 1 1021 3,0 / 1 2016 4,0 / 1 2019 4,0 / "
         "1 1030 5,0 / 1 1029 6,0 / 1 1025 7,0"},
        {PileRule::Name, "6 1025 -\n1 1007 -\n1 1010 -\n5 1001 -\n1 1005 -",
         "1 1005 0,0 / 4 1001 1,0 / 1 1001 2,0 / 1 1010 3,0 / 1 1007 4,0 / 6 1025 5,0"},
        {PileRule::Rarity, "1 1025 -\n1 1001 -\n1 1004 -\n20 1003 -\n1 263147 -",
         "1 263147 0,0 / 20 1003 1,0 / 1 1004 3,0 / 1 1001 4,0 / 1 1025 5,0"},
        // In a pile: sorcery, instant, then the creatures by name.
        {PileRule::Cost, "1 1012 -\n1 1005 -\n1 1007 -\n1 1018 -\n1 3016 -\n1 1025 -",
         "1 1025 0,0 / 1 1018 1,0 / 1 1007 1,0 / 1 1005 1,0 / 1 1012 1,0 / 1 3016 2,0"},
    };
    for (const auto& [rule, cards, piles] : cases) {
        Fill(cards);
        SortIntoPiles(list, rule);
        EXPECT_EQ(Lines(), piles);
    }
}

TEST_F(PilesTest, TheFirstEmptyPile)
{
    EXPECT_EQ(FindFirstEmptyVisiblePile(list), (Pile{0, 0}));
    std::string lines = "256 1025 0,0\n";
    for (int column = 1; column < 48; ++column)
        lines += "1 1025 " + std::to_string(column) + ",0\n";
    Fill(lines);
    EXPECT_EQ(FindFirstEmptyVisiblePile(list), (Pile{48, 0}));
    Fill(lines + "1 1025 48,0");
    EXPECT_EQ(FindFirstEmptyVisiblePile(list), (Pile{0, 1}));
}

TEST_F(PilesTest, TheClosestPile)
{
    Fill("1 1001 0,0\n2 101001 3,1\n2 1002 1,0\n1 1025 2,0\n1 1020 4,0\n1 2019 5,0");
    const struct {
        int CardID;
        PileRule Rule;
        Pile Closest;
    } cases[] = {
        {1001, PileRule::Cost, {3, 1}},   {1021, PileRule::Colour, {4, 0}},
        {1030, PileRule::Colour, {2, 0}}, {1016, PileRule::Colour, {3, 0}},
        {1003, PileRule::Name, {3, 0}},   {1029, PileRule::Rarity, {2, 0}},
        {1005, PileRule::Cost, {1, 0}},
    };
    for (const auto& [card_id, rule, closest] : cases)
        EXPECT_EQ(FindClosestPileMatch(list, FindCardByTextureNumber(card_id), rule), closest)
            << card_id;

    Fill("1 1001 7,0\n1 1001 50,0\n1 1016 -\n1 1016 -3,2");
    PlaceStrayCopies(list, PileRule::Colour);
    EXPECT_EQ(Lines(), "2 1016 0,0 / 2 1001 7,0");
}

} // namespace
