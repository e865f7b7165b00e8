#pragma once

#include "net/aes.h"
#include "net/socket_connection.h"
#include "session/most_seats.h"

#include <array>
#include <optional>
#include <string>

// What the login server says when a game or a draft starts: where it is played, with which key, and
// who sits at the table. The window keeps a copy, with which it comes back after losing its line.
struct GameServerHandoffPacket {
    static constexpr size_t NameSize = 30, BackgroundSize = 13; // in the packet

    enum Flag : uint32_t {
        Recorded = 1, // a replay, or a tutorial when its script is there
        Watch = 2,
        DrawOffers = 4,
    };

    struct Seat {
        uint32_t UserID = 0;
        std::string Name;
        std::string Background; // a file of the folder "playback"
        uint16_t Avatar = 0;
    };

    NodeAddress Address{};
    uint32_t Port = 0; // only its low 16 bits count
    Rijndael::Key Key{};

    uint32_t GameID = 0;
    uint32_t TournamentID = 0; // 0 for a game that is not part of one
    uint32_t MatchFormat = 0;
    uint32_t GameType = 0;
    uint32_t Flags = 0;
    uint32_t ScriptNumber = 0;
    uint8_t RoomPicture = 0;

    std::array<Seat, MostSeats> Seats;
    uint8_t NSeats = 0; // as the server says it: may be more than MostSeats
    uint8_t Seating = 0;

    bool IsDraft() const { return (GameID & 7) == 7; }
    bool HasTeams() const { return Seating & 0xC0; }
};

// Nothing when the packet is too short.
[[nodiscard]] std::optional<GameServerHandoffPacket> ReadHandoff(ByteView packet);
