#include "client/duel/test_duel.h"
#include "client/settings/preferences.h"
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
    TakePicture(player, "mulligan");
    player.Click("No");
    player.UntilShown("Play a land");
    player.Click(CardToClick(practice::Forest, ZoneKind::InPlay));
    player.PointAt(CardToClick(practice::FoundryDragon, ZoneKind::Hand));
    TakePicture(player, "main");
    PlayUntil(player, [] { return SomeCardHas(ATTR_IS_BLOCKING); });
    TakePicture(player, "block");
    PlayUntil(player, [] { return PanelOf(1)->ShownLife() < 20; });
    TakePicture(player, "wound");
    PlayUntil(player, [&] { return !player.Boxes().empty(); });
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

PlayerOptions Watching(const char* seats)
{
    return {.Server = {"--duel", "watch", "--seats", seats, "--step", "500"}};
}

const Station stations[] = {
    {"duel", PlayADuel, {.Server = {"--duel", "play", "--step", "500"}}},
    {"duel_of_2", WatchADuel, Watching("2")},
    {"duel_of_3", WatchADuel, Watching("3")},
    {"duel_of_4", WatchADuel, Watching("4")},
    {"duel_of_8", WatchADuel, Watching("8")},
};

} // namespace
