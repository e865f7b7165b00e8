#pragma once

#include "base/bytes.h"

#include <string>
#include <vector>

// What the server says of a game's table while it waits for players. Plain data.

struct SeatedPlayer {
    std::string Name;
    uint8_t Seat = 0; // as it was sent: the table may have no such seat
    uint8_t Avatar = 0;
    bool FirstMark = false, SecondMark = false; // the overlays of his avatar
};

struct GameTableStatus {
    uint32_t GameID = 0, HostID = 0;
    uint32_t Type = 0;
    uint8_t PlayFormat = 0;
    bool IsTournamentQueue = false; // has no table to show
    uint8_t RoomStyle = 0;
    std::vector<SeatedPlayer> Players;
};

// With the players whose records are whole.
GameTableStatus ReadGameTableStatus(ByteView packet);
