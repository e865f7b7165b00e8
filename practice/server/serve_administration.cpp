#include "practice/server/serve_administration.h"

#include "base/text_format.h"
#include "practice/server/practice_server.h"
#include "practice/server/residents.h"
#include "session/login_session.h"

namespace practice {

namespace {

constexpr NodeAddress login_server = {192, 0, 2, 10};
constexpr size_t name_size = 30;

bool HasPage(const User& user)
{
    return user.Account.Flags & AccountHasAdminPage;
}

ByteWriter GameServerEntry(uint8_t host, uint32_t games)
{
    constexpr uint8_t is_active = 1;
    constexpr uint32_t load_of_a_game = 7; // in hundredths
    ByteWriter entry = Packet(PacketGameServerListEntry).Raw(NodeAddress{192, 0, 2, host});
    return entry.U8(is_active).At(18).U16(uint16_t(games * load_of_a_game)).U16(uint16_t(games));
}

} // namespace

ByteWriter UserEntryPacket(uint32_t id, std::string_view name)
{
    const NodeAddress home = {198, 51, 100, uint8_t(id)};
    const uint32_t ping = 12 + id * 37 % 90;
    ByteWriter entry = Packet(PacketUserListEntry).U32(id).At(20).Text(name, name_size);
    return entry.Raw(home).Raw(login_server).At(60).U32(ping);
}

Administration::Administration(Server& server) : Subject(server)
{
    On(PacketServerStatusRequest, &Administration::SendStatus);
    On(PacketUserListRequest, &Administration::SendUsers);
    On(PacketCreateAccount, &Administration::NoteNewAccount);
    On(PacketWatchGame, &Administration::NoteRestore);
}

void Administration::SendStatus(User& user, ByteReader)
{
    if (!HasPage(user))
        return;
    const uint32_t count = ++status_count_;
    server_.Send(user, Packet(PacketGameServerListStart));
    server_.Send(user, GameServerEntry(21, 14 + count % 5));
    server_.Send(user, GameServerEntry(22, 6 + count % 3));

    constexpr uint8_t is_private = 0;
    constexpr uint32_t most_users = 5000;
    const size_t users = server_.SignedInUsers().size() + std::size(Residents);
    ByteWriter entry = Packet(PacketLoginServerListEntry).Raw(login_server).U8(is_private);
    entry.At(18).U16(uint16_t(users)).U16(server_.Port).At(24).U32(most_users);
    server_.Send(user, Packet(PacketLoginServerListStart));
    server_.Send(user, entry);

    server_.Send(user, Packet(PacketDatabaseQueue).U32(count * 3 % 7));
    SendLog(user, SPrintF("Status report %d: ", count));
    SendLog(user, "all servers answer.\r\n");
}

void Administration::SendUsers(User& user, ByteReader)
{
    if (!HasPage(user))
        return;
    server_.Send(user, Packet(PacketUserListStart));
    for (const User* other : server_.SignedInUsers())
        server_.Send(user, UserEntryPacket(other->ID, other->Name));
    for (const Resident& resident : Residents)
        server_.Send(user, UserEntryPacket(resident.ID, resident.Name));
}

void Administration::NoteNewAccount(User& user, ByteReader packet)
{
    const std::string name = packet.Text(name_size);
    const std::string flags = StringPrintF("0x%04x", packet.At(76).U16());
    SendLog(user, SPrintF("%s asks for the account %s with flags %s.\n", user.Name, name, flags));
}

// The duels take the request after this.
bool Administration::NoteRestore(User& user, ByteReader packet)
{
    SendLog(user, SPrintF("%s asks to restore game %d.\n", user.Name, int64_t(packet.U32())));
    return false;
}

void Administration::SendLog(const User& user, std::string_view text)
{
    const Bytes bytes(text.begin(), text.end());
    if (HasPage(user))
        server_.Send(user, Packet(PacketAdminLog).U32(uint32_t(bytes.size())).Raw(bytes));
}

} // namespace practice
