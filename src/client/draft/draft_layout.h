#pragma once

#include "gfx/draw_target.h"

// Where things stand in a draft room, as functions of sizes. In a room that is too small for them,
// places have no height.

struct DraftRoomLayout {
    Area LargeCard, OrderPanel, People, PickArea, Chat;
};
DraftRoomLayout LayOutDraftRoom(bool rochester, int width, int height);

// One of the fifteen places of a pick area of this size.
Area PlaceInPickArea(int place, int width, int height);

// A seat of a Rochester draft. They go clockwise round two rows, from the upper left.
struct RochesterSeatLayout {
    Area Card, Face;
};
RochesterSeatLayout LayOutRochesterSeat(int seat, int seats, int width, int height);

// Which way the turn goes on from a seat; both ways when that seat picks again.
enum class TurnArrow { Left, Right, Both };
TurnArrow TurnArrowOf(int current, int next, int seats);
