#include "base/log.h"
#include "loopback.h"
#include "platform/os_events.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>

using namespace std::chrono_literals;

namespace {

TEST(SocketConnectionTest, FourNumbersAreAnAddressAndAnythingElseAName)
{
    // No name server is asked for a name with so long a part.
    const std::string long_part(300, 'a');
    const NodeAddress none = {};
    const struct {
        std::string text;
        NodeAddress address;
    } cases[] = {
        {"1.2.3.4", {1, 2, 3, 4}},
        {" 010.0.000255.1 ", {10, 0, 255, 1}},
        {"192.168.1.9:" + long_part, {192, 168, 1, 9}},
        {"localhost", loopback},
        {"1.2.3.4." + long_part, none},
        {"1.2.3.4-" + long_part, none},
        {"999.1.1.1:" + long_part, none},
        {"1.2.3:" + long_part, none},
        {"", none},
    };
    for (const auto& [text, address] : cases)
        EXPECT_EQ(GetAddressFromName(text), address) << text;
}

// A port of this computer that refuses connections, or with so many clients waiting that it doesn't
// even answer.
class BadPort {
public:
    explicit BadPort(bool silent)
    {
        bind(socket_, reinterpret_cast<const sockaddr*>(&own_), sizeof own_);
        if (!silent)
            return;
        listen(socket_, 0);
        for (SocketConnection& client : clients_)
            client.InitSocket(Number(), loopback, false);
    }
    ~BadPort() { close(socket_); }

    uint16_t Number() const { return platform::SocketPort(socket_); }

private:
    const sockaddr_in own_{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    const int socket_ = socket(AF_INET, SOCK_STREAM, 0);
    SocketConnection clients_[3];
};

auto OpenFiles()
{
    return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {});
}

TEST(SocketConnectionTest, AttemptsToConnectEndInTimeAndLeaveNoSocketThreads)
{
    const BadPort refusing(false), silent(true);
    const struct {
        const char* name;
        NodeAddress address;
        uint16_t port;
        bool waits;
        int error;
    } cases[] = {
        {"refused", loopback, refusing.Number(), false, 10061},
        {"silent", loopback, silent.Number(), true, 10060},
        {"no address", {}, 80, false, 10049},
    };
    Log("the log has its file");
    platform::StopClocks();
    for (const auto& [name, address, port, waits, error] : cases) {
        SCOPED_TRACE(name);
        const auto files = OpenFiles();
        const auto start = platform::MonotonicTime();
        std::atomic<bool> over = false;
        std::thread clock([&, advance = waits] {
            while (advance && !over)
                platform::AdvanceClocks(100ms);
        });
        SocketConnection connection;
        EXPECT_FALSE(connection.InitSocket(port, address, true));
        over = true;
        clock.join();
        EXPECT_GE(platform::MonotonicTime() - start, waits ? 10s : 0s);
        EXPECT_EQ(connection.Flags, ConnectionClosed | ConnectionFailed);
        EXPECT_EQ(connection.LastError, error);
        EXPECT_EQ(OpenFiles(), files);
    }
    platform::FollowSystemClocks();

    TakeLog();
    SocketConnection refused;
    EXPECT_TRUE(refused.InitSocket(refusing.Number(), loopback, false));
    while (!(refused.Flags & ConnectionClosed))
        refused.TryToConnect();
    EXPECT_EQ(refused.LastError, 10061);
    EXPECT_NE(TakeLog().find("TryToConnect(): Error=10061"), std::string::npos);

    SocketConnection waiting;
    EXPECT_TRUE(waiting.InitSocket(silent.Number(), loopback, false));
    waiting.TryToConnect();
    EXPECT_EQ(waiting.Flags, 0u);
    EXPECT_EQ(SelectSocket({&waiting, &refused}, 1h), 0);
}

TEST(SocketConnectionTest, OnlyAReadableConnectionNoticesItsEnd)
{
    Ends ends;
    uint8_t byte;
    ends.Server.reset();
    EXPECT_EQ(ends.Client.Receive({&byte, 1}), 0u);
    EXPECT_EQ(ends.Client.Flags, ConnectionConnected);
    EXPECT_EQ(SelectSocket({&ends.Client}, 20s), 1);
    EXPECT_EQ(ends.Client.Receive({&byte, 1}), 0u);
    EXPECT_EQ(ends.Client.Flags, ConnectionConnected | ConnectionClosed);
    EXPECT_FALSE(ends.Client.Send(Bytes{1}));
}

TEST(SocketConnectionTest, NewDataWakesTheMainLoop)
{
    Ends ends;
    while (platform::NextEvent())
        ;
    for (int i = 0; i < 2; ++i) {
        ends.Server->SendDatagram(MakePacket(i, {}));
        platform::WaitForEvent();
        const auto event = platform::NextEvent();
        ASSERT_TRUE(event && std::holds_alternative<platform::SocketReady>(*event));
        EXPECT_EQ(NextPacket(ends.Client).size(), 12u);
        EXPECT_TRUE(ends.Client.ReceiveDatagram().empty());
        EXPECT_FALSE(platform::NextEvent());
    }
}

} // namespace
