#include "client/chat/chat_panel.h"
#include "client/duel/card_preview.h"
#include "client/duel/prompt_bar.h"
#include "client/duel/table_overlay.h"
#include "client/duel/toy_duel.h"
#include "client/duel/zone_frames.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/test_server.h"
#include "gui/animation.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/number_gadget.h"
#include "gui/redraw.h"
#include "platform/os_clock.h"
#include "practice/server/serve_channels.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using namespace practice;
using testing::AllOf;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

using Ints = std::vector<int>;

enum : uint32_t { land = 8, goat, warden, dead, spell, stamp };
constexpr int first_in_hand = 20;
constexpr int green_row = 4, red_row = 3;

AttrList Aiming(
    AttrList thing, const std::vector<ToyGroup>& groups, AttrValues more = {},
    const char* text = "Do it")
{
    AttrList action = MKALIST(more);
    SetAttrValue(ATTR_ACTION_TEXT, text, action);
    for (const ToyGroup& group : groups)
        AddTargetGroup(group, action);
    SetAttrValue(ATTR_ACTION + ActionsAvailable(thing), std::move(action), thing);
    return thing;
}

// The player's land, two creatures of the opponent's and a dead one.
StateWriter Table(uint32_t flags = PromptOkay)
{
    StateWriter state = PlainState(20, Asking(flags));
    state.AddThing(SentThing(land, Forest, ZONE_IN_PLAY, 0));
    state.AddThing(SentThing(goat, GoatOfCivicPride, ZONE_IN_PLAY, 1));
    state.AddThing(SentThing(warden, QueueWarden, ZONE_IN_PLAY, 1));
    return state.AddThing(SentThing(dead, Lamplighter, ZONE_GRAVEYARD + 1, 1));
}

StateWriter WithSpell(const std::vector<ToyGroup>& groups, AttrValues more = {})
{
    return Table().AddThing(
        Aiming(SentThing(spell, UnscheduledFireworks, ZONE_HAND, 0), groups, more));
}

// Seats and things.
Ints Bright()
{
    std::set<int> bright;
    for (const int seat : {0, 1})
        if (!PanelOf(seat)->Marks.FaceIsDark)
            bright.insert(seat);
    for (const ValdrinCardWindow* card : TheDuel().ZoneWindows().AllCards())
        if (!(card->CardFlags & CWF_DIMMED))
            bright.insert(card->ThingID);
    return {bright.begin(), bright.end()};
}

Ints Hand()
{
    std::vector<ValdrinCardWindow*> cards = CardsIn(ZoneKind::Hand);
    std::ranges::sort(cards, {}, &GUIObject::X);
    Ints things;
    for (const ValdrinCardWindow* card : cards)
        things.push_back(card->ThingID - first_in_hand);
    return things;
}

const std::vector<Flight>& InFlight()
{
    return TheOverlay().CardsInFlight();
}

Player& SignedIn(Player& player)
{
    player.SignIn();
    return player;
}

struct AimingTest : testing::Test {
    void ExpectNoTraces()
    {
        EXPECT_THAT(Bright(), testing::IsSupersetOf(Ints{0, 1, land, goat, warden}));
        EXPECT_THAT(player.All<GUINumberGadget>(&TheDuel()), IsEmpty());
        EXPECT_EQ(PanelOf(0)->Marks, PlayerStatusWindow::PanelMarks{});
        EXPECT_FALSE(MouseOwner);
    }

    Player player{{.Width = 1280, .Height = 800}};
    TestDuel duel{SignedIn(player)};
};

TEST_F(AimingTest, DamageIsDividedByClicksAndArrows)
{
    duel.Send(WithSpell({{{1, goat, warden}, 1, 3}}, {{ATTR_DIVIDED, 1}}));
    player.Click(CardOfThing(spell));
    player.Click(CardOfThing(land));
    player.Click(FaceOf(0));
    EXPECT_THAT(Bright(), ElementsAre(1, goat, warden));
    EXPECT_TRUE(player.Shows("Choose first target."));

    player.Click(CardOfThing(goat));
    player.Click(FaceOf(1));
    player.Resize(1200, 780);
    EXPECT_THAT(Bright(), ElementsAre(warden));
    EXPECT_EQ(FieldOf(goat)->Value, 2);
    player.Click(FieldOf(1)->Up);
    EXPECT_EQ(FieldOf(goat)->Value, 1);
    player.Click("OK");
    EXPECT_THAT(
        Got(player, PacketCardAction),
        ElementsAre(Numbers{spell, ATTR_ACTION, 0x030002, goat, 1, 1, 2}));
    EXPECT_THAT(Got(player, PacketPromptAnswer), IsEmpty());
    EXPECT_THAT(player.ShownTexts(player.The<PromptingWindow>()), IsEmpty());
    ExpectNoTraces();
}

TEST_F(AimingTest, AChoiceThatIsGivenUpLeavesNothingBehind)
{
    const StateWriter state = WithSpell(
        {{{goat, warden}, 1, 2}},
        {{ATTR_DIVIDED, 1}, {ATTR_EXTRA_MANA, 2}, {ATTR_EXTRA_MANA_COLOURS, COLOR_GREEN}});
    const std::function<void()> ways[] = {
        [&] { player.Click("Cancel"); },
        [&] { duel.Send(state); },
    };
    duel.Send(state);
    for (const auto& give_up : ways) {
        for (const bool as_far_as_mana : {false, true}) {
            player.Click(CardOfThing(spell));
            player.Click(CardOfThing(goat));
            if (as_far_as_mana) {
                player.Click("OK");
                player.Click(OwnMana(red_row));
                player.Click(OwnMana(green_row));
                EXPECT_THAT(PanelOf(0)->Marks.ExtraMana, ElementsAre(0, 0, 0, 1, 0, 0));
            }
            give_up();
            ExpectNoTraces();
            EXPECT_EQ(player.The<PromptingWindow>()->Shown().Text, "Well?");
        }
    }
    player.Click(CardOfThing(spell));
    player.PressKey(0x16, platform::AltHeld); // U, for undo
    ExpectNoTraces();
    player.Click("OK");
    EXPECT_THAT(Got(player, PacketCardAction), IsEmpty());
    EXPECT_THAT(Got(player, PacketPromptAnswer), ElementsAre(Numbers{1, 0}));
}

TEST_F(AimingTest, AGraveyardOpensForAChoiceAndGoesBack)
{
    const FramedPlayWindow* const graveyard =
        TheDuel().ZoneWindows().Window(ZoneKind::Graveyard, 1).Frame;
    duel.Send(WithSpell({{{dead}}}));
    player.Click(CardOfThing(spell));
    EXPECT_TRUE(PanelOf(1)->Marks.GraveyardIsLit);
    player.Click(CardsIn(ZoneKind::Graveyard, 1).at(0));
    EXPECT_TRUE(graveyard->IsHidden());

    duel.Send(WithSpell({{{dead}}}));
    player.Click(GraveyardOf(1));
    player.Click(graveyard->DragBar->MinimiseGadget);
    player.Press(CardOfThing(spell));
    player.PointAt(OwnArea());
    player.PointAt(CardsIn(ZoneKind::Graveyard, 1).at(0));
    player.Release();
    EXPECT_TRUE(graveyard->IsMinimized());
    EXPECT_THAT(
        Got(player, PacketCardAction),
        AllOf(SizeIs(2), Each(ElementsAre(spell, ATTR_ACTION, 0x010001, dead))));

    // Without a choice only an action that isn't a cast opens it.
    for (const int is_cast : {1, 0}) {
        duel.Send(Table().AddThing(WithAction(
            SentThing(spell, Forest, ZONE_GRAVEYARD, 0), {{ATTR_ACTION_CAST, is_cast}})));
        EXPECT_EQ(TheDuel().ZoneWindows().IsShown(ZoneKind::Graveyard, 0), !is_cast);
    }
}

TEST_F(AimingTest, ADropAimsAtWhatLiesUnderThePointer)
{
    const StateWriter state = WithSpell({{{1, goat}, 1, 3}}, {{ATTR_DIVIDED, 1}});
    duel.Send(state);
    player.Press(CardOfThing(spell));
    player.PointAt(CardOfThing(goat));
    EXPECT_THAT(Bright(), ElementsAre(1, goat));
    EXPECT_TRUE(CardOfThing(goat)->CardFlags & CardIsDropTarget);
    EXPECT_EQ(player.The<CardPreviewWindow>()->ThingID, goat);
    player.PointAt(CardOfThing(warden));
    EXPECT_FALSE(CardOfThing(goat)->CardFlags & CardIsDropTarget);
    player.Release();
    player.Drag(CardOfThing(spell), FaceOf(0));

    player.Press(CardOfThing(spell));
    player.PointAt(CardOfThing(goat));
    duel.Send(state);
    ExpectNoTraces();
    player.Release();
    EXPECT_THAT(Got(player, PacketCardAction), IsEmpty());

    player.Drag(CardOfThing(spell), FaceOf(1), platform::CtrlHeld);
    player.Drag(CardOfThing(spell), CardOfThing(goat));
    EXPECT_THAT(
        Got(player, PacketCardAction), ElementsAre(Numbers{spell, ATTR_ACTION, 0x020001, 1, 3}));
    ExpectNoTraces();
}

TEST_F(AimingTest, ADropThatSeveralActionsFitOpensTheirMenu)
{
    AttrList card =
        Aiming(SentThing(stamp, StampOfUndo, ZONE_IN_PLAY, 0), {{{warden}}}, {}, "File it");
    card = Aiming(std::move(card), {{{goat}}}, {}, "Stamp it");
    duel.Send(Table().AddThing(Aiming(std::move(card), {{{1, goat}}}, {}, "Shred it")));
    player.Drag(CardOfThing(stamp), CardOfThing(goat));
    EXPECT_TRUE(player.Shows("Stamp it"));
    EXPECT_FALSE(player.Shows("File it"));
    player.Click(Spot::OnScreen(600, 790));
    EXPECT_FALSE(CardOfThing(stamp)->IsHidden());

    player.Drag(CardOfThing(stamp), CardOfThing(goat));
    player.Click("Shred it");
    EXPECT_THAT(
        Got(player, PacketCardAction),
        ElementsAre(Numbers{stamp, ATTR_ACTION + 2, 0x010001, goat}));
}

TEST_F(AimingTest, ALandFliesOnFromWhereItWasDropped)
{
    const auto land_in = [](int zone) { return SentThing(spell, Mountain, zone, 0); };
    StateWriter state = Table().AddThing(WithAction(land_in(ZONE_HAND), {{ATTR_DRAG_TO_PLAY, 1}}));
    duel.Send(state);
    player.Drag({CardOfThing(spell), 20, 20}, {CardOfThing(spell), 30, 30});
    EXPECT_THAT(Got(player, PacketCardAction), SizeIs(1)) << "a click that slips";

    duel.Send(state);
    player.Drag({CardOfThing(spell), 20, 20}, OwnArea());
    EXPECT_THAT(Got(player, PacketCardAction), SizeIs(2));
    duel.WaitsForFlights = false;
    duel.Send(Table().AddThing(land_in(ZONE_IN_PLAY)));
    EXPECT_THAT(
        InFlight(),
        Contains(testing::Field(&Flight::From, Area{CurMouseX - 20, CurMouseY - 20, 53, 75})));

    state.Waits = true;
    TestDuel replay(player, 2, GameServerHandoffPacket::Recorded);
    replay.Send(state);
    player.Drag(CardOfThing(spell), OwnArea());
    EXPECT_THAT(Got(player, PacketCardAction), SizeIs(2));
    EXPECT_FALSE(CardOfThing(spell)->IsHidden());
}

TEST_F(AimingTest, TheHandKeepsThePlayersOrder)
{
    StateWriter state = Table();
    for (int id = first_in_hand; id < first_in_hand + 4; ++id)
        state.AddThing(SentThing(id, Forest, ZONE_HAND, 0));
    duel.Send(state);
    const auto drag = [&](int card, const Spot& to) {
        player.Drag(CardOfThing(first_in_hand + card), to);
        LetCardsLand(player);
        return Hand();
    };
    const PlayAreaWindow& hand = TheDuel().ZoneWindows().Window(ZoneKind::Hand);
    EXPECT_THAT(drag(0, CardOfThing(first_in_hand + 2)), ElementsAre(1, 2, 0, 3));
    EXPECT_THAT(drag(3, {&hand, 1, 30}), ElementsAre(3, 1, 2, 0));
    EXPECT_THAT(drag(1, {&hand, hand.Width - 9, 30}), ElementsAre(3, 2, 0, 1));
    EXPECT_THAT(drag(2, OwnArea()), ElementsAre(3, 2, 0, 1));
    duel.Send(state);
    EXPECT_THAT(Hand(), ElementsAre(3, 2, 0, 1));
}

TEST_F(AimingTest, CombatDamageGoesOutBeforeItsOkay)
{
    StateWriter state = Table(PromptDamageOkay);
    state.AddThing(SentThing(
        spell, RetiredGhost, ZONE_IN_PLAY, 0,
        {{ATTR_ASSIGN_AS_UNBLOCKED, 1}, {ATTR_EXTRA_HIGHLIGHT, 1}}));
    state.Add(DamageToAssign{spell, 0, 1, {{goat, 1, 0, 1}, {1, 0, 0, 0}}});
    duel.Send(state);
    player.Click(FieldOf(1)->Up);
    duel.Send(state);
    EXPECT_EQ(FieldOf(goat)->Value, 1) << "a new state drops what was assigned";
    EXPECT_TRUE(FieldOf(goat)->Down->IsHidden());

    player.Click(FieldOf(1)->Up);
    player.Resize(1000, 700);
    EXPECT_EQ(FieldOf(goat)->Value, 0);
    player.TheServer().Arrivals.clear();
    player.Click("OK");
    EXPECT_THAT(Got(player, PacketDamageAssignment), ElementsAre(Numbers{spell, 2, 1, 1, goat, 0}));
    EXPECT_THAT(Got(player, PacketPromptAnswer), ElementsAre(Numbers{0x20000, 0}));
    ExpectNoTraces();
}

TEST_F(AimingTest, StatesWaitForFlightsUnlessTheTabIsHidden)
{
    const auto send_ten_states = [&] {
        for (int number = 0; number < 10; ++number) {
            const std::string text = "State " + std::to_string(number);
            duel.Send(PlainState(20, {.Text = text})
                          .AddThing(SentThing(land, Forest, ZONE_IN_PLAY, number % 2)));
            duel.Send(ChatPacket({CHAT_DUEL, duel.Line->Handoff.GameID}, 901, text));
        }
    };
    const auto chat = [&] { return player.LinesOf(TheDuel().ChatBox().ChatText); };
    duel.WaitsForFlights = false;
    send_ten_states();
    for (size_t number = 0; number < 10; ++number) {
        const std::string text = "State " + std::to_string(number);
        EXPECT_EQ(player.The<PromptingWindow>()->Shown().Text, text);
        EXPECT_THAT(InFlight(), SizeIs(1));
        player.Until([&] { return chat().size() > number; });
        EXPECT_EQ(chat().back(), text);
    }

    player.OpenTab(MainWindow->Room);
    send_ten_states();
    EXPECT_THAT(chat(), SizeIs(20));
}

TEST_F(AimingTest, NewCardsFlyFromTheirSeatsPanel)
{
    TestDuel crowd(player, 5);
    crowd.WaitsForFlights = false;
    int id = first_in_hand;
    for (const int height : {800, 580}) { // large panels and small ones
        player.Resize(1280, height);
        for (const int seat : {0, 2, 4}) {
            const Area panel = PlaceOnScreen(*PanelOf(seat));
            const Area area = PlaceOnScreen(*PanelOf(seat)->Parent);
            const int tenths_down = seat == 2 ? 1 : 9;
            const struct {
                int Zone, X, Y;
            } cases[] = {
                {ZONE_LIBRARY + seat, panel.X + panel.Width / 5, panel.Y + panel.Height / 10},
                {ZONE_HAND + seat, panel.X + panel.Width / 5, panel.Y + panel.Height * 2 / 5},
                {-1, panel.X + panel.Width * 45 / 100, area.Y + area.Height * tenths_down / 10},
            };
            for (const auto& [zone, x, y] : cases) {
                crowd.Send(
                    PlainState().AddThing(SentThing(++id, Forest, ZONE_IN_PLAY, seat), zone));
                ASSERT_THAT(InFlight(), SizeIs(1));
                EXPECT_EQ(InFlight()[0].From, (Area{x, y, 29, 39})) << seat << ' ' << zone;
                LetCardsLand(player);
            }
        }
    }
}

TEST_F(AimingTest, EachSeatOfALargeTableCanBeAimedAt)
{
    TestDuel crowd(player, 6);
    const StateWriter state = WithSpell({{{0, 3, 5, goat}, 1, 3}}, {{ATTR_DIVIDED, 1}});
    crowd.Send(state);
    player.Click(CardOfThing(spell));
    for (const int seat : {4, 5, 2, 3})
        player.Click(FaceOf(seat));
    player.Click(FieldOf(3)->Up);
    player.Click("OK");
    crowd.Send(state);
    player.Drag(CardOfThing(spell), FaceOf(4));
    player.Drag(CardOfThing(spell), FaceOf(5));
    EXPECT_THAT(
        Got(player, PacketCardAction), ElementsAre(
                                           Numbers{spell, ATTR_ACTION, 0x030002, 5, 3, 1, 2},
                                           Numbers{spell, ATTR_ACTION, 0x030001, 5, 3}));

    crowd.Send(Table().AddThing(SentThing(spell, FinalNotice, ZONE_STACK, 0, {{ATTR_TARGET, 3}})));
    player.PointAt(CardOfThing(spell));
    ASSERT_THAT(TheOverlay().Arrows(), SizeIs(1));
    const auto [left, right] = TheOverlay().Arrows()[0].Ends;
    const Area face = PanelOf(3)->FaceOnScreen();
    EXPECT_NEAR((left.X + right.X) / 2, face.X + face.Width / 2, face.Width / 2);
    EXPECT_NEAR((left.Y + right.Y) / 2, face.Y + face.Height / 2, face.Height / 2);
}

TEST_F(AimingTest, NumberFieldsLeaveNothingWhereTheirCardsFly)
{
    player.Resize(800, 580); // where a field is wider than a card
    StateWriter state = PlainState();
    for (const uint32_t creature : {goat, warden})
        state.AddThing(SentThing(creature, GoatOfCivicPride, ZONE_STACK, 1));
    duel.Send(state);
    duel.WaitsForFlights = false;
    state = Table(PromptDamageOkay);
    state.AddThing(SentThing(spell, RetiredGhost, ZONE_IN_PLAY, 0));
    duel.Send(state.Add(DamageToAssign{spell, 0, 1, {{goat, 1, 0, 1}, {warden, 0, 0, 1}}}));
    ASSERT_TRUE(FieldOf(goat) && CardOfThing(goat)->IsInFlight);
    while (!InFlight().empty()) {
        platform::AdvanceClocks(100ms);
        GUIAnimateWindows();
        GUIRedrawWindows();
        EXPECT_TRUE(ScreenIsUpToDate());
    }
}

TEST_F(AimingTest, ADropOnACardOfAnotherGameIsNone)
{
    duel.Send(WithSpell({{{goat}}}));
    player.Press(CardOfThing(spell));
    player.PointAt(CardOfThing(goat));
    TestDuel other(player);
    other.Send(Table());
    player.PointAt(CardOfThing(goat));
    player.Release();
    EXPECT_THAT(Got(player, PacketCardAction), IsEmpty());
}

TEST_F(AimingTest, TheHalvesOfASplitCardAimAndAreAimedAt)
{
    constexpr uint32_t whole = 30, half = 31;
    const auto split_card = [&](StateWriter state, int zone, const std::vector<ToyGroup>& groups) {
        AttrList first = SentThing(half, SignHere, zone, 0, {{ATTR_ATTACHED_TO, whole}});
        state.AddThing(SentThing(whole, SignHereAndHere, zone, 0));
        return state.AddThing(groups.empty() ? std::move(first) : Aiming(std::move(first), groups));
    };
    const auto sent = [&] {
        const std::vector<Numbers> actions = Got(player, PacketCardAction);
        player.TheServer().Arrivals.clear();
        ExpectNoTraces();
        return actions;
    };

    const StateWriter in_hand = split_card(Table(), ZONE_HAND, {{{goat}}});
    duel.Send(in_hand);
    player.Drag(CardOfThing(whole)->SecondHalf, CardOfThing(goat));
    EXPECT_THAT(sent(), IsEmpty()) << "that half has no action";
    player.Drag(CardOfThing(whole)->FirstHalf, CardOfThing(goat));
    EXPECT_THAT(sent(), ElementsAre(Numbers{half, ATTR_ACTION, 0x010001, goat}));
    duel.Send(in_hand);
    player.Click(CardOfThing(whole)->FirstHalf);
    player.Click(CardOfThing(goat));
    EXPECT_THAT(sent(), ElementsAre(Numbers{half, ATTR_ACTION, 0x010001, goat}));

    for (const uint32_t target : {whole, half}) {
        const StateWriter on_stack = split_card(WithSpell({{{int(target)}}}), ZONE_STACK, {});
        const Numbers aimed = {spell, ATTR_ACTION, 0x010001, target};
        duel.Send(on_stack);
        player.Click(CardOfThing(spell));
        EXPECT_THAT(Bright(), ElementsAre(whole));
        player.Click(CardOfThing(whole)->FirstHalf);
        duel.Send(on_stack);
        player.Drag(CardOfThing(spell), CardOfThing(whole)->FirstHalf);
        EXPECT_THAT(sent(), ElementsAre(aimed, aimed));
    }
}

TEST_F(AimingTest, CardsLandWhenAPopUpIsMoved)
{
    const auto removed = SentThing(spell, Forest, ZONE_REMOVED, 0);
    duel.Send(Table().AddThing(SentThing(spell, Forest, ZONE_IN_PLAY, 0)));
    duel.WaitsForFlights = false;
    duel.Send(Table().AddThing(removed));
    ASSERT_THAT(InFlight(), SizeIs(1));
    player.Press({CardOfThing(spell)->ZoneWindow.Frame, 30, 12});
    player.PointAt(FaceOf(1));
    EXPECT_THAT(InFlight(), IsEmpty());
    EXPECT_FALSE(CardOfThing(spell)->IsInFlight);
    player.Release();

    duel.Send(Table().AddThing(removed));
    EXPECT_THAT(InFlight(), IsEmpty()) << "its card has moved with it";
}

TEST_F(AimingTest, NoStateWaitsForFlightsLongerThanFiveSeconds)
{
    constexpr int states = 60;
    duel.WaitsForFlights = false;
    for (int number = 1; number <= states; ++number)
        duel.Send(PlainState(20, {.Text = std::to_string(number)})
                      .AddThing(SentThing(land, Forest, ZONE_IN_PLAY, number % 2)));
    const auto shown = [&] { return std::stoi(player.The<PromptingWindow>()->Shown().Text); };
    const auto let_pass = [&](int quarter_seconds) {
        for (; quarter_seconds > 0; --quarter_seconds) {
            platform::AdvanceClocks(250ms);
            player.Settle();
        }
    };
    let_pass(20);
    EXPECT_LT(shown(), states / 2);
    let_pass(1);
    EXPECT_EQ(shown(), states);
}

TEST_F(AimingTest, AtRestNothingFliesAndArrowsCostNothing)
{
    StateWriter state = Table();
    for (int id = first_in_hand; id < 80; ++id)
        state.AddThing(SentThing(id, Forest, ZONE_HAND, 0));
    duel.Send(state.AddThing(SentThing(
        spell, UnscheduledFireworks, ZONE_STACK, 0, {{ATTR_TARGET, goat}, {ATTR_TARGET + 1, 1}})));
    const PlayAreaWindow& hand = TheDuel().ZoneWindows().Window(ZoneKind::Hand);
    player.Drag({&hand, hand.Width - 2, hand.Height - 2}, {&hand, 300, 2});
    EXPECT_GT(hand.ScrollX + hand.ScrollY, 0);
    player.PointAt(CardOfThing(spell));

    duel.WaitsForFlights = false;
    duel.Send(state);
    EXPECT_THAT(TheOverlay().Arrows(), SizeIs(2));
    EXPECT_FALSE(SomethingMoves());
    EXPECT_FALSE(SomethingToRedraw());
    player.PointAt(CardOfThing(land));
    EXPECT_THAT(TheOverlay().Arrows(), IsEmpty());
}

// Each card of the toy game that aims or moves in a way of its own, as the server's log has it.
void PlayEveryAimingCard(bool by_drag)
{
    Player player(Holding(
        {MossOnTheSteps, PaperclipOfHolding, StampOfUndo, RetiredGhost, UnscheduledFireworks,
         Ballast, TheOriginalStapler, FinalNotice, PosthumousPromotion}));
    const auto own = [](int card_id) { return CardIn(card_id, ZoneKind::InPlay); };
    const auto play = [&](int card_id, const Spot& place) {
        by_drag ? player.Drag(InHand(card_id), place) : player.Click(InHand(card_id));
        Resolve(player);
    };
    const auto tap_moss = [&] {
        player.Click(own(MossOnTheSteps));
        player.DoubleClick(OwnMana(red_row)); // two of them
        Resolve(player);
    };
    const auto aim = [&](const GUIObject* card, const Spot& target, const char* action = nullptr) {
        by_drag ? player.Drag(card, target) : player.Click(card);
        if (action)
            player.Click(action);
        if (!by_drag)
            player.Click(target);
    };
    const auto expect_logged = [&](const std::string& ending) {
        EXPECT_THAT(std::exchange(player.TheServer().Log, {}), Contains(testing::EndsWith(ending)));
        Resolve(player);
    };
    const auto targets = [](const Ints& things) {
        std::string text = ", targets";
        for (const int thing : things)
            text += ' ' + std::to_string(thing);
        return text;
    };

    BeginToyGame(player);
    play(MossOnTheSteps, OwnArea());
    tap_moss();
    play(PaperclipOfHolding, GraveyardOf(0));
    play(RetiredGhost, OwnArea());
    player.Click(InHand(StampOfUndo));
    Resolve(player);
    ASSERT_TRUE(own(Pigeon) && own(RetiredGhost) && own(StampOfUndo));
    GoToNextTurn(player);
    GoToNextTurn(player);
    tap_moss();
    const int pigeon = own(Pigeon)->ThingID, ghost = own(RetiredGhost)->ThingID;
    const int hedge = Theirs(MunicipalHedge)->ThingID, clerk = Theirs(QueueWarden)->ThingID;

    aim(own(StampOfUndo), own(Pigeon), "Tap a creature");
    player.Click(OwnMana(green_row));
    expect_logged(targets({pigeon}) + ", mana 3");
    aim(own(StampOfUndo), FaceOf(1), "Deal 1 damage");
    expect_logged(targets({1}));

    aim(InHand(Ballast), own(RetiredGhost));
    EXPECT_FALSE(player.Shows("OK")) << "the hedge must be among them";
    player.Click(Theirs(MunicipalHedge));
    expect_logged(targets({ghost, hedge}));

    aim(InHand(TheOriginalStapler), Theirs(QueueWarden));
    player.Click(own(Pigeon));
    player.Click(Theirs(MunicipalHedge));
    expect_logged(targets({clerk, hedge}));

    aim(InHand(UnscheduledFireworks), Theirs(QueueWarden));
    if (!by_drag)
        player.Click("OK");
    expect_logged(targets({clerk}) + ", amounts 3");
    aim(InHand(FinalNotice), Theirs(MunicipalHedge));
    expect_logged(targets({hedge}));

    by_drag ? player.Press(InHand(PosthumousPromotion)) : player.Click(InHand(PosthumousPromotion));
    player.PointAt(OwnArea());
    player.PointAt(CardsIn(ZoneKind::Graveyard, 1).back());
    by_drag ? player.Release() : player.Click(CardsIn(ZoneKind::Graveyard, 1).back());
    expect_logged(targets({hedge}));
    EXPECT_FALSE(TheDuel().ZoneWindows().IsShown(ZoneKind::Graveyard, 1));
    ASSERT_TRUE(own(MunicipalHedge));
    EXPECT_THAT(own(MunicipalHedge)->HelpText(), testing::HasSubstr("Owned by Torvald"));
}

// The next card slides under the pointer between its two presses.
TEST(ToyAimingTest, ADoubleClickPlaysOneCardOfTheHand)
{
    Player player(Holding({Forest, GoatOfCivicPride, Forest, GoatOfCivicPride}));
    BeginToyGame(player);
    const size_t cards = CardsIn(ZoneKind::Hand).size();
    player.DoubleClick(InHand(Forest));
    player.WaitUntilNothingMoves();
    EXPECT_THAT(CardsIn(ZoneKind::Hand), SizeIs(cards - 1));
}

TEST(ToyAimingTest, EveryCardIsPlayedByClicks)
{
    PlayEveryAimingCard(false);
}

TEST(ToyAimingTest, EveryCardIsPlayedByDrags)
{
    PlayEveryAimingCard(true);
}

} // namespace
