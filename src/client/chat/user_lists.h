#pragma once

#include "base/bytes.h"

#include <optional>

class GUIUnFramedChatBox;

// The users of a chat channel, as a server lists them.

// Bits of a user's flags.
enum ListedUserFlag : uint8_t {
    UserIsYellow = 0x1, // the colours don't count in a clan
    UserIsRed = 0x2,
    UserIsAway = 0x4,
    UserIsAbsent = 0x8, // a clan's member who is not signed in
    UserIsCaptain = 0x10,
};

struct UserListEntry {
    std::string Name;
    uint32_t ID = 0;
    uint8_t Flags = 0;
    uint16_t Privilege = 0;
};

struct UserListRecord {
    std::vector<UserListEntry> Users;
    std::string ClanName; // only a clan's list has one
};

// A list that is cut short ends with its last whole entry.
UserListRecord ReadUserList(ByteView record);

struct UserListPacket {
    uint32_t ChannelID, ChannelType;
    uint32_t DataSize; // as it is stated
    bool IsDifference; // only a room gets differences to its last record
    uint8_t UpdateID;
    ByteView Data; // all the rest of the packet
};

// Nothing when it is too short.
std::optional<UserListPacket> ReadUserListPacket(ByteView packet);

// The rest is for the main thread only.

// From any server, of any length. It is dropped when its channel has no panel, but a clan's opens
// the clan window.
void HandleUserList(ByteView packet);

// Replaces a panel's users and sorts them. The selection and the view stay with the same users.
void UnpackUserList(GUIUnFramedChatBox& panel, const UserListRecord& list);

// Marks buddies and blocked users anew in all user lists.
void UpdateNamesInChatWindows();
