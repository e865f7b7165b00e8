#include "base/text_format.h"
#include "base/ticks.h"
#include "client/test_server.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "session/voice_chat.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

#include <thread>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

namespace {

constexpr uint16_t other_port = 9897;

ByteWriter PacketOf(int type, size_t payload_size = 0)
{
    return Packet(PacketKind(type)).At(PacketHeaderSize + payload_size);
}

Bytes Notice(std::string_view text)
{
    return Packet(PacketNotice).U8(0).Text(text).Written();
}

// The session without windows. Time stands still unless a test moves it.
struct SessionTest : testing::Test, SessionShell {
    SessionTest()
    {
        std::filesystem::current_path(folder.Path());
        platform::StopClocks();
        Session.Shell = this;
        Session.Be_MultiThreaded = true;
        Session.SimulateASlowConnection = false;
        Session.ChooseServers(address_text);
    }
    ~SessionTest() override
    {
        Session.LogOut();
        Session.DoPass();
        platform::FollowSystemClocks();
        std::filesystem::current_path("/");
    }

    // What the session does with the windows.
    void RedrawSignInStatus() override { steps.push_back(Session.SignInStatus); }
    void ShowNoConnection() override { events.push_back("no connection"); }
    void ShowRetryWindow(bool open) override { events.push_back(open ? "busy" : "not busy"); }
    bool WantsToLogIn() override { return --unwanted_log_ins < 0; }
    void LoggedIn() override { events.push_back("logged in"); }
    void EndSession() override { ++ended_sessions; }
    void ReturnToSignIn(bool lost) override { events.push_back(lost ? "lost" : "left"); }
    void HandlePacket(ByteView packet) override
    {
        log_in_is_complete |= PacketType(packet) == PacketLoginComplete;
        if (PacketType(packet) != PacketNotice)
            return;
        ByteReader notice(packet);
        const bool refused = notice.At(12).U8();
        events.push_back(notice.Text());
        if (refused)
            Session.TakeRefusal(false);
    }

    // Lets both sides work for one pass of the main loop.
    void Pass()
    {
        if (!main_thread_is_busy)
            Session.DoPass();
        for (Server* const server : Server::running)
            server->Serve(0ns);
        std::this_thread::sleep_for(50us);
    }

    // Lets them work until it has happened. False when it never does.
    template <class Condition>
    bool Until(Condition has_happened)
    {
        const auto end = std::chrono::steady_clock::now() + 20s;
        while (!has_happened()) {
            if (std::chrono::steady_clock::now() > end)
                return false;
            Pass();
        }
        return true;
    }

    // Gives them time for what they shouldn't do. A small packet may take 40 ms.
    void Settle()
    {
        const auto end = std::chrono::steady_clock::now() + 60ms;
        for (int passes = 0; passes < 100 || std::chrono::steady_clock::now() < end; ++passes)
            Pass();
    }

    // What has come to a list since the last call, when so many lines are expected.
    Lines Take(Lines& lines, size_t expected)
    {
        (void)Until([&] { return lines.size() >= expected; });
        Settle();
        return std::exchange(lines, {});
    }

    // Afterwards both sides have said what they say first.
    void LogIn()
    {
        for (Server* const server : Server::running)
            server->Log.clear();
        log_in_is_complete = false;
        ASSERT_TRUE(Session.LogOn("tester", "secret"));
        ASSERT_TRUE(Until([this] { return log_in_is_complete; }));
        events.clear();
    }

    // Signs in at a server that is only a line, and gives the log-in packet.
    Bytes SignInByHand(const char* name, const char* password)
    {
        RealTCPConnection listener;
        listener.Listen(login_port, address);
        EXPECT_TRUE(Session.LogOn(name, password));
        line = listener.Accept();
        line->GenerateKey();
        Bytes packet;
        EXPECT_TRUE(Until([&] {
            const ByteView received = line->ReceiveDatagram();
            packet.assign(received.begin(), received.end());
            return PacketType(packet) == PacketLogIn;
        }));
        return packet;
    }

    TempFolder folder;
    std::unique_ptr<RealTCPConnection> line;
    std::vector<SignInStep> steps;
    Lines events;
    bool log_in_is_complete = false;
    int ended_sessions = 0;
    int unwanted_log_ins = 0;
    bool main_thread_is_busy = false;
};

TEST_F(SessionTest, APlayerSignsInAndLeavesThreads)
{
    Server server;
    ASSERT_TRUE(Session.LogOn("tester", "secret"));
    EXPECT_THAT(Take(events, 1), ElementsAre("logged in"));
    EXPECT_THAT(
        steps, ElementsAre(
                   SignInStep::None, SignInStep::SendingLogIn, SignInStep::LoadingCollection,
                   SignInStep::Accepted, SignInStep::Complete));
    EXPECT_EQ(Session.MyRoomID, 100);
    EXPECT_EQ(Session.MyAvatar, 1000);
    EXPECT_THAT(Session.AnimAvatars, ElementsAre(1000));
    EXPECT_EQ(Session.DownloadUrl, "http://127.0.0.1:9896/");
    EXPECT_EQ(folder.Read("lastlogin.txt"), std::string("tester\0", 7));
    EXPECT_FALSE(Session.LogOn("tester", "secret"));

    ended_sessions = 0;
    Session.LogOut();
    EXPECT_THAT(Take(events, 1), ElementsAre("left"));
    EXPECT_EQ(ended_sessions, 1);
    EXPECT_EQ(server.Log.back(), "tester sends 207, 21 bytes, number 1");
    LogIn();
}

TEST_F(SessionTest, WhatIsSentToSignIn)
{
    setenv("TZ", "UTC", 1);
    platform::SetWallTime(3 * 24 * 3600 + 5 * 3600 + 7 * 60 + 59); // the 4th, 5:07
    const struct {
        const char *name, *password, *sent_name, *sent_password;
    } cases[] = {
        {"tester", "secret", "tester", "5ebe2294ecd0e0f08eab7690d2a6ee69"},
        {"tester", "", "tester", "d41d8cd98f00b204e9800998ecf8427e"},
        {"tester", "#~", "tester", "2648d239d3c544169ba9f928a4d5396c"},
        {"tester", "#~0123456789abcdef0123456789abcdef", "tester",
         "0123456789abcdef0123456789abcdef"},
        {"somebody with quite a long name", "#~a digest that is longer than its field",
         "somebody with quite a long na", "a digest that is longer than its "},
    };
    for (const auto& [name, password, sent_name, sent_password] : cases) {
        ByteWriter expected;
        expected.At(10).U16(1).U32(962).Text(sent_name, 30).Text(sent_password, 34).At(84);
        expected.U32(4 * 86400 + 5 * 3600 + 7 * 60).At(92);
        EXPECT_THAT(
            ByteView(SignInByHand(name, password)).subspan(10),
            ElementsAreArray(ByteView(expected.Written()).subspan(10)));
    }
}

TEST_F(SessionTest, AnAccountMayBeDamagedThreads)
{
    SignInByHand("tester", "secret");
    line->SendDatagram(Packet(PacketLoginAck).Raw(Bytes(520, 0xFF)).Written());
    EXPECT_THAT(Take(events, 1), ElementsAre("logged in"));
    EXPECT_EQ(Session.AnimAvatars.size(), 50u);
    EXPECT_EQ(Session.MyName, std::string(30, '\xFF'));
    EXPECT_EQ(Session.DownloadUrl, std::string(255, '\xFF'));
}

TEST_F(SessionTest, ADamagedListOfServersLeavesThoseOfTheDataFolder)
{
    folder.Write("default/servers.txt", address_text);
    const std::string his = "127.255.255.25";
    const std::pair<std::string, std::string> cases[] = {
        {"", address_text},
        {std::string(50, '\0'), address_text},
        {"login\x93\x01 \xFF", address_text},
        {his, his},
    };
    for (const auto& [list, server] : cases) {
        folder.Write("servers.txt", list);
        Session.ChooseServers();
        for (int attempt = 0; attempt < 3; ++attempt) {
            EXPECT_TRUE(Session.LogOn("tester", "secret"));
            EXPECT_THAT(Take(events, 1), ElementsAre("no connection"));
            EXPECT_EQ(Session.NewServerAddress, server) << list;
        }
    }
}

// Each way ends with what the player is told, if anything, and the next sign-in works.
TEST_F(SessionTest, SigningInCanFailThreads)
{
    const auto sign_in = [](const char* password = "secret") {
        EXPECT_TRUE(Session.LogOn("tester", password));
    };
    {
        SCOPED_TRACE("nobody is there");
        sign_in();
        EXPECT_THAT(Take(events, 1), ElementsAre("no connection"));
    }
    {
        SCOPED_TRACE("nobody answers");
        RealTCPConnection listener;
        listener.Listen(login_port, address);
        sign_in();
        platform::AdvanceClocks(60s);
        EXPECT_THAT(Take(events, 0), IsEmpty());
        platform::AdvanceClocks(1s);
        EXPECT_THAT(Take(events, 1), ElementsAre("no connection"));
        sign_in();
        while (listener.Accept()) // and hang up
            ;
        EXPECT_THAT(Take(events, 1), ElementsAre("no connection"));
    }
    Server server;
    {
        SCOPED_TRACE("the password is wrong");
        sign_in("wrong");
        EXPECT_THAT(Take(events, 1), ElementsAre("This is not your password."));
        EXPECT_EQ(Session.SignInStatus, SignInStep::None);
        platform::AdvanceClocks(61s);
        EXPECT_THAT(Take(events, 0), IsEmpty());
    }
    server.Silent = true;
    const auto has_sent = [] { return Session.SignInStatus == SignInStep::SendingLogIn; };
    {
        SCOPED_TRACE("the server falls silent");
        sign_in();
        ASSERT_TRUE(Until(has_sent));
        platform::AdvanceClocks(60s);
        EXPECT_THAT(Take(events, 0), IsEmpty());
        platform::AdvanceClocks(1s);
        EXPECT_THAT(Take(events, 1), ElementsAre("lost"));
    }
    {
        SCOPED_TRACE("the server hangs up");
        sign_in();
        ASSERT_TRUE(Until(has_sent));
        server.CutLines();
        EXPECT_THAT(Take(events, 1), ElementsAre("lost"));
    }
    server.Silent = false;
    LogIn();
}

TEST_F(SessionTest, BusyServersAreAskedAgainThreads)
{
    auto server = std::make_unique<Server>();
    server->BusyLogIns = 2;
    ASSERT_TRUE(Session.LogOn("tester", "secret"));
    EXPECT_THAT(Take(events, 1), ElementsAre("busy"));
    EXPECT_EQ(Session.SecondsToRetry(), 30);
    EXPECT_FALSE(Session.LogOn("tester", "secret"));
    platform::AdvanceClocks(29s);
    EXPECT_THAT(Take(events, 0), IsEmpty());
    platform::AdvanceClocks(1s);
    EXPECT_THAT(Take(events, 1), ElementsAre("busy"));

    // Whatever goes wrong, the next try comes 30 seconds later.
    const auto counts_again = [] { return Session.SecondsToRetry() == 30; };
    server.reset();
    platform::AdvanceClocks(30s);
    EXPECT_TRUE(Until(counts_again)) << "nobody is there";
    server = std::make_unique<Server>();
    server->Silent = true;
    platform::AdvanceClocks(30s);
    EXPECT_EQ(Take(server->Log, 3).back(), "tester signs in");
    platform::AdvanceClocks(61s);
    EXPECT_TRUE(Until(counts_again)) << "nobody answers";
    server->Silent = false;
    platform::AdvanceClocks(30s);
    EXPECT_THAT(Take(events, 2), ElementsAre("not busy", "logged in"));

    Session.LogOut();
    server->BusyLogIns = 1;
    EXPECT_THAT(Take(events, 1), ElementsAre("left"));
    ASSERT_TRUE(Session.LogOn("tester", "secret"));
    EXPECT_THAT(Take(events, 1), ElementsAre("busy"));
    ended_sessions = 0;
    Session.CancelRetry();
    EXPECT_EQ(ended_sessions, 1) << "although the windows stay";
    platform::AdvanceClocks(61s);
    EXPECT_THAT(Take(events, 1), ElementsAre("not busy"));

    // A refusal is an answer too.
    server->BusyLogIns = 1;
    ASSERT_TRUE(Session.LogOn("tester", "wrong"));
    EXPECT_THAT(Take(events, 1), ElementsAre("busy"));
    platform::AdvanceClocks(30s);
    EXPECT_THAT(Take(events, 2), ElementsAre("This is not your password.", "not busy"));
    LogIn();
}

TEST_F(SessionTest, ARedirectLeadsToAnotherServerThreads)
{
    Server first, second({"--port", std::to_string(other_port)});
    first.RedirectPort = other_port;
    LogIn();
    EXPECT_TRUE(first.HasLogged("tester signs in"));
    EXPECT_TRUE(second.HasLogged("tester signs in after a redirect"));

    // A lost connection comes back to the same port.
    second.CutLines();
    ASSERT_TRUE(Until([&] { return second.HasLogged("tester gets 214, 20 bytes"); }));

    // It may also come in the midst of a session.
    first.RedirectPort = 0;
    second.Send(Packet(PacketRedirect).U16(login_port).Raw(address).Written());
    EXPECT_THAT(Take(events, 2), ElementsAre("left", "logged in"));
    EXPECT_TRUE(first.HasLogged("tester signs in after a redirect"));

    // The next session begins at the first server by itself.
    Session.LogOut();
    EXPECT_THAT(Take(events, 1), ElementsAre("left"));
    LogIn();
    EXPECT_TRUE(first.HasLogged("tester signs in"));
}

TEST_F(SessionTest, WhatACutLineHasLostIsSentAgainThreads)
{
    Server server;
    for (const bool threaded : {true, false}) {
        SCOPED_TRACE(threaded);
        Session.Be_MultiThreaded = threaded;
        LogIn();

        // Speech is played even while the main thread is busy.
        GlobalPrefs.IgnoreVoiceChat = true;
        VoiceDataReceived = false;
        main_thread_is_busy = threaded;
        server.Send(PacketOf(PacketVoiceData, 272).Written());
        EXPECT_TRUE(Until([] { return VoiceDataReceived.load(); }));
        main_thread_is_busy = false;
        server.Log.clear();

        Session.HandleDatagramToLoginServer(PacketOf(1001)); // on its way
        server.CutLines();
        Session.HandleDatagramToLoginServer(PacketOf(999, LargestFrame)); // takes no number
        Session.HandleDatagramToLoginServer(PacketOf(1002));
        server.Send(Notice("one"));
        EXPECT_THAT(
            Take(server.Log, 7),
            ElementsAre(
                "all lines are cut", "somebody sends 65535, 4112 bytes",
                "somebody sends 213, 36 bytes", "tester gets 214, 20 bytes",
                "tester gets 47, 17 bytes, number 6", "tester sends 1001, 12 bytes, number 1",
                "tester sends 1002, 12 bytes, number 2"));
        EXPECT_THAT(Take(events, 1), ElementsAre("one"));

        // Nothing is missing now. From the second loss on there is a pause first.
        server.CutLines();
        ASSERT_TRUE(Until([] { return Session.SecondsToReconnect() == 120; }));
        platform::AdvanceClocks(3s);
        EXPECT_THAT(Take(server.Log, 1), ElementsAre("all lines are cut"));
        platform::AdvanceClocks(1s);
        EXPECT_THAT(
            Take(server.Log, 3), ElementsAre(
                                     "somebody sends 65535, 4112 bytes",
                                     "somebody sends 213, 36 bytes", "tester gets 214, 20 bytes"));
        EXPECT_FALSE(Session.SecondsToReconnect());

        // The server is answered then, too.
        main_thread_is_busy = threaded;
        platform::AdvanceClocks(20s);
        EXPECT_THAT(
            Take(server.Log, 2),
            ElementsAre("tester gets 8, 16 bytes", "tester sends 9, 16 bytes"));
        main_thread_is_busy = false;
        Session.LogOut();
        EXPECT_THAT(Take(events, 1), ElementsAre("left"));
    }
}

TEST_F(SessionTest, PacketsThatAreTooManyToKeepAreLostForGoodThreads)
{
    Server server;
    LogIn();
    server.CutLines();
    server.Log.clear();
    for (int i = 1; i <= 10; ++i)
        Session.HandleDatagramToLoginServer(PacketOf(1001, 0x8000 - 0x100 * i));
    Lines log = Take(server.Log, 7);
    log.erase(log.begin(), log.begin() + 3);
    EXPECT_THAT(
        log,
        ElementsAre(
            "tester sends 1001, 30988 bytes, number 1", "tester sends 1001, 30732 bytes, number 2",
            "tester sends 1001, 30476 bytes, number 3",
            "tester sends 1001, 30220 bytes, number 4"));

    // The numbers agree again, so nothing comes twice.
    server.CutLines();
    ASSERT_TRUE(Until([] { return Session.SecondsToReconnect(); }));
    platform::AdvanceClocks(4s);
    EXPECT_EQ(Take(server.Log, 4).back(), "tester gets 214, 20 bytes");
}

TEST_F(SessionTest, ALostSessionEndsThreads)
{
    auto server = std::make_unique<Server>();
    LogIn();
    server = nullptr;
    server = std::make_unique<Server>(); // knows nobody
    EXPECT_THAT(Take(events, 1), ElementsAre("lost"));
    LogIn();

    server = nullptr;
    ASSERT_TRUE(Until([] { return Session.SecondsToReconnect(); }));
    platform::AdvanceClocks(120s);
    EXPECT_THAT(Take(events, 0), IsEmpty());
    platform::AdvanceClocks(1s);
    EXPECT_THAT(Take(events, 1), ElementsAre("lost"));
}

TEST_F(SessionTest, ASecondAcknowledgementRenewsTheSessionsKeyThreads)
{
    Server server;
    LogIn();
    const auto KeyAfterACut = [&] {
        server.Arrivals.clear();
        server.CutLines();
        EXPECT_TRUE(Until([] { return Session.SecondsToReconnect(); }));
        platform::AdvanceClocks(4s);
        EXPECT_TRUE(Until([&] { return !server.Got(PacketReconnect).empty(); }));
        Settle();
        return ByteReader(server.Got(PacketReconnect).at(0)).At(20).Array<16>();
    };
    const auto first = KeyAfterACut();
    server.Send(PacketOf(PacketLoginAck, 520).Written());
    Settle();
    EXPECT_NE(KeyAfterACut(), first);
}

TEST_F(SessionTest, PacketsThatWaitEndWithTheSessionThreads)
{
    Server server;
    LogIn();
    main_thread_is_busy = true;
    server.Send(Notice("for the last player"));
    Settle();
    Session.LogOut();
    main_thread_is_busy = false;
    EXPECT_THAT(Take(events, 1), ElementsAre("left"));
}

TEST_F(SessionTest, ASilentLineIsReplacedThreads)
{
    Server server;
    LogIn();
    server.Silent = true;
    platform::AdvanceClocks(60s);
    Settle();
    EXPECT_FALSE(Session.SecondsToReconnect());
    platform::AdvanceClocks(1s);
    ASSERT_TRUE(Until([] { return Session.SecondsToReconnect(); }));
    server.Silent = false;
    server.Send(Notice("Here I am"));
    EXPECT_THAT(Take(events, 1), ElementsAre("Here I am"));
}

TEST_F(SessionTest, EveryPacketArrivesOnceAndInOrderThreads)
{
    Server server;
    LogIn();
    constexpr int packets = 300;
    const auto send = [](int type) {
        for (int i = 0; i < packets; ++i) {
            Session.HandleDatagramToLoginServer(PacketOf(type, i));
            std::this_thread::sleep_for(20us);
        }
    };
    std::thread first(send, 1001), second(send, 1002);
    Lines received[2];
    size_t next_cut = 0;
    EXPECT_TRUE(Until([&] {
        for (const std::string& entry : std::exchange(server.Log, {}))
            for (const int sender : {0, 1})
                if (entry.starts_with("tester sends 100" + std::to_string(1 + sender)))
                    received[sender].push_back(entry.substr(0, entry.find(" bytes")));
        const size_t count = received[0].size() + received[1].size();
        if (count >= next_cut) {
            server.CutLines();
            next_cut = count + 50;
        }
        platform::AdvanceClocks(100ms);
        return count >= 2 * packets;
    }));
    first.join();
    second.join();
    for (const int sender : {0, 1}) {
        ASSERT_EQ(received[sender].size(), packets);
        for (int i = 0; i < packets; ++i)
            EXPECT_EQ(
                received[sender][i], StringPrintF("tester sends %d, %d", 1001 + sender, 12 + i));
    }
}

TEST_F(SessionTest, FaultyPacketsAreDroppedThreads)
{
    Server server;
    LogIn();
    for (const ByteWriter& packet :
         {PacketOf(PacketRedirect, 5), PacketOf(PacketAcknowledge, 3), PacketOf(300)})
        server.Send(packet.Written());
    server.Send(Notice("Still here"));
    EXPECT_THAT(Take(events, 1), ElementsAre("Still here"));
}

TEST_F(SessionTest, ASlowConnectionTakesTimeForEachPacketThreads)
{
    Server server;
    SetTimerRate(18532); // 64 a second
    Session.SimulateASlowConnection = true;
    platform::FollowSystemClocks();
    LogIn();
    platform::StopClocks();
    server.Send(Notice(std::string(2 * 1500 - 14, 'x')));
    Settle();
    platform::AdvanceClocks(1900ms);
    EXPECT_THAT(Take(events, 0), IsEmpty());
    platform::AdvanceClocks(100ms);
    EXPECT_EQ(Take(events, 1).size(), 1u);
}

TEST_F(SessionTest, ATestPlayerMaySignInAgainAndAgainThreads)
{
    Server server;
    unwanted_log_ins = 2;
    LogIn();
    EXPECT_EQ(std::ranges::count(server.Log, "tester signs in"), 3);
}

} // namespace
