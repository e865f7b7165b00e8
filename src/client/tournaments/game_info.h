#pragma once

#include "base/md5.h"

#include <optional>
#include <span>

// A game that the player has taken part in, as plain data, and the forms in which it is stored.

struct GameInfo {
    static constexpr size_t MostPlayers = 8, LongestName = 29;
    static constexpr size_t RecordSize = 292; // in a packet
    static constexpr uint8_t Won = 2;         // other results mean nothing here

    struct Player {
        uint32_t ID = 0;
        std::string Name;

        bool operator==(const Player&) const = default;
    };

    uint32_t ID = 0;
    uint32_t Date = 0;                // in seconds since 1970
    uint8_t Type = 0, PlayFormat = 0; // session/game_types.h
    uint8_t Completed = 0;

    // Both by seat. A change of a known game brings results, but need not name the players.
    std::vector<Player> Players;
    std::array<uint8_t, MostPlayers> Results{};

    bool HasOpponents() const { return Players.size() > 1; }
    bool operator==(const GameInfo&) const = default;
};

// Takes the record in any case. Nothing for one that is cut short or has too many players.
std::optional<GameInfo> ReadGameRecord(ByteReader& packet);
void WriteGameRecord(ByteWriter& packet, const GameInfo& game);

// A damaged record ends the list. A file of another version has no games.
std::vector<GameInfo> ReadGamesFile(ByteView file);
Bytes WriteGamesFile(std::span<const GameInfo> games);

// By which the server sees that it need not send the list.
MD5Digest CalcLocalGamesMD5(std::span<const GameInfo> games);

// Its cells in the table of games.
std::string GameLineText(const GameInfo& game);
