#include "card_views/card_popup.h"
#include "client/decks/deck_helpers.h"
#include "client/draft/draft_motion.h"
#include "client/draft/draft_people.h"
#include "client/draft/order_panel.h"
#include "client/draft/test_draft.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/games/avatar_room.h"
#include "client/guest.h"
#include "client/lobby/lobby_steps.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/test_server.h"
#include "gfx/gfx_device.h"
#include "gfx/true_color_bitmap.h"
#include "gui/animation.h"
#include "gui/buttons.h"
#include "gui/redraw.h"
#include "practice/server/serve_drafts.h"
#include "session/game_types.h"
#include "session/login_session.h"

#include <gmock/gmock.h>

#include <random>

namespace {

using namespace std::chrono_literals;
using namespace practice;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

struct Drafter : Player {
    explicit Drafter(const Lines& server = {}) : Player({.Server = server}) { SignIn(); }

    DraftServer& Table() { return *TheServer().Get<Drafts>().Tables.back(); }
    const DraftState& State() { return TheDraft().State(); }

    // What the last packet of a type has behind its header.
    std::vector<uint32_t> LastSent(PacketKind type)
    {
        const Bytes packet = ServerGot(type).at(ServerGot(type).size() - 1);
        std::vector<uint32_t> numbers;
        for (ByteReader reader = ByteReader(packet).At(12); reader.Left() > 0 && reader.Ok();)
            numbers.push_back(reader.U32());
        return numbers;
    }
};

bool PixelIs(int x, int y, const Colour& colour)
{
    const auto screen = CurGfxDevice->ScreenCapture();
    const uint8_t* const pixel = &screen->RGBData.at(3 * (y * screen->Width + x));
    return pixel[0] == colour.Red && pixel[1] == colour.Green && pixel[2] == colour.Blue;
}

bool HasFrame(const GUIObject* window, const Colour& colour)
{
    return PixelIs(window->AbsoluteX() + window->Width + 1, window->AbsoluteY() + 5, colour);
}

ByteWriter OpenTable(int taken, bool my_turn = false)
{
    RochesterTablePacket table = {{.Cards = SomeDraftCards()}, my_turn ? 0 : 2, 3, 1, my_turn};
    std::fill_n(table.Pack.Cards.begin(), taken, DraftCard());
    return WriteRochesterTable(table);
}

TEST(DraftRoom, ThreeBoostersGoRoundAndBecomeADeck)
{
    Drafter player({"--draft", "3"});
    EXPECT_TRUE(player.Shows("Starting Pack Number 1 (Gilded Tide)"));
    const DraftOrderWindow* const panel = player.The<DraftOrderWindow>();
    EXPECT_EQ(panel->SecondPack->CardID(), 9001);
    EXPECT_EQ(panel->ThirdPack->CardID(), 9002);
    player.Click("Picks");
    EXPECT_THAT(player.All<CardPopupWindow>(), IsEmpty());

    std::vector<int> picked;
    for (int pick = 0; pick < 45; ++pick) {
        AwaitPick(player);
        ASSERT_THAT(player.State().Offer, SizeIs(15 - pick % 15));
        EXPECT_EQ(player.State().Status->PassesUp, pick / 15 != 1);
        EXPECT_EQ(!panel->SecondPack->IsHidden() + !panel->ThirdPack->IsHidden(), 2 - pick / 15);
        picked.push_back(player.State().Offer.back().CardID);
        player.Click(CardOnOffer(player, 14 - pick % 15));
    }
    EXPECT_EQ(player.Table().Picks, picked);
    player.DoubleClick(panel->Stack);
    EXPECT_EQ(player.The<CardPopupWindow>()->NCards(), 45);

    player.Until([] { return DraftWindows.empty() && !MainWindow->DraftEditors.empty(); });
    GameEditorWindow& editor = *player.The<GameEditorWindow>();
    Panel& sideboard = *editor.Own->Sideboard;
    EXPECT_THAT(CardIDsOf(editor.Own->Deck.Sideboard), testing::UnorderedElementsAreArray(picked));
    for (int i = 0; i < 40; ++i)
        editor.MoveOneCopy(sideboard, sideboard.List.Entries.front(), *editor.Own->Main);
    player.Click("Submit");
    player.Wait(5s);
    EXPECT_THAT(MainWindow->DraftEditors, IsEmpty()) << "the server has taken the deck";
    EXPECT_THAT(DraftWindows, IsEmpty());
}

TEST(DraftRoom, IsReachedThroughTheEventsRoom)
{
    Drafter player;
    ClickInRoom(player, "Drafts");
    player.Click(player.The<GUIToggleButton>(player.The<RoomDisplayWindow>()));
    for (const auto& [title, seats] : {std::pair("Draft night", 8), {"Cards up", 4}}) {
        player.DoubleClick(title);
        ASSERT_THAT(player.All<AvatarRoom>(), SizeIs(1));
        player.Until([] { return !DraftWindows.empty(); });
        EXPECT_EQ(player.State().NSeats, seats);
        EXPECT_EQ(player.State().Rochester, seats == 4);
        player.Table().Close();
        player.Settle();
        EXPECT_THAT(player.All<AvatarRoom>(), IsEmpty());
    }
}

TEST(DraftRoom, WhoWritesIsReadByAllAtTheTable)
{
    Drafter player;
    const Guest mara(player, "Mara");
    const uint32_t event = player.TheServer().NewTournamentID();
    const auto sit_down = [&](uint32_t user_id) {
        return player.TheServer().Get<Drafts>().Start(
            *player.TheServer().FindUser(user_id), event, GameTypeBoosterDraft,
            {Session.MyUserID, mara.ID});
    };
    DraftServer* const hers = sit_down(mara.ID);
    sit_down(Session.MyUserID);
    AwaitPick(player);
    hers->Line->Received(Packet(PacketChat).At(24).Text("Any goats?").Written());
    player.Settle();
    EXPECT_TRUE(player.Shows("Mara: Any goats?"));
}

TEST(DraftRoom, TheBusyMoveAndTheCardUnderThePointerShowsLarge)
{
    Drafter player;
    TestDraft draft(player, GameTypeBoosterDraft, 5);
    draft.Send(WriteDraftPack({.Token = 9, .Cards = SomeDraftCards()}));
    EXPECT_FALSE(SomethingMoves());

    const auto* const people = player.The<DraftRoomWindow>();
    draft.Send(WriteDraftTableStatus({.Busy = {false, true}}));
    player.Wait(1s);
    EXPECT_EQ(people->FrameOf(0), 0);
    EXPECT_EQ(people->FrameOf(1), 1);
    draft.Send(WriteDraftTableStatus({}));
    EXPECT_EQ(people->FrameOf(1), 0);
    EXPECT_FALSE(SomethingMoves());

    const auto* const large = player.Near<DraftCardWindow>({&TheDraft(), 100, 140});
    player.PointAt(CardOnOffer(player, 2));
    EXPECT_EQ(large->CardID(), SomeDraftCards()[2].CardID);
    player.Click(CardOnOffer(player, 2));
    EXPECT_THAT(player.LastSent(PacketDraftPick), ElementsAre(3, 9));
    EXPECT_EQ(large->CardID(), 0);
}

TEST(DraftRoom, ANewPackTakesNoClickInItsFirstSecond)
{
    Drafter player({"--draft", "3"});
    for (const size_t picks : {0, 1}) {
        player.Click(CardOnOffer(player, 0));
        EXPECT_THAT(player.ServerGot(PacketDraftPick), SizeIs(picks));
        player.Wait(1s);
    }
}

TEST(DraftRoom, WhenTimeIsUpTheServerTakesTheReserve)
{
    Drafter player({"--draft", "3"});
    AwaitPick(player);
    const DraftCard reserve = player.State().Offer[4];
    player.Click(CardOnOffer(player, 4), platform::CtrlHeld);
    EXPECT_THAT(player.LastSent(PacketDraftReservePick), ElementsAre(reserve.Serial));
    EXPECT_TRUE(HasFrame(CardOnOffer(player, 4), DraftGreen));

    player.OpenTab(MainWindow->Room);
    player.Until([&] { return player.State().Blink; }, 86s);
    EXPECT_THAT(player.ServerGot(PacketKeepAlive), SizeIs(7));
    player.OpenTab(&TheDraft());
    EXPECT_TRUE(HasFrame(player.The<CardSelectionWindow>(), DraftRed));
    player.Until([&] { return !player.State().Picks.empty(); }, 6s);
    EXPECT_THAT(player.State().Picks, ElementsAre(reserve.CardID));
}

TEST(DraftRoom, NoCardIsTakenForOneWhoHasVanished)
{
    Drafter player({"--draft", "3"});
    AwaitPick(player);
    player.Wait(80s);
    for (int i = 0; i < 4; ++i) { // while his client says nothing
        platform::AdvanceClocks(30s);
        player.TheServer().Serve(0ns);
    }
    player.Wait(1s);
    EXPECT_THAT(player.State().Picks, IsEmpty());
    EXPECT_THAT(player.State().Offer, SizeIs(15));
    EXPECT_GT(player.State().TimeLeft, 60 * 64) << "he doesn't see that he has time again";
}

TEST(DraftRoom, RochesterBeginsWithTheCoin)
{
    Drafter player({"--draft", "35"});
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("choose heads")));
    player.Click("No");
    EXPECT_THAT(player.LastSent(PacketCoinFlipCall), ElementsAre(0));
    EXPECT_THAT(player.All<CoinTossWindow>(), SizeIs(1));
    player.UntilShown("pick first?");
    EXPECT_THAT(player.All<CoinTossWindow>(), IsEmpty());
    player.Click("Yes");
    EXPECT_THAT(player.LastSent(PacketPickFirstAnswer), ElementsAre(1));
    EXPECT_TRUE(HasFrame(player.The<CardSelectionWindow>(), DraftGreen));
}

TEST(DraftRoom, ReservesAndHoldHaveTheirColours)
{
    Drafter player;
    TestDraft draft(player, GameTypeRochesterDraft, 4);
    draft.Send(OpenTable(1));
    player.Wait(1s); // in which a new pack takes no click
    const auto* const area = player.The<CardSelectionWindow>();
    for (int place = 5; const Colour& colour : {DraftGreen, DraftGold, DraftRed}) {
        player.Click(CardOnOffer(player, place));
        EXPECT_TRUE(HasFrame(CardOnOffer(player, place++), colour));
    }
    draft.Send(Packet(PacketDraftHold));
    EXPECT_TRUE(HasFrame(area, DraftGold));
    draft.Send(Packet(PacketDraftRelease));
    EXPECT_FALSE(HasFrame(area, DraftGold));

    player.Click({area, 15, 15}); // where a card has been taken
    EXPECT_THAT(player.State().Reserves, IsEmpty());
    player.Click(CardOnOffer(player, 6));
    draft.Send(OpenTable(1, true));
    EXPECT_THAT(player.LastSent(PacketDraftPick), ElementsAre(7, 0));
}

TEST(DraftRoom, PacketsWaitForAFlightThatIsSeen)
{
    Drafter player;
    TestDraft draft(player, GameTypeRochesterDraft, 4);
    for (int taken = 0; taken < 4; ++taken)
        draft.Send(OpenTable(taken));
    const auto cards_left = [&] {
        return std::ranges::count_if(player.State().Offer, &DraftCard::IsThere);
    };
    const GUIObject* const flying = player.The<FlyingCardWindow>();
    const GUIObject& seat = *player.The<RochesterFaceAndPickWindow>()->Children().at(1);
    player.Wait(475ms);
    EXPECT_EQ(cards_left(), 14);
    EXPECT_NEAR(flying->AbsoluteX(), seat.AbsoluteX(), 30);
    EXPECT_NEAR(flying->AbsoluteY(), seat.AbsoluteY(), 30);

    // What is painted over elsewhere stays so.
    const int x = seat.AbsoluteX() - 100, y = seat.AbsoluteY() + 300;
    player.Wait(100ms);
    EXPECT_EQ(cards_left(), 13);
    CurGfxDevice->ClearRegion(1, 2, 3, x, y, x, y);
    player.Wait(100ms);
    EXPECT_TRUE(PixelIs(x, y, {1, 2, 3}));

    player.OpenTab(MainWindow->Room);
    draft.Send(Packet(PacketCoinFlipResult).U32(1));
    draft.Send(OpenTable(4));
    EXPECT_EQ(cards_left(), 11);
    EXPECT_TRUE(TheDraft().IsHidden());
    draft.Send(OpenTable(5, true));
    EXPECT_FALSE(TheDraft().IsHidden());

    draft.Send(OpenTable(6));
    ASSERT_THAT(player.All<FlyingCardWindow>(), SizeIs(1));
    Session.LogOut();
    player.Wait(1s);
    EXPECT_THAT(DraftWindows, IsEmpty());
}

TEST(DraftRoom, ComesBackAfterItsLineIsCutButNotAtOnce)
{
    Drafter player({"--draft", "3"});
    player.Click(CardOnOffer(player, 3));
    AwaitPick(player);
    const DraftState before = player.State();
    player.Table().Line->Cut();
    player.Wait(2s);
    EXPECT_THAT(DraftWindows, IsEmpty());
    AwaitPick(player);
    EXPECT_EQ(player.State().Offer, before.Offer);
    EXPECT_EQ(player.State().Picks, before.Picks);
    player.Type("Back\n");
    EXPECT_TRUE(player.Shows("tester: Back"));
}

TEST(DraftRoom, GoesOnWhenItsPlayerSignsInAgain)
{
    Drafter player({"--draft", "3"});
    AwaitPick(player);
    player.Click(CardOnOffer(player, 3));
    AwaitPick(player);
    const DraftState before = player.State();
    Session.LogOut();
    player.Settle();
    player.Wait(5min);

    player.SignIn();
    AwaitPick(player);
    EXPECT_THAT(DraftWindows, SizeIs(1));
    EXPECT_EQ(player.State().Offer, before.Offer);
    EXPECT_EQ(player.State().Picks, before.Picks);
    player.Click(CardOnOffer(player, 3));
    EXPECT_THAT(player.Table().Picks, SizeIs(2));
}

TEST(DraftRoom, AsksBeforeResigning)
{
    Drafter player({"--draft", "3"});
    player.Click("Resign");
    player.Click("No");
    EXPECT_THAT(player.ServerGot(PacketResign), IsEmpty());
    player.Click("Resign");
    player.Click("Yes");
    EXPECT_THAT(player.LastSent(PacketResign), ElementsAre(player.Table().Line->Handoff.GameID));
    player.Wait(5s);
    EXPECT_THAT(DraftWindows, IsEmpty());
    EXPECT_THAT(player.ServerGot(PacketJoinGameServer), SizeIs(1));
}

TEST(DraftRoom, IsEndedFromOutside)
{
    Drafter player;
    for (const PacketKind type : {PacketCancelGame, PacketCloseDraft}) {
        TestDraft draft(player, GameTypeRochesterDraft, 2);
        player.ServerSends(HandoffPacket(draft.Line->Handoff)); // opens no second room
        draft.Send(Packet(PacketCoinFlipQuestion));
        player.ServerSends(Packet(type).U32(draft.Line->Handoff.TournamentID));
        EXPECT_THAT(DraftWindows, IsEmpty());
        EXPECT_THAT(player.Boxes(), IsEmpty());
    }

    TestDraft draft(player, GameTypeBoosterDraft, 8);
    const uint32_t game_id = draft.Line->Handoff.GameID;
    player.ServerSends(Packet(PacketCancelGame).U32(game_id).Text("The hall is on fire."));
    draft.Line->Cut();
    player.Wait(1s);
    EXPECT_THAT(player.Boxes(), ElementsAre("The hall is on fire."));
    EXPECT_THAT(DraftWindows, SizeIs(1));
    player.Click("Yes");
    EXPECT_THAT(DraftWindows, IsEmpty());
    EXPECT_FALSE(HandoffPlayerAlreadyInList(game_id));
}

TEST(DraftRoom, TheTestPlayerDraftsByItself)
{
    Player player({
        .Server = {"--draft", "35", "--drafters", "2"},
        .Client = {"-U", "tester", "-P", "secret", "-T", "1", "-R", "8", "-N", "0"},
    });
    player.Until([] { return !DraftWindows.empty(); });
    const auto table = player.TheServer().Get<Drafts>().Tables.at(0);
    player.Until([&] { return table->Picks.size() == 45; }, 240s);
    EXPECT_EQ(TheDraft().State().Picks, table->Picks);
    EXPECT_THAT(player.ServerGot(PacketDraftPick), SizeIs(45));
    player.Until([&] { return !player.ServerGot(PacketSubmitDeck).empty(); });
    EXPECT_THAT(player.ServerGot(PacketSubmitDeck), ElementsAre(SizeIs(20 + 8 * 40)));
    EXPECT_THAT(DraftWindows, IsEmpty());
}

TEST(DraftRoom, NoPacketHarmsIt)
{
    constexpr PacketKind types[] = {
        PacketDraftPack,       PacketDraftTableStatus,
        PacketDraftPickedCard, PacketDraftPickResult,
        PacketRochesterTable,  PacketDraftHold,
        PacketDraftRelease,    PacketDraftPicksList,
        PacketDraftStartPack,  PacketCoinFlipResult,
        PacketCancelGame,      PacketChannelUsers,
        PacketChatSound,       PacketChat,
    };
    Drafter player;
    std::mt19937 random(1);
    const std::vector<DraftCard> cards = SomeDraftCards();
    for (const auto& [type, seats] : {std::pair(3, 0), {35, 1}, {35, 200}}) {
        TestDraft draft(player, type, seats);
        for (const PacketKind kind : types) {
            for (size_t size = 12; size <= 212; ++size) {
                ByteWriter packet = Packet(kind);
                while (packet.Written().size() < size) {
                    const uint32_t small_bytes = random() & 0x0F0F0F0F;
                    const uint32_t choice[] = {
                        uint32_t(random()), small_bytes, uint32_t(cards[random() % 15].CardID)};
                    packet.U32(kind == PacketCancelGame ? 0 : choice[random() % 3]);
                }
                const KeepDestroyed keep;
                TheDraft().HandlePacketFromGameServer(ByteView(packet.Written()).first(size));
                if (size % 50 == 12)
                    GUIRedrawWindows();
            }
        }
        player.Resize(800, 300);
        player.Wait(3s);
        player.Resize(800, 580);
        draft.Send(Packet(PacketDraftClose));
        EXPECT_THAT(DraftWindows, IsEmpty());
    }
}

} // namespace
