#pragma once

#include "practice/server/toy_game.h"
#include "session/game_server_handoff.h"

namespace practice {

// How a game ended. The winner is a seat.
struct GameEnd {
    enum Kind : uint8_t { Won, Drawn, Adjourned };
    Kind How = Won;
    uint8_t Winner = 0;

    std::array<uint8_t, MostSeats> Results() const; // by seat, as the client is told
};

// All that makes a toy game what it was. There is no chance in it, so that it can be played again:
// with the same cards, and the same packets of the player after the same steps.
struct GameRecording {
    struct Move {
        uint32_t Step; // so many came before it
        Bytes Packet;
    };

    GameServerHandoffPacket Table;
    ToyGame::Setup Setup;
    std::vector<Move> Moves;
    uint32_t Steps = 0;
    GameEnd End;

    // The player's at the beginning. His client tells it before anything else.
    std::string ChosenBackground() const;
};

Bytes WriteRecording(const GameRecording& recording);
std::optional<GameRecording> ReadRecording(ByteView bytes);

} // namespace practice
