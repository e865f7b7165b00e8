#pragma once

#include "client/lobby/room_state.h"

#include <span>

// What the practice rooms look like: from who and what is in one to its state. The rooms themselves
// are the rows of a table in room_plans.cpp.

namespace practice {

struct Resident;

constexpr uint16_t HallRoom = 100, GamesRoom = 101, EventsRoom = 103, ClansRoom = 104;
constexpr uint16_t LeaguesRoom = 105, TournamentsRoom = 106;

constexpr uint32_t TutorialID = 3; // the game that a client asks for

struct RoomPerson {
    uint32_t ID = 0; // 0 for a free seat
    std::string Name;
    int Avatar = 1;
    std::string Motto; // under his name in the balloon
};

// A game or an event. It is a row of its room and, if it has seats, also a table in the picture. In
// the room of the clans it is a clan, with its captain first and its title as markup.
struct RoomGame {
    uint32_t ID = 0;
    RoomAction Action = ActionJoin; // or ActionWatch or ActionReplay
    uint32_t Type = 0;              // its game-type code
    std::string Title;
    std::string Status = "Waiting";
    uint32_t Time = 0;               // when it was opened or will start; 0 for none
    int Seats = 0;                   // up to eight
    std::vector<RoomPerson> Players; // by seat
};

// What one does in a room, and which button begins it.
struct RoomAdvice {
    const Resident* Speaker;
    const char* Line;
};
RoomAdvice AdviceIn(uint16_t room);

// Any number gives a room. `people` are those who are in it.
RoomState
PlanRoom(uint16_t room, std::span<const RoomPerson> people, std::span<const RoomGame> games);

} // namespace practice
