#include "client/duel/seating.h"

int Seating::SeatAt(int position) const
{
    return (position + LocalSeat + Rotation()) % NSeats;
}

int Seating::PositionOf(int seat) const
{
    return (seat - SeatAt(0) + NSeats) % NSeats;
}

bool Seating::IsInTopRow(int seat) const
{
    const int position = PositionOf(seat);
    return position >= 1 && position <= TopRowSize();
}

// Turns the table until the last seat of the player's half is at the lower left.
int Seating::Rotation() const
{
    if (!TeamSeating && (!Watching || LeftGame))
        return 0;
    const int last_of_first_half = NSeats / 2 - 1;
    return (LocalSeat > last_of_first_half ? NSeats - 1 : last_of_first_half) - LocalSeat;
}
