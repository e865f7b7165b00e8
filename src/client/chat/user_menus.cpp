#include "client/chat/user_menus.h"

#include "client/chat/buddy_list.h"
#include "client/chat/chat_panel.h"
#include "client/chat/clan_window.h"
#include "client/chat/ignore_list.h"
#include "client/chat/user_lists.h"
#include "client/collection/trading.h"
#include "client/main_window.h"
#include "session/login_session.h"

namespace {

constexpr uint32_t If(bool condition, uint32_t entries)
{
    return condition ? entries : 0;
}

uint32_t Trade(const UserStanding& user)
{
    return If(!user.PlayerIsTrading && !(user.AccountFlags & AccountMayNotTrade), OfferTrade);
}

uint32_t Moderation(const UserStanding& user)
{
    return If(user.AccountFlags & AccountIsModerator, OfferKick | OfferMute);
}

uint32_t BuddyAndBlock(const UserStanding& user)
{
    return (user.IsBuddy ? OfferRemoveBuddy : OfferAddBuddy) |
           (user.IsBlocked ? OfferUnblock : OfferBlock);
}

uint32_t Invitation(const UserStanding& user)
{
    return If(user.PlayerIsCaptain && !user.IsInPlayersClan, OfferInviteToClan);
}

uint32_t ClanEntries(const UserStanding& user, uint32_t channel_type)
{
    if (channel_type != CHAT_CLAN)
        return Invitation(user);
    if (user.IsPlayer)
        return OfferDropFromClan;
    return If(user.PlayerIsCaptain, OfferPromote | OfferKickFromClan);
}

} // namespace

UserStanding StandingOf(uint32_t user_id)
{
    const ClanInfoWindow* const clan = MainWindow->ClanInfo;
    return {
        .AccountFlags = Session.AccountFlags,
        .PlayerIsCaptain = clan && clan->IsCaptain(),
        .IsPlayer = user_id == Session.MyUserID,
        .IsBuddy = IsABuddy(user_id),
        .IsBlocked = IsUserOnIgnoreList(user_id),
        .IsInPlayersClan = clan && clan->AlreadyInClan(user_id),
        .PlayerIsTrading = AmITrading(),
    };
}

uint32_t
ChatUserMenu(const UserStanding& user, uint32_t channel_type, uint8_t flags, uint16_t privilege)
{
    const uint32_t clan = ClanEntries(user, channel_type);
    if (user.IsPlayer)
        return clan;
    if (flags & UserIsAbsent)
        return clan | OfferLeaveMessage;
    return clan | OfferChallenge | Moderation(user) |
           If(channel_type != CHAT_PRIVATE && channel_type != CHAT_DRAFT, OfferPrivateChat) |
           If(channel_type != CHAT_TRADE && !(privilege & AccountMayNotTrade), Trade(user)) |
           BuddyAndBlock(user);
}

uint32_t BuddyMenu(const UserStanding& user, uint16_t status)
{
    if (!status)
        return OfferLeaveMessage | OfferRemoveBuddy;
    return OfferPrivateChat | OfferRemoveBuddy | If(!(status & BuddyIsPlaying), OfferChallenge) |
           Trade(user) | Invitation(user) | Moderation(user);
}

uint32_t AdministratorsMenu(const UserStanding& user)
{
    return If(!user.IsPlayer, OfferPrivateChat | OfferKick | OfferMute | BuddyAndBlock(user));
}
