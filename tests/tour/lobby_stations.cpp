#include "client/chat/user_actions.h"
#include "client/lobby/lobby_player.h"
#include "client/lobby/lobby_steps.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "gui/toolkit_messages.h"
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
    Enter(player, "Drafts");
}

void ShowLeaguesRoom(Player& player)
{
    Enter(player, "Leagues");
}

void ShowTournamentsRoom(Player& player)
{
    Enter(player, "Tourneys");
}

void ShowClansRoom(Player& player)
{
    Enter(player, "Clans");
    player.Click("New Clan");
}

// Their buttons are for captains of a clan or a team.
void ShowRareForms(Player& player)
{
    EnterHall(player);
    Send(MainWindow->Room, {.Code = RoomWindow::MessageClanMessage});
    TakePicture(player, "clan_message");
    player.Click("Cancel");
    Send(player.The<RoomDisplayWindow>(), {.Code = MessageMenuChosen, .P1 = UserActionNameTeam});
    player.Type("The Owls");
    TakePicture(player, "team_name");
}

void ShowManagersQuestions(Player& player)
{
    RoomState room = BareRoom(RoomOpenChat | RoomListsEvents);
    room.Tables = {{{}, "Name&About", {{{.Action = ActionGoTo, .ID = 0x6A}, "Owls&Up all night"}}}};
    room.Buttons = {{{.Action = ActionDeleteClan}, "Dissolve"}, {{.Action = ActionDrop}, "Drop"}};
    EnterHall(player);
    for (const ByteWriter& packet :
         practice::RoomPackets(LobbyPlayer::Written(room), {room.Head.Number, 100, false, 8000}))
        player.ServerSends(packet);

    player.Click("Owls");
    const std::pair<const char*, const char*> questions[] = {
        {"Delete", "delete"}, {"Finish", "finish"}, {"Dissolve", "clan"}, {"Drop", "drop"}};
    for (const auto& [button, picture] : questions) {
        player.Click(button);
        TakePicture(player, picture);
        player.Click("No");
    }
}

void ShowTableHelp(Player& player)
{
    Enter(player, "Games");
    const GUIObject* const room = player.The<RoomBitmapsWindow>();
    player.PointAt({room, room->Width / 2 + 45, room->Height / 2 - 5}); // the middle table
    player.UntilShown("Click to join");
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
    {"leagues_room", ShowLeaguesRoom},
    {"tournaments_room", ShowTournamentsRoom},
    {"clans_room", ShowClansRoom},
    {"lobby_form", ShowRareForms},
    {"manager", ShowManagersQuestions, {.Server = {"--account", "0x1020"}}},
    {"table_help", ShowTableHelp},
    {"log_out", ShowLogOut},
};

} // namespace
