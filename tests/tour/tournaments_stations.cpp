#include "client/tournaments/tournament_steps.h"
#include "tour/tour.h"

namespace {

void ShowDraftOptions(Player& player)
{
    OpenOptionsIn(player, "Drafts");
    player.Fill(DeckField(player), LegalDeck);
    TakePicture(player, "constructed");
    Choose(player, Setting::Type, "Booster Draft");
    player.Fill(ControlOf(player, Setting::Description), "Late packs");
    TakePicture(player);
    player.Click("OK");
    player.Wait(platform::seconds(5));
    TakePicture(player, "waiting");
}

void ShowSwissOptions(Player& player)
{
    OpenOptionsIn(player, "Tourneys");
    Choose(player, Setting::Size, "Min 65, Max 128, 7 rounds");
    Choose(player, Setting::StartingTime, "Specify");
    Choose(player, Setting::CutTo, "32");
    Choose(player, Setting::RoundsBeforeCut, "5");
    Choose(player, Setting::TypeAfterCut, "Booster Draft");
    TakePicture(player);
    Choose(player, Setting::Type, "Rochester Draft");
    TakePicture(player, "longest");
    Choose(player, Setting::Type, "Constructed");
    player.Click("OK");
    TakePicture(player, "queue");
}

void ShowLeagueOptions(Player& player)
{
    OpenOptionsIn(player, "Leagues", "New League");
    Choose(player, Setting::Size, "Custom");
    Choose(player, Setting::DaysBetweenPacks, "1 week");
}

void ShowMyGames(Player& player)
{
    player.SignIn();
    OpenMyGames(player);
    player.Click("40304");
    TakePicture(player);
    OpenRatingsTab(player);
    TakePicture(player, "ratings");
}

const Station stations[] = {
    {"draft_options", ShowDraftOptions},
    {"swiss_options", ShowSwissOptions, AsManager},
    {"league_options", ShowLeagueOptions, AsManager},
    {"my_games", ShowMyGames},
};

} // namespace
