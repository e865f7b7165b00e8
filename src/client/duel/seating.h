#pragma once

#include "session/most_seats.h"

#include <array>
#include <string>

// Who sits where at a duel's table, and in which role the player is there. Plain data.
//
// Seats are numbered as the servers number them, and all of a duel is kept by seat. Positions are
// places on the screen: they run clockwise from the lower left.

struct Seating {
    int NSeats = 1;
    int LocalSeat = 0; // also 0 for a player who has none
    std::array<std::string, MostSeats> Names;

    bool Watching = false;
    bool Replaying = false;
    bool TeamSeating = false; // the two halves of the seats are teams, one in each row
    bool LeftGame = false;    // he watches because he has left; the table stays as it stood
    bool ShowHandRow = false; // he had a seat in the game that is replayed

    // A tutorial's script leads him through the game. For a while it may keep the game's sounds
    // from him, and what the states bring.
    bool Scripted = false;
    bool SoundsOff = false, UpdatesOff = false;

    bool IsSeat(int seat) const { return seat >= 0 && seat < NSeats; }
    bool IsPlaying() const { return !Watching && !Replaying; }
    bool HasHandRow() const { return Replaying ? ShowHandRow : !Watching; }

    int SeatAt(int position) const;
    int PositionOf(int seat) const;

    int TopRowSize() const { return NSeats == 1 ? 0 : (NSeats + 1) / 2; }
    bool IsInTopRow(int seat) const;

private:
    int Rotation() const;
};
