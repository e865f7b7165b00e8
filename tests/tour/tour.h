#pragma once

#include "client/player.h"

#include <string>

// The tour plays to everything that is worth seeing and saves pictures for people to look at. A
// subject has one file of stations, which names them at its end:
//
//     const Station stations[] = {
//         {"hall", ShowHall},
//         {"busy_servers", ShowBusyServers, {.Server = {"--busy", "1"}}},
//     };
//
// Each station runs in a process of its own, with a new player in front of the sign-in window.
struct Station {
    Station(const char* name, void (*play)(Player& player), PlayerOptions options = {});

    const char* const Name;
    void (*const Play)(Player& player);
    const PlayerOptions Options;
};

// Saves the screen as STATION.png, or as STATION_DETAIL.png. A station that takes no picture gets
// one at its end.
void TakePicture(Player& player, const std::string& detail = "");
