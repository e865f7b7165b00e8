#include "client/games/game_steps.h"
#include "client/lobby/lobby_games.h"
#include "practice/server/residents.h"
#include "tour/tour.h"

#include <fstream>

namespace {

void ShowNewGame(Player& player)
{
    EnterGamesRoom(player);
    player.Click("New Game");
    player.Fill(DeckField(player), LegalDeck);
    TakePicture(player);
    ChooseInMenu(player, "Open Harbour", "Lanternmouth Themes");
    TakePicture(player, "theme");
    player.Click(player.Near<GUIDropDownBox>("Lanternmouth Themes")->Button);
    TakePicture(player, "menu");
}

void ShowRefusedDecks(Player& player)
{
    EnterGamesRoom(player);
    std::ofstream("dreams.dec") << "Valdrin deck 1\n[deck] list\n1 77777 - Pie in the Sky\n";
    player.Click("New Game");
    for (const std::string deck : {"lost", "dreams"}) {
        player.Fill(DeckField(player), deck + ".dec");
        player.Click("OK");
        TakePicture(player, deck);
        player.Click("Yes");
    }
}

void ShowChallenges(Player& player)
{
    EnterGamesRoom(player);
    player.RightClick("Saffi");
    player.Click("Challenge");
    TakePicture(player, "form");
    player.Click("Cancel");

    player.DoubleClick("Saffi");
    player.Type("challenge\n");
    player.UntilShown("Do you accept?");
    TakePicture(player, "question");
    player.Click("Accept");
    TakePicture(player, "deck");
}

void ShowWaitingRoomOfTwo(Player& player)
{
    EnterGamesRoom(player);
    player.Click("New Game");
    player.Fill(DeckField(player), LegalDeck);
    player.Click("OK");
    TakePicture(player, "alone");
    player.UntilShown("Press Start to Begin");
    TakePicture(player);
    player.Click("Start");
    player.Wait(platform::seconds(3));
    TakePicture(player, "started");
}

void ShowWaitingRoomOfFour(Player& player)
{
    EnterGamesRoom(player);
    player.Click("New Game");
    ChooseInMenu(player, "Constructed", "Sealed");
    ChooseInMenu(player, "Two players", "Four players");
    player.Click("OK");
    player.UntilShown("Press Start to Begin");
    TakePicture(player);
    const AvatarRoom* const table = player.The<AvatarRoom>();
    player.Press(OnSeat(table, 2));
    player.PointAt(OnSeat(table, 0));
    TakePicture(player, "drag");
    player.Release();
}

void ShowTableSizes(Player& player)
{
    player.SignIn();
    for (const int seats : {3, 6, 8}) {
        TestTable table = {.Seats = seats, .Names = {}};
        for (int seat = 0; seat < seats; ++seat)
            table.Names.emplace_back(practice::Residents[seat].Name);
        player.ServerSends(table.Status());
        TakePicture(player, std::to_string(seats));
        DropGameTable(table.ID);
    }
    player.ServerSends(TestTable{.ID = 0x80000010, .IsQueue = true}.Status());
    TakePicture(player, "queue");
    DropGameTable(0x80000010);
    player.ServerSends(TestTable{.ID = 0x80000018, .Seats = 8}.Status());
    player.Click("Start");
    TakePicture(player, "too_few");
}

const Station stations[] = {
    {"new_game", ShowNewGame},
    {"refused_deck", ShowRefusedDecks},
    {"challenge", ShowChallenges},
    {"waiting_room_of_two", ShowWaitingRoomOfTwo},
    {"waiting_room_of_four", ShowWaitingRoomOfFour},
    {"table_sizes", ShowTableSizes},
};

} // namespace
