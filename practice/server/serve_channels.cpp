#include "practice/server/serve_channels.h"

#include "base/text_format.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_handoffs.h"

#include <algorithm>

namespace practice {

UserListEntry EntryOf(const User& user)
{
    return {
        .Name = user.Name,
        .ID = user.ID,
        .Flags = uint8_t(user.IsSignedIn ? 0 : UserIsAbsent),
        .Privilege = uint16_t(user.Account.Flags),
    };
}

UserListEntry EntryOf(const Resident& resident)
{
    return {
        .Name = std::string(resident.Name),
        .ID = resident.ID,
        .Flags = uint8_t(resident.IsPresent ? 0 : UserIsAbsent),
        .Privilege = resident.Privilege,
    };
}

ByteWriter ChannelUsersPacket(Channel channel, const UserListRecord& list, uint8_t update_id)
{
    ByteWriter record;
    record.U16(uint16_t(list.Users.size()));
    for (const UserListEntry& user : list.Users)
        record.Text(user.Name).U32(user.ID).U8(user.Flags).U16(user.Privilege);
    if (channel.Type == CHAT_CLAN)
        record.Text(list.ClanName);

    ByteWriter packet = Packet(PacketChannelUsers);
    packet.U32(channel.ID).U32(channel.Type).U32(uint32_t(record.Written().size()));
    return packet.At(25).U8(update_id).Raw(record.Written());
}

ByteWriter ChatPacket(Channel channel, uint32_t writer_id, std::string_view line)
{
    return Packet(PacketChat).U32(channel.ID).U32(channel.Type).U32(writer_id).Text(line);
}

std::string SpokenLine(std::string_view name, std::string_view text)
{
    return SPrintF("@B%s@K: %s", name, text);
}

ByteWriter AdvicePacket(Channel channel, std::string_view text)
{
    return ChatPacket(channel, 0, SpokenLine("Clerk", text));
}

ByteWriter UsersAtTable(const GameLine& line, ChatChannelType type)
{
    UserListRecord list = {.Users = {EntryOf(line.Player)}};
    for (int at = 0; at < line.Handoff.NSeats; ++at)
        if (const auto& seat = line.Handoff.Seats[at]; seat.UserID != line.Player.ID)
            list.Users.push_back({seat.Name, seat.UserID});
    return ChannelUsersPacket({type, line.Handoff.GameID}, list);
}

Channels::Channels(Server& server)
    : Subject(server),
      account_flags_(server.Options.Number(
          "--account N", "gives players these account flags; 0x40 makes moderators"))
{
    On(PacketChat, &Channels::PassLineOn);
}

void Channels::FillAccount(User& user)
{
    user.Account.Flags |= account_flags_;
}

void Channels::SignedOut(User& user)
{
    for (const auto& [channel, state] : channels_) {
        if (channel.Type != CHAT_CLAN && IsOn(channel, user.ID)) {
            Leave(channel, user.ID);
            SendUsers(channel);
        }
    }
}

bool Channels::IsOn(Channel channel, uint32_t user_id)
{
    return std::ranges::count(Users(channel).Users, user_id, &UserListEntry::ID) > 0;
}

void Channels::Join(Channel channel, const UserListEntry& user)
{
    Leave(channel, user.ID);
    Users(channel).Users.push_back(user);
}

void Channels::JoinResidents(Channel channel)
{
    for (const Resident& resident : Residents)
        if (resident.IsPresent)
            Join(channel, EntryOf(resident));
}

void Channels::Leave(Channel channel, uint32_t user_id)
{
    std::erase_if(
        Users(channel).Users, [&](const UserListEntry& user) { return user.ID == user_id; });
}

void Channels::SendUsers(Channel channel)
{
    State& state = channels_[channel];
    SendToAllOn(channel, ChannelUsersPacket(channel, state.List, ++state.UpdateID));
}

void Channels::SendLine(Channel channel, uint32_t writer_id, std::string_view line)
{
    SendToAllOn(channel, ChatPacket(channel, writer_id, line));
}

void Channels::SendToAllOn(Channel channel, const ByteWriter& packet)
{
    for (const UserListEntry& entry : Users(channel).Users)
        server_.Send(entry.ID, packet);
}

void Channels::PassLineOn(User& writer, ByteReader packet)
{
    const uint32_t id = packet.U32(), type = packet.U32();
    const std::string line = SpokenLine(writer.Name, packet.At(24).Text());
    const Channel channel = {type, id};
    if (type != CHAT_PRIVATE && type != CHAT_TRADE)
        SendLine(channel, writer.ID, line);
    else
        server_.Send(id, ChatPacket({type, writer.ID}, writer.ID, line));
    if (!IsOn(channel, writer.ID))
        server_.Send(writer, ChatPacket(channel, writer.ID, line));
    const User* const reader = type == CHAT_PRIVATE ? server_.KnownUser(id) : nullptr;
    if (reader && !server_.IsOnLine(*reader)) {
        const char* const where =
            reader->IsSignedIn ? "@K isn't there at the moment." : "@K isn't logged in.";
        server_.Send(writer, ChatPacket(channel, 0, "@B" + reader->Name + where));
    }
}

} // namespace practice
