// What a new player does on his first evening, with nothing but mouse and keyboard, against the
// practice server as ./play starts it.
#include "card_views/card_popup.h"
#include "cards/card_database.h"
#include "client/collection/my_collection.h"
#include "client/collection/own_collection_window.h"
#include "client/collection/trading.h"
#include "client/decks/deck_helpers.h"
#include "client/decks/land_selection.h"
#include "client/draft/test_draft.h"
#include "client/duel/prompt_bar.h"
#include "client/games/game_steps.h"
#include "client/lobby/lobby_steps.h"
#include "client/settings/settings_player.h"
#include "client/tournaments/tournament_steps.h"
#include "client/tutorial/pupil.h"
#include "practice/server/serve_collections.h"
#include "practice/server/serve_duels.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using namespace testing;

namespace {

constexpr int picks_in_a_draft = 3 * CardsInAPack;

// The card ids of the hand.
std::vector<int> Hand()
{
    std::vector<int> ids;
    for (const ValdrinCardWindow* card : CardsIn(ZoneKind::Hand))
        ids.push_back(GetAttrValue(ATTR_CARD_ID, 0, card->CardAttributes));
    return ids;
}

class EveningTest : public Test {
protected:
    void BuildADeck()
    {
        ConstructedEditorWindow& editor = OpenDeckEditor(player);
        EXPECT_TRUE(player.Shows("To build from all cards, switch off"));
        player.Click(player.Near<GUIToggleButton>(Spot("Only display cards I own.").Nth(0)));
        const std::pair<const char*, int> cards[] = {
            {"Forest", 20},
            {"Mountain", 20},
            {"Goat of Civic Pride", 4},
            {"Kiln Apprentice", 4},
            {"Lamplighter's Mate", 4},
            {"Gull with a Plan", 4},
            {"Bailiff of the Deep", 3},
            {"Foundry Dragon", 1},
        };
        for (const auto& [name, copies] : cards) {
            player.Click(CardIn(player, PoolOf(editor), name));
            player.Type(std::string(copies, '\n'));
        }
        player.Click("Save");
        player.Type("First Evening\n");
        EXPECT_THAT(player.ReadFile("decks/First Evening.dec"), HasSubstr("Foundry Dragon"));
        deck = CardIDsOf(editor.Own->Deck.Main);
        EXPECT_THAT(deck, SizeIs(60));
    }

    void OpenAPack()
    {
        player.Wait(2s);
        const size_t owned = MyCollection.Copies().size();
        player.OpenTab(MainWindow->Collection);
        player.Type("booster");
        player.DoubleClick(Spot("x2").Nth(0));
        player.Click("Yes");
        player.Wait(2s);
        EXPECT_EQ(MyCollection.Copies().size(), owned - 1 + CardsInAPack);
        player.Click(player.The<CardPopupWindow>()->DragBar->CloseGadget);
    }

    void Chat()
    {
        player.OpenTab(MainWindow->Room);
        player.Type("Good evening, Nerissa!\n");
        player.UntilShown("Take your time.");
        EXPECT_TRUE(player.Shows("tester: Good evening, Nerissa!"));
    }

    void TradeAnIsland()
    {
        player.OpenTab(MainWindow->Collection);
        player.Fill(player.Near<GUIStringGadget>("Search"), "island");
        player.Click("x20");
        player.Click("For Trade");
        player.OpenTab(MainWindow->Room);
        ChooseForUser(player, "Pemberly", "Trade");
        player.DoubleClick(Spot("x3").Nth(0));
        EXPECT_TRUE(player.Shows("1 Island"));
        player.Wait(1s);
        player.Click("Confirm");
        player.Wait(2s);
        EXPECT_FALSE(AmITrading());
        EXPECT_EQ(player.The<CardPopupWindow>()->NCards(), 1);
        player.Click(player.The<CardPopupWindow>()->DragBar->CloseGadget);
        EXPECT_TRUE(player.Shows("x19"));
    }

    void SetAStopInTheUpkeep()
    {
        player.OpenTab(MainWindow->Room);
        player.Click(player.WithHelp("Settings"));
        player.TurnTo(SettingsPage::GamePlay);
        player.ClickPicture("icons/status02.tga");
        player.Click("OK");
    }

    void SitDownToADuel()
    {
        ClickInRoom(player, "Games");
        ClickInRoom(player, "Bring your best");
        EXPECT_EQ(DeckField(player)->Text(), "decks/First Evening.dec");
        player.Click("OK");
        KeepTheHand();
    }

    void PlayToTheEnd()
    {
        PlayUntil(
            player, [&] { return player.The<PromptingWindow>()->Shown().Flags & PromptOkay; });
        EXPECT_TRUE(player.Shows("You have a stop at this step."));
        PlayUntil(player, [&] { return !player.Boxes().empty(); });
        EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("is the winner!")));
        player.Click("OK");
    }

    void Draft()
    {
        player.Click(player.WithHelp("Home"));
        ClickInRoom(player, "Drafts");
        ClickInRoom(player, "Draft night");
        for (int pick = 0; pick < picks_in_a_draft; ++pick) {
            AwaitPick(player);
            player.Click(CardOnOffer(player, 0));
        }
        player.UntilShown("Add Lands");
    }

    void BuildFromThePicks()
    {
        constexpr int spells = 23, lands = 17;
        GameEditorWindow& editor = *player.The<GameEditorWindow>();
        Panel& picks = *editor.Own->Sideboard;
        EXPECT_EQ(editor.Own->Deck.Sideboard.NCopies(), picks_in_a_draft);
        for (int taken = 0; taken < spells; ++taken)
            player.DoubleClick(
                CardIn(player, picks, CardnameFromId(picks.List.Entries.front().CardID)));
        player.Click("Add Lands");
        const CardWindow* const land = player.All<CardWindow>(player.The<LandSelectionWindow>())[0];
        for (int added = 0; added < lands; ++added)
            player.DoubleClick(land);
        deck = CardIDsOf(editor.Own->Deck.Main);
        player.Click("Submit");
        KeepTheHand();
        EXPECT_THAT(MainWindow->DraftEditors, IsEmpty());
    }

    void PlayAFewTurnsAndConcede()
    {
        const practice::ToyGame& game =
            player.TheServer().Get<practice::Duels>().Games.back()->Game;
        PlayUntil(player, [&] { return game.Turn() >= 3; });
        OpenGameMenu(player);
        player.Click("Concede?");
        player.Click("Yes");
        player.UntilShown("is the winner!");
        player.Click("OK");
    }

    void ReplayAGame()
    {
        GameListWindow* const my_games = OpenMyGames(player);
        player.Click("40304");
        player.Click("Replay");
        player.WaitUntilNothingMoves();
        player.Click(player.WithHelp("Next Turn"));
        player.WaitUntilNothingMoves();
        OpenGameMenu(player);
        player.Click("Stop Replaying");
        player.Click(my_games->DragBar->CloseGadget);
    }

    void BeginTheTutorial()
    {
        constexpr int first_steps = 12;
        player.Click(player.WithHelp("Home"));
        ClickInRoom(player, "Tutorial");
        player.WaitUntilNothingMoves();
        for (int step = 0; step < first_steps; ++step)
            DoAsTold(player);
        OpenGameMenu(player);
        player.Click("End Tutorial");
    }

    // A duel begins, with cards of the deck that he has built last.
    void KeepTheHand()
    {
        player.UntilShown("mulligan");
        player.WaitUntilNothingMoves();
        EXPECT_THAT(Hand(), AllOf(SizeIs(7), IsSubsetOf(deck)));
        player.Click("No");
    }

    SettingsPlayer player{PlayerOptions{.Server = {"--step", "400"}}};
    std::vector<int> deck;
};

TEST_F(EveningTest, ANewPlayerFindsEverythingByClicksAndKeys)
{
    BuildADeck();
    player.SignIn();
    OpenAPack();
    Chat();
    TradeAnIsland();
    SetAStopInTheUpkeep();

    SitDownToADuel();
    PlayToTheEnd();

    Draft();
    BuildFromThePicks();
    PlayAFewTurnsAndConcede();

    ReplayAGame();
    BeginTheTutorial();

    EXPECT_THAT(PlayWindows, IsEmpty());
    const CardCollection& truth =
        player.TheServer().Get<practice::Collections>().Of(Session.MyUserID);
    EXPECT_EQ(MyCollection.Digest(), truth.Digest());
    player.LogOut();
    EXPECT_TRUE(player.Shows("User Name"));
    EXPECT_THAT(player.Boxes(), IsEmpty());
    EXPECT_THAT(player.TheServer().SignedInUsers(), IsEmpty());
    EXPECT_THAT(
        player.ClientLog(), Not(AnyOf(HasSubstr("missing picture"), HasSubstr("too short"))));
}

} // namespace
