#include "card_views/card_popup.h"
#include "card_views/chess_clock.h"
#include "card_views/large_card.h"
#include "cards/card_database.h"
#include "client/chat/chat_panel.h"
#include "client/decks/autosave_name.h"
#include "client/decks/card_list_box.h"
#include "client/decks/deck_helpers.h"
#include "client/decks/game_editors.h"
#include "client/decks/land_selection.h"
#include "client/decks/limited_deck.h"
#include "client/decks/visual_deck_window.h"
#include "client/draft/draft_window.h"
#include "client/duel/play_window.h"
#include "client/main_window.h"
#include "client/test_server.h"
#include "client/window_messages.h"
#include "gui/string_gadget.h"
#include "gui/tab_list.h"
#include "practice/server/serve_collections.h"
#include "practice/server/serve_deck_building.h"
#include "practice/server/serve_drafts.h"
#include "practice/server/serve_duels.h"
#include "practice/server/serve_games.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/test_player.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

using namespace std::chrono_literals;
using practice::LimitedCardsPacket;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr uint32_t game = 0x640;
constexpr int warden = 1001, gull = 1005, goat = 1016, plains = 1025, island = 1026;

Spot Land(Player& player, int card_id)
{
    for (DeckEditCardWindow* land :
         player.All<DeckEditCardWindow>(player.The<LandSelectionWindow>()))
        if (land->CardID == card_id)
            return land;
    player.GiveUp("There is no such land");
}

// What follows the header.
Bytes Body(ByteView packet)
{
    return {packet.begin() + 12, packet.end()};
}

Bytes Words(std::initializer_list<uint32_t> words)
{
    ByteWriter bytes;
    for (const uint32_t word : words)
        bytes.U32(word);
    return bytes.Written();
}

struct GameEditorTest : testing::Test {
    Player player{{.Width = 1280, .Height = 800}};
    CardsForLimitedGamePacket cards = {
        .GameID = game,
        .GameType = GameTypeSealed,
        .Deck = {{9, goat}},
        .Sideboard = {{7, warden}, {5, gull}, {6, plains}},
    };

    GameEditorTest() { player.SignIn(); }

    GameEditorWindow& Deal()
    {
        player.ServerSends(LimitedCardsPacket(cards));
        return *FindDraftEditor(cards.GameID);
    }

    // The number of copies and their words, as they go when the time is up.
    Bytes Submitted()
    {
        player.ServerSends(Packet(PacketDeckTimeUp).U32(game));
        const Bytes body = Body(player.ServerGot(PacketSubmitDeck).back());
        return {body.begin() + 4, body.end()};
    }
};

TEST(SealedTest, APlayerBuildsLosesHisSessionAndSubmits)
{
    Player player({.Server = {"--sealed"}, .Width = 1280, .Height = 800});
    player.SignIn();
    EXPECT_EQ(ShownCounts(player), "Cards 0 Lands 0 Sideboard 75");
    player.Wait(20s);
    EXPECT_TRUE(player.Shows("19:30", player.The<ChessClock>()));

    GameEditorWindow* editor = player.The<GameEditorWindow>();
    Panel& sideboard = *editor->Own->Sideboard;
    for (int i = 0; i < 38; ++i)
        editor->MoveOneCopy(sideboard, sideboard.List.Entries.front(), *editor->Own->Main);
    player.Click("Add Lands");
    player.DoubleClick(Land(player, plains));
    player.Click("Submit");
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("Invalid deck size.")));
    EXPECT_THAT(player.ServerGot(PacketSubmitDeck), IsEmpty());

    const std::string built = editor->Own->Deck.Text();
    Session.LogOut();
    player.Settle();
    player.SignIn();
    editor = player.The<GameEditorWindow>();
    EXPECT_EQ(editor->Own->Deck.Text(), built);

    player.Click("Add Lands");
    player.Drag(Land(player, island), editor->Own->Main->Pictures);
    const DealtCopies deck = CopiesOf(editor->Own->Deck.Main);
    player.Click("Submit");
    const Bytes sent = player.ServerGot(PacketSubmitDeck).at(0);
    ASSERT_THAT(sent, SizeIs(20 + 8 * 40));
    EXPECT_EQ(ReadDealtCopies(ByteReader(sent).At(20), 40), deck);
    EXPECT_THAT(MainWindow->DraftEditors, IsEmpty()) << "the server has taken it";
}

TEST(SealedTest, WhenTimeIsUpTheDeckGoesAsItIsAndMayBeMended)
{
    Player player({.Server = {"--sealed"}, .Width = 1280, .Height = 800});
    player.SignIn();
    player.Wait(20min + 1s);
    EXPECT_THAT(player.ServerGot(PacketSubmitDeck), ElementsAre(SizeIs(20)));
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("Invalid deck size.")));
    player.Click("OK");
    EXPECT_TRUE(player.Shows("Deck refused."));

    GameEditorWindow& editor = *player.The<GameEditorWindow>();
    Panel& sideboard = *editor.Own->Sideboard;
    for (int i = 0; i < 40; ++i)
        editor.MoveOneCopy(sideboard, sideboard.List.Entries.front(), *editor.Own->Main);
    player.Click("Submit");
    EXPECT_THAT(MainWindow->DraftEditors, IsEmpty()) << "the server has taken it";
}

TEST(SealedTest, ASealedGameLeadsFromItsTableThroughTheEditorIntoTheDuel)
{
    Player player;
    player.SignIn();
    practice::Games& games = player.TheServer().Get<practice::Games>();
    const uint32_t host = practice::Residents[1].ID;
    games.Seat(
        games.Open({.ID = game, .Type = GameTypeSealed, .Host = host, .Regulars = {host}}),
        *player.TheServer().FindUser("tester"));
    player.Until([] { return FindDraftEditor(game); });
    EXPECT_THAT(player.All<GUIUnFramedChatBox>(), SizeIs(1));
    EXPECT_EQ(FindChatPanel(CHAT_GAME_TABLE, game), nullptr) << "the waiting room is closed";

    GameEditorWindow& editor = *FindDraftEditor(game);
    Panel& sideboard = *editor.Own->Sideboard;
    for (int i = 0; i < 40; ++i)
        editor.MoveOneCopy(sideboard, sideboard.List.Entries.front(), *editor.Own->Main);
    player.Click("Submit");
    player.Until([] { return !PlayWindows.empty(); });
    EXPECT_THAT(MainWindow->DraftEditors, IsEmpty());
}

TEST(SealedTest, ADraftEndsInTheEditorWithAllPicks)
{
    Player player({.Server = {"--draft", "3", "--drafters", "2"}});
    player.SignIn();
    player.Until([] { return !DraftWindows.empty(); });
    player.Type("what a pack");
    practice::DraftServer& draft = *player.TheServer().Get<practice::Drafts>().Tables.at(0);
    draft.Picks.assign(45, goat);
    draft.Finished();
    player.Settle();
    EXPECT_THAT(DraftWindows, IsEmpty());
    EXPECT_EQ(ShownCounts(player), "Cards 0 Lands 0 Sideboard 45");
    EXPECT_EQ(player.The<GameEditorWindow>()->Chat->Panel->InputLine->Text(), "what a pack");
}

TEST_F(GameEditorTest, TheDeckIsSentInOrderAndMayBeSentAgain)
{
    cards.Sideboard.push_back({8, 777});
    GameEditorWindow& editor = Deal();
    EXPECT_THAT(player.ClientLog(), HasSubstr("card 777 is unknown"));
    EXPECT_THAT(player.All<ChessClock>(), IsEmpty());
    EXPECT_FALSE(player.Shows("Offer Draw"));
    player.DoubleClick(CardIn(player, *editor.Own->Sideboard, "Gull with a Plan"));
    player.Click("Add Lands");
    player.DoubleClick(Land(player, island));
    player.DoubleClick(Land(player, plains));
    EXPECT_EQ(Submitted(), Words({4, 0, plains, 0, island, 5, gull, 9, goat}));
    EXPECT_TRUE(player.Shows("Deck submitted."));

    player.DoubleClick(CardIn(player, *editor.Own->Main, "Island"));
    player.DoubleClick(CardIn(player, *editor.Own->Main, "Goat of Civic Pride"));
    player.Drag(Land(player, island), EmptyPlaceIn(*editor.Own->Sideboard));
    EXPECT_EQ(ShownCounts(player), "Cards 2 Lands 1 Sideboard 3");
    EXPECT_FALSE(player.Shows("Deck submitted."));
    EXPECT_EQ(Submitted(), Words({2, 0, plains, 5, gull}));
}

TEST_F(GameEditorTest, The129thLandIsRefused)
{
    cards.Deck.assign(127, {0, plains});
    Panel& deck = *Deal().Own->Main;
    player.Click("Add Lands");
    player.Drag(Land(player, island), &deck);
    for (int view = 0; view < 2; ++view) {
        player.Click(Spot("Add Lands").Nth(0));
        player.Drag(Land(player, island), &deck);
        EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("land additions is 128")));
        player.Click("Yes");
        EXPECT_THAT(player.All<LandSelectionWindow>(), IsEmpty());
        EXPECT_EQ(deck.List.Entries.size(), 128u);
        SwitchView(player, deck);
    }
}

TEST_F(GameEditorTest, OnlyAnAutosaveOfTheseCardsIsTakenUp)
{
    const Bytes dealt = Words({1, 9, goat});
    const std::pair<const char*, Bytes> cases[] = {
        {"1 1001 -\n2 1025 -\n[sideboard] list\n1 1005 -\n1 1016 -",
         Words({3, 0, plains, 6, plains, 7, warden})},
        {"1 1001 -\n1 1025 -\n[sideboard] list\n1 1005 -\n1 1016 -\n1 1025 -",
         Words({2, 0, plains, 7, warden})},
        {"1 1001 -\n1 1025 -\n[sideboard] list\n1 1005 -", dealt},
        {"2 1001 -\n1 1025 -\n[sideboard] list\n1 1005 -\n1 1016 -", dealt},
        {"1 1001 -\n[sideboard] list\n1 1005 -\n1 1016 -\n2 1025 -", dealt},
        {"1 1001 -\n130 1025 -\n[sideboard] list\n1 1005 -\n1 1016 -", dealt},
        {"1 1001 -\n1 1025 -\n1 777 -\n[sideboard] list\n1 1005 -\n1 1016 -", dealt},
        {"no deck", dealt},
    };
    std::filesystem::create_directory("autosave");
    for (const auto& [lines, deck] : cases) {
        std::ofstream(AutosaveName(game)) << "Valdrin deck 1\n[deck] piles\n" << lines;
        const GameEditorWindow& editor = Deal();
        EXPECT_EQ(Submitted(), deck) << lines;
        EXPECT_EQ(player.ReadFile(AutosaveName(game)), editor.Own->Deck.Text());
    }
    EXPECT_THAT(MainWindow->DraftEditors, SizeIs(1));
}

TEST_F(GameEditorTest, TheTestPlayerFillsUpAndSubmits)
{
    Autobot = std::make_unique<RobotInfo>();
    Autobot->HasSignedIn = true;
    const DeckList& deck = Deal().Own->Deck.Main;
    EXPECT_THAT(DealtCopiesOf(deck), SizeIs(4));
    EXPECT_EQ(std::ranges::count(AddedLandsOf(deck), plains), 8);
    EXPECT_EQ(std::ranges::count(AddedLandsOf(deck), island), 7);
    EXPECT_THAT(player.ServerGot(PacketSubmitDeck), ElementsAre(SizeIs(20 + 8 * 40)));
    EXPECT_THAT(player.ReadFile(AutosaveName(game)), HasSubstr("Island"));
}

TEST_F(GameEditorTest, FaultyPacketsAreDroppedWhole)
{
    player.ServerSends(LimitedCardsPacket(cards).At(16).U16(385));
    player.ServerSends(LimitedCardsPacket(cards).At(18).U16(5));
    EXPECT_THAT(MainWindow->DraftEditors, IsEmpty());

    const GameEditorWindow& editor = Deal();
    const ByteWriter team = practice::TeamInformationPacket({game, 1, {"Ada", "tester"}});
    player.ServerSends(ByteWriter(team).At(16).U8(3));
    player.ServerSends(ByteWriter(team).At(17).U8(2));
    player.ServerSends(practice::TeamInformationPacket({game, 0, {"Ada"}}));
    EXPECT_FALSE(player.Shows("Ada"));

    player.ServerSends(team);
    player.ServerSends(team);
    player.Click("Ada");
    player.ServerSends(TeamStatePacket({game, 0, {{1, warden}}}).At(22).U16(1));
    player.ServerSends(TeamStatePacket({game, 2, {{1, warden}}}));
    player.ServerSends(TeamLandsPacket({game, 0, std::vector(129, plains)}));
    player.ServerSends(TeamLandsPacket({game, 0, {plains}}).At(20).U32(0xFFFFFFFF));
    EXPECT_THAT(player.All<DeckEditCardWindow>(&editor), IsEmpty());
    player.ServerSends(TeamLandsPacket({game, 0, {plains}}));
    player.ServerSends(TeamStatePacket({game, 0, {{1, warden}}}));
    EXPECT_THAT(player.All<DeckEditCardWindow>(&editor), SizeIs(2));
}

TEST_F(GameEditorTest, ACardIsTranslucentUntilTheTeamHasSeenItsMove)
{
    const GameEditorWindow& editor = Deal();
    player.ServerSends(practice::TeamInformationPacket({game, 1, {"Ada", "tester"}}));
    player.ServerSends(TeamStatePacket({game, 1, cards.Deck, cards.Sideboard}));
    EXPECT_THAT(player.ServerGot(PacketTeamDeckState), IsEmpty());

    Panel &deck = *editor.Own->Main, &sideboard = *editor.Own->Sideboard;
    const auto is_translucent = [&] {
        return deck.List.FindCardEntry(gull)->CardPtr->CardFlags & CWF_TRANSLUCENT;
    };
    const KeepDestroyed keep;
    FindDraftEditor(game)->MoveOneCopy(sideboard, *sideboard.List.FindCardEntry(gull), deck);
    EXPECT_TRUE(is_translucent());
    player.Settle();
    EXPECT_FALSE(is_translucent());

    player.Click("Add Lands");
    player.DoubleClick(Land(player, island));
    EXPECT_EQ(
        Body(player.ServerGot(PacketTeamDeckState).back()),
        Words({1, game, 2 | 2 << 16, 5, gull, 9, goat, 6, plains, 7, warden}));
    EXPECT_EQ(Body(player.ServerGot(PacketTeamLandSwap).back()), Words({game, 1, 1, island}));
}

TEST(SealedTest, TheDecksOfMatesGrowAndCannotBeTouched)
{
    Player player({.Server = {"--team"}, .Width = 1280, .Height = 800});
    player.SignIn();
    player.Click(Spot("Torvald").In(player.The<TabList>(player.The<GameEditorWindow>())));
    DeckPanels& mate = *player.The<DeckPanels>();
    player.Wait(10s);
    EXPECT_EQ(mate.Deck.Main.NCopies(), 3);

    const std::string before = mate.Deck.Text();
    const std::string name = CardnameFromId(mate.Deck.Main.Entries.front().CardID);
    player.DoubleClick(CardIn(player, *mate.Main, name));
    player.Drag(CardIn(player, *mate.Main, name), mate.Sideboard);
    player.Type("\n");
    player.Click("Add Lands");
    player.Drag(Land(player, island), mate.Main);
    EXPECT_EQ(mate.Deck.Text(), before);
    EXPECT_EQ(ShownCounts(player), "Cards 0 Lands 0 Sideboard 75");
}

TEST_F(GameEditorTest, TheEditorAnswersShowsAndGoesWithItsGame)
{
    player.ServerSends(Packet(PacketAdjourn).U32(game));
    EXPECT_THAT(player.Boxes(), IsEmpty());

    cards.Round = 2;
    GameEditorWindow& editor = Deal();
    EXPECT_EQ(&Deal(), &editor) << "a later round keeps its editor";
    EXPECT_TRUE(player.Shows("Offer Draw"));
    for (const auto& [button, answer] : {std::pair("Yes", 1), {"No", -1}}) {
        player.ServerSends(Packet(PacketAdjourn).U32(game));
        player.Click(button);
        EXPECT_EQ(Body(player.ServerGot(PacketAdjourn).back()), Words({game, uint32_t(answer)}));
    }

    Send(editor.Chat, {.Code = MessageCardNameClicked, .P1 = gull});
    EXPECT_EQ(GetAttrValue(ATTR_CARD_ID, 0, editor.LargeCard->CardAttributes), gull);
    player.TheServer().Get<practice::Collections>().Give(Session.MyUserID, std::array{goat}, game);
    player.Settle();
    EXPECT_EQ(player.The<CardPopupWindow>(&editor)->NCards(), 1);

    for (const PacketKind closing : {PacketCloseDeckEditor, PacketBye}) {
        Deal();
        player.ServerSends(Packet(PacketAdjourn).U32(game));
        player.ServerSends(Packet(closing).U32(game));
        EXPECT_THAT(MainWindow->DraftEditors, IsEmpty());
        EXPECT_FALSE(player.Shows("Do you agree?"));
    }
}

TEST_F(GameEditorTest, EditorsAndDuelsOfAMatchTakeTurns)
{
    Deal();
    player.Type("good lu");
    player.TheServer().Get<practice::Duels>().Start(
        *player.TheServer().FindUser("tester"), practice::ToyGame::Player::Plays, game);
    player.Until([] { return !PlayWindows.empty(); });
    EXPECT_THAT(MainWindow->DraftEditors, IsEmpty());
    EXPECT_EQ(PlayWindows[0]->ChatBox().InputLine->Text(), "good lu");

    cards.GameID = game + 1;
    Deal();
    GameEditorWindow& next = Deal(); // in place of the first
    EXPECT_EQ(WhichPendingDeckEditor(game + 1), &next);
    EXPECT_TRUE(next.IsHidden());
    player.ServerSends(Packet(PacketCancelGame).U32(game).Text(""));
    EXPECT_EQ(player.The<GameEditorWindow>(), &next);
    EXPECT_EQ(next.Chat->Panel->InputLine->Text(), "good lu");
    EXPECT_TRUE(player.Shows("Offer Draw"));
}

} // namespace
