#pragma once

#include "base/bytes.h"

#include <array>
#include <vector>

// What a draft server says about cards and seats, as plain values. The readers take packets that
// have their fixed part; lists are cut to their limit and to what the packet holds.

constexpr int DraftSeats = 8;    // at most
constexpr int CardsInAPack = 15; // also at most
constexpr int NoSeat = -1;

struct DraftCard {
    int CardID = 0;      // below 1 for a place of the open table whose card has been taken
    uint32_t Serial = 0; // by which a pick names it

    bool IsThere() const { return CardID > 0; }
    bool operator==(const DraftCard&) const = default;
};

struct DraftPackPacket {
    uint32_t Token = 0;
    int TimeLeft = 0; // ticks; 0 for no countdown
    int PacksLeft = 0, PicksMade = 0;
    std::vector<DraftCard> Cards;
};

// Its seats are numbers from outside, which need not be at the table.
struct RochesterTablePacket {
    DraftPackPacket Pack;
    int CurrentPicker = NoSeat, NextPicker = NoSeat, LastPicker = NoSeat;
    bool MyTurn = false;
    std::array<int, DraftSeats> LastPicks{}; // card ids; 0 for none
};

struct DraftTableStatusPacket {
    bool PassesUp = false; // to the seat with the next higher number
    std::array<bool, DraftSeats> Busy{};
};

struct DraftPickResultPacket {
    std::vector<int> Picks; // all so far
    int OwnPick = 0;        // from the open table
};

DraftPackPacket ReadDraftPack(ByteView packet);
RochesterTablePacket ReadRochesterTable(ByteView packet);
DraftTableStatusPacket ReadDraftTableStatus(ByteView packet);
DraftPickResultPacket ReadDraftPickResult(ByteView packet);
std::vector<int> ReadDraftPicksList(ByteView packet);
