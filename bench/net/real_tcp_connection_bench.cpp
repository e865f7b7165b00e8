#include "net/real_tcp_connection.h"

#include <benchmark/benchmark.h>

#include <random>
#include <thread>

using namespace std::chrono_literals;

// One end of a connection, while a thread has no trouble to keep up at the other. The time is that
// of the measured end's thread alone.

namespace {

const Rijndael::Key key = {1, 2, 3};

struct Ends {
    RealTCPConnection listener, client;
    std::unique_ptr<RealTCPConnection> server;
    std::thread other;

    Ends()
    {
        constexpr NodeAddress loopback = {127, 0, 0, 1};
        listener.Listen(0, loopback);
        client.InitSocket(listener.Port(), loopback, true);
        server = listener.Accept();
    }

    // The server reads and forgets what comes.
    void Drain()
    {
        other = std::thread([this] {
            Bytes bytes(100'000);
            while (!(server->Flags & ConnectionClosed))
                if (SelectSocket({server.get()}, 20ms))
                    server->Receive(bytes);
        });
    }

    // The server sends the same bytes over and over.
    void Feed(const Bytes& bytes)
    {
        other = std::thread([this, bytes] {
            while (server->Send(bytes))
                ;
        });
    }

    ~Ends()
    {
        server->Flags |= ConnectionClosed;
        other.join();
    }
};

// A game's state: half text, half records of numbers.
Bytes Packet(size_t size)
{
    const char* const words[] = {"Whenever ", "a ",      "creature ", "of ",   "the ",
                                 "guild ",    "enters ", "play, ",    "draw ", "two cards. "};
    std::mt19937 random(1);
    Bytes packet = ByteWriter().At(10).U16(53).Written();
    while (packet.size() < size / 2)
        for (const char letter : std::string_view(words[random() % std::size(words)]))
            packet.push_back(uint8_t(letter));
    while (packet.size() < size)
        for (const int byte : {int(random() % 256), 0x0F, 0x40, int(random() % 4), 0, 0, 0})
            packet.push_back(uint8_t(byte));
    packet.resize(size);
    return packet;
}

void SendPackets(benchmark::State& state)
{
    const Bytes packet = Packet(size_t(state.range(0)));
    Ends ends;
    ends.client.InitEncryption(key);
    ends.Drain();
    for (auto _ : state)
        ends.client.SendDatagram(packet);
    state.SetBytesProcessed(int64_t(state.iterations() * packet.size()));
}
BENCHMARK(SendPackets)->Arg(300)->Arg(4000)->Arg(30'000);

void ReceivePackets(benchmark::State& state)
{
    const Bytes packet = Packet(size_t(state.range(0)));
    Ends ends;
    ends.client.InitEncryption(key);
    ends.Feed(EncodeFrame(packet, Rijndael(key)));
    for (auto _ : state)
        while (ends.client.ReceiveDatagram().empty())
            SelectSocket({&ends.client}, 20ms);
    state.SetBytesProcessed(int64_t(state.iterations() * packet.size()));
}
BENCHMARK(ReceivePackets)->Arg(300)->Arg(4000)->Arg(30'000);

// What the system does with the same bytes, neither packed nor encrypted.
void SendPlainBytes(benchmark::State& state)
{
    const Bytes packet = Packet(size_t(state.range(0)));
    Ends ends;
    ends.Drain();
    for (auto _ : state)
        ends.client.Send(packet);
    state.SetBytesProcessed(int64_t(state.iterations() * packet.size()));
}
BENCHMARK(SendPlainBytes)->Arg(300)->Arg(4000)->Arg(30'000);

void ReceivePlainBytes(benchmark::State& state)
{
    Bytes packet = Packet(size_t(state.range(0)));
    Ends ends;
    ends.Feed(packet);
    for (auto _ : state)
        for (size_t got = 0; got < packet.size();) {
            const size_t more = ends.client.Receive(std::span(packet).subspan(got));
            if (!more)
                SelectSocket({&ends.client}, 20ms);
            got += more;
        }
    state.SetBytesProcessed(int64_t(state.iterations() * packet.size()));
}
BENCHMARK(ReceivePlainBytes)->Arg(300)->Arg(4000)->Arg(30'000);

} // namespace
