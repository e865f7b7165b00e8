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

// With the room's name under it.
void AddSignpost(
    RoomState& state, const RoomPicture& sign, Spot spot, uint16_t room, const std::string& name,
    const std::string& help);

struct Table {
    RoomItem Item; // what a click on it or on a free chair does, and its id
    std::string Help;
    TableKind Kind = TableKind::Constructed;
    int Seats = 2;
    std::span<const RoomPerson> People; // by seat
};

// With its people and their names. The spot is its origin (table_seats.h).
void AddTable(RoomState& state, const Table& table, Spot origin);

void AddCaption(RoomState& state, const std::string& text, Spot top_centre);

} // namespace practice
