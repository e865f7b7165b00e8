#include "practice/server/practice_server.h"

#include "base/md5.h"
#include "base/text_format.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace {

ByteWriter Packet(int type)
{
    return ByteWriter().At(10).U16(uint16_t(type));
}

ByteWriter Notice(bool ends_log_in, std::string_view text)
{
    return Packet(47).U8(ends_log_in).Text(text);
}

// What becomes of a tournament in room 100 after some seconds.
ByteWriter Tournament(uint32_t id, uint32_t state, int seconds)
{
    const uint32_t end = uint32_t(platform::WallTime() + seconds);
    return Packet(141).U32(id).U32(100).U32(state).U32(end).U8(1).At(32);
}

std::string Describe(ByteView packet, uint32_t number)
{
    std::string text = StringPrintF("%d, %zu bytes", PacketType(packet), packet.size());
    return number ? text + ", number " + std::to_string(number) : text;
}

} // namespace

PracticeServer::PracticeServer(
    NodeAddress address, uint16_t port, std::function<void(std::string)> log)
    : address_(address), log_(std::move(log))
{
    listener_.Listen(port, address);
}

void PracticeServer::Serve(platform::nanoseconds limit)
{
    std::vector<SocketConnection*> lines = {&listener_};
    for (const Client& client : clients_) {
        if (client.Line)
            lines.push_back(client.Line.get());
        if (client.ID)
            limit = std::min(limit, client.NextCount - platform::MonotonicTime());
    }
    SelectSocket(lines, limit);

    while (auto line = listener_.Accept()) {
        line->GenerateKey();
        clients_.push_back({std::move(line)});
    }
    for (Client& client : clients_) {
        for (ByteView packet; client.Line && !(packet = client.Line->ReceiveDatagram()).empty();)
            Handle(client, packet);
        if (client.Line && client.Line->Flags & ConnectionClosed)
            client.Line.reset();
        if (client.ID && client.NextCount <= platform::MonotonicTime()) {
            client.NextCount += 20s;
            Deliver(client, Packet(8).U32(client.Received).Written());
        }
    }
    std::erase_if(clients_, [](const Client& client) { return !client.Line && !client.ID; });
}

void PracticeServer::Send(ByteView packet)
{
    for (Client& client : clients_)
        if (client.ID)
            Send(client, ByteWriter().Raw(packet));
}

void PracticeServer::CutLines()
{
    for (Client& client : clients_)
        client.Line.reset();
    log_("all lines are cut");
}

void PracticeServer::Handle(Client& client, ByteView packet)
{
    const int type = PacketType(packet);
    const bool counts = client.ID && type != 9;
    client.Received += counts;
    log_(client.Name + " sends " + Describe(packet, counts ? client.Received : 0));
    switch (type) {
    case 1:
        LogIn(client, packet);
        break;
    case 9:
        DropCopies(client, ByteReader(packet).At(12).U32());
        break;
    case 207:
        client.Line.reset();
        client.ID = 0;
        break;
    case 213:
        Resume(client, packet);
        break;
    }
}

void PracticeServer::LogIn(Client& client, ByteView packet)
{
    ByteReader reader(packet);
    client.Name = reader.At(16).Text(30);
    const std::string password = reader.Text(34);
    const bool redirected = reader.At(88).U8();
    log_(client.Name + " signs in" + (redirected ? " after a redirect" : ""));
    if (BusyLogIns > 0) {
        --BusyLogIns;
        return Send(client, Packet(177));
    }
    if (RedirectPort)
        return Send(client, Packet(175).U16(RedirectPort).Raw(address_));
    if (password == ConvertStringToMD5("wrong")) {
        Send(client, Notice(true, "This is not your password."));
        client.Line.reset();
        return;
    }

    Send(client, Packet(103));
    Send(client, Packet(206));
    client.ID = ++last_id_;
    client.Key = client.Line->Key();
    client.NextCount = platform::MonotonicTime() + 20s;
    ByteWriter account = Packet(2);
    account.U32(client.ID).U8(1).At(18).U16(100).U32(0).U8(1);
    account.At(29).Text(client.Name, 30);
    account.Text("http://127.0.0.1:" + std::to_string(Port()) + "/@x").At(159).U8(1);
    account.At(209).Text("Practice", 30).Text("I try things out.", 128);
    account.Text("Cards and tea", 128).Text("Here", 33).U32(0x38);
    Send(client, account);

    Send(client, Packet(221));
    Send(client, Tournament(1, 1, 600));
    Send(client, Tournament(2, 4, 50));
    Send(client, Notice(false, "Welcome to the practice server, " + client.Name + "."));
}

// Goes on with what a player has begun on another line.
void PracticeServer::Resume(Client& client, ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t id = reader.At(12).U32(), received = reader.U32();
    const auto key = reader.Array<16>();
    const auto player = std::ranges::find_if(
        clients_, [&](const Client& known) { return known.ID == id && known.Key == key; });
    if (id == 0 || player == clients_.end())
        return Deliver(client, Packet(214).U8(1).At(20).Written());
    player->Line = std::move(client.Line);
    Deliver(*player, Packet(214).At(16).U32(player->Received).Written());
    DropCopies(*player, received);
    uint32_t number = player->Sent - uint32_t(player->Copies.size());
    for (const Bytes& copy : player->Copies)
        Deliver(*player, copy, ++number);
}

void PracticeServer::Send(Client& client, const ByteWriter& packet)
{
    client.Copies.push_back(packet.Written());
    Deliver(client, client.Copies.back(), ++client.Sent);
}

void PracticeServer::Deliver(Client& client, ByteView packet, uint32_t number)
{
    if (!client.Line || Silent)
        return;
    log_(client.Name + " gets " + Describe(packet, number));
    client.Line->SendDatagram(packet);
}

void PracticeServer::DropCopies(Client& client, uint32_t received)
{
    while (!client.Copies.empty() && client.Sent - client.Copies.size() < received)
        client.Copies.pop_front();
}
