#include "client/test_server.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using practice::User;
using testing::ElementsAre;

namespace {

TEST(PracticeServerTest, OptionsAreReadOrRefused)
{
    const struct {
        Lines Words;
        bool Sealed;
        uint32_t Account;
        bool IsRefused;
    } cases[] = {
        {{}, false, 7, false},
        {{"--sealed", "--account", "0x188"}, true, 0x188, false},
        {{"--account", "010", "--sealed"}, true, 10, false},
        {{"--sealed", "0"}, false, 7, false},
        {{"--account", "--sealed"}, true, 0, true},
        {{"--account", "12x"}, false, 12, true},
        {{"--seeled"}, false, 7, true},
    };
    for (const auto& [words, sealed, account, is_refused] : cases) {
        SCOPED_TRACE(testing::PrintToString(words));
        practice::Options options(words);
        EXPECT_EQ(options.Flag("--sealed", ""), sealed);
        EXPECT_EQ(options.Number("--account N", "", 7), account);
        EXPECT_EQ(!options.Problems().empty(), is_refused);
    }
}

// Notes what the core tells it.
struct Witness : practice::Subject {
    explicit Witness(practice::Server& server) : Subject(server)
    {
        On(PacketResign, &Witness::TakeAny);
        On(PacketResign, &Witness::TakeEven);
    }

    void LoggedIn(User& user) override
    {
        Events.push_back(user.Name + " is " + std::to_string(user.ID));
        server_.After(10s, user, [this, &user] { Events.push_back(user.Name + " has stayed"); });
    }
    void SignedOut(User& user) override
    {
        Events.push_back(user.Name + " leaves");
        for (const char* const news : {"He has left.", "His games are over."})
            server_.SendToAll(Packet(PacketNotice).U8(0).Text(news));
    }

    void TakeAny(User&, ByteReader) { Events.push_back("any"); }
    bool TakeEven(User&, ByteReader packet)
    {
        const bool is_even = packet.U32() % 2 == 0;
        if (is_even)
            Events.push_back("even");
        return is_even;
    }

    Lines Events;
};

struct SubjectTest : testing::Test {
    SubjectTest()
    {
        platform::StopClocks();
        server.Add<Witness>();
    }
    ~SubjectTest() override { platform::FollowSystemClocks(); }

    template <class Condition>
    void ServeUntil(Condition has_happened)
    {
        const auto end = std::chrono::steady_clock::now() + 20s;
        while (!has_happened() && std::chrono::steady_clock::now() < end)
            server.Serve(0ns);
    }

    // What the subject has seen since the last call, when so much is expected.
    Lines Take(size_t expected)
    {
        Lines& events = server.Get<Witness>().Events;
        ServeUntil([&] { return events.size() >= expected; });
        return std::exchange(events, {});
    }

    RealTCPConnection& SignIn(std::string_view name)
    {
        RealTCPConnection& line = lines.emplace_back(login_port, address, true);
        ServeUntil([&] { return !line.ReceiveDatagram().empty(); });
        line.SendDatagram(Packet(PacketLogIn).At(16).Text(name, 30).At(92).Written());
        return line;
    }

    Server server;
    std::deque<RealTCPConnection> lines;
};

TEST_F(SubjectTest, ANameKeepsItsIdAndHasOneSession)
{
    SignIn("Mara");
    EXPECT_THAT(Take(1), ElementsAre("Mara is 1"));
    RealTCPConnection& line = SignIn("Tadeus");
    EXPECT_THAT(Take(1), ElementsAre("Tadeus is 2"));
    line.SendDatagram(Packet(PacketLogOut).At(21).Written());
    EXPECT_THAT(Take(1), ElementsAre("Tadeus leaves"));
    SignIn("Mara");
    EXPECT_THAT(Take(2), ElementsAre("Mara leaves", "Mara is 1"));

    // What was planned for a session has ended with it.
    platform::AdvanceClocks(10s);
    EXPECT_THAT(Take(1), ElementsAre("Mara has stayed"));
}

TEST_F(SubjectTest, WhoHasGoneIsSignedOut)
{
    // The second can no longer be told that the first has left.
    for (const char* const name : {"Mara", "Tadeus"}) {
        SignIn(name);
        Take(1);
    }
    for (RealTCPConnection& line : lines)
        line.SendDatagram(Packet(PacketLogOut).At(21).Written());
    lines.clear();
    EXPECT_THAT(Take(2), ElementsAre("Mara leaves", "Tadeus leaves"));

    // One whose line is lost has time to come back.
    SignIn("Mara");
    Take(1);
    server.CutLines();
    platform::AdvanceClocks(14min);
    EXPECT_THAT(Take(1), ElementsAre("Mara has stayed"));
    platform::AdvanceClocks(2min);
    EXPECT_THAT(Take(1), ElementsAre("Mara leaves"));
}

TEST_F(SubjectTest, APacketGoesToTheOneWhoTakesIt)
{
    RealTCPConnection& line = SignIn("Mara");
    Take(1);
    line.SendDatagram(Packet(PacketLogOut).U8(1).At(21).Written()); // only a report
    line.SendDatagram(Packet(PacketResign).U32(2).Written());
    line.SendDatagram(Packet(PacketResign).U32(3).Written());
    EXPECT_THAT(Take(2), ElementsAre("even", "any"));
    EXPECT_EQ(server.Got(PacketResign).size(), 2u);
}

} // namespace
