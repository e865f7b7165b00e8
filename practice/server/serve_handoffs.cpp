#include "practice/server/serve_handoffs.h"

#include "platform/os_random.h"
#include "practice/server/practice_server.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace practice {

namespace {

// Whether a first packet asks for this line. A watcher doesn't say which game he means.
bool IsJoin(ByteView packet, const GameLine& line)
{
    ByteReader reader(packet);
    reader.At(PacketHeaderSize);
    if (PacketType(packet) == PacketJoinAsWatcher)
        return line.Handoff.Flags & GameServerHandoffPacket::Watch &&
               reader.U32() == line.Player.ID;
    return PacketType(packet) == PacketJoinGameServer && reader.U32() == line.Handoff.GameID &&
           reader.U32() == line.Player.ID;
}

} // namespace

GameLine::GameLine(Server& server, const User& user, GameServerHandoffPacket handoff)
    : Player(user), Handoff(std::move(handoff)), server_(server)
{
}

void GameLine::Send(const ByteWriter& packet)
{
    if (connection_)
        server_.SendOnLine(*connection_, Player.Name, packet.Written());
}

bool GameLine::IsSilent() const
{
    return platform::MonotonicTime() - last_heard_ > 15s;
}

Handoffs::Handoffs(Server& server) : Subject(server)
{
    listener_.Listen(0, server.Address);
    named_port_ = server.Options.Number(
        "--game-port P", "names this port in hand-offs, where nobody answers", listener_.Port());
}

std::shared_ptr<GameLine> Handoffs::HandOff(const User& user, GameServerHandoffPacket handoff)
{
    handoff.Address = server_.Address;
    handoff.Port = named_port_;
    platform::RandomBytes(handoff.Key);
    server_.Send(user, HandoffPacket(handoff));
    const auto line = std::make_shared<GameLine>(server_, user, std::move(handoff));
    lines_.push_back(line);
    return line;
}

void Handoffs::AddSockets(std::vector<SocketConnection*>& sockets)
{
    sockets.push_back(&listener_);
    for (const auto& stranger : strangers_)
        sockets.push_back(stranger.get());
    for (const auto& line : Lines())
        if (line->connection_)
            sockets.push_back(line->connection_.get());
}

void Handoffs::Work()
{
    while (auto connection = listener_.Accept())
        strangers_.push_back(std::move(connection));
    for (auto& stranger : strangers_)
        if (const ByteView first = stranger->ReceiveDatagram(); !first.empty())
            Admit(std::move(stranger), first);
    std::erase_if(strangers_, [](auto& left) { return !left || left->Flags & ConnectionClosed; });

    for (const auto& line : Lines()) {
        const auto is_wanted = [&] { return line.use_count() > 1 && line->connection_; };
        for (ByteView got; is_wanted() && !(got = line->connection_->ReceiveDatagram()).empty();) {
            const Bytes packet(got.begin(), got.end()); // the owner may cut the line
            line->last_heard_ = platform::MonotonicTime();
            server_.NoteReceived(line->Player.Name, packet);
            line->Received(packet);
        }
        if (line->connection_ && line->connection_->Flags & ConnectionClosed)
            line->Cut();
    }
}

void Handoffs::Admit(std::unique_ptr<RealTCPConnection> connection, ByteView packet)
{
    // Of a watcher's lines the oldest without a connection is meant, else the newest.
    std::shared_ptr<GameLine> meant;
    for (const auto& line : Lines())
        if (IsJoin(packet, *line) && (!meant || meant->connection_))
            meant = line;
    if (!meant)
        return server_.WriteLog("somebody joins a game that doesn't exist");

    server_.NoteReceived(meant->Player.Name, packet);
    server_.WriteLog(
        meant->Player.Name + " (" + std::to_string(meant->Player.ID) + ") joins game " +
        std::to_string(meant->Handoff.GameID));
    if (PacketType(packet) == PacketJoinGameServer)
        connection->InitEncryption(meant->Handoff.Key);
    meant->connection_ = std::move(connection);
    meant->last_heard_ = platform::MonotonicTime();
    meant->Joined();
}

// Those that still have an owner.
std::vector<std::shared_ptr<GameLine>> Handoffs::Lines()
{
    std::erase_if(lines_, [](const auto& line) { return line.expired(); });
    return {lines_.begin(), lines_.end()};
}

ByteWriter HandoffPacket(const GameServerHandoffPacket& handoff)
{
    ByteWriter packet = Packet(PacketHandoff);
    packet.Raw(handoff.Address).Raw(handoff.Key);
    packet.U32(handoff.GameID).U32(handoff.TournamentID).U32(handoff.Port);
    for (const auto& seat : handoff.Seats)
        packet.U32(seat.UserID);
    for (const auto& seat : handoff.Seats)
        packet.Text(seat.Name, GameServerHandoffPacket::NameSize);
    for (const auto& seat : handoff.Seats)
        packet.Text(seat.Background, GameServerHandoffPacket::BackgroundSize);
    packet.At(516).U32(handoff.MatchFormat).U32(handoff.GameType).U32(handoff.Flags);
    for (const auto& seat : handoff.Seats)
        packet.U16(seat.Avatar);
    packet.U8(handoff.NSeats).U8(handoff.Seating);
    return packet.At(548).U32(handoff.ScriptNumber).U8(handoff.RoomPicture).At(556);
}

} // namespace practice
