#include "client/lobby/lobby_steps.h"
#include "client/lobby/room_display.h"
#include "tour/tour.h"

namespace {

void EnterHall(Player& player)
{
    player.SignIn();
    player.UntilShown("Welcome!");
}

void Enter(Player& player, const char* signpost)
{
    EnterHall(player);
    ClickInRoom(player, signpost);
}

void ShowHall(Player& player)
{
    EnterHall(player);
    player.Type("Good evening, all!\n");
    player.Wait(platform::seconds(2));
}

void ShowGamesRoom(Player& player)
{
    Enter(player, "Games");
    TakePicture(player);
    player.Click(player.The<GUIToggleButton>(player.The<RoomDisplayWindow>()));
    player.Click("Name");
    player.Click("Bring your best");
    TakePicture(player, "list");
}

void ShowEventsRoom(Player& player)
{
    Enter(player, "Events");
}

void ShowClansRoom(Player& player)
{
    Enter(player, "Clans");
    player.Click("New Clan");
}

void ShowLogOut(Player& player)
{
    EnterHall(player);
    player.Click(player.WithHelp("Log Out"));
}

const Station stations[] = {
    {"hall", ShowHall},
    {"games_room", ShowGamesRoom},
    {"events_room", ShowEventsRoom},
    {"clans_room", ShowClansRoom},
    {"log_out", ShowLogOut},
};

} // namespace
