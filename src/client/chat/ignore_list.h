#pragma once

#include "base/bytes.h"

// The users whom the player has blocked: nothing that they write is shown. The login server keeps
// the list, and this is the session's copy of it. Main thread only.

struct IgnoredUser {
    std::string Name;
    uint32_t UserID;
};

extern std::vector<IgnoredUser> IgnoreList; // the newest first

bool IsUserOnIgnoreList(uint32_t user_id);

// False for id 0 and for a user who is on it already.
bool AddNameToIgnoreList(std::string_view name, uint32_t user_id);

// Unblocks users: sends the server the list that is left, and shows the change.
void RemoveFromIgnoreList(std::span<const uint32_t> user_ids);

// The server sends the whole list.
void HandleIgnoreList(ByteView packet);
