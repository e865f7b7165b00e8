#pragma once

#include "client/duel/game_state.h"

#include <array>
#include <vector>

// The states of a game as a game server sends them (client/duel/state_store.h).

namespace practice {

// Puts a state together, element by element.
class StateWriter {
public:
    StateWriter& Add(const PlayerStatus& status);
    StateWriter& Add(const TurnStep& step);
    StateWriter& Add(const ManaPool& pool);
    StateWriter& Add(const SeatAnimation& animation);
    StateWriter& Add(const DamageToAssign& damage);
    StateWriter& AddThing(const AttrList& attributes, int from_zone = -1);

    Bytes Elements;
    uint32_t ElementCount = 0;
    GameClocks Clocks;
    bool Waits = false;

private:
    StateWriter& Add(StateElement type, ByteWriter& element);
};

// The packets of a state: whole, or as the difference to what the client has in that slot.
std::vector<Bytes>
StatePackets(const StateWriter& state, int slot, const Bytes* base, size_t fragment_size = 1000);

// Goes round a client's slots, with differences once they are filled.
class StateSlotRing {
public:
    std::vector<Bytes> PacketsOf(const StateWriter& state);

private:
    std::array<Bytes, StateSlots> slots_;
    int next_ = 0;
};

} // namespace practice
