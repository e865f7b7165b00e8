#pragma once

#include "client/games/game_steps.h"
#include "client/tournaments/game_list_window.h"
#include "client/tournaments/tournament_options.h"
#include "gui/tab_list.h"

// What tests and the tour do with the tournament options and My Games.

inline const PlayerOptions AsManager = {.Server = {"--account", "0x20"}};

inline void OpenOptionsIn(Player& player, const char* room, const char* button = "New Event")
{
    player.SignIn();
    ClickInRoom(player, room);
    player.Click(button);
}

// The form's last children are its controls, in the order of the settings.
inline GUIObject* ControlOf(Player& player, Setting setting)
{
    const auto& children = player.The<StartTournamentWindow>()->Children();
    return children.at(children.size() - SettingCount + size_t(setting));
}

// The entry must be among those that the menu shows without scrolling.
inline void Choose(Player& player, Setting menu, const char* entry)
{
    player.Click(static_cast<GUIDropDownBox*>(ControlOf(player, menu))->Button);
    player.Click(Spot(entry).In(player.The<GUIMenuObject>()));
}

inline GameListWindow* OpenMyGames(Player& player)
{
    player.Click(player.WithHelp("My Games"));
    return player.The<GameListWindow>();
}

inline void OpenRatingsTab(Player& player)
{
    constexpr int on_second_tab = 120;
    player.Click({player.The<TabList>(player.The<GameListWindow>()), on_second_tab, 10});
}
