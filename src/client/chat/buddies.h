#pragma once

#include "base/bytes.h"

// The player's buddies as the login server lists them, and what is said of each.

// Bits of a status word. It is 0 for a buddy who is not logged in.
enum BuddyStatus : uint16_t {
    BuddyIsLoggedIn = 0x1,
    BuddyIsTrading = 0x2,
    BuddyIsDrafting = 0x4,
    BuddyPlaysSealed = 0x8,
    BuddyPlaysConstructed = 0x10,
    BuddyIsYellow = 0x20,
    BuddyIsPlaying = BuddyIsDrafting | BuddyPlaysSealed | BuddyPlaysConstructed,
};

struct Buddy {
    uint32_t ID = 0;
    uint32_t LogInTime = 0; // of this or the last log-in; 0 when it is not known
    std::string Name;
    uint16_t Rating = 0, Status = 0, Privilege = 0;
};

// A list that is cut short ends with its last whole entry.
std::vector<Buddy> ReadBuddies(ByteView packet);

// Name, rating and status, as a line of a table.
std::string BuddyRow(const Buddy& buddy);
