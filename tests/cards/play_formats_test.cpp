#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "damaged.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Formats = Result<std::vector<LegalityFormat>>;

Formats Read(std::string_view text)
{
    return ReadPlayFormats("legality.cfg", Bytes(text.begin(), text.end()));
}

constexpr int constructed = 4;
constexpr int second = 1 << 6; // the second format of a game type

// The cards of two sets, one of them printed in both.
struct PlayFormatsTest : testing::Test {
    PlayFormatsTest()
    {
        CardData.clear();
        Add("Goat", "GT", {{ATTR_CARD_ID, 1}, {ATTR_NAME_TOKEN, 100}});
        Add("Gull", "GT", {{ATTR_CARD_ID, 2}, {ATTR_NAME_TOKEN, 200}});
        Add("Hedge", "GT", {{ATTR_CARD_ID, 3}, {ATTR_NAME_TOKEN, 300}});
        Add("GOAT", "MM", {{ATTR_CARD_ID, 4}, {ATTR_NAME_TOKEN, 100}});
        Add("Kraken", "MM", {{ATTR_CARD_ID, 5}, {ATTR_NAME_TOKEN, 500}});
        Add("Forest", "MM", {{ATTR_CARD_ID, 6}, {ATTR_NAME_TOKEN, 600}, {ATTR_NO_NAME_TOKEN, 1}});
    }

    static void
    Add(const char* name, const char* set, std::initializer_list<std::pair<uint32_t, int>> values)
    {
        AttrList card = MKALIST(values);
        SetAttrValue(ATTR_CARD_NAME, name, card);
        SetAttrValue(ATTR_SET_CODE, set, card);
        CardData.push_back(std::make_unique<const AttrList>(std::move(card)));
    }
};

TEST_F(PlayFormatsTest, RulesAllowNamesNotPrintings)
{
    const struct {
        const char* rules;
        std::vector<int> legal, banned, restricted;
    } cases[] = {
        {"\"**\"", {1, 2, 3, 4, 5, 6}, {}, {}},
        {"\"**\" \"-Gull\" \"~kraken\"", {1, 2, 3, 4, 5, 6}, {}, {500}},
        {"\"*gt\"", {1, 2, 3, 4}, {}, {}},
        {"\"*GT\" \"-goat\" \"-Kraken\"", {2, 3}, {100, 500}, {}},
        {"\"*GT\" \"-Gull\" \"+Gull\"", {1, 2, 3, 4}, {}, {}},
        {"Gull \"+Forest\" \"~Goat\"", {1, 2, 4, 6}, {}, {100}},
        {"\"*XX\" Squid", {}, {}, {}},
        {"", {}, {}, {}},
    };
    for (const auto& [rules, legal, banned, restricted] : cases) {
        Formats formats = Read("{\nTOKENLIST=(" + std::string(rules) + ")\n}");
        ASSERT_TRUE(bool(formats)) << formats.Reason();
        EXPECT_EQ(formats->at(0).CardLists[0], legal) << rules;
        EXPECT_EQ(formats->at(0).BannedTokens, banned) << rules;
        EXPECT_EQ(formats->at(0).RestrictedTokens, restricted) << rules;
    }
}

TEST_F(PlayFormatsTest, BlocksGoByTheirCodes)
{
    legalformats = OrFail(Read("NAME=\"Nothing\" ; outside\n"
                               " {\n"
                               "name=\"Open (all; really\" ; a comment (\n"
                               "GAMETYPE=4\n"
                               "TOKENLIST=(\"Goat\" ; (the best\n"
                               "\n\t\"Gull\")\n"
                               "}\n"
                               "{\nGAMETYPE=4\nENUMERATION=1\nMIN_CARDS=40\nMAX_CARDS=50\n"
                               "SIDEBOARD_SIZE=10\n}\n"
                               "{\nNAME=\"Twin\"\nGAMETYPE=4\n}\n"
                               "{\nNAME=\"Draft\"\nGAMETYPE=3\nLIMITED_DESC=(GT 7M GT)"));
    EXPECT_EQ(FormatNameFromType(constructed | 8 | 16 | 1 << 11), "Open (all; really");
    EXPECT_EQ(FormatNameFromType(constructed | second), "");
    EXPECT_EQ(FormatNameFromType(constructed | 2 * second), "Unknown");
    EXPECT_EQ(FormatsMatchingType(constructed).size(), 3u);
    EXPECT_EQ(legalformats[0].CardLists[0], (std::vector{1, 2, 4}));
    EXPECT_EQ(legalformats[3].LIMITED_DESC.Children[1].Text, "7M");
    EXPECT_EQ(TotalNumberOfCardsInThisFormat(3), 45);

    const struct {
        int code, size;
        bool deck, sideboard;
    } cases[] = {
        {constructed, 0, false, true},
        {constructed, 7, false, false},
        {constructed, 15, false, true},
        {constructed, 59, false, false},
        {constructed, 60, true, false},
        {constructed, 1500, true, false},
        {constructed, 1501, false, false},
        {constructed | second, 7, false, true},
        {constructed | second, 10, false, true},
        {constructed | second, 11, false, false},
        {constructed | second, 50, true, false},
        {1, 60, false, false},
        {1, 0, false, false},
    };
    for (const auto& [code, size, deck, sideboard] : cases) {
        EXPECT_EQ(ValidDeckSize(code, size), deck) << code << " " << size;
        EXPECT_EQ(ValidSideboardSize(code, size), sideboard) << code << " " << size;
    }
}

TEST_F(PlayFormatsTest, DecksHaveTooManyCopies)
{
    legalformats = OrFail(Read("{\nGAMETYPE=4\nTOKENLIST=(\"*GT\" \"-Gull\" \"~Hedge\")\n}"));
    const struct {
        std::vector<int> deck, sideboard;
        int kind, card_id;
    } cases[] = {
        {{1, 1, 4}, {4}, TooManyCopies::None, 0},
        {{4, 1, 1}, {5, 1, 4}, TooManyCopies::OfAnyCard, 4},
        {{3, 2}, {}, TooManyCopies::None, 0},
        {{3}, {3}, TooManyCopies::OfRestrictedCard, 3},
        {{2, 3, 3, 2}, {}, TooManyCopies::OfBannedCard, 2},
        {{6, 6, 6, 6, 6, 99, 99, 99, 99, 99}, {}, TooManyCopies::None, 0},
    };
    for (const auto& [deck, sideboard, kind, card_id] : cases) {
        const auto found = CheckThisDeckForMaxmiumAllowedCards(constructed, deck, sideboard);
        EXPECT_EQ(found.Kind, kind) << testing::PrintToString(deck);
        EXPECT_EQ(found.CardID, card_id) << testing::PrintToString(deck);
    }
    EXPECT_TRUE(IsThisCardLegalInThisGameType(constructed, 4, 0));
    EXPECT_FALSE(IsThisCardLegalInThisGameType(constructed, 2, 0));
    EXPECT_FALSE(IsThisCardLegalInThisGameType(constructed | second, 4, 0));
}

TEST_F(PlayFormatsTest, ThemeDecksAreToldByTheirFirstCardOfTheirOwn)
{
    legalformats = OrFail(Read("{\nGAMETYPE=4\n}\n" // the same code, without theme decks
                               "{\nGAMETYPE=4\nLEGALITY_FLAGS=1\n"
                               "TOKENLIST=((3 1) (1 2) () (263147 4) (5) (6))\n}"));
    const struct {
        std::vector<int> deck;
        int number;
    } cases[] = {{{1, 2}, 1}, {{1, 3}, 0}, {{1, 263147, 2}, 3}, {{5}, 4}, {{6}, 0}, {{1}, 0}};
    for (const auto& [deck, number] : cases)
        EXPECT_EQ(FindThemeDeck(constructed, deck), number) << testing::PrintToString(deck);
    EXPECT_TRUE(IsThisCardLegalInThisGameType(constructed, 2, 1));
    EXPECT_FALSE(IsThisCardLegalInThisGameType(constructed, 3, 1));
}

TEST_F(PlayFormatsTest, PacksAreFoundByTheirSet)
{
    Add("Opened", "GT", {{ATTR_CARD_ID, 90}, {ATTR_BOOSTER_PACK, 1}});
    Add("Big", "GT", {{ATTR_CARD_ID, 91}, {ATTR_DIGITAL_OBJECT, 1}, {ATTR_TOURNAMENT_PACK, 1}});
    Add("Small", "GT", {{ATTR_CARD_ID, 92}, {ATTR_DIGITAL_OBJECT, 1}, {ATTR_BOOSTER_PACK, 1}});
    EXPECT_EQ(GetPackIDByName("gt", ATTR_TOURNAMENT_PACK), 91);
    EXPECT_EQ(GetPackIDByName("gt", ATTR_BOOSTER_PACK), 92);
    EXPECT_EQ(GetPackIDByName("MM", ATTR_BOOSTER_PACK), 0);
}

TEST_F(PlayFormatsTest, FaultyFilesHaveAReason)
{
    const struct {
        const char *text, *reason;
    } cases[] = {
        {"{\nTOKENLIST=(Goat\nGull", "unexpected eof in legality.cfg"},
        {"{\nTOKENLIST=(Goat\nGull\n}", "parens mismatch in legality.cfg: TOKENLIST=(Goat Gull"},
        {"{\nMIN_CARDS=few\n}", "strange integer assigned to MIN_CARDS="},
    };
    for (const auto& [text, reason] : cases)
        EXPECT_EQ(Read(text).Reason(), reason);

    const std::string_view good = "{\nNAME=\"Open\"\nTOKENLIST=(\"*GT\" \"-Gull\")\n}\n"
                                  "{\nLEGALITY_FLAGS=1\nTOKENLIST=((1 2) (3 4))\n}\n";
    ForEachDamaged(Bytes(good.begin(), good.end()), 3000, [](const Bytes& damaged) {
        if (const Formats formats = ReadPlayFormats("x", damaged); !formats) {
            EXPECT_FALSE(formats.Reason().empty());
        }
    });
}

} // namespace
