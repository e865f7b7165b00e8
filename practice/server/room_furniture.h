#pragma once

#include "practice/server/room_pictures.h"
#include "practice/server/room_plans.h"

// Puts things and people into the picture of a room. Places count from the middle of the canvas,
// and what is added later stands in front.

namespace practice {

struct Spot {
    int X, Y;
};

// Stands on the spot with its foot.
BitmapItem& AddThing(RoomState& state, const RoomPicture& thing, Spot spot);

struct Signpost {
    RoomPicture Sign;
    uint32_t Goal;    // a room or a game
    std::string Name; // stands under it
    std::string Help;
    RoomAction Action = ActionGoTo;
};

void AddSignpost(RoomState& state, const Signpost& signpost, Spot spot);

struct Table {
    RoomItem Item; // what a click on it or on a free chair does, and its id
    std::string Help;
    TableKind Kind = TableKind::Constructed;
    int Seats = 2;
    std::span<const RoomPerson> People; // by seat
    std::string Caption;                // stands under it, and can be clicked too
};

// With its people and their names. The spot is its origin (table_seats.h).
void AddTable(RoomState& state, const Table& table, Spot origin);

} // namespace practice
