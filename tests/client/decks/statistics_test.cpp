#include "base/plain_text.h"
#include "cards/card_database.h"
#include "client/decks/deck_helpers.h"
#include "client/decks/formats_window.h"
#include "client/decks/probabilities_window.h"
#include "client/decks/statistics_window.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "gui/tab_list.h"

#include <gmock/gmock.h>

#include <fstream>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

struct StatisticsTest : testing::Test {
    Player player{{.Width = 1600, .Height = 900}};
    ConstructedEditorWindow* editor = nullptr;
    StatisticsWindow* window = nullptr;

    StatisticsTest()
    {
        player.SignIn();
        editor = &OpenDeckEditor(player);
        window = &OpenStatistics(player);
    }

    void Load(const std::string& lines)
    {
        std::ofstream("test.dec") << "Valdrin deck 1\n[deck] piles\n" << lines;
        LoadDeck(player, "test.dec");
    }
    Player::Texts Criteria() { return player.LinesOf(window->Probabilities->List); }
    // In percent, of the turns that have any, the first turn first.
    std::vector<int> Chances()
    {
        std::vector<int> chances;
        for (const std::string& text : player.ShownTexts(window->Probabilities))
            if (const auto percent = ParseNumber<int>(text))
                chances.push_back(*percent);
        std::ranges::sort(chances);
        return chances;
    }
    std::string FirstVerdict() { return player.LinesOf(window->Formats->StatusList).at(0); }
};

TEST_F(StatisticsTest, AnalysisAndFormatsFollowEachMove)
{
    Load("58 1029 1,0\n2 1024 0,0\n");
    EXPECT_TRUE(player.Shows("96.6%", window));
    EXPECT_THAT(FirstVerdict(), HasSubstr("More then 1 copy of Bottomless Tip Jar"));
    player.DoubleClick(CardIn(player, *editor->Own->Main, "Bottomless Tip Jar"));
    EXPECT_TRUE(player.Shows("98.3%", window));
    EXPECT_THAT(FirstVerdict(), Not(HasSubstr("copy")));
    EXPECT_EQ(editor->Children().front(), window);
}

TEST_F(StatisticsTest, ButtonsWorkOnTheSelectedCriteria)
{
    Load("56 1029 1,0\n4 1016 0,0\n");
    player.Drag(CardIn(player, *editor->Own->Main, "Goat of Civic Pride"), window);
    EXPECT_THAT(Criteria(), IsEmpty());

    OpenStatisticsTab(player, *window, 1);
    player.Drag(CardIn(player, *editor->Own->Main, "Goat of Civic Pride"), window);
    EXPECT_EQ(editor->Own->Deck.Main.NCopies(), 60);
    EXPECT_NEAR(Chances().at(0), 40, 4);
    player.Click("Or");
    player.Click("Add 1");
    player.Click(player.WithHelp("Any Sorcery"));
    player.Click(Spot("Goat of Civic Pride").In(window));
    player.Click(player.WithHelp("Any Land"));
    player.Click("Add 1");
    player.Click("Add 1");
    player.Click("Delete");
    EXPECT_THAT(
        Criteria(),
        ElementsAre("Goat of Civic Pride", "2 Any Land", HasSubstr("--- OR ---"), "Any Sorcery"));
    EXPECT_NEAR(Chances().at(0), 40, 4);

    player.Click("Any Sorcery", platform::ShiftHeld);
    player.Click("Delete");
    EXPECT_THAT(Criteria(), ElementsAre("Goat of Civic Pride", "Any Land"));
    player.Click("Clear All");
    EXPECT_THAT(Criteria(), IsEmpty());
    EXPECT_THAT(Chances(), IsEmpty());
}

TEST_F(StatisticsTest, ComesBackAsItWasLeft)
{
    OpenStatisticsTab(player, *window, 1);
    player.Click(player.WithHelp("Any Land"));
    player.Click(player.The<GUIButton>(window->DragBar));
    EXPECT_TRUE(window->IsHidden());
    Load("60 1029 0,0\n");

    EXPECT_EQ(&OpenStatistics(player), window);
    EXPECT_TRUE(player.Shows("Any Land", window->Probabilities->List));
    EXPECT_THAT(FirstVerdict(), HasSubstr("Yes"));
    EXPECT_THAT(Chances(), IsEmpty());
    player.Click("Recalculate");
    EXPECT_EQ(Chances().at(0), 100);
}

TEST_F(StatisticsTest, ExtremeDecksAreDrawn)
{
    EXPECT_TRUE(player.Shows("Avg. Cost 0.00", window));
    Load("40 1029 0,0\n");
    EXPECT_TRUE(player.Shows("100.0%", window));

    // Cards that no practice set has: one costs 22, and one lacks a half.
    AttrList dear = MKALIST({{ATTR_ARTIFACT, 1}});
    SetAttrValue(ATTR_MANA_COST, "g6", dear);
    const AttrList split = MKALIST({{ATTR_SPLIT_LEFT, 777}, {ATTR_SPLIT_RIGHT, 1001}});
    editor->Own->Deck.Main.Entries.front().Record = &dear;
    editor->Own->Deck.Main.Entries.back().Record = &split;
    window->FollowDeck();
    EXPECT_TRUE(player.Shows("Avg. Cost 10.00", window));
    for (ValdrinCardEntry& entry : editor->Own->Deck.Main.Entries)
        entry.Record = &FindCardByTextureNumber(entry.CardID);

    Load("1500 1015 0,0\n");
    EXPECT_TRUE(player.Shows("3000", window));

    OpenStatisticsTab(player, *window, 1);
    for (int i = 0; i < 39; ++i)
        window->Probabilities->AddCriterion({.Kind = Criterion::Creature});
    player.Click(player.WithHelp("Any Land"));
    EXPECT_THAT(Criteria(), SizeIs(40));
    OpenStatisticsTab(player, *window, 2);
    EXPECT_TRUE(player.Shows("More then 4 copies of Foundry Dragon", window));
}

TEST(GameStatisticsTest, HaveNoFormats)
{
    Player player({.Server = {"--sealed"}});
    player.SignIn();
    EXPECT_THAT(OpenStatistics(player).Tabs->SubWindows(), SizeIs(2));
}

} // namespace
