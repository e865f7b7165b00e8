#include "loopback.h"
#include "net/socks_proxy.h"

using namespace std::chrono_literals;

namespace {

// A proxy for one client. Gives an answer to each of its requests and then lets `go_on` have the
// connection and the last request.
class ScriptedProxy {
public:
    ScriptedProxy(std::vector<Bytes> answers, void (*go_on)(RealTCPConnection&, const Bytes&))
    {
        thread_ = std::thread([this, answers = std::move(answers), go_on] {
            const auto client = NextClient(listener_);
            for (const Bytes& answer : answers) {
                requests_.push_back(Read(*client, requests_.empty() ? 3 : 10));
                client->Send(answer);
            }
            go_on(*client, requests_.back());
        });
        SetSocksProxy("127.0.0.1", listener_.Port());
    }
    ~ScriptedProxy() { Requests(); }

    // What the client has asked, when it is over.
    const std::vector<Bytes>& Requests()
    {
        SetSocksProxy("", 0);
        if (thread_.joinable())
            thread_.join();
        return requests_;
    }

private:
    static Bytes Read(RealTCPConnection& client, size_t size)
    {
        Bytes bytes(size);
        for (size_t got = 0; got < size && SelectSocket({&client}, 20s);)
            got += client.Receive(std::span(bytes).subspan(got));
        return bytes;
    }

    TestListener listener_;
    std::vector<Bytes> requests_;
    std::thread thread_;
};

void HangUp(RealTCPConnection&, const Bytes&) {}

void StaySilent(RealTCPConnection& client, const Bytes&)
{
    while (!(client.Flags & ConnectionClosed) && !SelectSocket({&client}, 0ms))
        platform::AdvanceClocks(100ms);
}

void PassOn(RealTCPConnection& client, const Bytes& request)
{
    SocketConnection server;
    server.InitSocket(uint16_t(request[8] << 8 | request[9]), loopback, true, true);
    const auto pass = [](SocketConnection& from, SocketConnection& to) {
        Bytes bytes(10'000);
        while (!((from.Flags | to.Flags) & ConnectionClosed))
            if (SelectSocket({&from}, 20ms))
                to.Send(ByteView(bytes).first(from.Receive(bytes)));
        to.Flags |= ConnectionClosed;
    };
    std::thread back([&] { pass(server, client); });
    pass(client, server);
    back.join();
}

struct SocksProxyTest : testing::Test {
    ~SocksProxyTest() override { platform::FollowSystemClocks(); }
};

TEST_F(SocksProxyTest, PacketsGoThroughAProxyThreads)
{
    for (const bool blocking : {true, false}) {
        TestListener listener;
        ScriptedProxy proxy({{5, 0}, {5, 0, 0, 1, 0, 0, 0, 0, 0, 0}}, PassOn);
        RealTCPConnection client(listener.Port(), loopback, blocking);
        while (!client.Flags)
            client.TryToConnect();
        ASSERT_EQ(client.Flags, ConnectionConnected);
        ExchangePackets(client, *NextClient(listener));
    }
}

TEST_F(SocksProxyTest, AnswersOfAProxy)
{
    const Bytes method = {5, 0};
    const Bytes long_name =
        ByteWriter().Raw(Bytes{5, 0, 0, 3, 255}).At(262).Raw(Bytes{'h', 'i'}).Written();
    const struct {
        const char* name;
        std::vector<Bytes> answers;
        void (*go_on)(RealTCPConnection&, const Bytes&);
        bool connected;
        const char* log;
        std::chrono::seconds waits = 0s;
    } cases[] = {
        {"no method", {{5, 0xFF}}, HangUp, false, "Proxy connect: No acceptable methods"},
        {"any other method",
         {{5, 2}, {5, 0, 0, 1, 1, 2, 3, 4, 1, 2, 'h', 'i'}},
         StaySilent,
         true,
         "received(10) socks connect ver. 5 add 1.2.3.4 port 258"},
        {"host name",
         {method, {5, 0, 0, 3, 1, 'a', 1, 2, 'h', 'i'}},
         StaySilent,
         true,
         "received(8)"},
        {"long host name", {method, long_name}, StaySilent, true, "received(262)"},
        {"IPv6",
         {method, {5, 0, 0, 4, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 'h', 'i'}},
         StaySilent,
         true,
         "received(22)"},
        {"unknown address", {method, {5, 0, 0, 2}}, StaySilent, false, "unknown address type 2"},
        {"refused",
         {method, {5, 5, 0, 1, 0, 0, 0, 0, 0, 0}},
         HangUp,
         false,
         "proxy reply did not succeed 5"},
        {"silent at once", {{}}, StaySilent, false, "proxy receive method timedout", 4s},
        {"silent later",
         {method, {5, 0, 0}},
         StaySilent,
         false,
         "proxy receive connect timedout",
         4s},
        {"hangs up", {method, {5, 0, 0}}, HangUp, false, "closed the connection"},
    };
    platform::StopClocks();
    for (const auto& [name, answers, go_on, connected, log, waits] : cases) {
        SCOPED_TRACE(name);
        TakeLog();
        const auto start = platform::MonotonicTime();
        ScriptedProxy proxy(answers, go_on);
        {
            SocketConnection client;
            EXPECT_EQ(client.InitSocket(258, {10, 1, 2, 3}, true), connected);
            EXPECT_EQ(
                client.Flags,
                connected ? ConnectionConnected : ConnectionClosed | ConnectionFailed);
            EXPECT_GE(platform::MonotonicTime(), start + waits);
            if (connected) {
                Bytes rest(9);
                EXPECT_EQ(client.Receive(rest), 2u);
                EXPECT_EQ(rest[0], 'h');
            }
        }
        std::vector<Bytes> requests = {{5, 1, 0}, {5, 1, 0, 1, 10, 1, 2, 3, 1, 2}};
        requests.resize(answers.size());
        EXPECT_EQ(proxy.Requests(), requests);
        EXPECT_NE(TakeLog().find(log), std::string::npos);
    }
}

} // namespace
