#include "base/files.h"
#include "client/chat/chat_panel.h"
#include "client/decks/deck_file.h"
#include "client/duel/duels.h"
#include "client/games/game_options_window.h"
#include "client/games/game_steps.h"
#include "client/games/waiting_room.h"
#include "client/guest.h"
#include "client/lobby/lobby_games.h"
#include "client/lobby/lobby_player.h"
#include "gui/event_routing.h"
#include "gui/file_requestor.h"
#include "gui/simple_dialog.h"
#include "practice/server/residents.h"
#include "practice/server/serve_collections.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

uint32_t NumberAt(const Bytes& packet, size_t offset)
{
    return ByteReader(packet).At(offset).U32();
}

void SaveDeck(const std::string& file, const std::string& lines)
{
    const std::string text = "Valdrin deck 1\n[deck] list\n" + lines;
    ASSERT_TRUE(SaveFile(file, Bytes(text.begin(), text.end())));
}

struct IntoAGame : testing::Test {
    IntoAGame() { EnterGamesRoom(player); }

    template <class Window>
    bool IsOpen()
    {
        return !player.All<Window>().empty();
    }

    void ChooseDeck(std::string_view file)
    {
        player.Fill(DeckField(player), file);
        player.Click("OK");
    }

    void OpenList() { player.Click(player.The<GUIToggleButton>(LobbyPlayer::Display())); }

    uint32_t WaitingFor() { return player.The<GameStatusWindow>()->GameID; }

    void ChallengeFrom(Guest& guest, uint32_t type)
    {
        const auto& cards = player.TheServer().Get<practice::Collections>().Of(guest.ID).Copies();
        DeckNumbers deck;
        deck.Main.resize(60, cards.front().Serial);
        guest.Send(CreateGamePacket(
            {type, PlayFormatTwoPlayers, MatchFormatMatch, false, false, Session.MyUserID}, deck));
    }

    Player player;
};

TEST_F(IntoAGame, ANewGameLeadsIntoTheDuel)
{
    player.Click("New Game");
    ChooseInMenu(player, "Single game", "Best 2-out-of-3 games");
    player.Click(player.Near<GUIToggleButton>("No watchers"));
    const ScreenPoint label = *Spot("Comment").Find(nullptr);
    player.Click(Spot::OnScreen(label.X, label.Y + 22));
    player.Type(std::string("Be kind\n") + LegalDeck + "\n");

    const Bytes request = player.ServerGot(PacketCreateGame).at(0);
    ByteReader reader(request);
    EXPECT_EQ(request.size(), 416u);
    reader.At(12);
    for (const uint32_t number : {4, 9, 2, 60, 15})
        EXPECT_EQ(reader.U32(), number);
    EXPECT_EQ(reader.At(64).U8(), 1);
    EXPECT_EQ(reader.Text(), "Be kind");
    EXPECT_FALSE(IsOpen<NewGameWindow>());
    EXPECT_EQ(LastDeckLoaded, LegalDeck);

    const uint32_t game = WaitingFor();
    player.UntilShown("Press Start to Begin");
    player.Click("Start");
    player.Until([&] { return FindDuel(game) != nullptr; });
    EXPECT_FALSE(IsOpen<GameStatusWindow>());
    EXPECT_TRUE(player.Shows("Saffi"));
}

TEST_F(IntoAGame, TheKeyboardAloneFindsADeck)
{
    player.Click("New Game");
    player.Fill(DeckField(player), "");
    player.Type("\n"); // asks for a file
    SaveDeck("decks/thin.dec", "4 1029 -\n");
    player.Type("thin.dec\n");
    EXPECT_EQ(player.ServerGot(PacketCreateGame).size(), 1u);
}

TEST_F(IntoAGame, ADeckThatWontDoIsNotSentAndTheFormStays)
{
    SaveDeck("dreams.dec", "1 77777 - Pie in the Sky\n");
    player.Click("New Game");
    ChooseInMenu(player, "Open Harbour", "Town Standard");
    const std::pair<const char*, const char*> cases[] = {
        {"no@where", "Could not find deck named \"no@where\", please check"},
        {"dreams.dec", "You have submitted cards you do not own. ( Pie in the Sky)"},
    };
    for (const auto& [file, warning] : cases) {
        ChooseDeck(file);
        EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr(warning)));
        player.Click("Yes");
    }
    player.Click("Browse");
    player.Click("Cancel");
    EXPECT_EQ(KeyOwner, DeckField(player));
    EXPECT_THAT(player.Boxes(), IsEmpty());
    EXPECT_THAT(player.ServerGot(PacketCreateGame), IsEmpty());
    EXPECT_TRUE(player.Shows("Town Standard"));
    EXPECT_EQ(DeckField(player)->Text(), "dreams.dec");
}

TEST_F(IntoAGame, ARefusedDeckIsReplacedOrTheGameIsLeft)
{
    SaveDeck("decks/thin.dec", "4 1029 -\n");
    for (const bool replaces : {false, true}) {
        player.Click("New Game");
        ChooseDeck("thin");
        EXPECT_THAT(player.Boxes(), ElementsAre("Invalid deck size."));
        PresetFileAnswer = replaces ? LegalDeck : "";
        player.Click("OK");
        EXPECT_EQ(IsOpen<GameStatusWindow>(), replaces);
        EXPECT_EQ(player.ServerGot(PacketCancelGame).size(), 1u);
    }
}

TEST_F(IntoAGame, TheServerSaysWhyItRefusesADeck)
{
    const struct {
        uint8_t Reason;
        uint32_t Card;
        const char* Text;
    } cases[] = {
        {1, 1029, "Forest is restricted in a Sealed (Unknown) game."},
        {2, 77777, "Submitted a deck with >4 copy of Token!"},
        {64, 1029, "Forest is banned in a Sealed (Unknown) game."},
        {0, 0xFFFFFFFF, "You entered an invalid deck. Please try again."},
        {3, 1029, "Forest is not legal in a Sealed (Unknown) game."},
    };
    for (const auto& [reason, card, text] : cases) {
        player.ServerSends(
            Packet(PacketDeckNotLegal).U32(800).U32(1025).U32(card).U8(reason).U8(1));
        EXPECT_THAT(player.Boxes(), ElementsAre(text));
        player.Click("OK");
    }
    EXPECT_THAT(player.ServerGot(PacketJoinGame), IsEmpty()) << "a pool's deck is not retried";

    player.ServerSends(Packet(PacketDeckNotLegal).U32(800).U32(4).U32(0).U8(8).U8(5));
    PresetFileAnswer = LegalDeck;
    player.Click("OK");
    EXPECT_EQ(player.ServerGot(PacketJoinGame).at(0)[56], 5);
}

TEST_F(IntoAGame, AThemeFormatListsItsDecks)
{
    player.Click("New Game");
    ChooseInMenu(player, "Open Harbour", "Lanternmouth Themes");
    EXPECT_FALSE(player.Shows("Browse"));
    ChooseInMenu(player, "Nobody Mowed.", "The Third Letter.");
    EXPECT_EQ(
        player.The<DeckSelectionWindow>()->ChosenFile(0),
        "decks/themedecks/Lanternmouth/The Third Letter.dec");
    player.Click("OK");
    const Bytes request = player.ServerGot(PacketCreateGame).at(0);
    EXPECT_EQ(NumberAt(request, 12), 0x84u);
    EXPECT_EQ(NumberAt(request, 24), 40u);

    player.Click("Leave");
    player.Click("New Game");
    ChooseInMenu(player, "Lanternmouth Themes", "Open Harbour");
    player.Fill(DeckField(player), "mine.dec");
    ChooseInMenu(player, "Open Harbour", "Lanternmouth Themes");
    ChooseInMenu(player, "Lanternmouth Themes", "Open Harbour");
    EXPECT_EQ(DeckField(player)->Text(), "mine.dec");
}

TEST(NewGameWindow, OffersWhatTheRoomAllows)
{
    LobbyPlayer player;
    const auto menus_for = [&](const RoomHead& head) {
        player.ShowRoom({head});
        Send(MainWindow->Room, {.Code = LobbyGames::MessageNewGame});
        player.Settle();
        std::vector<std::string> texts;
        for (const GUIDropDownBox* menu : player.All<GUIDropDownBox>())
            texts.push_back(menu->GetSelectedText());
        texts.emplace_back(player.Shows("Browse") ? "deck" : "no deck");
        player.Click("Cancel");
        return texts;
    };
    RoomHead head = BareRoom().Head;
    head.MinPlayers = head.MaxPlayers = 4;
    head.Capabilities = 8;
    head.GameTypes = {GameTypeSealed};
    EXPECT_THAT(
        menus_for(head),
        ElementsAre(
            "Sealed", "Harbour Sealed GT", "Four players", "Best 2-out-of-3 games", "no deck"));

    head = BareRoom(RoomOpenChat, 201).Head;
    head.MinPlayers = head.MaxPlayers = 2;
    head.GameTypes = {GameTypeSealed, GameTypeCode(GameTypeConstructed, 1)};
    EXPECT_THAT(
        menus_for(head),
        ElementsAre("Constructed", "Town Standard", "Two players", "Single game", "deck"));
    EXPECT_THAT(player.ServerGot(PacketCreateGame), IsEmpty());
}

TEST_F(IntoAGame, ATableARowAndTheJoinButtonEachJoin)
{
    const auto leave = [&] {
        player.Click("Leave");
        EXPECT_FALSE(IsOpen<GameStatusWindow>());
    };
    const ScreenPoint caption = *Spot("Bring your best").Find(nullptr);
    player.Click(Spot::OnScreen(caption.X, caption.Y - 80));
    EXPECT_THAT(player.ServerGot(PacketJoinGame), IsEmpty());
    ChooseDeck(LegalDeck);
    EXPECT_EQ(player.ServerGot(PacketJoinGame).at(0).size(), 360u);
    EXPECT_FALSE(IsOpen<DeckSelectionWindow>());
    leave();

    OpenList();
    player.DoubleClick("Fresh packs");
    player.DoubleClick("Fresh packs"); // where he sits by now
    const std::vector<Bytes> joins = player.ServerGot(PacketJoinGame);
    ASSERT_EQ(joins.size(), 2u);
    EXPECT_EQ(joins[1].size(), 60u);
    leave();

    player.Click("Bring your best");
    player.Click("Join");
    player.Type("\n"); // the last deck is in the field
    const uint32_t game = WaitingFor();
    player.Until([&] { return FindDuel(game) != nullptr; }); // the resident starts
}

TEST_F(IntoAGame, ASealedGameLeavesAPendingJoinAlone)
{
    OpenList();
    player.DoubleClick("Bring your best");
    const uint32_t constructed = player.The<DeckSelectionWindow>()->Join.GameID;
    player.DoubleClick("Fresh packs");
    EXPECT_NE(WaitingFor(), constructed);
    player.Click("Leave");
    ChooseDeck(LegalDeck);
    EXPECT_EQ(WaitingFor(), constructed);
}

TEST_F(IntoAGame, AChallengeSeatsBothPlayersAtOneTable)
{
    Guest guest(player, "Mara");
    guest.Send(Packet(PacketChangeRoom).U16(101).At(16));
    player.RightClick("Mara");
    player.Click("Challenge");
    EXPECT_TRUE(player.Shows("Challenging Mara"));
    ChooseInMenu(player, "Constructed", "Sealed");
    player.Click("OK");
    EXPECT_FALSE(IsOpen<GameChallengeWindow>());

    const uint32_t game = NumberAt(guest.Got(PacketChallenge).at(0), 20);
    player.Wait(5s); // no resident takes her seat
    guest.Send(JoinGamePacket({game, GameTypeSealed, JoinAnswersQuestion}, {}));
    EXPECT_TRUE(player.Shows("Mara", player.The<AvatarRoom>()));
    guest.Send(Packet(PacketChat).U32(game).U32(CHAT_GAME_TABLE).U32(guest.ID).Text("Ready!"));
    EXPECT_TRUE(player.Shows("Ready!", player.The<GameStatusWindow>()));

    guest.Send(Packet(PacketCancelGame).U32(game).Text("The kettle calls"));
    EXPECT_FALSE(IsOpen<GameStatusWindow>());
    EXPECT_THAT(player.Boxes(), ElementsAre("The kettle calls"));
}

TEST_F(IntoAGame, WhoStillWaitsReadsThatTheHostHasLeft)
{
    Guest guest(player, "Mara");
    ChallengeFrom(guest, GameTypeSealed);
    player.Click("Accept");
    const uint32_t game = player.The<GameStatusWindow>()->GameID;
    guest.Send(Packet(PacketCancelGame).U32(game).Text(""));
    EXPECT_FALSE(IsOpen<GameStatusWindow>());
    EXPECT_THAT(player.Boxes(), ElementsAre("Mara has left, so this is called off."));
}

TEST_F(IntoAGame, TheChallengeQuestionComesBackUntilItIsAnswered)
{
    Guest guest(player, "Mara");
    ChallengeFrom(guest, GameTypeConstructed);
    EXPECT_TRUE(player.Shows("Mara challenges you to a Constructed (Open Harbour) Match."));
    player.Click("Accept");
    EXPECT_FALSE(IsOpen<GUISimpleDialogBox>());
    player.Click(player.The<DeckSelectionWindow>()->DragBar->CloseGadget);
    player.Click("Accept");
    ChooseDeck("nowhere");
    player.Click("Yes");
    EXPECT_FALSE(IsOpen<DeckSelectionWindow>());

    player.Fill(player.The<GUISimpleDialogBox>()->Input, "Not today");
    player.Click("Reject");
    EXPECT_THAT(player.Boxes(), IsEmpty());
    EXPECT_EQ(ByteReader(guest.Got(PacketCancelGame).at(0)).At(16).Text(), "Not today");

    for (const uint32_t type : {GameTypeConstructed, GameTypeSealed}) {
        ChallengeFrom(guest, type);
        player.Click("Accept");
        if (type == GameTypeConstructed)
            ChooseDeck(LegalDeck);
        EXPECT_THAT(player.Boxes(), IsEmpty());
        EXPECT_EQ(player.ServerGot(PacketJoinGame).back()[56], JoinAnswersQuestion);
        player.Click("Leave");
    }
}

TEST_F(IntoAGame, AResumedGameIsJoinedOrRefused)
{
    const auto ask = [&](uint32_t type, const char* answer) {
        player.ServerSends(Packet(PacketResumeQuestion).U32(type).At(20).U32(800).Text("Mara"));
        EXPECT_TRUE(player.Shows("Mara asks if you want to resume your Constructed game now."));
        player.Click(answer);
    };
    ask(GameTypeConstructed, "No");
    PresetFileAnswer = "";
    ask(GameTypeConstructed, "Yes");
    EXPECT_EQ(player.ServerGot(PacketCancelGame).size(), 2u);
    ask(GameTypeConstructed | int(GameTypeJoinsWithoutDeck), "Yes");
    EXPECT_EQ(player.ServerGot(PacketJoinGame).at(0).size(), 60u);
}

TEST_F(IntoAGame, TheSessionGoesOnWhileADeckIsChosen)
{
    ASSERT_TRUE(SaveFile("decks/Mine.dec", ReadRequiredFile(LegalDeck)));
    for (const bool joins : {true, false}) {
        const size_t joined = player.ServerGot(PacketJoinGame).size();
        player.ServerSends(
            Packet(PacketResumeQuestion).U32(GameTypeConstructed).At(20).U32(800).Text("Mara"));
        player.Click("Yes");
        player.Wait(70s); // a silent line would be lost after sixty
        player.ServerSends(TestTable().Status());
        EXPECT_TRUE(player.Shows("Press Start to Begin"));
        EXPECT_EQ(player.ServerGot(PacketJoinGame).size(), joined);
        EXPECT_THAT(player.ServerGot(PacketCancelGame), IsEmpty());
        joins ? player.DoubleClick("Mine.dec") : player.PressKey(GUIKeyEscape);
    }
    EXPECT_EQ(player.ServerGot(PacketJoinGame).size(), 1u);
    EXPECT_EQ(player.ServerGot(PacketCancelGame).size(), 1u);
}

TEST_F(IntoAGame, AnotherPlayerSeesTheSeatsSwapped)
{
    player.Click("New Game");
    ChooseInMenu(player, "Constructed", "Sealed");
    ChooseInMenu(player, "Two players", "Four players");
    player.Click("OK");
    Guest guest(player, "Mara");
    guest.Send(JoinGamePacket({WaitingFor(), GameTypeSealed}, {}));
    player.UntilShown("Press Start to Begin");

    const AvatarRoom* const table = player.The<AvatarRoom>();
    player.Drag(OnSeat(table, 1), OnSeat(table, 0));
    const GameTableStatus status = ReadGameTableStatus(guest.Got(PacketGameTableStatus).back());
    EXPECT_EQ(status.Players.at(0).Name, "Mara");
    EXPECT_EQ(status.Players.at(1).Name, "tester");
}

TEST(TestPlayer, ChallengesItsPartnerOnceAndConcedes)
{
    Player player(
        {.Client = {"-U", "tester", "-P", "secret", "-R", "1", "-N", "0", "-A", "Saffi"}});
    player.Until([&] { return !player.ServerGot(PacketReplayGame).empty(); });
    EXPECT_EQ(Session.MyRoomID, 110);
    EXPECT_EQ(player.ServerGot(PacketConcedeGame).size(), 1u);
    EXPECT_EQ(NumberAt(player.ServerGot(PacketReplayGame)[0], 12), uint32_t(-1));

    Guest newcomer(player, "guest"); // the room's users are listed anew when he comes
    newcomer.Send(Packet(PacketChangeRoom).U16(110).At(16));
    const std::vector<Bytes> requests = player.ServerGot(PacketCreateGame);
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(NumberAt(requests[0], 12), uint32_t(GameTypeSealed));
    EXPECT_EQ(NumberAt(requests[0], 20), uint32_t(MatchFormatMatch));
    EXPECT_EQ(NumberAt(requests[0], 60), 907u);
}

TEST(TestPlayer, AcceptsAChallengeButLeavesATableOfItsOwn)
{
    Player player({.Client = {"-U", "tester", "-P", "secret", "-R", "1", "-N", "0"}});
    player.Until([] { return Session.IsLoggedIn; });
    constexpr uint32_t others_game = 800, own_game = 816;
    player.ServerSends(Packet(PacketChallenge)
                           .U32(GameTypeSealed)
                           .U32(0)
                           .U32(others_game)
                           .At(28)
                           .Text("Mara", 31));
    EXPECT_EQ(NumberAt(player.ServerGot(PacketJoinGame).at(0), 12), others_game);

    ByteWriter table = Packet(PacketGameTableStatus).U32(own_game).U32(Session.MyUserID);
    table.U32(GameTypeSealed).U16(2).U8(PlayFormatTwoPlayers).At(29);
    player.ServerSends(table.Text("tester").U8(0).U16(1).Text("Mara").U8(1).U16(2));
    EXPECT_THAT(player.ServerGot(PacketStartGame), IsEmpty());
    EXPECT_EQ(NumberAt(player.ServerGot(PacketCancelGame).at(0), 12), own_game);
}

TEST(TestPlayer, FindsTheResidentsInItsRoom)
{
    Player player({.Client = {"-U", "tester", "-P", "secret", "-R", "1", "-N", "0"}});
    player.Until([] { return Session.MyRoomID == 110; });
    for (const practice::Resident& resident : practice::Residents)
        EXPECT_EQ(player.Shows(resident.Name), resident.IsPresent) << resident.Name;
}

TEST(TestPlayer, StaysOutWhenItsSessionHasEnded)
{
    Player player({.Client = {"-U", "tester", "-P", "secret", "-R", "1", "-N", "0"}});
    player.Until([] { return Session.IsLoggedIn; });
    player.StartServer(); // which doesn't know the session
    player.Until([] { return !Session.IsLoggedIn; });
    player.Wait(60s);
    EXPECT_THAT(player.ServerGot(PacketLogIn), IsEmpty());
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("You have lost your connection")));
}

} // namespace
