#pragma once

#include "client/chat/chat_panel.h"
#include "client/lobby/room_canvas.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/player.h"
#include "gui/text_box.h"

// What tests and the tour do in the lobby.

// A signpost or a table of the room's picture, by the words under it.
inline void ClickInRoom(Player& player, const char* words, Caller caller = Caller::current())
{
    player.Click(Spot(words, caller).In(player.The<RoomBitmapsWindow>(nullptr, caller)));
}

inline GUIUnFramedChatBox& RoomChat(Player& player)
{
    return *player.The<GUIUnFramedChatBox>(MainWindow->Room);
}

// From the menu of somebody in the room.
inline void ChooseForUser(Player& player, const char* name, const char* entry)
{
    player.RightClick(Spot(name).In(RoomChat(player).UserList));
    player.Click(entry);
}
