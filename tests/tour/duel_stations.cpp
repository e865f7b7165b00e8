#include "client/chat/chat_panel.h"
#include "client/duel/toy_duel.h"
#include "gui/string_gadget.h"
#include "preferences/preferences.h"
#include "tour/tour.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace {

bool SomeCardHas(uint32_t attribute)
{
    return std::ranges::any_of(TheDuel().ZoneWindows().AllCards(), [&](const auto* card) {
        return GetAttrValue(attribute, 0, card->CardAttributes) != 0;
    });
}

void PlayADuel(Player& player)
{
    player.SignIn();
    player.UntilShown("mulligan");
    LetCardsLand(player);
    TakePicture(player, "mulligan");
    player.Click("No");
    player.UntilShown("Play a land");
    player.Click(CardToClick(practice::Forest, ZoneKind::InPlay));
    player.PointAt(CardToClick(practice::FoundryDragon, ZoneKind::Hand));
    TakePicture(player, "main");
    PlayUntil(player, [] { return SomeCardHas(ATTR_IS_BLOCKING); });
    LetCardsLand(player);
    TakePicture(player, "block");
    PlayUntil(player, [life = PanelOf(1)->ShownLife()] { return PanelOf(1)->ShownLife() < life; });
    TakePicture(player, "wound");
    PlayUntil(player, [&] { return !player.Boxes().empty(); });
    player.PointAt("OK");
    TakePicture(player, "results");
}

void TakePicturesOfThreeSizes(Player& player, const std::string& detail)
{
    for (const auto& [width, height] : {std::pair(1920, 1080), {1280, 800}, {800, 580}}) {
        player.Resize(width, height);
        TakePicture(player, detail + "_" + std::to_string(width));
    }
}

void WatchADuel(Player& player)
{
    GlobalPrefs.OthersCardSize = 2;
    GlobalPrefs.OthersLandArrangement = PrefVars::Diagonal;
    player.SignIn();
    const auto until = [&](const std::function<bool()>& holds) { player.Until(holds, 600s); };
    until([] { return SomeCardHas(ATTR_IS_BLOCKING) && SomeCardHas(ATTR_LINKED_TO); });
    TakePicturesOfThreeSizes(player, "block");

    until([] { return TheDuel().ZoneWindows().IsShown(ZoneKind::Stack); });
    player.Click(GraveyardOf(0));
    player.PointAt(CardsIn(ZoneKind::Stack).at(0));
    TakePicturesOfThreeSizes(player, "stack");
}

// What the toy game never shows: the pop-up zones, a revealed hand, mana to choose, wounds and
// healing, and a long question.
void ShowAllZones(Player& player)
{
    using namespace practice;
    player.SignIn();
    TestDuel duel(player);
    duel.Send(PlainState(12));

    PlayerStatus status;
    status.Seats[0] = {.Life = 16, .HandSize = 2, .LibrarySize = 120, .GraveyardSize = 9};
    status.Seats[1] = {.Life = 2, .DamageColour = COLOR_RED, .HandSize = 1, .LibrarySize = 8};
    StateWriter state;
    state.Add(status).Add(ManaPool{0, {1, 0, 12, 3, 0, 2}});
    state.Add(TurnStep{
        .Stage = StageCleanup,
        .PromptFlags = PromptAnyMana | PromptOnlyManaInPool | PromptYes | PromptNo | PromptCancel,
        .Text =
            "The clerk would like to know which mana pays the fee, and whether you want a receipt.",
    });
    constexpr int split_card = 2016;
    state.AddThing(SentThing(8, split_card, ZONE_HAND, 0));
    state.AddThing(SentThing(9, FoundryDragon, ZONE_HAND + 1, 1));
    state.AddThing(SentThing(10, QueueWarden, ZONE_TRIGGERS, 0));
    state.AddThing(SentThing(11, MunicipalHedge, ZONE_REMOVED, 1));
    state.AddThing(SentThing(12, Island, ZONE_LIBRARY, 0, {{ATTR_SELECT_ZONE, 1}}));
    state.AddThing(SentThing(13, Plains, ZONE_LIBRARY, 0, {{ATTR_SELECT_ZONE, 2}}));
    duel.Send(state);
    player.Wait(660ms);
    TakePicture(player);

    state = PlainState(20, Asking(PromptOkay, "Have a look around."));
    constexpr int unknown_zone = 0xF5000;
    state.AddThing(SentThing(8, Ballast, ZONE_SIDEBOARD, 0));
    state.AddThing(SentThing(9, FinalNotice, ZONE_REMOVED, 0, {{ATTR_MADNESS, 1}}));
    duel.Send(state);
    TakePicture(player, "madness");
    duel.Send(PlainState().AddThing(SentThing(10, Pigeon, unknown_zone, 1)));
    TakePicture(player, "unknown");

    state = PlainState(20, Asking(PromptOkay, "Pay your respects."));
    for (int id = 8; const int card : {GullWithAPlan, Lamplighter, FoundryDragon, FinalNotice})
        for (const int seat : {0, 1})
            state.AddThing(SentThing(id++, card, ZONE_GRAVEYARD + seat, seat));
    duel.Send(state);
    player.Click(GraveyardOf(0));
    TakePicture(player, "graveyards");
}

void OpenEveryBox(Player& player)
{
    BeginToyGame(player);
    const auto say_no = [&](const char* detail) {
        TakePicture(player, detail);
        player.Click("No");
    };
    OpenGameMenu(player);
    player.Click("Concede?");
    say_no("concede");
    OpenGameMenu(player);
    player.Click("Concede Match?");
    say_no("concede_match");
    player.RightClick(TheDuel().ChatBox().InputLine);
    TakePicture(player, "canned_lines");
    player.Click(Spot::OnScreen(1, 1));
    player.Fill(TheDuel().ChatBox().InputLine, "adjourn\n");
    say_no("adjourn");
    player.Fill(TheDuel().ChatBox().InputLine, "draw\n");
    say_no("draw");
    player.ServerSends(Packet(PacketCancelGame)
                           .U32(TheDuel().Handoff.GameID)
                           .Text("The game server has closed for lunch."));
    TakePicture(player, "cancelled");
}

void MeetTooManyPlayers(Player& player)
{
    player.SignIn();
    const TestDuel crowded(player, MostSeats + 1);
    player.UntilShown("invalid number of players");
}

PlayerOptions Watching(const char* seats)
{
    return {.Server = {"--duel", "watch", "--seats", seats, "--step", "500"}};
}

const Station stations[] = {
    {"duel", PlayADuel, {.Server = {"--duel", "play", "--step", "500"}}},
    {"duel_zones", ShowAllZones},
    {"duel_boxes", OpenEveryBox, {.Server = {"--duel", "play"}}},
    {"duel_refused", MeetTooManyPlayers},
    {"duel_of_2", WatchADuel, Watching("2")},
    {"duel_of_3", WatchADuel, Watching("3")},
    {"duel_of_4", WatchADuel, Watching("4")},
    {"duel_of_8", WatchADuel, Watching("8")},
};

} // namespace
