#include "card_views/card_face.h"
#include "card_views/card_fixture.h"
#include "card_views/card_help.h"
#include "card_views/fitted_card_text.h"
#include "card_views/rules_text.h"
#include "card_views/type_line.h"
#include "gfx/font2.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

namespace {

struct CardTextsTest : CardsTest {
    static CardTextOptions Box(int width, int height)
    {
        return CardTextOptions::For({0, 0, width, height}, 280);
    }
    static std::string Fit(const AttrList& card, const CardTextOptions& options)
    {
        return OnOneLine(FitCardText({card}, options).Text);
    }
};

TEST_F(CardTextsTest, TypeLines)
{
    const std::tuple<int, const char*, const char*> types[] = {
        {66, " ", " "},     {67, "Artifact", "Artifact"}, {87, "Interrupt", "Instant"},
        {95, "N/A", "N/A"}, {97, "Summon", "Creature"},   {99, "N/A", "N/A"},
        {100, " ", " "},    {INT_MIN, " ", " "},
    };
    for (const auto& [type, printed, today] : types) {
        for (const int oracle : {0, 1}) {
            GlobalPrefs.ShowOracleText = oracle;
            EXPECT_EQ(
                GetSummaryText(Card(0, {{ATTR_SPELL_TYPE, type}}), false),
                oracle ? today : printed);
        }
    }
    EXPECT_EQ(GetSummaryText(Card(QueueWarden), false), "Creature @- Human Clerk ");
    EXPECT_EQ(GetSummaryText(Card(QueueWarden), true), "Creature");
    EXPECT_EQ(GetSummaryText(Card(Goat, {{ATTR_CREATURE_TYPE, -1}}), false), "Creature");
}

TEST_F(CardTextsTest, BlueTextTellsWhatWasGained)
{
    const AttrList base = Card(0, {{ATTR_TRAMPLE, 1}, {ATTR_PROTECTION, COLOR_RED}});
    const int goat_type = GetAttrValue(ATTR_CREATURE_TYPE, 0, Card(Goat));
    const std::pair<Values, const char*> cases[] = {
        {{{ATTR_TRAMPLE, 1}, {ATTR_HASTE, 1}}, ""},
        {{{ATTR_FIRST_STRIKE, 1}, {ATTR_FLYING, 1}}, "@BFlying, First strike@K\n"},
        {{{ATTR_HASTE, 1}, {ATTR_SUMMONING_SICK, 1}}, "@BHaste@K\n"},
        {{{ATTR_PROTECTION, COLOR_RED | COLOR_BLACK},
          {ATTR_MORE_PROTECTION, COLOR_GREEN},
          {ATTR_MORE_PROTECTION + 2, COLOR_BLUE}},
         "@BProtection from green, Protection from black@K\n"},
        {{{ATTR_FLYING, 1}, {ATTR_PREVENT_DAMAGE, 2}},
         "@BFlying, @BPrevent the next 2 damage.\n@K\n"},
        {{{ATTR_DAMAGE_MULTIPLIER, 1}}, "@BDouble next combat damage.\n@K\n"},
        {{{ATTR_DAMAGE_MULTIPLIER, 3}}, "@B8X next combat damage.\n@K\n"},
        {{{ATTR_DAMAGE_MULTIPLIER, 31}}, ""},
        {{{ATTR_DAMAGE_MULTIPLIER, -1}}, ""},
        {{{ATTR_CHOSEN_COLOR, COLOR_BLUE}}, "@BChosen color is blue.\n@K\n"},
        {{{ATTR_CHOSEN_CARD, TOKEN_FOREST}, {ATTR_CHOSEN_LAND_TYPE, TOKEN_SWAMP}},
         "@BThe chosen card is Forest.\nThe chosen land type is Swamp.\n@K\n"},
        {{{ATTR_CHOSEN_CREATURE_TYPE, goat_type}}, "@BThe chosen creature type is Goat.\n@K\n"},
        {{{ATTR_LANDWALK, TOKEN_ISLAND}, {ATTR_CHOSEN_CARD, 7}}, "@BIslandwalk.\n@K\n"},
        {{{ATTR_FLASHBACK, 1}, {ATTR_MANA_COST, "2R"}}, "@BFlashback {2R}\n@K\n"},
        {{{ATTR_FLASHBACK, 1}}, "@BFlashback\n@K\n"},
    };
    for (const auto& [values, text] : cases)
        EXPECT_EQ(GetBlueText(base, Card(0, values), true), text);
    EXPECT_EQ(GetBlueText(base, Card(0, {{ATTR_CHOSEN_COLOR, COLOR_BLUE}}), false), "");
}

TEST_F(CardTextsTest, WordsChangeWithTheCard)
{
    constexpr int red_to_blue = 0x0208, blue_to_green = 0x0402, swamp_to_plains = 0x0400;
    const std::tuple<Values, const char*, const char*> cases[] = {
        {{{ATTR_COLOR_CHANGE, 0x1001}}, "a nonblack, Black one", "a @Bnonwhite@K, @BWhite@K one"},
        {{{ATTR_COLOR_CHANGE, red_to_blue}},
         "reduce bored @ired@i (red) red-hot@",
         "reduce bored @i@Bblue@K@i (@Bblue@K) @Bblue@K-hot@"},
        {{{ATTR_COLOR_CHANGE, red_to_blue}, {ATTR_COLOR_CHANGE + 1, blue_to_green}},
         "red",
         "@B@Bgreen@K@K"},
        {{{ATTR_COLOR_CHANGE + 1, red_to_blue}}, "red", "red"},
        {{{ATTR_COLOR_CHANGE, 0x7F0000 | red_to_blue}}, "red", "@Bblue@K"},
        {{{ATTR_LAND_TYPE_CHANGE, swamp_to_plains}},
         "swamps Swamps Swampwalk",
         "@Bplains@K @BPlains@K @BPlains@Kwalk"},
        {{{ATTR_LAND_TYPE_CHANGE, 0x0500}, {ATTR_LAND_TYPE_CHANGE + 1, -1}}, "swamp", "swamp"},
    };
    for (const auto& [values, before, after] : cases)
        EXPECT_EQ(HandleColorWordReplacement(before, Card(0, values)), after);
}

TEST_F(CardTextsTest, KeywordsAreMarkedOnce)
{
    AbilityDefArray = {{"Flying", ""}, {"Swampwalk", ""}, {"walk", ""}};
    const std::pair<const char*, const char*> cases[] = {
        {"flying Flying flying", "flying @sFlying@s @sflying@s"},
        {"Swampwalk, catwalk", "@sSwampwalk@s, cat@swalk@s"},
        {"", ""},
    };
    for (const auto& [before, after] : cases)
        EXPECT_EQ(AddDefHelpSymbols(before), after);
}

TEST_F(CardTextsTest, TheBoxTakesTheFirstWordingThereIs)
{
    const Values flavor = {{ATTR_FLAVOR_TEXT, "F"}};
    const Values printed = {{ATTR_RULES_TEXT, "R"}, {ATTR_ORACLE_TEXT, "O"}, flavor[0]};
    CardTextOptions options = Box(160, 80);
    EXPECT_EQ(Fit(Card(0, printed), options), "R @LF");
    options.ShowFlavorText = false;
    options.ShowOracleText = true;
    EXPECT_EQ(Fit(Card(0, printed), options), "O");
    EXPECT_EQ(Fit(Card(0, flavor), options), "@LF");
    EXPECT_EQ(Fit(Card(Gull, {{ATTR_TEXT_OVERRIDE, "T"}}), options), "T");
    EXPECT_EQ(Fit(Card(0, {{ATTR_EFFECT_TEXT, "E"}}), options), "E");
    EXPECT_EQ(FitCardText({Card(Goat), Card(0, {{ATTR_RULES_TEXT, "G"}})}, options).Text, "G");
    options.IsBasicLand = true;
    EXPECT_EQ(Fit(Card(Forest), options), "");
}

TEST_F(CardTextsTest, ALongTextGivesWayStepByStep)
{
    const AttrList card = Card(Cartographer);
    const std::string whole(GetAttrValueString(ATTR_RULES_TEXT, card));
    EXPECT_THAT(Fit(card, Box(166, 120)), HasSubstr("mind your step"));
    EXPECT_EQ(Fit(card, Box(166, 70)), whole);
    EXPECT_FALSE(FitCardText({card}, Box(166, 70)).Overflows);
    EXPECT_TRUE(FitCardText({card}, Box(166, 30)).Overflows);
    const std::string first_lines = Fit(card, Box(166, 30));
    EXPECT_THAT(whole, testing::StartsWith(first_lines + " "));

    GlobalPrefs.UseAbbreviations = 1;
    EXPECT_EQ(Fit(card, Box(166, 30)), GetAttrValueString(ATTR_SHORT_TEXT, card));
    EXPECT_EQ(Fit(card, Box(166, 10)), GetAttrValueString(ATTR_SHORT_TEXT + 1, card));
    EXPECT_TRUE(FitCardText({card}, Box(20, 10)).Overflows);

    // A shorter wording would hide a change, or be in the wrong language.
    EXPECT_EQ(Fit(Card(Cartographer, {{ATTR_COLOR_CHANGE, 0x0102}}), Box(166, 30)), first_lines);
    EXPECT_EQ(Fit(Card(Cartographer, {{ATTR_TEXT_OVERRIDE, whole}}), Box(166, 30)), first_lines);
    LocalizedCardData.push_back(std::make_unique<AttrList>(Card(Goat)));
    EXPECT_EQ(Fit(card, Box(166, 30)), first_lines);
}

TEST_F(CardTextsTest, OfATextThatOverflowsOnlyWholeLinesStay)
{
    const int line = CardFonts().back()->LineHeight;
    const std::pair<int, const char*> cases[] = {
        {1, "one"},
        {3 * line - 3, "one\n@itwo"},
        {3 * line - 2, "one\n@itwo\n{T}"},
        {4 * line - 2, "one\n@itwo\n{T}\nfour"},
    };
    for (const auto& [height, shown] : cases)
        EXPECT_EQ(FitToCardBox("one\n@itwo\n{T}\nfour", Box(100, height)).Text, shown) << height;
}

TEST_F(CardTextsTest, AShortenedLineEndsBehindALetter)
{
    Font2& font = *CardFonts().back();
    const std::string line = "Summon @- Human Clerk";
    const std::pair<const char*, const char*> cases[] = {
        {"Summon @- Human Clerk", "Summon @- Human Clerk"},
        {"Summon @- Human ..", "Summon @- Human.."},
        {"Summon @- H..", "Summon @- H.."},
        {"Summon @- ..", "Summon.."},
    };
    for (const auto& [room_for, shown] : cases)
        EXPECT_EQ(Shortened(font, line, font.TextWidth(room_for)), shown);
}

TEST_F(CardTextsTest, AShorterWordingKeepsAllOfTheBlueText)
{
    CardTextOptions options = Box(166, 40);
    options.UseAbbreviations = options.MarkKeywords = true;
    const AttrList base = Card(Cartographer), flying = Card(Cartographer, {{ATTR_FLYING, 1}});
    EXPECT_THAT(
        FitCardText({.Card = flying, .Base = base}, options).Text,
        testing::StartsWith("@B@sFlying@s@K\n{1}{U}, {T}: Target"));
}

TEST_F(CardTextsTest, AKeywordIsFoundOnEachOfItsLines)
{
    Font2& font = *CardFonts()[1];
    const FittedCardText text = {"has @sfirst\nstrike@s and @sFear@s\nnow", &font, 10, 20};
    const std::tuple<int, const char*, const char*> presses[] = {
        {0, "", ""},
        {0, "has ", "first strike"},
        {0, "has first", ""},
        {1, "", "first strike"},
        {1, "strike", ""},
        {1, "strike and ", "Fear"},
        {1, "strike and Fea", "Fear"},
        {2, "", ""},
        {3, "", ""},
        {-1, "has ", ""},
    };
    for (const auto& [line, behind, keyword] : presses)
        EXPECT_EQ(text.KeywordAt(10 + font.TextWidth(behind), 25 + line * font.LineHeight), keyword)
            << line << " " << behind;
    EXPECT_EQ(text.KeywordAt(9, 25 + font.LineHeight), "");
}

TEST_F(CardTextsTest, HelpTellsAllAboutACard)
{
    const AttrList base = Card(Goat);
    const AttrList card = Card(
        Goat, {{ATTR_POWER, 5},
               {ATTR_FORMER_CARD, Gull},
               {ATTR_DAMAGE, 1},
               {ATTR_DAMAGE_ASSIGNED, 2},
               {ATTR_FLYING, 1},
               {ATTR_REGENERATION_SHIELDS, 3},
               {ATTR_RULES_TEXT, "Eats red tape."},
               {ATTR_COLOR_CHANGE, COLOR_GREEN << 8 | COLOR_RED},
               {ATTR_FLAVOR_TEXT, "Baa.\n"}});
    EXPECT_EQ(
        CardHelpText({card, Card(Gull), base}, "Yours"),
        "@PYours@K\nGoat of Civic Pride\n{2G}\nSummon @- Goat \n3/2 @B(5/2)@K\n"
        "@BOriginally: @KGull with a Plan.\n@KReceived 1 damage.\n@KHas 2 damage assigned.\n"
        "Gilded Tide\n@BFlying@K\n@B3 Regeneration Shields@K\nEats @Bgreen@K tape.\nBaa.");
    EXPECT_THAT(CardHelpText({card}), HasSubstr("Goat \n5/2\n"));
    EXPECT_THAT(CardHelpText({card}), Not(HasSubstr("Shields")));
    EXPECT_THAT(CardHelpText({Card(Pigeon)}), Not(HasSubstr("Moss")));

    EXPECT_EQ(CardHelpText({Card(0, {{ATTR_POWER, 1}})}, "Yours"), "Token\n1/0");
    EXPECT_EQ(CardHelpText({NoAttributes}), "");
    EXPECT_EQ(CardHelpText({Card(Goat, {{ATTR_EFFECT_TEXT, "Fog."}})}), "Effect\nFog.");
    EXPECT_EQ(
        CardHelpText({Card(0, {{ATTR_EFFECT_TEXT, "Fog."}, {ATTR_ZONE, ZONE_SHIELDS}})}),
        "Shield\nFog.");
}

} // namespace
