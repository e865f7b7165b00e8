#include "hex.h"
#include "loopback.h"
#include "net/real_tcp_connection.h"
#include "platform/os_random.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

using namespace std::chrono_literals;

namespace {

const Rijndael::Key key = {1, 2, 3};
const Rijndael cipher(key);

Bytes Noise(size_t size)
{
    std::mt19937 random(1);
    Bytes noise(size);
    for (uint8_t& byte : noise)
        byte = uint8_t(random() | 1);
    return noise;
}

struct ConnectionTest : testing::Test {
    ConnectionTest() { TakeLog(); }
    ~ConnectionTest() override
    {
        platform::FollowSystemClocks();
        platform::SetRandomBytes("");
    }
};

TEST_F(ConnectionTest, BothSidesAgreeOnTheKey)
{
    TestListener listener;
    platform::SetRandomBytes("\x88\x77\x66\x55\x44\x33\x22\x11\xEF\xCD\xAB\x89\x67\x45\x23\x01");
    RealTCPConnection client(listener.Port(), loopback, true);
    const auto server = NextClient(listener);

    server->GenerateKey();
    const Bytes value = FromHex("121679f4a79e2bec8c5f525eef40351e00b5f832446ea527");
    const Bytes packet = ByteWriter()
                             .U16(4112)
                             .At(10)
                             .U16(0xFFFF)
                             .Raw(value)
                             .At(4108)
                             .U32(uint32_t(value.size()))
                             .Written();
    EXPECT_EQ(NextPacket(client), packet);
    EXPECT_EQ(PacketType(NextPacket(*server)), 0xFFFF);
    for (const RealTCPConnection* end : {&client, server.get()}) {
        EXPECT_EQ(end->Key(), ByteReader(FromHex("54783e144ff04450c50d8d8c916eb4b2")).Array<16>());
        EXPECT_TRUE(end->Flags & ConnectionEncrypted);
    }
}

// Without these options the system takes a quarter of an hour to notice it, or never does. A
// download may stand still for longer.
TEST_F(ConnectionTest, NeitherEndWaitsLongForOneThatHasVanished)
{
    Ends ends;
    SocketConnection download;
    download.InitSocket(ends.Listener.Port(), loopback, true);
    const std::pair<const SocketConnection*, bool> cases[] = {
        {&ends.Client, true}, {ends.Server.get(), true}, {&download, false}};
    for (const auto& [end, limited] : cases) {
        int limit = 0, asks = 0;
        socklen_t size = sizeof limit;
        getsockopt(end->Socket(), IPPROTO_TCP, TCP_USER_TIMEOUT, &limit, &size);
        getsockopt(end->Socket(), SOL_SOCKET, SO_KEEPALIVE, &asks, &size);
        EXPECT_EQ(std::pair(limit != 0, asks != 0), std::pair(limited, limited));
    }
}

TEST_F(ConnectionTest, AThousandPacketsEachWayThreads)
{
    Ends ends;
    ExchangePackets(ends.Client, *ends.Server);
}

TEST_F(ConnectionTest, PacketsMayArriveByteByByte)
{
    Ends ends;
    ends.Client.InitEncryption(key);
    const int yes = 1;
    setsockopt(ends.Server->Socket(), IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    for (const size_t size : {0, 1, 2, 3, 4, 5, 6, 100, 1000, 32'745}) {
        const Bytes packet = MakePacket(5, Noise(size));
        const Bytes frame = EncodeFrame(packet, cipher);
        for (size_t i = 0; i < frame.size(); ++i) {
            ASSERT_TRUE(ends.Client.ReceiveDatagram().empty());
            ends.Server->Send(ByteView(frame).subspan(i, 1));
        }
        const Bytes received = NextPacket(ends.Client);
        EXPECT_TRUE(
            std::equal(received.begin() + 10, received.end(), packet.begin() + 10, packet.end()));
    }
}

TEST_F(ConnectionTest, AWrongFrameClosesTheConnection)
{
    const auto key_packet = [](const Bytes& value, uint32_t size) {
        return ByteWriter().U16(4112).At(10).U16(0xFFFF).Raw(value).At(4108).U32(size).Written();
    };
    Bytes flipped = EncodeFrame(MakePacket(5, {1, 2, 3}), cipher);
    flipped.back() ^= 1;
    const Bytes cut(flipped.begin(), flipped.end() - 1);
    const struct {
        const char* name;
        bool encrypted;
        Bytes frame;
        const char* log;
    } cases[] = {
        {"shorter than a header", false, {11, 0, 1, 1, 1, 1, 1, 1, 1, 1, 1}, "frame of 11 bytes"},
        {"too long", false, {0, 0x80}, "frame of 32768 bytes"},
        {"too long", true, {0, 0x80}, "frame of 32768 bytes"},
        {"flipped", true, flipped, "padDecrypt error -7"},
        {"cut", true, cut, "The other side has closed the connection"},
        {"short key packet", false, {12, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF}, "key packet"},
        {"no key value", false, key_packet({}, 0), "key packet"},
        {"half a digit", false, key_packet({5}, 1), "key packet"},
        {"value beyond the packet", false, key_packet({5}, 4098), "key packet"},
        {"zero", false, key_packet({}, 4096), "key packet"},
        {"the modulus", false,
         key_packet(FromHex("154633085221974046103518352702494610387124923055"), 24), "key packet"},
    };
    for (const auto& [name, encrypted, frame, log] : cases) {
        SCOPED_TRACE(name);
        Ends ends;
        if (encrypted)
            ends.Client.InitEncryption(key);
        TakeLog();
        ends.Server->Send(frame);
        shutdown(ends.Server->Socket(), SHUT_WR);
        EXPECT_EQ(NextPacket(ends.Client), Bytes());
        EXPECT_TRUE(ends.Client.Flags & ConnectionClosed);
        EXPECT_NE(TakeLog().find(log), std::string::npos);
        EXPECT_EQ(SelectSocket({ends.Server.get()}, 0ms), 0) << "the client has answered";
    }
}

TEST_F(ConnectionTest, PacketsThatNoPeerAcceptsAreNotSent)
{
    Ends ends;
    const Bytes last = MakePacket(9, {});
    ends.Client.SendDatagram(Bytes(11));
    ends.Client.SendDatagram(Bytes(32'768));
    ends.Client.SendDatagram(last);
    EXPECT_EQ(NextPacket(*ends.Server).size(), last.size());

    ends.Client.InitEncryption(key);
    ends.Server->InitEncryption(key);
    ends.Client.SendDatagram(MakePacket(5, Noise(32'758 - PacketHeaderSize)));
    ends.Client.SendDatagram(last);
    EXPECT_EQ(NextPacket(*ends.Server).size(), last.size());
}

TEST_F(ConnectionTest, WhoSendsLargePacketsMaySendLargeFrames)
{
    for (const bool large_packet : {false, true}) {
        Ends ends;
        ends.Client.InitEncryption(key);
        if (large_packet) {
            ends.Server->Send(EncodeFrame(MakePacket(5, Bytes(40'000)), cipher));
            EXPECT_EQ(NextPacket(ends.Client).size(), 40'012u);
        }
        ends.Server->Send(EncodeFrame(MakePacket(5, Noise(32'750)), cipher));
        EXPECT_EQ(NextPacket(ends.Client).size(), large_packet ? 32'762u : 0u);
    }
}

TEST_F(ConnectionTest, OnlyAFaultOfTheProgramEndsIt)
{
    // No connection was made, so the socket is none.
    std::thread([] { EXPECT_FALSE(SocketConnection().Send(Bytes{1})); }).join();
    EXPECT_NE(TakeLog().find("Failed To send network data -> 10038"), std::string::npos);
    EXPECT_EXIT(
        SocketConnection().Send(Bytes{1}), testing::ExitedWithCode(1),
        "Failed To send network data -> 10038");
}

// A connection whose client waits in the middle of its packets, since the server reads none.
struct StuckEnds : Ends {
    StuckEnds()
    {
        const int little = 10'000;
        setsockopt(Client.Socket(), SOL_SOCKET, SO_SNDBUF, &little, sizeof little);
        sender = std::thread([this] {
            for (int i = 0; i < packets; ++i)
                Client.SendDatagram(MakePacket(5, Bytes(30'000)));
            over = true;
        });
        platform::SocketWait room{Client.Socket(), true};
        while (platform::WaitForSockets({&room, 1}, 0ms))
            std::this_thread::yield();
    }
    ~StuckEnds() { sender.join(); }

    static constexpr int packets = 300;
    std::atomic<bool> over = false;
    std::thread sender;
};

TEST_F(ConnectionTest, AServerThatReadsNothingIsGivenUpThreads)
{
    platform::StopClocks();
    const auto start = platform::MonotonicTime();
    StuckEnds ends;
    while (!ends.over)
        platform::AdvanceClocks(1s);
    EXPECT_GE(platform::MonotonicTime(), start + 60s);
    EXPECT_TRUE(ends.Client.Flags & ConnectionClosed);
    EXPECT_EQ(ends.Client.LastError, 10060);
    EXPECT_FALSE(ends.Client.Send(Bytes{1}));
}

TEST_F(ConnectionTest, AnAnswerDoesNotWaitForAnotherThreadThreads)
{
    StuckEnds ends;
    ends.Client.SendAnswer(MakePacket(9, {}));
    EXPECT_FALSE(ends.over);
    int packets = 0, answers = 0;
    while (packets + answers < ends.packets + 1)
        ++(PacketType(NextPacket(*ends.Server)) == 9 ? answers : packets);
    EXPECT_EQ(answers, 1);
}

TEST_F(ConnectionTest, PacketsArriveWholeOrNotAtAllThreads)
{
    Ends ends;
    ends.Client.InitEncryption(key);
    ends.Server->InitEncryption(key);
    const Bytes noise = Noise(5000);
    const auto send = [&](int type) {
        for (uint32_t i = 0; !(ends.Client.Flags & ConnectionClosed); ++i)
            ends.Client.SendDatagram(
                MakePacket(type, ByteWriter().Raw(noise).At(0).U32(i).Written()));
    };
    std::atomic<int> received = 0;
    std::thread first(send, 0), second(send, 1), closing([&] {
        while (received < 100)
            std::this_thread::yield();
        ends.Client.Flags |= ConnectionClosed;
        first.join();
        second.join();
        shutdown(ends.Client.Socket(), SHUT_RDWR);
    });
    uint32_t next[2] = {};
    for (Bytes packet; !(packet = NextPacket(*ends.Server)).empty(); ++received) {
        EXPECT_EQ(ByteReader(packet).At(12).U32(), next[PacketType(packet)]++);
        EXPECT_TRUE(std::equal(packet.begin() + 16, packet.end(), noise.begin() + 4, noise.end()));
    }
    closing.join();
    EXPECT_EQ(TakeLog().find("ERROR"), std::string::npos);
}

} // namespace
