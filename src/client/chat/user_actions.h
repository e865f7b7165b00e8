#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class GUIMenuObject;
class GUIObject;

// What the player can do with another user, and the menu that offers it wherever users are listed.
// A window works out the mask, opens the menu, and hands what was chosen to DoUserAction. The
// server decides on every action. Main thread only.

// Bits of a menu's mask.
enum UserMenuBit : uint32_t {
    OfferLeaveMessage = 0x1,
    OfferPrivateChat = 0x2,
    OfferVoiceChat = 0x4,
    OfferPromote = 0x8,
    OfferDropFromClan = 0x10,
    OfferKickFromClan = 0x20,
    OfferChallenge = 0x40,
    OfferTrade = 0x80,
    OfferAddBuddy = 0x100,
    OfferRemoveBuddy = 0x200,
    OfferInviteToClan = 0x400,
    OfferUnblock = 0x800,
    OfferBlock = 0x1000,
    OfferKick = 0x2000,
    OfferMute = 0x4000,
    OfferInviteToTeam = 0x10000,
    OfferNameTeam = 0x20000,
    OfferNoInformation = 0x40000, // that entry is there unless this is set
    OfferReplayGame = 0x80000,
    OfferFeatureMatch = 0x100000,
};

// The values of its entries, which come as P1 of MessageMenuChosen.
enum UserAction {
    UserActionLeaveMessage = 0x4000003B,
    UserActionKickFromClan = 0x4000003C,
    UserActionInviteToClan = 0x4000003D,
    UserActionDropFromClan = 0x4000046E,
    UserActionPromote = 0x40000471,
    UserActionUnblock = 0x40000475,
    UserActionAddBuddy = 0x400F430E,
    UserActionBlock = 0x400F430F,
    UserActionPrivateChat = 0x400F4310,
    UserActionChallenge = 0x400F4311,
    UserActionTrade = 0x400F4312,
    UserActionRemoveBuddy = 0x400F4313,
    UserActionVoiceChat = 0x400F4314,
    UserActionInformation = 0x400F4315,
    UserActionKick = 0x400F4316,
    UserActionMute = 0x400F4317,

    // These are about a row of a room's table, and the room acts on them itself.
    UserActionInviteToTeam = 0x400F4318,
    UserActionNameTeam = 0x400F431B,
    UserActionReplayGame = 0x400F431E,
    UserActionFeatureMatch = 0x400F431F,
};

// A user as a list shows him.
struct ListedUser {
    uint32_t ID = 0;
    std::string Name;         // for titles and questions: markup, with pictures and perhaps the id
    std::string BareName;     // without any of that
    uint32_t ChannelType = 0; // of the chat in which he was picked; 0 in another list
};

// Opens the menu at a place in the target, which gets the choice (gui/pop_up_menu.h).
GUIMenuObject* CreateUserListMenu(GUIObject* target, int x, int y, uint32_t mask);

// False when the code is no action on a user.
bool DoUserAction(int code, const ListedUser& user);

// Some of the actions by themselves.
void HandlePrivateChat(const ListedUser& user); // not from a private chat or a draft
void AddToBuddyListByID(uint32_t user_id);
void DeleteFromBuddyListByID(uint32_t user_id);
void BlockUserByID(uint32_t user_id); // counts when the server has answered
void UnblockUserByID(uint32_t user_id);
void VoiceChatByID(uint32_t user_id);
void InfoByID(uint32_t user_id);
void KickUserByID(uint32_t user_id, std::string_view name); // asks for how long, and why
void MuteUserByID(uint32_t user_id, std::string_view name);
