#include "practice/server/serve_clans.h"

#include "base/text_format.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_rooms.h"

#include <algorithm>

namespace practice {

namespace {

constexpr size_t name_size = 30;
constexpr uint32_t first_row = 0x40000000; // in the room, above the ids of all games

} // namespace

Clans::Clans(Server& server)
    : Subject(server), channels_(server.Get<Channels>()), rooms_(server.Get<Rooms>())
{
    On(PacketClanRequest, &Clans::Request);
    On(PacketClanApprove, &Clans::Approve);
    On(PacketClanInvite, &Clans::PassInvitationOn);
    On(PacketClanAccept, &Clans::Accept);
    On(PacketClanPromote, &Clans::Promote);
    On(PacketClanDrop, &Clans::Drop);
    On(PacketClanMessage, &Clans::TellMembers);
}

uint32_t Clans::Clan::Leader() const
{
    if (std::ranges::count(Members, Captain))
        return Captain;
    const auto player = std::ranges::find_if_not(Members, FindResident);
    return player == Members.end() ? Members.front() : *player;
}

void Clans::Remember(ByteWriter& memory) const
{
    for (const auto& [id, clan] : clans_) {
        memory.Text(clan.Name).U32(clan.Founder).U32(clan.Captain);
        memory.U32(uint32_t(clan.Members.size()));
        for (const uint32_t member : clan.Members)
            memory.U32(member);
    }
}

void Clans::Recall(ByteReader memory)
{
    while (memory.Ok() && memory.Left() > 0) {
        const std::string name = memory.Text();
        Entry& entry = Found(name, memory.U32());
        Clan& clan = entry.second;
        clan.Captain = memory.U32();
        clan.Members.resize(size_t(memory.Count(memory.U32(), 4)));
        for (uint32_t& member : clan.Members)
            member = memory.U32();
        Show(entry);
    }
}

void Clans::Invite(const User& user, const Resident& resident)
{
    const auto founded = std::ranges::find(
        clans_, resident.ID, [](const Entry& clan) { return clan.second.Founder; });
    const std::string name = SPrintF("%s's Lanterns", resident.Name);
    SendInvitation(
        user, founded == clans_.end() ? Found(name, resident.ID) : *founded, resident.Name);
}

std::string Clans::ClanOf(uint32_t user_id)
{
    const Entry* const clan = FindClan(user_id);
    return clan ? clan->second.Name : "";
}

Clans::Entry* Clans::FindClan(uint32_t user_id)
{
    for (Entry& clan : clans_)
        if (std::ranges::count(clan.second.Members, user_id))
            return &clan;
    return nullptr;
}

void Clans::Request(User& user, ByteReader packet)
{
    const std::string name = packet.At(46).Text();
    server_.Send(
        user, Packet(PacketClanRequest).U32(user.ID).Text(user.Name, name_size).Text(name));
    rooms_.Tell(
        user, Residents[0], "The office is empty tonight: select your request and approve it.");
}

void Clans::Approve(User&, ByteReader packet)
{
    const User* const founder = server_.FindUser(packet.U32());
    if (!founder)
        return;
    const std::string name = packet.Text();
    Admit(Found(name, founder->ID), *founder);
    rooms_.Tell(
        *founder, Residents[0],
        SPrintF("%s is founded! You are its captain, and we have all joined.", name));
}

void Clans::PassInvitationOn(User& user, ByteReader packet)
{
    const User* const invited = server_.FindUser(packet.U32());
    const auto clan = clans_.find(packet.U32());
    if (invited && clan != clans_.end())
        SendInvitation(*invited, *clan, user.Name);
}

void Clans::Accept(User& user, ByteReader packet)
{
    if (const auto clan = clans_.find(packet.U32()); clan != clans_.end())
        Admit(*clan, user);
}

void Clans::Promote(User& user, ByteReader packet)
{
    Entry* const clan = FindClan(user.ID);
    if (clan && clan->second.Leader() == user.ID) {
        clan->second.Captain = packet.At(16).U32();
        Show(*clan);
    }
}

void Clans::Drop(User& user, ByteReader packet)
{
    const uint32_t member = packet.At(16).U32();
    Entry* const clan = FindClan(user.ID);
    if (clan && std::ranges::count(clan->second.Members, member) &&
        (member == user.ID || clan->second.Leader() == user.ID))
        Dismiss(*clan, member);
}

void Clans::TellMembers(User& user, ByteReader packet)
{
    const Entry* const clan = FindClan(user.ID);
    if (!clan || clan->second.Leader() != user.ID)
        return server_.SendNotice(user, "Only the captain of a clan can send it a message.");
    channels_.SendLine({CHAT_CLAN, clan->first}, user.ID, SpokenLine(user.Name, packet.Text()));
}

Clans::Entry& Clans::Found(const std::string& name, uint32_t founder)
{
    Clan clan = {.Name = name, .Founder = founder, .Captain = founder};
    for (const Resident& resident : Residents)
        clan.Members.push_back(resident.ID);
    return *clans_.emplace(uint32_t(clans_.size() + 1), std::move(clan)).first;
}

void Clans::Admit(Entry& clan, const User& user)
{
    if (Entry* const old = FindClan(user.ID); old && old != &clan)
        Dismiss(*old, user.ID);
    if (!std::ranges::count(clan.second.Members, user.ID))
        clan.second.Members.push_back(user.ID);
    Show(clan);
}

void Clans::Dismiss(Entry& clan, uint32_t user_id)
{
    std::erase(clan.second.Members, user_id);
    Show(clan);
    server_.Send(user_id, Packet(PacketClanDrop));
}

void Clans::Show(const Entry& entry)
{
    const auto& [id, clan] = entry;
    UserListRecord list = {.ClanName = clan.Name};
    RoomGame row = {.ID = first_row + id, .Title = clan.Name, .Status = "Founded in this hall"};
    for (const uint32_t member : clan.Members) {
        const Resident* const resident = FindResident(member);
        list.Users.push_back(resident ? EntryOf(*resident) : EntryOf(*server_.KnownUser(member)));
        const bool is_captain = member == clan.Leader();
        if (is_captain)
            list.Users.back().Flags |= UserIsCaptain;
        row.Players.insert(
            is_captain ? row.Players.begin() : row.Players.end(), {member, list.Users.back().Name});
    }
    clan.Members.empty() ? rooms_.RemoveGame(row.ID) : rooms_.ShowGame(ClansRoom, row);
    channels_.Users({CHAT_CLAN, id}) = std::move(list);
    channels_.SendUsers({CHAT_CLAN, id});
}

void Clans::ShowClanOf(const User& user)
{
    if (const Entry* const clan = FindClan(user.ID))
        Show(*clan);
}

void Clans::SendInvitation(const User& user, const Entry& clan, std::string_view inviter)
{
    ByteWriter invitation = Packet(PacketClanInvite);
    invitation.At(16).U32(clan.first).Text(inviter, name_size).Text(clan.second.Name);
    server_.Send(user, invitation);
}

} // namespace practice
