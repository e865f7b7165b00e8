#pragma once

#include "net/real_tcp_connection.h"
#include "temp_folder.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <thread>

// What tests of connections share. The peers are this same process.

constexpr NodeAddress loopback = {127, 0, 0, 1};

// The log of this process, in a file of its own.
inline const TempFolder log_folder;
inline const int log_named = setenv("LOGFILENAME", log_folder.Path("log").c_str(), 1);

// What was logged since the last call.
inline std::string TakeLog()
{
    static size_t taken = 0;
    const std::string log = log_folder.Read("log");
    const std::string news = log.substr(std::min(taken, log.size()));
    taken = log.size();
    return news;
}

inline Bytes MakePacket(int type, const Bytes& payload)
{
    return ByteWriter().At(10).U16(uint16_t(type)).Raw(payload).Written();
}

// The next packet, or nothing when the connection is closed or silent for long.
inline Bytes NextPacket(RealTCPConnection& connection)
{
    for (;;) {
        const ByteView packet = connection.ReceiveDatagram();
        if (!packet.empty())
            return {packet.begin(), packet.end()};
        if (!SelectSocket({&connection}, std::chrono::seconds(20)))
            return {};
    }
}

struct TestListener : RealTCPConnection {
    TestListener() { Listen(0, loopback); }
};

// The client that is about to connect, or null.
inline std::unique_ptr<RealTCPConnection> NextClient(RealTCPConnection& listener)
{
    SelectSocket({&listener}, std::chrono::seconds(20));
    return listener.Accept();
}

// Both ends of a connection, in plain.
struct Ends {
    TestListener Listener;
    RealTCPConnection Client{Listener.Port(), loopback, true};
    std::unique_ptr<RealTCPConnection> Server = NextClient(Listener);
};

// Exchanges keys, then sends a thousand packets of all sizes, which the server sends back.
inline void ExchangePackets(RealTCPConnection& client, RealTCPConnection& server)
{
    std::mt19937 random(1);
    std::vector<Bytes> packets;
    for (int i = 0; i < 1000; ++i) {
        const double size = std::pow(32'757 / 12.0, (i % 100) / 99.0) * 12;
        Bytes payload(size_t(size + 0.5) - PacketHeaderSize);
        for (uint8_t& byte : payload)
            byte = i % 3 ? uint8_t(random()) : "card "[random() % 5];
        packets.push_back(MakePacket(i, payload));
    }

    std::thread echo([&] {
        server.GenerateKey();
        EXPECT_EQ(PacketType(NextPacket(server)), 0xFFFF);
        for (size_t i = 0; i < packets.size(); ++i)
            server.SendDatagram(NextPacket(server));
    });
    EXPECT_EQ(PacketType(NextPacket(client)), 0xFFFF);
    std::thread sender([&] {
        for (const Bytes& packet : packets)
            client.SendDatagram(packet);
    });
    for (const Bytes& packet : packets) {
        const Bytes received = NextPacket(client);
        ASSERT_EQ(received.size(), packet.size());
        EXPECT_EQ(ByteReader(received).U16(), packet.size());
        EXPECT_TRUE(std::equal(received.begin() + 10, received.end(), packet.begin() + 10));
    }
    sender.join();
    echo.join();
}
