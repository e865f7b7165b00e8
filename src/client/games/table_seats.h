#pragma once

#include "base/text_format.h"
#include "session/most_seats.h"

#include <algorithm>
#include <array>
#include <string>

// Where people sit at a game table, and the pictures that show them. Plain numbers and names, all
// inline: waiting room, draft and whoever lays out a room use them.
//
// A table is seen obliquely from above and runs from lower left to upper right. It has eight
// entries: 0 to 3 lead up its far side, 4 to 7 come back down the near side. Places are upper left
// corners of pictures, counted from the table's origin. The table is drawn first, then the seats.

constexpr int SeatWidth = 202, SeatHeight = 220; // of every avatar, overlay and chair

// By entry. Poses 0 and 1 face the viewer, 2 and 3 turn their backs.
constexpr std::array<int, MostSeats> SeatXOffsets = {-126, -58, -2, 54, 148, 90, 32, -35};
constexpr std::array<int, MostSeats> SeatYOffsets = {-21, -55, -88, -122, -57, -22, 13, 48};
constexpr std::array<int, MostSeats> AvatarSeats = {1, 0, 0, 0, 2, 2, 2, 3}; // the pose

// How far from the left a waiting room puts the origin of a table of 2, 4, 6 and 8 seats.
constexpr std::array<int, 4> TableOffsets = {115, 90, 65, 50};

// The entry of a seat at a table of 1 to 8. An odd seat is on the near side.
constexpr int SeatEntry(int seat, int seats)
{
    return seat < seats / 2 ? seat : MostSeats - seats + seat;
}

// Which seat is drawn as number `turn`: each side from its far end, and the far side first.
constexpr int SeatInDrawingOrder(int turn, int seats)
{
    return turn < seats / 2 ? seats / 2 - 1 - turn : turn;
}

// How far below the origin the table's own picture is drawn.
constexpr int TableYOffset(int seats)
{
    return seats == MostSeats ? 0 : 34;
}

// The numbers of pictures.

enum class TableKind { Constructed, Sealed, BoosterDraft, RochesterDraft };

constexpr int TableNumber(int seats, TableKind kind = TableKind::Constructed)
{
    constexpr int before_sealed = 8, booster_table = 8, rochester_table = 7;
    const int pairs = std::max(seats / 2, 1);
    if (kind == TableKind::Sealed)
        return before_sealed + pairs;
    if (kind == TableKind::Constructed || seats != MostSeats)
        return pairs;
    return kind == TableKind::BoosterDraft ? booster_table : rochester_table;
}

constexpr int FloorNumber = 100; // of waiting rooms and drafts

// Each style of room has a floor and tables of its own.
constexpr int InRoomStyle(int number, int style)
{
    return style * 1'000'000 + number;
}

constexpr int ChairNumber(int pose)
{
    constexpr std::array chairs = {202, 201, 200, 203};
    return chairs[pose];
}

// An avatar's frames. Pose 1 also has a greeting, which the settings show.
constexpr int RestingFrame = 0, FirstGestureFrame = 1, LastGestureFrame = 10, WaitingFrame = 11;
constexpr int FirstGreetingFrame = 30;

constexpr int AvatarFrameNumber(int avatar, int pose, int frame)
{
    return avatar * 1000 + pose * 100 + frame;
}

// What is drawn over an avatar's picture: first overlay 2, then overlay 1.
constexpr int OverlayNumber(int frame_number, int overlay)
{
    return frame_number + overlay * 100'000;
}

// The names of pictures, for LoadTexture.

// Of a table, a chair, an avatar or an overlay.
inline std::string RoomPictureName(int number)
{
    return StringPrintF("roombms/%08d.rle", number);
}

inline std::string RoomBackgroundName(int number)
{
    return StringPrintF("roombms/%08d.tga", number);
}

// Of an avatar below 100. Moods go from 0, hale, to 4, beaten.
inline std::string PortraitName(int avatar, int mood = 0)
{
    return StringPrintF("icons/avat%04d.tga", avatar * 100 + mood);
}
