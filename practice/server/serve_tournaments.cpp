#include "practice/server/serve_tournaments.h"

#include "base/text_format.h"
#include "client/games/game_requests.h"
#include "gfx/text_markup.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_games.h"
#include "practice/server/serve_rooms.h"
#include "session/login_session.h"

#include <algorithm>

namespace practice {

namespace {

constexpr size_t description_size = 50;

Channel ChatOf(uint32_t id)
{
    return {CHAT_GAME_TABLE, id};
}

std::string FieldsOf(ByteReader request)
{
    std::string line;
    const auto add = [&](const char* name, uint32_t value) {
        line += StringPrintF(" %s=%u", name, value);
    };
    request.At(12);
    for (const char* name :
         {"type", "pick_time", "min", "max", "cut_to", "playoffs", "type_after_cut", "start"})
        add(name, request.U32());
    for (const char* name :
         {"weekly", "rounds", "pause", "round_length", "rounds_before_cut", "structure",
          "deck_time", "options", "weeks", "pack_days", "k", "tickets", "prizes"})
        add(name, request.U8());
    add("min_rating", request.At(58).U16());
    add("max_rating", request.U16());
    add("qualifier", request.At(64).U32());
    add("deck", request.At(120).U32());
    add("sideboard", request.U32());
    return line;
}

} // namespace

ByteWriter TournamentStatusPacket(uint32_t id, uint32_t room, TournamentState state, uint32_t time)
{
    constexpr uint8_t round = 1;
    return Packet(PacketTournamentStatus).U32(id).U32(room).U32(state).U32(time).U8(round).At(32);
}

Tournaments::Tournaments(Server& server) : Subject(server)
{
    On(PacketCreateTournament, &Tournaments::Create);
    On(PacketJoinGame, &Tournaments::Join);
    On(PacketCancelGame, &Tournaments::Drop);
    On(PacketDeleteTournament, &Tournaments::Remove);
    On(PacketFinishTournament, &Tournaments::Remove);
}

Tournaments::Queue* Tournaments::Find(uint32_t id)
{
    const auto queue = queues_.find(id);
    return queue == queues_.end() ? nullptr : &queue->second;
}

void Tournaments::Create(User& user, ByteReader packet)
{
    const uint32_t type = packet.U32(), start = packet.At(40).U32();
    const std::string description = PlainText(packet.At(68).Text(description_size));
    const std::string title = description.empty() ? user.Name + "'s event" : description;
    const uint32_t time = start ? start : uint32_t(platform::WallTime());
    const uint32_t id = server_.NewTournamentID();
    const uint16_t room = server_.Get<Rooms>().RoomOf(user);
    server_.WriteLog(user.Name + " sets up \"" + title + "\":" + FieldsOf(packet));

    if (type & GameTypeLimited) {
        Games& games = server_.Get<Games>();
        Game& game = games.Open({
            .ID = id,
            .Type = type,
            .PlayFormat = TwoToEightPlayers,
            .Host = user.ID,
            .Room = room,
            .Title = title,
            .Time = time,
        });
        games.Seat(game, user);
    } else {
        queues_[id] = {room, {.ID = id, .Type = type, .Title = title, .Time = time}};
        Enter(queues_[id], user);
    }
}

bool Tournaments::Join(User& user, ByteReader packet)
{
    Queue* const queue = Find(packet.U32());
    if (queue)
        Enter(*queue, user);
    return queue;
}

bool Tournaments::Drop(User& user, ByteReader packet)
{
    Queue* const queue = Find(packet.U32());
    if (queue) {
        Dismiss(*queue, user);
        Leave(*queue, user);
    }
    return queue;
}

void Tournaments::SignedOut(User& user)
{
    for (auto& [id, queue] : queues_)
        Leave(queue, user);
}

void Tournaments::Remove(User& user, ByteReader packet)
{
    if (!(user.Account.Flags & AccountManagesEvents))
        return;
    const uint32_t id = packet.U32();
    server_.Get<Games>().Remove(id);
    if (const auto queue = queues_.extract(id)) {
        for (const RoomPerson& player : queue.mapped().Row.Players)
            Dismiss(queue.mapped(), *server_.FindUser(player.ID));
        server_.Get<Channels>().Close(ChatOf(id));
        server_.Get<Rooms>().RemoveGame(id);
    }
}

void Tournaments::Enter(Queue& queue, const User& user)
{
    RoomGame& row = queue.Row;
    if (!std::ranges::count(row.Players, user.ID, &RoomPerson::ID))
        row.Players.push_back(server_.Get<Rooms>().PersonOf(user.ID));

    constexpr uint32_t no_host = 0;
    constexpr uint8_t is_queue = 1;
    ByteWriter table = Packet(PacketGameTableStatus);
    table.U32(row.ID).U32(no_host).U32(row.Type).U16(0).U8(TwoToEightPlayers).U8(is_queue);
    server_.Send(user, table.At(29));
    server_.Send(user, TournamentStatusPacket(row.ID, queue.Room, NotStarted, row.Time));
    server_.Get<Channels>().Join(ChatOf(row.ID), EntryOf(user));
    Show(queue);
}

void Tournaments::Leave(Queue& queue, const User& user)
{
    if (!std::erase_if(queue.Row.Players, [&](auto& player) { return player.ID == user.ID; }))
        return;
    server_.Get<Channels>().Leave(ChatOf(queue.Row.ID), user.ID);
    Show(queue);
}

// Closes his waiting room, and takes the tournament off his task bar.
void Tournaments::Dismiss(const Queue& queue, const User& user)
{
    server_.Send(user, CancelGamePacket(queue.Row.ID));
    server_.Send(user, TournamentStatusPacket(queue.Row.ID, queue.Room, NotStarted, 0));
}

void Tournaments::Show(const Queue& queue)
{
    server_.Get<Channels>().SendUsers(ChatOf(queue.Row.ID));
    server_.Get<Rooms>().ShowGame(queue.Room, queue.Row);
}

} // namespace practice
