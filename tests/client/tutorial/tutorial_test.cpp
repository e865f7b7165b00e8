#include "client/chat/chat_panel.h"
#include "client/duel/duels.h"
#include "client/duel/prompt_bar.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/sounding_voices.h"
#include "client/test_server.h"
#include "client/tutorial/pupil.h"
#include "gui/animation.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/pop_up_menu.h"
#include "gui/redraw.h"
#include "practice/server/serve_duels.h"
#include "practice/server/toy_targets.h"
#include "preferences/preferences.h"
#include "sound_card.h"

#include <gmock/gmock.h>

using namespace testing;

namespace {

constexpr unsigned f1 = GUIKey + 0x3B, f2 = GUIKey + 0x3C;

bool Overlap(const Area& a, const Area& b)
{
    return a.X < b.Right() && b.X < a.Right() && a.Y < b.Bottom() && b.Y < a.Bottom();
}

// It grows until all of it fits.
bool IsWhole(const ScriptPopupDialog& popup)
{
    return popup.Height < TheDuel().Height;
}

void ExpectAllInSight(Player& player)
{
    const ScriptPopupDialog* const popup = ThePopup(player);
    ASSERT_TRUE(popup);
    EXPECT_TRUE(IsWhole(*popup));
    const std::vector<PendingArrow>& wanted = TheTutorial().Script.PendingArrows();
    EXPECT_THAT(TheTutorial().Arrows().Placed(), SizeIs(wanted.size()));
    for (const PointToArrow& arrow : TheTutorial().Arrows().Placed())
        EXPECT_FALSE(Overlap(PlaceOnScreen(*popup), {arrow.X, arrow.Y, arrow.Width, arrow.Height}));
    for (const PendingArrow& arrow : wanted) {
        const ValdrinCardWindow* const card = FindNamedCard(TheDuel(), arrow.Card, Halves::Ignored);
        EXPECT_FALSE(card && Overlap(PlaceOnScreen(*popup), PlaceOnScreen(*card)));
    }
}

void PlayThrough(int width, int height)
{
    Player player({.Server = {"--duel", "tutorial"}, .Width = width, .Height = height});
    player.SignIn();
    player.WaitUntilNothingMoves();
    const RestorablePrefs before = GlobalPrefs;
    for (int lesson = 0; !PlayWindows.empty(); ++lesson) {
        SCOPED_TRACE(lesson);
        ASSERT_LT(lesson, 50);
        ExpectAllInSight(player);
        if (TheTutorial().Script.Has(OkayEndsTutorial)) {
            EXPECT_EQ(PanelOf(1)->ShownLife(), 17);
        }
        DoAsTold(player);
    }
    EXPECT_THAT(player.ServerGot(PacketReplayStep), SizeIs(26));
    EXPECT_THAT(player.ServerGot(PacketStopReplaying), SizeIs(1));
    EXPECT_THAT(player.ServerGot(PacketPromptAnswer), IsEmpty());
    EXPECT_THAT(player.ServerGot(PacketCardAction), IsEmpty());
    EXPECT_EQ(Got(player, PacketGamePreferences).back().back(), 13u);
    EXPECT_EQ(GlobalPrefs.HandCardSize, before.HandCardSize);
    EXPECT_EQ(GlobalPrefs.MyCardSize, before.MyCardSize);
    EXPECT_EQ(GlobalPrefs.MyTurnStops, before.MyTurnStops);
}

TEST(TutorialTest, LeadsThroughThreeTurnsInASmallWindow)
{
    PlayThrough(800, 580);
}

TEST(TutorialTest, LeadsThroughThreeTurnsInALargeWindow)
{
    PlayThrough(1920, 1080);
}

TEST(TutorialTest, F1SkipsATurnAndTheMenuEndsIt)
{
    Player player;
    player.SignIn();
    player.Click(Spot("Games").In(MainWindow->Room->Display));
    player.Click(player.The<GUIToggleButton>(MainWindow->Room->Display)); // the list
    player.Click("Tutorial");
    player.Click("Replay");
    const auto skip_to = [&](const char* text) {
        player.PressKey(f1);
        player.WaitUntilNothingMoves();
        EXPECT_TRUE(player.Shows(text));
        EXPECT_THAT(
            player.All<GUIButton>(ThePopup(player)), ElementsAre(ThePopup(player)->OKButton));
    };
    skip_to("Your first turn!");
    skip_to("Now it is your opponent's turn.");
    DoAsTold(player);
    DoAsTold(player);
    EXPECT_THAT(player.All<GUIButton>(ThePopup(player)), SizeIs(3));
    skip_to("Your turn again.");

    OpenGameMenu(player);
    EXPECT_THAT(player.ShownTexts(player.The<GUIMenuObject>()), ElementsAre("End Tutorial"));
    player.Click("End Tutorial");
    EXPECT_THAT(PlayWindows, IsEmpty());
    EXPECT_THAT(player.ServerGot(PacketStopReplaying), SizeIs(1));
}

// The second page is smaller than the first, so its button lies elsewhere. The third has it at the
// same place.
TEST(TutorialTest, ADoubleClickTurnsOnePage)
{
    Player player({.Width = 1280, .Height = 800});
    player.SignIn();
    StartScript(player, R"((POPUPDIALOGWAIT "One of many lines:\n1\n2\n3\n4\n5\n6\n7\n8\n9")
        (POPUPDIALOGWAIT "Two") (POPUPDIALOGWAIT "Three") (POPUPDIALOGWAIT "Four"))");
    for (const char* next : {"Two", "Three"}) {
        player.DoubleClick(ThePopup(player)->OKButton);
        EXPECT_TRUE(player.Shows(next));
    }
}

TEST(TutorialTest, OtherClicksDoNothingAndTheArrowRests)
{
    Player player({.Width = 1280, .Height = 800});
    player.SignIn();
    StartScript(player, R"((POPUPDIALOGWAIT "a") (STEP 3) (POINTTO "Mountain" "hand0" 1)
        (POINTTO "Mountain" "hand0" 2) (WAITFORCLICK "Mountain" "hand0")
        (POPUPQUERY "Well?" (a b c d e 2) ("Right") ("Wrong")))");
    DoAsTold(player);
    const size_t steps = player.ServerGot(PacketReplayStep).size();
    player.Click(CardToClick(practice::GoatOfCivicPride, ZoneKind::Hand));
    player.Click("OK");
    player.Click(FaceOf(1));
    player.Click(GraveyardOf(0));
    player.PressKey(f2);
    EXPECT_FALSE(ThePopup(player));
    EXPECT_FALSE(TheDuel().ZoneWindows().IsShown(ZoneKind::Graveyard));

    player.Resize(1000, 700);
    player.WaitUntilNothingMoves();
    GUIAnimateWindows();
    EXPECT_FALSE(SomethingToRedraw());
    const ValdrinCardWindow* const mountain = CardToClick(practice::Mountain, ZoneKind::Hand);
    const Area card = PlaceOnScreen(*mountain);
    ASSERT_THAT(TheTutorial().Arrows().Placed(), SizeIs(1));
    const PointToArrow arrow = TheTutorial().Arrows().Placed()[0];
    EXPECT_NEAR(arrow.X + arrow.Width / 2, card.X + card.Width / 2, 1);
    EXPECT_NEAR(arrow.Y + arrow.Height, card.Y, 10);

    const GUIObject* const area = TheDuel().ZoneWindows().InPlayAreas()[0];
    player.Press(mountain);
    player.PointAt({area, area->Width - 40, 40});
    EXPECT_TRUE(ScreenIsUpToDate()) << "the card still shows in the hand";
    player.Release();
    EXPECT_THAT(player.All<GUIButton>(ThePopup(player)), SizeIs(4));
    DoAsTold(player, 1);
    EXPECT_TRUE(player.Shows("Right"));
    EXPECT_THAT(player.ServerGot(PacketPromptAnswer), IsEmpty());
    EXPECT_THAT(player.ServerGot(PacketCardAction), IsEmpty());
    EXPECT_THAT(player.ServerGot(PacketReplayStep), SizeIs(steps));
}

TEST(TutorialTest, SuppressedUpdatesKeepTheCardsAndDropChat)
{
    Player player;
    player.SignIn();
    StartScript(player, R"((POPUPDIALOGWAIT "a") (SUPRESSUPDATES) (STEP 2) (POPUPDIALOGWAIT "b")
        (STEP1) (ENABLEUPDATES))");
    DoAsTold(player);
    player.Resize(1000, 700);
    EXPECT_THAT(CardsIn(ZoneKind::Hand), SizeIs(7));
    EXPECT_FALSE(player.Shows("Take all the time"));
    DoAsTold(player);
    EXPECT_THAT(CardsIn(ZoneKind::Hand), SizeIs(10));
}

TEST(TutorialTest, AFailingCommandHoldsTheScriptButNotTheTable)
{
    Player player;
    player.SignIn();
    StartScript(player, R"((SETPREFS "none.cfg") (POPUPDIALOG "never"))");
    EXPECT_THAT(player.ClientLog(), HasSubstr("couldn't find prefs file none.cfg"));
    EXPECT_THAT(player.ClientLog(), HasSubstr("cur script command = SETPREFS"));
    EXPECT_FALSE(ThePopup(player));
    player.Click("No");
    EXPECT_THAT(player.ServerGot(PacketPromptAnswer), SizeIs(1));

    player.TheServer().Get<practice::Duels>().Games.back()->Line->Cut();
    player.Wait(std::chrono::seconds(10));
    EXPECT_TRUE(player.Shows("Please begin it again."));
    player.Click("OK");
    player.Wait(std::chrono::seconds(10));
    EXPECT_THAT(PlayWindows, IsEmpty()) << "it has connected again";

    StartTutorial(player, 77);
    EXPECT_TRUE(TheDuel().Seats().Replaying);
}

TEST(TutorialTest, APopupIsNeverLargerThanTheTable)
{
    Player player({.Width = 800, .Height = 580});
    player.SignIn();
    std::string lines;
    for (int line = 0; line < 100; ++line)
        lines += "line\\n";
    StartScript(
        player, "(POPUPDIALOGWAIT \"" + lines + R"(" "none.png" 8) (POPUPDIALOG "next" 0))");
    EXPECT_FALSE(IsWhole(*ThePopup(player)));
    EXPECT_LE(ThePopup(player)->Height, TheDuel().Height);
    DoAsTold(player);
    EXPECT_TRUE(player.Shows("next"));
}

TEST(TutorialTest, APictureTakesNoRoomFromAQuestion)
{
    Player player({.Width = 800, .Height = 580});
    player.SignIn();
    StartScript(player, R"((POPUPQUERY "Well?" (a b) ("Right") ("Wrong"))
        (POPUPQUERY "Well?" "tutorial/welcome.png" (a b) ("Right") ("Wrong")))");
    const int plain_width = ThePopup(player)->Width;
    DoAsTold(player);
    DoAsTold(player);
    EXPECT_TRUE(IsWhole(*ThePopup(player)));
    EXPECT_GE(ThePopup(player)->Width, plain_width + 200);
    DoAsTold(player, 1);
    EXPECT_TRUE(player.Shows("Wrong"));
    EXPECT_LT(ThePopup(player)->Width, plain_width) << "the picture has stayed";
}

TEST(TutorialTest, MutingSilencesTheGameButNotTheScript)
{
    const SoundCard card; // nobody listens, so no sound ends
    card.PlugIn();
    Player player;
    player.SignIn();
    InstallScript(0, R"((SUPRESSSOUNDS) (POPUPDIALOGWAIT "a") (PLAYSOUND "sounds/win.wav")
        (POPUPDIALOGWAIT "b") (ENABLESOUNDS))");
    TestDuel duel(player, 2, GameServerHandoffPacket::Recorded);
    duel.Send(PlainState());
    const auto sounds_of = [](const std::function<void()>& cause) {
        const int before = SoundingVoices(platform::SoundVoices);
        cause();
        return SoundingVoices(platform::SoundVoices) - before;
    };
    int life = 20;
    const auto sounds_of_the_game = [&] {
        const ByteWriter effect =
            Packet(PacketGameSound).U32(0).U32(uint32_t(-1)).Text("sounds/bell.wav");
        const ByteWriter chat =
            Packet(PacketChatSound).U32(TheDuel().Handoff.GameID).U32(CHAT_DUEL).Text("bell.wav");
        return std::vector{
            sounds_of([&] { duel.Send(effect); }),
            sounds_of([&] { duel.Send(chat); }),
            sounds_of([&] { duel.Send(PlainState(--life)); }),
            sounds_of([&] { duel.Send(PlainState(life, Asking(PromptOkay))); }),
        };
    };
    EXPECT_THAT(sounds_of_the_game(), Each(0));
    EXPECT_EQ(sounds_of([&] { TheTutorial().Script.OkayPressed(); }), 1);
    DoAsTold(player);
    EXPECT_THAT(sounds_of_the_game(), Each(Gt(0)));
}

TEST(TutorialTest, ASeatThatIsNotThereGetsNoArrow)
{
    Player player;
    player.SignIn();
    InstallScript(0, R"((SETPREFS "scripts/tutorial.cfg") (SHOWGRAVEYARD 2) (POINTTO "olifetotal")
        (POINTTO "Forest" "oinplay" 1) (POINTTO "plifetotal") (POPUPDIALOGWAIT "Alone" 3))");
    TestDuel duel(player, 1, GameServerHandoffPacket::Recorded);
    duel.Send(PlainState());
    EXPECT_TRUE(player.Shows("Alone"));
    EXPECT_THAT(TheTutorial().Arrows().Placed(), SizeIs(1));
}

TEST(TutorialTest, NoLibraryOpensInTheFirstTurn)
{
    Player player;
    player.SignIn();
    InstallScript(0, "");
    TestDuel duel(player, 2, GameServerHandoffPacket::Recorded);
    for (const int turn : {1, 2}) {
        practice::StateWriter state = PlainState(20, {.Turn = turn, .Stage = StageMain});
        state.AddThing(SentThing(20, practice::Forest, ZONE_LIBRARY, 0));
        duel.Send(state);
        EXPECT_EQ(TheDuel().ZoneWindows().IsShown(ZoneKind::Library), turn == 2);
    }
}

TEST(TutorialTest, ArrowsGiveWayWhileTheCardIsDragged)
{
    Player player({.Width = 1280, .Height = 800});
    player.SignIn();
    StartScript(player, R"((POPUPDIALOGWAIT "a") (STEP 3) (POINTTO "olifetotal")
        (WAITFORTARGETING "Unscheduled Fireworks" "hand0" 1 "opponent") (POPUPDIALOG "Hit"))");
    DoAsTold(player);
    const GUIObject* const area = TheDuel().ZoneWindows().InPlayAreas()[0];
    player.Press(CardToClick(practice::UnscheduledFireworks, ZoneKind::Hand));
    player.PointAt({area, area->Width - 40, 40});
    EXPECT_THAT(TheTutorial().Arrows().Placed(), IsEmpty());
    player.Release();
    player.WaitUntilNothingMoves();
    EXPECT_THAT(TheTutorial().Arrows().Placed(), SizeIs(1));
    DoAsTold(player);
    EXPECT_TRUE(player.Shows("Hit"));
}

TEST(TutorialTest, TheHalvesOfASplitCardAreAwaitedByName)
{
    constexpr int whole = 30, first = 31, second = 32;
    Player player({.Width = 1280, .Height = 800});
    player.SignIn();
    InstallScript(0, R"((POPUPDIALOGWAIT "a") (WAITFORCLICK "And Here" "hand0")
        (WAITFORTARGETING "Sign Here" "hand0" 1 "opponent")
        (WAITFORCLICK "Sign Here/And Here" "hand0") (POPUPDIALOG "Signed"))");
    TestDuel duel(player, 2, GameServerHandoffPacket::Recorded);
    practice::StateWriter state = PlainState();
    state.AddThing(SentThing(whole, practice::SignHereAndHere, ZONE_HAND, 0));
    for (const auto& [half, card] :
         {std::pair(first, practice::SignHere), {second, practice::AndHere}}) {
        AttrList thing =
            WithAction(SentThing(half, card, ZONE_HAND, 0, {{ATTR_ATTACHED_TO, whole}}));
        practice::AddTargetGroup({{1}}, FindAttr(ATTR_ACTION, thing)->ListValue);
        state.AddThing(thing);
    }
    duel.Send(state);
    DoAsTold(player);

    const auto awaited = [] { return TheTutorial().Script.Awaited().Card.Name; };
    player.Click(CardOfThing(whole)->FirstHalf);
    EXPECT_EQ(awaited(), "And Here");
    player.Click(CardOfThing(whole)->SecondHalf);
    EXPECT_EQ(awaited(), "Sign Here");
    player.Drag(CardOfThing(whole)->SecondHalf, FaceOf(1));
    EXPECT_EQ(awaited(), "Sign Here");
    player.Drag(CardOfThing(whole)->FirstHalf, FaceOf(1));
    EXPECT_EQ(awaited(), "Sign Here/And Here");
    player.Click(CardOfThing(whole)->FirstHalf);
    EXPECT_TRUE(player.Shows("Signed"));
}

TEST(TutorialTest, SettingsPassItsTableOver)
{
    Player player;
    player.SignIn();
    StartScript(player, R"((SETPREFS "scripts/tutorial.cfg"))");
    const InPlayWindow& area = *TheDuel().ZoneWindows().InPlayAreas()[0];
    const int scripts_size = area.Prefs.CardSize;
    GlobalPrefs.MyCardSize = scripts_size + 1;
    ApplyDuelDisplayPreferences({});
    EXPECT_EQ(area.Prefs.CardSize, scripts_size);
}

} // namespace
