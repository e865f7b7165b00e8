#include "build_folders.h"
#include "client/decks/deck_helpers.h"
#include "client/decks/statistics_window.h"
#include "tour/tour.h"

namespace {

StatisticsWindow& OpenWith(Player& player, const std::string& deck)
{
    player.SignIn();
    OpenDeckEditor(player);
    LoadDeck(player, deck);
    return OpenStatistics(player);
}

void ShowAnalysis(Player& player)
{
    OpenWith(player, "decks/Red Tape.dec");
    TakePicture(player);
    LoadDeck(player, TestsFolder + "/client/decks/all_types.dec");
    TakePicture(player, "all_types");
}

void ShowChances(Player& player)
{
    OpenStatisticsTab(player, OpenWith(player, "decks/Red Tape.dec"), 1);
    player.Click(player.WithHelp("Any Land"));
    for (int i = 0; i < 3; ++i)
        player.Click("Add 1");
    player.Click(player.WithHelp("Any Artifact"));
    player.Click("Or");
    player.Click(player.WithHelp("Any Sorcery"));
    TakePicture(player);
}

void ShowFormats(Player& player)
{
    OpenStatisticsTab(
        player, OpenWith(player, "decks/themedecks/Lanternmouth/Nobody Mowed.dec"), 2);
    TakePicture(player);
}

const Station stations[] = {
    {"statistics_analysis", ShowAnalysis},
    {"statistics_chances", ShowChances},
    {"statistics_formats", ShowFormats},
};

} // namespace
