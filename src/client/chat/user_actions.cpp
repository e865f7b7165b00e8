#include "client/chat/user_actions.h"

#include "base/localised_text.h"
#include "client/chat/buddy_list.h"
#include "client/chat/buddy_messages.h"
#include "client/chat/chat_panel.h"
#include "client/chat/clan_window.h"
#include "client/chat/ignore_list.h"
#include "client/chat/kick_window.h"
#include "client/chat/player_profile.h"
#include "client/chat/private_chat.h"
#include "client/chat/voice_chat_window.h"
#include "client/collection/trading.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"
#include "client/window_messages.h"
#include "gui/form_layout.h"
#include "gui/pop_up_menu.h"
#include "net/packet_types.h"
#include "session/login_session.h"
#include "session/number_packets.h"

namespace {

// In the order of every menu.
constexpr struct {
    UserMenuBit Bit;
    const char* Text;
    UserAction Code;
} menu_entries[] = {
    {OfferNoInformation, "Information", UserActionInformation},
    {OfferLeaveMessage, "Leave message", UserActionLeaveMessage},
    {OfferPrivateChat, "Private chat", UserActionPrivateChat},
    {OfferVoiceChat, "Voice chat", UserActionVoiceChat},
    {OfferPromote, "Promote to captain", UserActionPromote},
    {OfferDropFromClan, "Drop from clan", UserActionDropFromClan},
    {OfferKickFromClan, "Kick from clan", UserActionKickFromClan},
    {OfferChallenge, "Challenge", UserActionChallenge},
    {OfferTrade, "Trade", UserActionTrade},
    {OfferAddBuddy, "Add to my buddies", UserActionAddBuddy},
    {OfferRemoveBuddy, "Remove from my buddies", UserActionRemoveBuddy},
    {OfferInviteToClan, "Invite to clan", UserActionInviteToClan},
    {OfferUnblock, "Unblock user", UserActionUnblock},
    {OfferBlock, "Block user", UserActionBlock},
    {OfferKick, "Kick user", UserActionKick},
    {OfferMute, "Mute user", UserActionMute},
    {OfferInviteToTeam, "Invite to team", UserActionInviteToTeam},
    {OfferNameTeam, "Name team", UserActionNameTeam},
    {OfferReplayGame, "Replay game", UserActionReplayGame},
    {OfferFeatureMatch, "Make feature match", UserActionFeatureMatch},
};

} // namespace

GUIMenuObject* CreateUserListMenu(GUIObject* target, int x, int y, uint32_t mask)
{
    auto* const menu = new GUIMenuObject(target, x, y);
    for (const auto& [bit, text, code] : menu_entries)
        if ((mask ^ OfferNoInformation) & bit)
            menu->AddItem(GetString(text), code);
    return menu;
}

bool DoUserAction(int code, const ListedUser& user)
{
    switch (code) {
    case UserActionInformation:
        InfoByID(user.ID);
        return true;
    case UserActionLeaveMessage:
        user.ChannelType ? PostNewClanMessage(user.Name, user.ID)
                         : PostNewBuddyMessage(user.Name, user.ID);
        return true;
    case UserActionPrivateChat:
        HandlePrivateChat(user);
        return true;
    case UserActionChallenge: {
        std::string name = user.Name;
        return Send(MainWindow, {.Code = MessageChallengeUser, .P1 = user.ID, .P3 = &name});
    }
    case UserActionVoiceChat:
        VoiceChatByID(user.ID);
        return true;
    case UserActionPromote:
    case UserActionDropFromClan:
    case UserActionKickFromClan:
    case UserActionInviteToClan:
        if (ClanInfoWindow* const clan = MainWindow->ClanInfo)
            clan->DoClanAction(code, user);
        return true;
    case UserActionTrade:
        RequestTradeByID(user.ID, user.BareName);
        return true;
    case UserActionAddBuddy:
        AddToBuddyListByID(user.ID);
        return true;
    case UserActionRemoveBuddy:
        DeleteFromBuddyListByID(user.ID);
        return true;
    case UserActionUnblock:
        UnblockUserByID(user.ID);
        return true;
    case UserActionBlock:
        BlockUserByID(user.ID);
        return true;
    case UserActionKick:
        KickUserByID(user.ID, user.Name);
        return true;
    case UserActionMute:
        MuteUserByID(user.ID, user.Name);
        return true;
    }
    return false;
}

void HandlePrivateChat(const ListedUser& user)
{
    const bool not_here = user.ChannelType == CHAT_PRIVATE || user.ChannelType == CHAT_DRAFT;
    if (user.ID && user.ID != Session.MyUserID && !not_here)
        OpenPrivateChat(user, OpenedBy::Player);
}

void AddToBuddyListByID(uint32_t user_id)
{
    if (user_id == Session.MyUserID)
        return;
    SendNumber(PacketAddBuddy, user_id);
    if (OuterMainWindow->BuddyList)
        OuterMainWindow->BuddyList->UnMinimize();
}

void DeleteFromBuddyListByID(uint32_t user_id)
{
    if (user_id == Session.MyUserID)
        return;
    SendNumber(PacketRemoveBuddy, user_id);
    if (OuterMainWindow->BuddyList)
        OuterMainWindow->BuddyList->RemoveBuddy(user_id);
}

void BlockUserByID(uint32_t user_id)
{
    SendNumber(PacketBlockUser, user_id);
}

void UnblockUserByID(uint32_t user_id)
{
    RemoveFromIgnoreList({&user_id, 1});
}

void VoiceChatByID(uint32_t user_id)
{
    if (user_id == Session.MyUserID)
        return;
    WaitForVoiceChat();
    Session.HandleDatagramToLoginServer(Packet(PacketVoiceChatRequest).U32(user_id).At(23));
}

void InfoByID(uint32_t user_id)
{
    if (PInfoWins.size() < MostProfileWindows)
        SendNumber(PacketProfileRequest, user_id);
}

void KickUserByID(uint32_t user_id, std::string_view name)
{
    ShowInFront(OuterMainWindow, new KickUserWindow(user_id, name, Sanction::Kick));
}

void MuteUserByID(uint32_t user_id, std::string_view name)
{
    ShowInFront(OuterMainWindow, new KickUserWindow(user_id, name, Sanction::Mute));
}
