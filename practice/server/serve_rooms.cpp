#include "practice/server/serve_rooms.h"

#include "base/files.h"
#include "practice/server/practice_server.h"
#include "practice/server/room_writer.h"
#include "practice/server/serve_channels.h"

#include <algorithm>
#include <ranges>

namespace practice {

namespace {

Channel ChatOf(uint16_t room)
{
    return {CHAT_ROOM, room};
}

} // namespace

Rooms::Rooms(Server& server)
    : Subject(server), channels_(server.Get<Channels>()),
      code_(OrFail(ReadEitherCopy(RoomTextCode::FromFile, "huff.dat")))
{
    On(PacketChangeRoom, &Rooms::ChangeRoom);
}

RoomPerson Rooms::PersonOf(uint32_t user_id)
{
    if (const Resident* const resident = FindResident(user_id))
        return {
            user_id, std::string(resident->Name), resident->Avatar, std::string(resident->Comment)};
    if (const User* const user = server_.FindUser(user_id))
        return {user_id, user->Name, user->Account.Avatar};
    return {};
}

void Rooms::ShowGame(uint16_t room, const RoomGame& game)
{
    std::vector<RoomGame>& games = games_[room];
    const auto known = std::ranges::find(games, game.ID, &RoomGame::ID);
    if (known == games.end())
        games.push_back(game);
    else
        *known = game;
    changed_.insert(room);
}

void Rooms::RemoveGame(uint32_t id)
{
    for (auto& [room, games] : games_)
        if (std::erase_if(games, [&](const RoomGame& game) { return game.ID == id; }))
            changed_.insert(room);
}

void Rooms::LoggedIn(User& user)
{
    const uint16_t room = user.Account.Room;
    Enter(user, room);
    channels_.SendUsers(ChatOf(room));
    Tell(
        user, Residents[0],
        "Welcome, " + user.Name +
            "! The signposts lead to the other rooms. Right-click a name in the list to chat or "
            "challenge; Pemberly loves to trade.");
}

void Rooms::Tell(const User& user, const Resident& speaker, std::string_view line)
{
    const std::string spoken = SpokenLine(speaker.Name, line);
    server_.Send(user, ChatPacket(ChatOf(RoomOf(user)), speaker.ID, spoken));
}

void Rooms::SignedOut(User& user)
{
    if (const auto visitor = visitors_.extract(user.ID))
        changed_.insert(visitor.mapped().Room);
}

void Rooms::ChangeRoom(User& user, ByteReader packet)
{
    const uint16_t room = packet.U16(), left = RoomOf(user);
    if (room != left) {
        channels_.Leave(ChatOf(left), user.ID);
        changed_.insert(left);
    }
    Enter(user, room);
    server_.Send(user, Packet(PacketChangeRoom).U16(room).At(16));
    channels_.SendUsers(ChatOf(room));
    const RoomAdvice advice = AdviceIn(room);
    if (visitors_[user.ID].Advised.insert(room).second)
        Tell(user, *advice.Speaker, advice.Line);
}

void Rooms::Enter(const User& user, uint16_t room)
{
    visitors_[user.ID].Room = room;
    channels_.JoinResidents(ChatOf(room));
    channels_.Join(ChatOf(room), EntryOf(user));
    SendState(room);
}

void Rooms::Work()
{
    for (const uint16_t room : std::exchange(changed_, {})) {
        SendState(room);
        channels_.SendUsers(ChatOf(room));
    }
}

void Rooms::SendState(uint16_t room)
{
    changed_.erase(room);
    // Where seats are short, players come first. Whose figure a new player has sits far from him.
    std::vector<RoomPerson> people;
    for (const auto& [user_id, visitor] : visitors_)
        if (visitor.Room == room)
            people.push_back(PersonOf(user_id));
    for (const Resident& resident : Residents | std::views::reverse)
        if (resident.IsPresent)
            people.push_back(PersonOf(resident.ID));

    const Bytes state = WriteRoomState(PlanRoom(room, people, games_[room]), code_);
    for (auto& [user_id, visitor] : visitors_)
        if (visitor.Room == room)
            for (const ByteWriter& packet : RoomPackets(state, {room, ++visitor.UpdateID}))
                server_.Send(user_id, packet);
}

} // namespace practice
