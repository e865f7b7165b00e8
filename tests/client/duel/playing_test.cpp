#include "card_views/card_popup.h"
#include "cards/card_terms.h"
#include "client/chat/chat_panel.h"
#include "client/duel/card_preview.h"
#include "client/duel/duels.h"
#include "client/duel/prompt_bar.h"
#include "client/duel/toy_duel.h"
#include "client/duel/turn_bar.h"
#include "client/main_window.h"
#include "client/settings/settings_window.h"
#include "client/sounding_voices.h"
#include "client/test_server.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/number_gadget.h"
#include "gui/pop_up_menu.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_duels.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "sound_card.h"

#include <gmock/gmock.h>

#include <set>

using namespace std::chrono_literals;
using enum practice::ToyCard;
using platform::AltHeld;
using practice::ChatPacket;
using practice::StateWriter;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr unsigned key_u = 0x16, key_n = 0x31;

constexpr unsigned F(unsigned number)
{
    return 0x3A + number;
}

// A player in the first main step of a toy game, with these cards and three more in his hand.
struct ToyPlayer : Player {
    explicit ToyPlayer(const std::string& hand = "1029")
        : Player({.Server = {"--duel", "play", "--hand", hand}, .Width = 1280, .Height = 800})
    {
        SignIn();
        Click("No");
    }

    // Packets wait while cards fly.
    void Click(const Spot& spot)
    {
        Player::Click(spot);
        WaitUntilNothingMoves();
    }
    void PressKey(unsigned key, unsigned held = 0)
    {
        Player::PressKey(key, held);
        WaitUntilNothingMoves();
    }

    void Play(int card) { Click(CardToClick(card, ZoneKind::Hand)); }
    void Say(const std::string& line) { Fill(TheDuel().ChatBox().InputLine, line + "\n"); }
    Numbers LastAnswer() const { return Got(*this, PacketPromptAnswer).back(); }
};

struct PlayingTest : testing::Test {
    PlayingTest() : player({.Width = 1280, .Height = 800}) { player.SignIn(); }

    Player::Texts Menu()
    {
        const std::vector<GUIMenuObject*> menus = player.All<GUIMenuObject>();
        return menus.empty() ? Player::Texts() : player.ShownTexts(menus.front());
    }
    void CloseMenu() { player.Click(Spot::OnScreen(1, 1)); }

    Player player;
};

AttrList WithActions(AttrList thing, std::initializer_list<std::string> texts)
{
    for (const std::string& text : texts) {
        AttrList action = MKALIST({{ATTR_ACTION_HIDDEN, text == "Secret"}, {ATTR_ACTION_TAPS, 1}});
        SetAttrValue(ATTR_ACTION_TEXT, text, action);
        SetAttrValue(ATTR_ACTION + ActionsAvailable(thing), std::move(action), thing);
    }
    return thing;
}

std::vector<uint32_t> ThingsThatActed(const Player& player)
{
    std::vector<uint32_t> things;
    for (const Numbers& action : Got(player, PacketCardAction))
        things.push_back(action.at(0));
    return things;
}

const AttrList& NewestInPlay()
{
    const std::vector<ValdrinCardWindow*> cards = CardsIn(ZoneKind::InPlay);
    const auto is_no_land = [](const ValdrinCardWindow* card) {
        return !GetAttrValue(ATTR_LAND, 0, card->CardAttributes);
    };
    return (*std::ranges::find_if(cards, is_no_land))->CardAttributes;
}

// The toy game's questions

TEST(ToyQuestionsTest, ManaIsChosenPaidAndTakenBack)
{
    ToyPlayer player("1030,2012,1016");
    const auto house = [] { return CardOfThing(11); };
    player.Click(house());
    player.Play(PettyCash);
    player.Click(OwnMana(3));
    EXPECT_EQ(player.LastAnswer(), (Numbers{0x80, 0}));

    for (const bool take_back : {true, false}) {
        player.Click(house());
        player.Click(Spot("Add").Nth(1));
        EXPECT_TRUE(house()->LiesSideways());
        if (take_back)
            player.PressKey(key_u, AltHeld);
        EXPECT_EQ(house()->LiesSideways(), !take_back);
    }

    player.Play(GoatOfCivicPride);
    player.Click("Cancel");
    player.Play(GoatOfCivicPride);
    player.Click(OwnMana(0));
    EXPECT_TRUE(player.Shows("Which mana pays")) << "there is no white";
    player.Click(OwnMana(1));
    EXPECT_EQ(GetAttrValue(ATTR_CARD_ID, 0, NewestInPlay()), GoatOfCivicPride);
}

TEST(ToyQuestionsTest, ANumberIsChosen)
{
    ToyPlayer player("1024");
    player.Play(BottomlessTipJar);
    player.Click(player.The<GUINumberGadget>()->Down);
    player.PressKey(F(2));
    EXPECT_EQ(player.LastAnswer(), (Numbers{0x4001, 4}));
    EXPECT_THAT(CardsIn(ZoneKind::Shields), SizeIs(1));
    EXPECT_THAT(player.All<GUINumberGadget>(), IsEmpty());
}

TEST(ToyQuestionsTest, CardsAndTypesAreNamed)
{
    ToyPlayer player("2001,2008,1021");
    const auto lines = [&] { return player.LinesOf(player.The<ChooserWindow>()->List); };
    player.Play(ZoningDispute);
    EXPECT_THAT(lines(), ElementsAre("Forest", "Island", "Mountain", "Plains", "Swamp"));
    player.Click("Show All");
    EXPECT_FALSE(player.Shows("Show All"));
    EXPECT_EQ(lines().at(1), "Customs House");
    player.DoubleClick(Spot("Island").In(player.The<ChooserWindow>()));
    player.WaitUntilNothingMoves();
    EXPECT_EQ(player.LastAnswer(), (Numbers{0x1000, Island}));
    EXPECT_EQ(GetAttrValue(ATTR_CHOSEN_LAND_TYPE, 0, NewestInPlay()), TOKEN_ISLAND);

    player.Play(TemporaryLabel);
    EXPECT_THAT(lines(), testing::Not(Contains("Forest")));
    player.Click(CardsIn(ZoneKind::InPlay, 1).back()); // the keyboard is nobody's now
    player.Type("q\n");
    EXPECT_EQ(player.LastAnswer(), (Numbers{0x200000, QueueWarden}));
    player.Type("hi");
    EXPECT_EQ(TheDuel().ChatBox().InputLine->Text(), "hi");

    player.Play(BrassUsher);
    player.PressKey(GUIKeyDown);
    player.Click("Select");
    const auto second = std::ranges::find(CreatureTypesArray, "Bird", &CreatureTypeStruct::Name);
    EXPECT_EQ(player.LastAnswer(), (Numbers{0x8000, uint32_t(second->ID)}));
    EXPECT_THAT(player.All<ChooserWindow>(), IsEmpty());
}

TEST(ToyQuestionsTest, PilesFacesAndTheTopCard)
{
    ToyPlayer player("1001,1018,1011");
    player.Play(QueueWarden);
    EXPECT_THAT(CardsIn(ZoneKind::Triggers), SizeIs(1));
    EXPECT_THAT(CardsIn(ZoneKind::Library), SizeIs(1));
    player.Click("Yes");

    player.Play(GrassOnTheAgenda);
    player.Click(Spot("Select").Nth(1));
    EXPECT_EQ(player.LastAnswer(), (Numbers{0x2000, 2}));
    EXPECT_THAT(CardsIn(ZoneKind::Removed), SizeIs(2));
    EXPECT_TRUE(CardToClick(Island, ZoneKind::Hand));

    player.Play(InterestAccrues);
    player.Click(FaceOf(1));
    player.Player::Click("OK to all");
    EXPECT_EQ(player.LastAnswer(), (Numbers{2, 0}));
    EXPECT_FALSE(player.Shows("Play a land")) << "while the coins fall";
    player.Wait(3s);
    EXPECT_TRUE(player.Shows("Play a land"));
    EXPECT_EQ(PanelOf(1)->ShownLife(), 18);
}

TEST(ToyQuestionsTest, EachHalfOfASplitCardActs)
{
    ToyPlayer player("2016,2016");
    player.Click(CardOfThing(11)->FirstHalf);
    player.Click(CardOfThing(12)->SecondHalf);
    player.Wait(3s);
    EXPECT_EQ(PanelOf(0)->ShownLife(), 23);
    EXPECT_THAT(player.The<CardPopupWindow>()->Title, EndsWith(" reveals"));
}

TEST(ToyQuestionsTest, TheServerStopsWhereThePlayerAsksUntilHePasses)
{
    ToyPlayer player;
    const auto is_at_stop = [&] { return player.Shows("You have a stop"); };
    GlobalPrefs.MyTurnStops = GlobalPrefs.OthersTurnStops = 0;
    auto* const bar = player.The<TurnbarWindow>();
    for (const TurnbarWindow::Row& row : bar->Rows())
        if (row.StopBit == 3 || row.StopBit == 7)
            player.Click({bar, row.Icon.X + 5, row.Icon.Y + 5});
    player.PressKey(F(2));
    EXPECT_TRUE(is_at_stop());
    player.PressKey(F(4));
    EXPECT_EQ(player.LastAnswer(), (Numbers{0x40000, 0}));
    EXPECT_TRUE(player.Shows("Play a land")) << "of his next turn";
    player.PressKey(key_n, AltHeld);
    EXPECT_TRUE(is_at_stop());
}

TEST(ToyQuestionsTest, GamesEndEarly)
{
    ToyPlayer player;
    const auto choose = [&](const char* entry) {
        OpenGameMenu(player);
        player.Click(entry);
    };
    const char* const lost = "Torvald is the winner!";
    const struct {
        std::function<void()> Begin;
        const char *Question, *HelpPage;
        PacketKind Sent;
        const char* Result;
    } cases[] = {
        {[&] { choose("Concede?"); }, "Do you really want to concede this game?", "concede.htm",
         PacketConcedeGame, lost},
        {[&] { choose("Concede Match?"); }, "Do You Really Want to Concede Match?", "concede.htm",
         PacketResign, lost},
        {[&] { choose("Draw?"); }, "Are you sure you wish to offer a draw?", "draw.htm",
         PacketDrawOffer, "is a draw"},
        {[&] { player.Say("draw"); }, "asking for an intentional draw", "draw.htm", PacketDrawOffer,
         "is a draw"},
        {[&] { player.Say("adjourn"); }, "at a later time", "adjourn.htm", PacketAdjourn,
         "was adjourned"},
    };
    Server& server = player.TheServer();
    for (const auto& [begin, question, help_page, sent, result] : cases) {
        SCOPED_TRACE(question);
        begin();
        player.Click("No");
        EXPECT_THAT(player.Boxes(), IsEmpty());
        server.Arrivals.clear();
        begin();
        EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr(question)));
        player.Click(player.The<GUIHelpButton>());
        EXPECT_THAT(player.OpenedPage(), EndsWith(help_page));
        player.Click("Yes");
        EXPECT_THAT(player.ServerGot(sent), SizeIs(1));
        EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr(result)));
        Destroy(&TheDuel());
        server.Get<practice::Duels>().Start(
            *server.SignedInUsers().at(0), practice::ToyGame::Player::Plays);
        player.Settle();
        LetCardsLand(player);
    }
    choose("Adjourn?");
    EXPECT_THAT(player.Boxes(), ElementsAre("The practice server keeps no unfinished games."));
    EXPECT_THAT(PlayWindows, SizeIs(1));
}

TEST(ToyReplayTest, TheControlsDoWhatTheySay)
{
    Player player({.Server = {"--duel", "replay"}});
    player.SignIn();
    LetCardsLand(player);
    const auto steps = [&] { return player.ServerGot(PacketReplayStep).size(); };
    player.Click(player.WithHelp("Step"));
    LetCardsLand(player);
    EXPECT_TRUE(player.Shows("Turn 1"));
    player.Click(player.WithHelp("Next Turn"));
    LetCardsLand(player);
    EXPECT_TRUE(player.Shows("Turn 2"));
    player.PressKey(F(2));
    EXPECT_EQ(steps(), 2u);

    player.Click(player.WithHelp("Play"));
    player.Press(player.WithHelp("Stop")); // states come before he lets go
    player.Wait(3s);
    player.Release();
    const size_t played = steps();
    EXPECT_GE(played, 4u);
    player.Wait(3s);
    EXPECT_EQ(steps(), played);

    OpenGameMenu(player);
    player.Click("Stop Replaying");
    EXPECT_THAT(player.ServerGot(PacketStopReplaying), SizeIs(1));
    EXPECT_THAT(PlayWindows, IsEmpty());
}

TEST(ToyReplayTest, TheTestPlayerConcedesAtOnce)
{
    Player player(
        {.Server = {"--duel", "play"},
         .Client = {"-U", "tester", "-P", "secret", "-R", "2", "-T", "-1"}});
    player.Until([&] { return !player.ServerGot(PacketConcedeGame).empty(); });
    EXPECT_THAT(player.ServerGot(PacketResign), IsEmpty());
}

// Other servers

TEST_F(PlayingTest, OneOkayEndsATurnWithoutAnAttack)
{
    practice::Duels& duels = player.TheServer().Get<practice::Duels>();
    duels.Start(
        *player.TheServer().FindUser(Session.MyUserID), practice::ToyGame::Player::Plays, 0,
        {.Deck = std::vector<int>(40, GoatOfCivicPride)});
    player.UntilShown("mulligan");
    player.Click("No");
    player.UntilShown("Play a land");
    player.WaitUntilNothingMoves();
    player.Click("OK");
    player.Until([&] { return duels.Games.back()->Game.Turn() == 3; });
}

TEST_F(PlayingTest, AReplayAsksOnceForEachStateAndTurn)
{
    TestDuel duel(player, 2, GameServerHandoffPacket::Recorded);
    StateWriter state = PlainState();
    state.AddThing(WithActions(SentThing(8, Forest, ZONE_IN_PLAY, 0), {"One", "Two"})).Waits = true;
    for (const char* button : {"Step", "Next Turn", "Next Turn"}) {
        duel.Send(state);
        player.Click(player.WithHelp(button));
        player.Click(player.WithHelp("Step"));
    }
    EXPECT_THAT(player.ServerGot(PacketReplayNextTurn), SizeIs(1));
    EXPECT_THAT(player.ServerGot(PacketReplayStep), SizeIs(2));
    player.PressKey(key_u, AltHeld); // does nothing, or the next key would wait for its answer
    player.PressKey(F(2));
    EXPECT_THAT(player.ServerGot(PacketReplayStep), SizeIs(3));
    player.RightClick(CardOfThing(8));
    EXPECT_THAT(Menu(), IsEmpty());
}

TEST_F(PlayingTest, KeysAnswerOnceOrGoToTheChat)
{
    TestDuel duel(player);
    const struct {
        uint32_t Flags;
        unsigned Key, Held;
        PacketKind Type;
        std::vector<Numbers> Sent; // at two presses
    } cases[] = {
        {PromptOkay, F(2), 0, PacketPromptAnswer, {{1, 0}}},
        {PromptOkay, 0x1C, AltHeld, PacketPromptAnswer, {{1, 0}}},
        {PromptOkay | PromptNumber, F(2), 0, PacketPromptAnswer, {{0x4001, 2}}},
        {PromptOkay | PromptDamageOkay, F(2), 0, PacketPromptAnswer, {{0x20000, 0}}},
        {PromptYes | PromptNo, F(2), 0, PacketPromptAnswer, {}},
        {PromptOkay, F(4), 0, PacketPromptAnswer, {}},
        {PromptHotKey, F(4), 0, PacketPromptAnswer, {}},
        {PromptHotKey | PromptOkay, F(4), 0, PacketPromptAnswer, {{0x40000, 0}}},
        {PromptOkay, key_u, AltHeld, PacketUndo, {{}}},
        {0, F(3), 0, PacketFunctionKey, {{3}, {3}}},
        {0, F(9), 0, PacketFunctionKey, {{9}, {9}}},
        {0, F(10), 0, PacketFunctionKey, {}},
    };
    for (const auto& [flags, key, held, type, sent] : cases) {
        player.TheServer().Arrivals.clear();
        duel.Send(PlainState(20, {.PromptFlags = flags, .Minimum = 2, .Maximum = 5}));
        player.PressKey(key, held);
        player.PressKey(key, held);
        EXPECT_EQ(Got(player, type), sent) << flags << ' ' << key;
    }

    player.Click(GraveyardOf(1));
    player.Type("\32ok\32");
    EXPECT_EQ(TheDuel().ChatBox().InputLine->Text(), "ok");
    duel.Send(PlainState());
    player.Type("\32");
    EXPECT_THAT(player.ServerGot(PacketUndo), SizeIs(1));
}

TEST_F(PlayingTest, SeveralNameFlagsMakeOneChooser)
{
    TestDuel duel(player);
    const StateWriter state = PlainState(20, Asking(PromptNonlandName | PromptBasicLandName));
    duel.Send(state);
    player.Type("s");
    duel.Send(state);
    EXPECT_THAT(player.LinesOf(player.The<ChooserWindow>()->List), SizeIs(5));
    player.Type("\n");
    EXPECT_THAT(Got(player, PacketPromptAnswer), ElementsAre(Numbers{0x200800, Forest}));
}

TEST_F(PlayingTest, FastClicksWaitForTheirStates)
{
    TestDuel duel(player);
    const auto lands = [](int tapped, const char* second_action) {
        StateWriter state = PlainState(20, Asking(PromptOkay));
        for (int id = 8; const int card : {Forest, Island, Plains}) {
            AttrList land = SentThing(id, card, ZONE_IN_PLAY, 0, {{ATTR_TAPPED, id < 8 + tapped}});
            if (id >= 8 + tapped)
                land = WithActions(std::move(land), {id == 9 ? second_action : "Tap"});
            state.AddThing(land);
            ++id;
        }
        return state;
    };
    const auto click_all = [&] {
        player.TheServer().Arrivals.clear();
        duel.Send(lands(0, "Tap"));
        for (const int id : {8, 9, 10})
            player.Click(CardOfThing(id));
    };

    click_all();
    for (int tapped = 1; tapped <= 3; ++tapped) {
        EXPECT_THAT(ThingsThatActed(player), SizeIs(tapped));
        EXPECT_TRUE(CardOfThing(7 + tapped)->LiesSideways());
        duel.Send(lands(tapped, "Tap"));
    }
    EXPECT_THAT(ThingsThatActed(player), ElementsAre(8, 9, 10));

    click_all();
    duel.Send(lands(1, "Sacrifice"));
    duel.Send(lands(1, "Tap"));
    EXPECT_THAT(ThingsThatActed(player), ElementsAre(8));
}

TEST_F(PlayingTest, ACardsMenuOutlivesAState)
{
    TestDuel duel(player);
    const auto offer = [&](std::initializer_list<std::string> texts) {
        duel.Send(PlainState().AddThing(WithActions(SentThing(8, Forest, ZONE_IN_PLAY, 0), texts)));
    };
    GlobalPrefs.AutoYields = ~0u;
    offer({"Secret", "One"});
    player.RightClick(CardOfThing(8));
    EXPECT_THAT(Menu(), ElementsAre("One"));
    CloseMenu();
    player.Click(CardOfThing(8), platform::ShiftHeld);
    EXPECT_THAT(Menu(), ElementsAre("Secret", "One"));
    offer({});
    offer({"One", "Two"});
    EXPECT_THAT(Menu(), IsEmpty());

    player.Click(CardOfThing(8));
    offer({"Secret", "Two", "Three"});
    EXPECT_THAT(Menu(), ElementsAre("Two", "Three"));
    player.Click("Three", platform::CtrlHeld);
    EXPECT_THAT(Got(player, PacketCardAction), ElementsAre(Numbers{8, ATTR_ACTION + 2, 0}));
    player.RightClick(CardOfThing(8));
    EXPECT_THAT(Menu(), IsEmpty()) << "the state has its answer";
}

TEST_F(PlayingTest, ADroppedCardOffersWhatFitsAndTheKeysEndAChoice)
{
    TestDuel duel(player);
    AttrList stamp = WithActions(SentThing(8, Forest, ZONE_HAND, 0), {"Play", "Hit", "Tap"});
    SetAttrValue(ATTR_DRAG_TO_PLAY, 1, FindAttr(ATTR_ACTION, stamp)->ListValue);
    for (const uint32_t aimed : {ATTR_ACTION + 1, ATTR_ACTION + 2}) {
        AttrList& action = FindAttr(aimed, stamp)->ListValue;
        SetAttrValue(ATTR_TARGET_GROUP, MKALIST({{ATTR_GROUP_MAX, 1}}), action);
        SetAttrValue(ATTR_TARGET_CANDIDATES, MKALIST({{ATTR_TARGET, 9}}), action);
    }
    StateWriter state = PlainState(20, Asking(PromptOkay));
    state.AddThing(stamp).AddThing(SentThing(9, GoatOfCivicPride, ZONE_IN_PLAY, 1));
    duel.Send(state);
    player.Drag(CardOfThing(8), TheDuel().ZoneWindows().InPlayAreas()[0]);
    EXPECT_THAT(Menu(), ElementsAre("Play", "Hit", "Tap"));
    CloseMenu();
    player.Drag(CardOfThing(8), CardOfThing(9));
    EXPECT_THAT(Menu(), ElementsAre("Hit", "Tap"));
    player.Click("Tap");

    duel.Send(state);
    for (const auto& [key, held] : {std::pair(key_u, AltHeld), {F(2), 0u}}) {
        player.Click(CardOfThing(8));
        player.Click("Hit");
        EXPECT_FALSE(player.Shows("Well?"));
        player.PressKey(key, held);
    }
    EXPECT_THAT(player.ServerGot(PacketUndo), IsEmpty());
    EXPECT_THAT(
        Got(player, PacketCardAction),
        ElementsAre(
            Numbers{8, ATTR_ACTION + 2, 0x010001, 9}, Numbers{8, ATTR_ACTION + 1, 0x010000}));
}

TEST(CardMenuTest, EntriesNameTheirHalvesAndFollowTheTarget)
{
    AttrList whole = WithActions({}, {"Plain"}), half = WithActions({}, {"Secret"});
    SetAttrValue(ATTR_CARD_NAME, "Left", half);
    AttrList& action = FindAttr(ATTR_ACTION, half)->ListValue;
    SetAttrValue(ATTR_TARGET_CANDIDATES, MKALIST({{ATTR_TARGET, 20}}), action);
    SetAttrValue(
        ATTR_TARGET_CANDIDATES + 1,
        MKALIST({{ATTR_TARGET, 0}, {ATTR_TARGET + 1, -1}, {ATTR_TARGET + 2, 21}}), action);
    const MenuCard halves[] = {{9, half}};
    const CardMenuEntry plain = {"@GPlain", 8, ATTR_ACTION};
    const CardMenuEntry secret = {"@W@iLeft@i - Secret", 9, ATTR_ACTION};

    EXPECT_THAT(CardMenuEntries({8, whole}, halves, {}, true), ElementsAre(plain, secret));
    EXPECT_THAT(CardMenuEntries({8, whole}, halves, {}, false), ElementsAre(plain));
    EXPECT_THAT(CardMenuEntries({8, whole}, halves, 0, true), ElementsAre(secret));
    EXPECT_THAT(CardMenuEntries({8, whole}, halves, 21, true), IsEmpty());
}

TEST_F(PlayingTest, EveryCornerOfAStepSwitchesItsStopInAllGames)
{
    TestDuel other(player), duel(player);
    auto* const bar = player.The<TurnbarWindow>();
    for (const auto& [width, height] : {std::pair(1280, 800), {800, 580}}) {
        player.Resize(width, height);
        for (const int stage : {StageMain, StageBlockers}) {
            PlayerStatus status = {.ActivePlayer = stage == StageBlockers};
            duel.Send(StateWriter().Add(status).Add(TurnStep{.Stage = stage}));
            uint32_t& stops =
                status.ActivePlayer ? GlobalPrefs.OthersTurnStops : GlobalPrefs.MyTurnStops;
            for (const auto& [step, bit, icon, name] : bar->Rows()) {
                stops = 0;
                player.Click({bar, icon.X, icon.Y});
                EXPECT_EQ(stops, bit < 0 ? 0 : 1u << bit) << width << ' ' << step;
                player.Click({bar, icon.Right() - 1, icon.Bottom() - 2});
                EXPECT_EQ(stops, 0u) << width << ' ' << step;
            }
        }
    }

    player.Resize(1280, 800);
    OpenGameMenu(player);
    player.Click("Game Preferences");
    player.TheServer().Arrivals.clear();
    const Area upkeep = bar->Rows().at(1).Icon;
    player.Click({bar, upkeep.X, upkeep.Y});
    const std::vector<Numbers> sent = Got(player, PacketGamePreferences);
    ASSERT_THAT(sent, SizeIs(2));
    EXPECT_EQ(sent[1].at(5), 1u);
}

TEST_F(PlayingTest, TheGameMenuOffersWhatFitsTheGame)
{
    using Handoff = GameServerHandoffPacket;
    const char *const display = "Display Preferences", *const game = "Game Preferences";
    const struct {
        int Seats;
        uint32_t Flags;
        Player::Texts Entries;
    } cases[] = {
        {2, Handoff::DrawOffers, {display, game, "Concede?", "Adjourn?", "Draw?", "Help"}},
        {3, Handoff::DrawOffers, {display, game, "Concede?", "Adjourn?", "Help"}},
        {1, 0, {display, game, "Concede?", "Help"}},
        {2, Handoff::Recorded, {display, "Stop Replaying"}},
        {2, Handoff::Recorded | Handoff::Watch, {display, "Stop Watching"}},
    };
    for (const auto& [seats, flags, entries] : cases) {
        TestDuel duel(player, seats, flags);
        OpenGameMenu(player);
        EXPECT_EQ(Menu(), entries);
        flags& Handoff::Watch ? player.Click("Stop Watching") : CloseMenu();
        Destroy(FindDuel(duel.Line->Handoff.GameID));
    }
    EXPECT_THAT(player.ServerGot(PacketStopWatching), SizeIs(1));
}

TEST_F(PlayingTest, ADrawOfferLeavesNothingBehind)
{
    TestDuel duel(player);
    const uint32_t id = duel.Line->Handoff.GameID;
    const auto offer = [&](uint32_t game) {
        player.ServerSends(Packet(PacketDrawOffer).U32(game));
    };
    offer(id);
    player.Wait(60s);
    offer(id);
    player.Wait(90s);
    EXPECT_THAT(player.Boxes(), SizeIs(1));
    player.Wait(2s);
    EXPECT_THAT(player.Boxes(), IsEmpty());

    offer(id + 8); // of a game whose decks are being built
    player.Click("No");
    offer(id);
    duel.Send(Packet(PacketCancelGame).U32(id));
    EXPECT_THAT(player.Boxes(), IsEmpty());
    EXPECT_FALSE(Modal);
    EXPECT_THAT(Got(player, PacketDrawOffer), ElementsAre(Numbers{id + 8, 0}));
}

TEST_F(PlayingTest, RevealedCardsLieLikeStairsAndChatNamesShowTheirCard)
{
    TestDuel duel(player);
    std::vector<int> offsets;
    for (const uint32_t seat : {1, 1, 1, 2, -1, 1, 1})
        duel.Send(Packet(PacketRevealCard).U32(seat).U32(Forest));
    player.WaitUntilNothingMoves();
    const std::vector<CardPopupWindow*> windows = player.All<CardPopupWindow>();
    for (const CardPopupWindow* window : windows)
        offsets.push_back(window->X - windows.back()->X);
    EXPECT_THAT(offsets, ElementsAre(0, 60, 40, 20, 0));
    EXPECT_THAT(player.ClientLog(), HasSubstr("there is no seat 2"));

    duel.Send(ChatPacket({CHAT_DUEL, duel.Line->Handoff.GameID}, 901, "@[Petty Cash@]"));
    player.DoubleClick(Spot("Petty Cash").In(TheDuel().ChatBox().ChatText));
    const AttrList& shown = player.The<CardPreviewWindow>()->CardAttributes;
    EXPECT_EQ(GetAttrValue(ATTR_CARD_ID, 0, shown), PettyCash);
}

TEST_F(PlayingTest, AWarningBlinksUntilTheNextState)
{
    TestDuel duel(player);
    const auto blinks = [&] {
        std::set<std::string> pictures;
        for (int look = 0; look < 4; ++look) {
            player.Wait(1s);
            player.SavePicture("bar.png");
            pictures.insert(player.ReadFile("bar.png"));
        }
        return pictures.size() > 1;
    };
    duel.Send(PlainState(20, Asking(PromptOkay)));
    KeyOwner = nullptr; // no caret
    GlobalPrefs.InterfaceSounds = false;
    duel.Send(Packet(PacketInactionWarning));
    EXPECT_FALSE(blinks());
    GlobalPrefs.InterfaceSounds = true;
    duel.Send(Packet(PacketInactionWarning));
    EXPECT_TRUE(blinks());
    duel.Send(PlainState(20, Asking(PromptOkay)));
    EXPECT_FALSE(blinks());
}

TEST(ToyGameTest, CardsWithoutARowOfTheirOwnCanBePlayedToo)
{
    constexpr int instant = 1007, creature = 1009, artifact = 1022, land = 2020;
    ToyPlayer player("1007,1009,1022,2020");
    for (const int card : {land, creature, artifact, instant})
        player.Play(card);
    EXPECT_THAT(CardsIn(ZoneKind::InPlay), SizeIs(3 + 3)); // beside his first Forests
    EXPECT_TRUE(CardToClick(land, ZoneKind::InPlay));
    EXPECT_EQ(PanelOf(0)->ShownLife(), 23);
}

TEST(ToyGameTest, ASecondClickTakesAFighterBackUnlessItIsADoubleClick)
{
    Player player(Holding({KilnApprentice}));
    BeginToyGame(player);
    player.Click(InHand(KilnApprentice));
    const auto creature = [] { return CardIn(KilnApprentice, ZoneKind::InPlay); };
    for (const auto& [question, mark] :
         {std::pair("Choose your attackers.", ATTR_ATTACKING),
          {"Choose your blockers.", ATTR_IS_BLOCKING}}) {
        const auto fights = [&] { return GetAttrValue(mark, 0, creature()->CardAttributes) != 0; };
        GoOnUntilAsked(player, question);
        player.DoubleClick(creature());
        EXPECT_TRUE(fights());
        player.Wait(1s);
        player.Click(creature());
        EXPECT_FALSE(fights());
        EXPECT_TRUE(player.Shows(question));
    }
}

TEST(ToyGameTest, AMulliganBringsANewHandWithACardLess)
{
    const Player player; // reads the cards
    for (const bool is_old : {false, true}) {
        practice::ToyGame game(
            {"Mara", "Tadeus"}, practice::ToyGame::Player::Plays,
            {.Deck = std::vector<int>(40, Forest), .IsOld = is_old});
        std::vector<practice::ToyThing*> hand = game.In(ZONE_HAND, 0),
                                         next = game.In(ZONE_LIBRARY, 0);
        hand.pop_back();
        next.resize(hand.size());
        game.Answer(PromptYes, 0);
        EXPECT_EQ(game.In(ZONE_HAND, 0), is_old ? hand : next);
    }
}

TEST(GameSoundTest, ASoundPlaysAtOnceOrWithTheNextState)
{
    const SoundCard card;
    card.PlugIn();
    Player player;
    GlobalPrefs.InterfaceSounds = false;
    player.SignIn();
    TestDuel duel(player);
    const int before = SoundingVoices();
    const auto sound = [&](int slot, const char* name = "sounds/bell.wav") {
        duel.Send(Packet(PacketGameSound).U32(0).U32(uint32_t(slot)).Text(name));
    };
    for (const int slot : {-2, 5, 5, 100})
        sound(slot);
    sound(-1, "../world/sounds/bell.wav");
    EXPECT_EQ(SoundingVoices() - before, 0);
    sound(-1);
    EXPECT_EQ(SoundingVoices() - before, 1);
    duel.Send(PlainState());
    duel.Send(PlainState());
    EXPECT_EQ(SoundingVoices() - before, 2);
    EXPECT_THAT(player.ClientLog(), HasSubstr("there is no slot 100"));
    EXPECT_THAT(player.ClientLog(), HasSubstr("may not be played"));
}

} // namespace
