#include "base/files.h"
#include "build_folders.h"
#include "card_views/chess_clock.h"
#include "client/chat/chat_panel.h"
#include "client/child_process.h"
#include "client/duel/card_preview.h"
#include "client/duel/prompt_bar.h"
#include "client/duel/test_duel.h"
#include "client/duel/zone_frames.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/test_server.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gfx/true_color_bitmap.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/number_gadget.h"
#include "gui/redraw.h"
#include "gui/string_gadget.h"
#include "gui/tab_list.h"
#include "gui/text_box.h"
#include "platform/os_events.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_duels.h"
#include "preferences/backgrounds.h"
#include "preferences/preferences.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using practice::Forest;
using practice::GoatOfCivicPride;
using practice::StatePackets;
using practice::StateWriter;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// A land in play that can be tapped, a creature with an aura, and a card in the graveyard.
StateWriter SmallTable(int life = 20)
{
    StateWriter state = PlainState(life, Asking(PromptOkay));
    state.AddThing(WithAction(SentThing(8, Forest, ZONE_IN_PLAY, 0), {{ATTR_ACTION_TAPS, 1}}));
    state.AddThing(SentThing(9, GoatOfCivicPride, ZONE_IN_PLAY, 1, {{ATTR_OWNER, 0}}));
    state.AddThing(SentThing(10, practice::SealOfApproval, ZONE_IN_PLAY, 1, {{ATTR_LINKED_TO, 9}}));
    return state.AddThing(SentThing(11, practice::Mountain, ZONE_GRAVEYARD, 0));
}

StateWriter WithHoldingAnimation(StateWriter state)
{
    return state.Add(SeatAnimation{
        .ID = 1,
        .Texture = "icons/status09.tga",
        .LastFrame = 4,
        .TicksPerFrame = 16,
        .AnimFlags = SeatAnimation::Holds,
    });
}

ByteWriter GameOver(uint32_t game_id)
{
    return Packet(PacketGameOver).U32(game_id).At(21).U8(0).U8(2);
}

struct DuelTest : testing::Test {
    explicit DuelTest(PlayerOptions options = {}) : player(options) { player.SignIn(); }

    Player player;
};

TEST(ToyDuelTest, APlayerWinsByClicking)
{
    Player player({.Server = {"--duel", "play"}});
    player.SignIn();
    player.Click("No");
    LetCardsLand(player);
    EXPECT_THAT(CardsIn(ZoneKind::Hand), SizeIs(10));
    ByteWriter preferences = Packet(PacketGamePreferences).Text(GlobalPrefs.BackgroundName, 16);
    preferences.U32(GlobalPrefs.MyTurnStops).U32(GlobalPrefs.OthersTurnStops);
    preferences.U32(GlobalPrefs.AutoYields);
    EXPECT_THAT(Got(player, PacketGamePreferences), ElementsAre(NumbersOf(preferences.Written())));

    player.Fill(TheDuel().ChatBox().InputLine, "Hello\n");
    player.RightClick(TheDuel().ChatBox().InputLine);
    player.Click("Good game!");
    EXPECT_THAT(
        player.LinesOf(TheDuel().ChatBox().ChatText),
        ElementsAre("tester: Hello", "tester: Good game!"));

    PlayUntil(player, [&] { return !player.Boxes().empty(); });
    EXPECT_THAT(player.Boxes(), ElementsAre("tester is the winner! The game ended on turn 7."));
    EXPECT_TRUE(player.Shows("Game Results"));
    const size_t tabs = MainWindow->Tabs->SubWindows().size();
    player.Click("OK");
    EXPECT_THAT(PlayWindows, IsEmpty());
    EXPECT_THAT(MainWindow->Tabs->SubWindows(), SizeIs(tabs - 1));
}

TEST(ToyDuelTest, TheLobbyHasAGameToWatchAndOneToReplay)
{
    Player player({.Server = {"--step", "500"}});
    player.SignIn();
    player.Click(Spot("Games").In(MainWindow->Room->Display));
    player.Click(player.The<GUIToggleButton>(MainWindow->Room->Display)); // the list
    player.Click("An old rivalry");
    player.Click("Watch");
    EXPECT_TRUE(TheDuel().Seats().Watching);
    player.UntilShown("Maribel casts");

    player.OpenTab(MainWindow->Room);
    player.Click("Your last game");
    player.Click("Replay");
    EXPECT_TRUE(TheDuel().Seats().Replaying);
    EXPECT_THAT(CardsIn(ZoneKind::Hand), SizeIs(7));
}

TEST(ToyDuelTest, EveryGameEnds)
{
    Player player;
    for (size_t seats = 2; seats <= MostSeats; ++seats) {
        practice::ToyGame game(Lines(seats, "Somebody"), practice::ToyGame::Player::Watches);
        int states = 0;
        while (!game.Winner() && ++states < 10'000)
            game.Advance();
        ASSERT_TRUE(game.Winner()) << seats;
        EXPECT_GT(game.Seats.at(*game.Winner()).Life, 0);
    }
}

TEST(ToyDuelTest, TheTestPlayerGoesThroughReplayAfterReplay)
{
    Player player(
        {.Server = {"--life", "1"}, .Client = {"-U", "tester", "-P", "secret", "-R", "2"}});
    player.Until([&] { return player.ServerGot(PacketReplayGame).size() > 3; });
    EXPECT_GT(player.ServerGot(PacketYield).size(), 30u);
    EXPECT_LE(PlayWindows.size(), 1u);
    EXPECT_THAT(player.Boxes(), IsEmpty());
}

TEST(ToyDuelTest, TheTableComesBackWhenItsLineIsCut)
{
    Player player({.Server = {"--duel", "play"}});
    player.SignIn();
    player.Click("No");
    LetCardsLand(player);
    player.Click(CardToClick(practice::Mountain, ZoneKind::Hand));
    practice::GameServer& game = *player.TheServer().Get<practice::Duels>().Games.at(0);
    game.Line->Cut();
    player.Wait(500ms);
    EXPECT_THAT(PlayWindows, IsEmpty()) << "it doesn't flood a server that hangs up";
    player.Wait(3s);
    EXPECT_THAT(CardsIn(ZoneKind::InPlay), SizeIs(4));
    player.Click(CardToClick(GoatOfCivicPride, ZoneKind::Hand));
    LetCardsLand(player);
    EXPECT_THAT(CardsIn(ZoneKind::InPlay), SizeIs(5));

    player.ServerSends(practice::HandoffPacket(game.Line->Handoff));
    EXPECT_THAT(player.ClientLog(), HasSubstr("Already Recieved Handoff Packet for game"));
    EXPECT_THAT(PlayWindows, SizeIs(1));
}

TEST_F(DuelTest, AnAnimationHoldsPacketsBackEvenTheLastOnesOfAClosedLine)
{
    TestDuel duel(player);
    duel.WaitsForFlights = false;
    duel.Send(WithHoldingAnimation(SmallTable()));
    duel.Send(practice::ChatPacket({CHAT_DUEL, duel.Line->Handoff.GameID}, 901, "Sorry"));
    duel.Send(GameOver(duel.Line->Handoff.GameID));
    duel.Line->Cut();
    player.Wait(900ms);
    EXPECT_FALSE(player.Shows("Well?"));
    EXPECT_FALSE(player.Shows("Sorry"));
    player.Wait(200ms);
    EXPECT_TRUE(player.Shows("Well?"));
    EXPECT_TRUE(player.Shows("Sorry"));
    EXPECT_THAT(player.Boxes(), ElementsAre("Seat1 is the winner! The game ended on turn 3."));
    player.Wait(10s);
    EXPECT_THAT(player.ServerGot(PacketJoinGameServer), SizeIs(1));
}

TEST_F(DuelTest, AHiddenTableGoesOn)
{
    TestDuel watched(player, 2, GameServerHandoffPacket::Watch), duel(player);
    StateWriter state = PlainState(20);
    state.Clocks.RunningSeat = 0;
    duel.Send(state);
    player.OpenTab(PlayWindows.front());

    // Sounds keep the line flowing, and a hidden animation never ends by itself.
    duel.Send(WithHoldingAnimation(PlainState(20)));
    duel.Send(PlainState(18));
    for (int second = 0; second < 5; ++second) {
        EXPECT_EQ(PanelOf(0)->ShownLife(), 20);
        duel.Send(Packet(PacketGameSound).U32(0).U32(5).Text("sounds/click.wav"));
        player.Wait(1s);
    }
    player.Wait(57s);
    EXPECT_EQ(PanelOf(0)->ShownLife(), 18);
    EXPECT_THAT(player.ServerGot(PacketKeepAlive), SizeIs(5));
    EXPECT_THAT(player.ServerGot(PacketClockReport), SizeIs(1));

    // A question brings it back.
    duel.Send(SmallTable());
    EXPECT_TRUE(player.Shows("Well?"));
    EXPECT_TRUE(CardOfThing(8));
}

TEST_F(DuelTest, LifeWalksPointByPointAndThenAllRests)
{
    TestDuel duel(player);
    duel.Send(PlainState(20));
    std::vector<int> shown = {*PanelOf(1)->ShownLife()};
    for (const int life : {17, 19}) {
        duel.Send(PlainState(life));
        for (int look = 0; look < 10; ++look) {
            player.Wait(250ms);
            if (PanelOf(1)->ShownLife() != shown.back())
                shown.push_back(*PanelOf(1)->ShownLife());
        }
    }
    EXPECT_THAT(shown, ElementsAre(20, 19, 18, 17, 18, 19));
    player.WaitUntilNothingMoves();
    EXPECT_TRUE(FindTexture("damage/02nut.tga"));
    EXPECT_TRUE(FindTexture("damage/life0003.tga"));
}

TEST_F(DuelTest, PicturesThatThePlayerLacksAreLeftOut)
{
    std::filesystem::create_directory("icons"); // with a face that has no wounds yet
    for (const std::string mood : {"0", "1", "2", "3", "4"})
        std::filesystem::copy(
            WorldFolder + "/default/icons/avat020" + mood + ".png",
            "icons/avat090" + mood + ".png");
    TestDuel duel(player);
    PanelOf(1)->SetAvatar(9);
    duel.Send(PlainState(20));
    for (const char* picture : {"playarea/nosuch.tga", "playarea/muchtoolong.tga"})
        duel.Send(PlainState(17).Add(SeatAnimation{
            .ID = 1,
            .Texture = picture,
            .LastFrame = 4,
            .TicksPerFrame = 16,
            .AnimFlags = SeatAnimation::Holds,
        }));
    // Beside the name and the number the face stays as it is.
    const Area face = PanelOf(1)->FaceOnScreen();
    const auto colour = [&] {
        const auto screen = CurGfxDevice->ScreenCapture();
        const int pixel = (face.Y + face.Height / 2) * screen->Width + face.X + face.Width / 4;
        const auto start = screen->RGBData.begin() + 3 * pixel;
        return Bytes(start, start + 3);
    };
    const Bytes unhurt = colour();
    for (int look = 0; look < 20; ++look) {
        player.Wait(50ms);
        EXPECT_EQ(colour(), unhurt);
    }
    EXPECT_TRUE(FindTexture("damage/09nut.tga"));
    player.WaitUntilNothingMoves();
    EXPECT_EQ(PanelOf(1)->ShownLife(), 17);
}

TEST_F(DuelTest, AClickTakesACardsOneActionOnce)
{
    TestDuel duel(player);
    duel.Send(SmallTable());
    player.Click(CardOfThing(9));
    player.Drag(CardOfThing(8), PanelOf(1));
    EXPECT_THAT(Got(player, PacketCardAction), IsEmpty());

    player.Click(CardOfThing(8));
    EXPECT_TRUE(CardOfThing(8)->LiesSideways()) << "before the server says so";
    player.Click("OK");
    EXPECT_THAT(Got(player, PacketPromptAnswer), IsEmpty());

    // A state that comes between press and release doesn't lose the click.
    duel.Send(SmallTable());
    player.Press(CardOfThing(8));
    duel.Send(SmallTable());
    player.Release(platform::CtrlHeld);
    EXPECT_THAT(
        Got(player, PacketCardAction),
        ElementsAre(Numbers{8, ATTR_ACTION, 0x010000}, Numbers{8, ATTR_ACTION, 0}));
}

TEST_F(DuelTest, AReplayTakesNoAnswersUntilItHasCaughtUp)
{
    TestDuel duel(player, 2, GameServerHandoffPacket::Recorded);
    const UserListRecord users = {.Users = {{"One", 901}, {"Two", 902}}};
    duel.Send(practice::ChannelUsersPacket({CHAT_DUEL, duel.Line->Handoff.GameID}, users));
    EXPECT_THAT(player.LinesOf(TheDuel().ChatBox().UserList), ElementsAre("tester"));
    StateWriter state = SmallTable();
    state.Waits = true;
    duel.Send(state);
    EXPECT_TRUE(player.Shows("Well?"));
    EXPECT_FALSE(player.Shows("OK"));
    player.Click(CardOfThing(8));
    EXPECT_THAT(Got(player, PacketCardAction), IsEmpty());

    duel.Send(SmallTable());
    player.Click(CardOfThing(8));
    EXPECT_THAT(Got(player, PacketCardAction), SizeIs(1));
}

TEST_F(DuelTest, ADoubleClickPressesNoOtherButton)
{
    TestDuel duel(player);
    const auto click_twice = [&](const char* button, uint32_t flag) {
        const size_t before = Got(player, PacketPromptAnswer).size();
        duel.Send(PlainState(20, Asking(flag)));
        player.Click(button);
        duel.Send(PlainState(20, Asking(PromptOkay | PromptHotKey))); // its OK takes that place
        platform::PostEvent(
            platform::MousePressed{CurMouseX, CurMouseY, platform::MouseButton::Left, true, 0});
        player.Release();
        return Got(player, PacketPromptAnswer).size() - before;
    };
    EXPECT_EQ(click_twice("OK", PromptOkay), 2u);
    EXPECT_EQ(click_twice("Cancel", PromptCancel), 1u);
}

TEST_F(DuelTest, ButtonsAndPanelsAnswer)
{
    player.Resize(1280, 800);
    TestDuel duel(player);
    constexpr int mana_x = 55, white_y = 20, green_y = 110;
    const uint32_t green = ManaBit(3),
                   all_buttons = PromptOkay | PromptCancel | PromptYes | PromptNo;
    const struct {
        uint32_t Flags;
        std::function<void()> Do;
        std::vector<Numbers> Sent;
    } cases[] = {
        {all_buttons, [&] { player.Click("OK"); }, {{1, 0}}},
        {all_buttons, [&] { player.Click("Cancel"); }, {{2, 0}}},
        {all_buttons, [&] { player.Click("Yes"); }, {{4, 0}}},
        {all_buttons, [&] { player.Click("No"); }, {{8, 0}}},
        {PromptOkay,
         [&] {
             player.DoubleClick({PanelOf(1), 30, 40});
         },
         {{0x100000, 1}}},
        {green,
         [&] {
             player.Click({PanelOf(0), mana_x, green_y});
         },
         {{0x40, 0}}},
        {green,
         [&] {
             player.Click({PanelOf(0), mana_x, white_y});
         },
         {}},
        {green,
         [&] {
             player.RightClick({PanelOf(0), mana_x, white_y});
         },
         {{0x500, 0}}},
        {green,
         [&] {
             player.RightClick({PanelOf(1), mana_x, green_y});
         },
         {}},
    };
    for (const auto& [flags, act, sent] : cases) {
        player.TheServer().Arrivals.clear();
        duel.Send(PlainState(20, Asking(flags)));
        act();
        EXPECT_EQ(Got(player, PacketPromptAnswer), sent);
    }
}

TEST_F(DuelTest, ASmallBarHasRoomForItsNumberAndTheRestOfAQuestion)
{
    player.Resize(800, 580);
    TestDuel duel(player);
    std::string long_question = "How much";
    for (int word = 0; word < 60; ++word)
        long_question += " and how much more";
    for (const std::string& text : {std::string("How much?"), long_question}) {
        TurnStep step = Asking(PromptOkay | PromptCancel | PromptNumber, text);
        step.Maximum = 200;
        step.PromptFlags |= PromptStartAtMaximum;
        duel.Send(PlainState(20, step));
        const auto* const bar = player.The<PromptingWindow>();
        const auto* const number = player.The<GUINumberGadget>(bar);
        EXPECT_GE(number->X, 0);
        EXPECT_TRUE(player.Shows("200", bar));
        EXPECT_EQ(bar->HelpText(), text == long_question ? text : "");
    }
}

TEST_F(DuelTest, ThePreviewFollowsTheCardThatWasPointedAt)
{
    TestDuel duel(player);
    StateWriter state = SmallTable();
    duel.Send(state);
    player.PointAt(CardOfThing(9));
    EXPECT_THAT(CardOfThing(9)->HelpText(), HasSubstr("Owned by Seat0"));

    state = PlainState();
    state.AddThing(SentThing(8, Forest, ZONE_IN_PLAY, 0, {{ATTR_ATTACKING, 1}}));
    state.AddThing(
        SentThing(9, GoatOfCivicPride, ZONE_IN_PLAY, 1, {{ATTR_BLOCKS, 8}, {ATTR_DAMAGE, 1}}));
    duel.Send(state);
    const AttrList& shown = player.The<CardPreviewWindow>()->CardAttributes;
    EXPECT_EQ(GetAttrValueString(ATTR_CARD_NAME, shown), "Goat of Civic Pride");
    EXPECT_EQ(GetAttrValue(ATTR_DAMAGE, 0, shown), 1);
    std::vector<int> marked;
    for (const ValdrinCardWindow* card : TheDuel().ZoneWindows().AllCards())
        if (card->CardFlags & CardIsPointedAt)
            marked.push_back(card->ThingID);
    EXPECT_THAT(marked, ElementsAre(9, 9));
}

TEST_F(DuelTest, PopUpZonesComeAndGoAndKeepTheirPlaces)
{
    TestDuel duel(player);
    duel.Send(SmallTable());
    const TableZones& zones = TheDuel().ZoneWindows();
    FramedPlayWindow* const graveyard = zones.Window(ZoneKind::Graveyard, 0).Frame;
    player.Click(GraveyardOf(0));
    EXPECT_THAT(CardsIn(ZoneKind::Graveyard), SizeIs(1));
    player.Drag({graveyard, 30, 12}, {&TheDuel(), 500, 60});
    const int moved_to = graveyard->X;
    player.Click(graveyard->DragBar->CloseGadget);
    EXPECT_FALSE(zones.IsShown(ZoneKind::Graveyard));
    player.Resize(1000, 700);
    player.Click(GraveyardOf(0));
    EXPECT_EQ(graveyard->X, moved_to);
    const Area area = PlaceOnScreen(*zones.InPlayAreas()[0]); // those not moved follow it
    EXPECT_EQ(zones.Window(ZoneKind::Library).Frame->AbsoluteX(), area.X);
    EXPECT_EQ(PlaceOnScreen(*zones.Window(ZoneKind::Triggers).Frame).Right(), area.Right());
    EXPECT_THAT(CardsIn(ZoneKind::Graveyard), SizeIs(1));

    StateWriter state = PlainState();
    state.AddThing(SentThing(8, Forest, ZONE_REMOVED, 1))
        .AddThing(SentThing(9, Forest, 0xF5000, 0));
    duel.Send(state.AddThing(SentThing(10, Forest, ZONE_HAND + 1, 1)));
    EXPECT_TRUE(player.Shows("NewGameZone"));
    EXPECT_THAT(CardsIn(ZoneKind::Hand, 1), SizeIs(1));
    const FramedPlayWindow* const removed = zones.Window(ZoneKind::Removed, 1).Frame;
    player.Click({removed, 30, 12}); // to the front
    player.Click(removed->DragBar->MinimiseGadget);
    duel.Send(state);
    EXPECT_TRUE(removed->IsMinimized());
    duel.Send(PlainState());
    EXPECT_FALSE(removed->IsMinimized());
    EXPECT_TRUE(removed->IsHidden());
    EXPECT_FALSE(player.Shows("NewGameZone"));
    EXPECT_FALSE(zones.IsShown(ZoneKind::Hand, 1));
}

TEST_F(DuelTest, HundredsOfCardsCanBeScrolledThrough)
{
    TestDuel duel(player);
    StateWriter state = PlainState();
    for (int id = 1000; id < 1500; ++id)
        state.AddThing(SentThing(id, GoatOfCivicPride, id < 1200 ? ZONE_HAND : ZONE_IN_PLAY, 0));
    duel.Send(state);
    ASSERT_THAT(CardsIn(ZoneKind::Hand), SizeIs(200));
    ASSERT_THAT(CardsIn(ZoneKind::InPlay), SizeIs(300));
    for (const ZoneKind kind : {ZoneKind::Hand, ZoneKind::InPlay}) {
        const PlayAreaWindow& zone = TheDuel().ZoneWindows().Window(kind);
        const auto drag_until_the_end = [&](bool sideways) {
            const int& scrolled = sideways ? zone.ScrollX : zone.ScrollY;
            for (int before = -1; std::exchange(before, scrolled) != scrolled;) {
                const int x = zone.Width - 2, y = zone.Height - 2;
                player.Press({&zone, x, y});
                player.PointAt(Spot::OnScreen(
                    sideways ? 0 : zone.AbsoluteX() + x, sideways ? zone.AbsoluteY() + y : 0));
                player.Release();
            }
        };
        drag_until_the_end(true);
        drag_until_the_end(false);
        EXPECT_GT(zone.ScrollY, 0);
        for (const ValdrinCardWindow* card : CardsIn(kind)) {
            ASSERT_LE(card->X + card->Width, zone.ScrollX + zone.Width);
            ASSERT_LE(card->Y + card->Height, zone.ScrollY + zone.Height);
        }
    }
}

TEST_F(DuelTest, BackgroundsAndAvatarsFromOutsideFallBack)
{
    BackgroundImages.insert(BackgroundImages.begin(), "aaa.png"); // no picture
    TestDuel duel(player);
    const struct {
        const char *Name, *Shown;
    } cases[] = {
        {"PLANKS01.TGA", "PLANKS01.PNG"},
        {"../iduel.png", "FELT01.PNG"},
        {"a\\scale01", "SCALE01.PNG"},
        {"aaa.png", "FELT01.PNG"},
        {"", "FELT01.PNG"},
    };
    for (const auto& [name, shown] : cases) {
        PlayerStatus status;
        status.Seats[1].Background = name;
        duel.Send(StateWriter().Add(status));
        EXPECT_EQ(TheDuel().ZoneWindows().InPlayAreas()[1]->Texture->Name, shown);
    }
    PanelOf(1)->SetAvatar(200);
    duel.Send(PlainState(1));
    EXPECT_THAT(player.ClientLog(), HasSubstr("can't open icons/avat20000.tga, substituting"));
}

TEST_F(DuelTest, AGameEndsFromOutside)
{
    TestDuel crowded(player, 9);
    EXPECT_THAT(player.Boxes(), ElementsAre("The game has an invalid number of players."));
    EXPECT_THAT(player.ServerGot(PacketJoinGameServer), IsEmpty());
    player.Click("Yes");

    TestDuel called_off(player);
    player.ServerSends(Packet(PacketCancelGame).U32(called_off.Line->Handoff.GameID).Text("Rain."));
    called_off.Line->Cut();
    player.Wait(5s);
    EXPECT_THAT(PlayWindows, SizeIs(1));
    player.Click("OK");
    EXPECT_THAT(PlayWindows, IsEmpty());

    TestDuel over(player);
    player.ServerSends(GameOver(over.Line->Handoff.GameID));
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("Seat1 is the winner!")));
    over.Send(Packet(PacketCancelGame).U32(over.Line->Handoff.GameID));
    EXPECT_THAT(PlayWindows, IsEmpty());
    EXPECT_THAT(player.Boxes(), IsEmpty());
    EXPECT_THAT(player.ServerGot(PacketJoinGameServer), SizeIs(2));
}

TEST_F(DuelTest, AResumedGameReplacesItsFinishedTable)
{
    const std::function<void(TestDuel&, uint32_t)> endings[] = {
        [](TestDuel& duel, uint32_t game) { duel.Send(GameOver(game)); },
        [&](TestDuel&, uint32_t game) { player.ServerSends(GameOver(game)); },
        [&](TestDuel&, uint32_t game) {
            player.ServerSends(Packet(PacketCancelGame).U32(game).Text("Rain."));
        },
    };
    for (const auto& end : endings) {
        SCOPED_TRACE(&end - endings);
        TestDuel duel(player);
        const GameServerHandoffPacket& handoff = duel.Line->Handoff;
        end(duel, handoff.GameID);
        EXPECT_THAT(player.Boxes(), SizeIs(1));
        player.ServerSends(practice::HandoffPacket(handoff));
        duel.Send(PlainState(7));
        EXPECT_THAT(player.Boxes(), IsEmpty());
        ASSERT_THAT(PlayWindows, SizeIs(1));
        EXPECT_EQ(PanelOf(1)->ShownLife(), 7);
        player.ServerSends(Packet(PacketCancelGame).U32(handoff.GameID));
    }
}

TEST_F(DuelTest, TheClockOnlyFalls)
{
    TestDuel duel(player);
    const auto shown_after = [&](int seconds, int running_seat, std::chrono::seconds time) {
        StateWriter state = PlainState();
        state.Clocks = {.Ticks = {seconds * 64}, .RunningSeat = running_seat};
        duel.Send(state);
        player.Wait(time);
        return player.ShownTexts(TheDuel().ZoneWindows().InPlayAreas()[0]->Clock).at(0);
    };
    EXPECT_EQ(shown_after(134, 1, 20s), "02:00");
    EXPECT_EQ(shown_after(125, 0, 6s), "01:59");
    EXPECT_EQ(shown_after(0, -1, 9s), "01:50");
    EXPECT_EQ(shown_after(300, 0, 1s), "01:50");
    EXPECT_EQ(shown_after(1, 0, 3s), "00:00");
    EXPECT_EQ(shown_after(300, 1, 0s), "05:00");
}

struct RecordedDuelTest : DuelTest {
    RecordedDuelTest() : DuelTest({.Client = {"-z"}}) {}
};

TEST_F(RecordedDuelTest, AStateLooksTheSameHoweverItCame)
{
    TestDuel duel(player);
    const StateWriter state = SmallTable(), other = PlainState();
    duel.Send(state); // for its pictures, which are loaded a few at a time
    std::vector<Bytes> packets;
    const auto add = [&](const std::vector<Bytes>& more) {
        packets.insert(packets.end(), more.begin(), more.end());
    };
    add(StatePackets(state, 0, nullptr, 5000));
    add(StatePackets(other, 7, nullptr));
    add(StatePackets(state, 1, nullptr, 50));
    add(StatePackets(state, 7, &other.Elements, 50));
    duel.Send(packets);

    ASSERT_THAT(FindMatchingFileNames("scn*.tga"), SizeIs(5));
    const std::string whole = player.ReadFile("scn0002.tga");
    EXPECT_TRUE(whole != player.ReadFile("scn0003.tga"));
    EXPECT_TRUE(whole == player.ReadFile("scn0004.tga"));
    EXPECT_TRUE(whole == player.ReadFile("scn0005.tga"));
}

TEST_F(DuelTest, DamagedStatesGiveAReasonOrATable)
{
    TestDuel duel(player);
    StateWriter state = SmallTable().Add(ManaPool{1, {1, 2}});
    state.Add(DamageToAssign{.Damaging = {{9, 1, 0, 2}}});
    const Bytes good = state.Elements;
    int tables = 0, reasons = 0;
    const auto take = [&] {
        const KeepDestroyed keep;
        if (!ReadGameState({state.Elements, state.ElementCount}, 2))
            return void(++reasons);
        TheDuel().HandlePacketFromGameServer(StatePackets(state, 0, nullptr).at(0));
        if (++tables % 4 == 0)
            GUIRedrawWindows();
    };
    for (size_t at = 0; at < good.size(); ++at) {
        state.Elements.assign(good.begin(), good.begin() + at);
        take();
        state.Elements = good;
        state.Elements[at] ^= at % 3 ? 0x81 : 0xFF;
        take();
    }
    EXPECT_GT(tables, 200);
    EXPECT_GT(reasons, 200);

    duel.Send(Packet(PacketGameState).At(77));
    EXPECT_THAT(player.ClientLog(), HasSubstr("packet 53 of 77 bytes is too short"));
}

TEST(BrokenDuelTest, AStateThatCannotBeFollowedEndsTheProgram)
{
    const TempFolder folder;
    EXPECT_EQ(1, InChildProcess([&] {
                  Player player({.Folder = folder.Path()});
                  player.SignIn();
                  const StateWriter state = PlainState();
                  TestDuel(player).Send(StatePackets(state, 5, &state.Elements));
              }));
    EXPECT_THAT(
        folder.Read("game.log"), HasSubstr("Got a game state diff packet with no last state"));
}

} // namespace
