#pragma once

#include "base/bytes.h"
#include "client/duel/seating.h"

// How a game has ended, in words for the player. Plain data.

struct GameResults {
    bool WasAdjourned = false;
    std::string Text;
    const char* Sound = nullptr; // null for none
};

constexpr size_t LeastGameOverSize = 21;
GameResults ReadGameResults(ByteView packet, const Seating& seats, int turn);
