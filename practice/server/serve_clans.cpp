#include "practice/server/serve_clans.h"

#include "base/text_format.h"
#include "practice/server/practice_server.h"

namespace practice {

namespace {

constexpr size_t name_size = 30;

} // namespace

Clans::Clans(Server& server) : Subject(server), channels_(server.Get<Channels>())
{
    On(PacketClanRequest, &Clans::Request);
    On(PacketClanApprove, &Clans::Approve);
    On(PacketClanInvite, &Clans::PassInvitationOn);
    On(PacketClanAccept, &Clans::Accept);
    On(PacketClanPromote, &Clans::Promote);
    On(PacketClanDrop, &Clans::Drop);
}

void Clans::Invite(const User& user, const Resident& resident)
{
    if (!residents_clans_.contains(resident.ID)) {
        const Channel clan = Found(SPrintF("%s's Lanterns", resident.Name));
        MakeCaptain(clan, resident.ID);
        residents_clans_[resident.ID] = clan;
    }
    SendInvitation(user, residents_clans_[resident.ID], resident.Name);
}

std::string Clans::ClanOf(uint32_t user_id)
{
    const std::optional<Channel> clan = FindClan(user_id);
    return clan ? channels_.Users(*clan).ClanName : "";
}

std::optional<Channel> Clans::FindClan(uint32_t user_id)
{
    for (Channel clan = {CHAT_CLAN, 1}; clan.ID <= last_clan_id_; ++clan.ID)
        if (channels_.IsOn(clan, user_id))
            return clan;
    return {};
}

void Clans::Request(User& user, ByteReader packet)
{
    const std::string name = packet.At(46).Text();
    server_.Send(
        user, Packet(PacketClanRequest).U32(user.ID).Text(user.Name, name_size).Text(name));
}

void Clans::Approve(User&, ByteReader packet)
{
    const User* const founder = server_.FindUser(packet.U32());
    if (!founder)
        return;
    const Channel clan = Found(packet.Text());
    Admit(clan, *founder);
    MakeCaptain(clan, founder->ID);
    channels_.SendUsers(clan);
}

void Clans::PassInvitationOn(User& user, ByteReader packet)
{
    if (const User* const invited = server_.FindUser(packet.U32()))
        SendInvitation(*invited, {CHAT_CLAN, packet.U32()}, user.Name);
}

void Clans::Accept(User& user, ByteReader packet)
{
    const Channel clan = {CHAT_CLAN, packet.U32()};
    Admit(clan, user);
    channels_.SendUsers(clan);
}

void Clans::Promote(User&, ByteReader packet)
{
    const Channel clan = {CHAT_CLAN, packet.U32()};
    MakeCaptain(clan, packet.U32());
    channels_.SendUsers(clan);
}

void Clans::Drop(User&, ByteReader packet)
{
    const Channel clan = {CHAT_CLAN, packet.U32()};
    Dismiss(clan, packet.U32());
}

Channel Clans::Found(const std::string& name)
{
    const Channel clan = {CHAT_CLAN, ++last_clan_id_};
    channels_.Users(clan).ClanName = name;
    for (const Resident& resident : Residents)
        channels_.Join(clan, EntryOf(resident));
    return clan;
}

// A player is in one clan at a time.
void Clans::Admit(Channel clan, const User& user)
{
    if (const std::optional<Channel> old = FindClan(user.ID); old && old != clan)
        Dismiss(*old, user.ID);
    channels_.Join(clan, EntryOf(user));
}

void Clans::Dismiss(Channel clan, uint32_t user_id)
{
    channels_.Leave(clan, user_id);
    channels_.SendUsers(clan);
    server_.Send(user_id, Packet(PacketClanDrop));
}

void Clans::MakeCaptain(Channel clan, uint32_t user_id)
{
    for (UserListEntry& member : channels_.Users(clan).Users) {
        member.Flags &= ~UserIsCaptain;
        if (member.ID == user_id)
            member.Flags |= UserIsCaptain;
    }
}

void Clans::SendInvitation(const User& user, Channel clan, std::string_view inviter)
{
    ByteWriter invitation = Packet(PacketClanInvite);
    invitation.At(16).U32(clan.ID).Text(inviter, name_size).Text(channels_.Users(clan).ClanName);
    server_.Send(user, invitation);
}

} // namespace practice
