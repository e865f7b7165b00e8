#pragma once

#include <cstdint>
#include <string>
#include <vector>

// What the login server says of a room as a whole: what it is called, and what can be played there.
// Plain data.

enum RoomFlag : uint32_t {
    RoomOpenChat = 0x1,     // everybody sees who is there and may write
    RoomListsEvents = 0x2,  // the rows of its tables are events
    RoomOfLeagues = 0x200,  // a manager's tournament options set up a league
    RoomSmallChat = 0x400,  // and without a user list, unless it is open
    RoomStretched = 0x1000, // its background fills the canvas
};

struct RoomHead {
    std::string Title, HelpPage;
    uint16_t Number = 0;
    uint32_t Background = 0;   // the number of a picture
    uint32_t Flags = 0;        // RoomFlag
    uint32_t Capabilities = 0; // which play formats and tournament settings it offers
    uint16_t MinPlayers = 0, MaxPlayers = 0;
    std::vector<uint16_t> GameTypes; // the codes that may be played
};
