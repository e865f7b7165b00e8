#pragma once

#include "client/games/table_seats.h"

// The pictures with which the practice rooms are furnished (practice/world/art/roombms). Avatars,
// chairs and tables have the numbers and places of table_seats.h.

namespace practice {

// Backgrounds to be stretched, whose walls take the upper 30 %, and a floor that tiles.
constexpr int HallBackground = 110, Tavern = 112, BlueGallery = 113, RedGallery = 114,
              Library = 115;
constexpr int BoardFloor = 111;

constexpr int AvatarCount = 8;         // numbered from 1
constexpr int AvatarsWithOverlays = 3; // the first ones

struct RoomPicture {
    int Number;
    int Width, Height;
    int FootX, FootY; // where it stands on the floor
    int Frames = 1;   // with the numbers that follow
};

// Signposts show a sign and no words.
constexpr RoomPicture GamesSignpost = {301, 64, 84, 32, 76};
constexpr RoomPicture EventsSignpost = {302, 64, 84, 32, 76};
constexpr RoomPicture ClansSignpost = {303, 64, 84, 32, 76};
constexpr RoomPicture HallSignpost = {304, 64, 84, 32, 76};
constexpr RoomPicture LeaguesSignpost = {305, 64, 84, 32, 76};
constexpr RoomPicture TournamentsSignpost = {306, 64, 84, 32, 76};
constexpr RoomPicture TutorialSignpost = {307, 64, 84, 32, 76};

constexpr RoomPicture Candelabra = {310, 48, 96, 24, 86};
constexpr RoomPicture Fern = {311, 64, 72, 32, 64};
constexpr RoomPicture Barrels = {312, 72, 64, 36, 52};
constexpr RoomPicture SleepingCat = {313, 48, 32, 24, 24, 2}; // lifts its head in the second frame

// Rugs go under a table of four, their feet at this place from the table's origin.
constexpr RoomPicture RedRug = {320, 270, 160, 135, 80};
constexpr RoomPicture BlueRug = {321, 270, 160, 135, 80};
constexpr int RugX = 97, RugY = 134;

// A table's picture is this high for eight seats and 34 less for fewer.
constexpr int TableHeight = 212;
constexpr int TableWidth(int seats)
{
    return 96 + 56 * (seats / 2);
}

} // namespace practice
