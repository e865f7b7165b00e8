#pragma once

#include "base/bytes.h"
#include "base/result.h"
#include "client/duel/seating.h"

#include <array>
#include <optional>

// How the states of a game travel: whole or as the difference to one of eight earlier ones, in as
// many packets as that takes. Plain data.

constexpr size_t StatePacketHeaderSize = 78;
constexpr int StateSlots = 8;

// What a packet says about the bytes that it carries.
enum StatePacketFlag : uint8_t {
    StateIsDifference = 0x1,
    StateFirstFragment = 0x2,
    StateLastFragment = 0x4,
};

// The time that each seat has left.
struct GameClocks {
    std::array<int, MostSeats> Ticks{};
    int RunningSeat = -1; // -1: the state says nothing of the clocks
};

// A state that has come whole and is sound, but is not read yet (game_state.h).
struct StoredState {
    ByteView Elements; // valid until the store takes its next packet
    uint32_t ElementCount = 0;
    GameClocks Clocks;
    bool Waits = false; // a replay stops here until it is asked to go on
};

class StateStore {
public:
    // Gives a state after its last packet, and nothing after the others. After a failure the game
    // cannot be followed any longer.
    Result<std::optional<StoredState>> Take(ByteView packet);

private:
    Bytes fragments_;
    std::array<std::optional<Bytes>, StateSlots> slots_;
};

Error DamagedState(const std::string& what);
