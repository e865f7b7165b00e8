#include "base/files.h"
#include "client/duel/test_duel.h"
#include "client/game_servers/game_connection_status.h"
#include "client/game_servers/pending_handoffs.h"
#include "client/outer_main_window.h"
#include "client/player.h"
#include "client/test_server.h"
#include "client/window_messages.h"
#include "gui/simple_dialog.h"
#include "practice/server/serve_handoffs.h"
#include "session/login_session.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr uint16_t game_port = 9900;

ByteWriter
Handoff(uint32_t game, uint32_t flags = 0, uint32_t tournament = 0, uint16_t port = game_port)
{
    return practice::HandoffPacket({
        .Address = address,
        .Port = port,
        .GameID = game,
        .TournamentID = tournament,
        .Flags = flags,
        .Seats = {{{Session.MyUserID, "tester"}, {901, "other"}}},
        .NSeats = 2,
    });
}

// A game server that only notes who joins, and keeps the lines.
class Doorman {
public:
    explicit Doorman(uint16_t port = game_port) { listener_.Listen(port, address); }

    // The first packets of the lines that have come since the last call, as "type: numbers".
    Lines Joins()
    {
        Lines joins;
        while (auto line = listener_.Accept()) {
            SelectSocket({line.get()}, 10s);
            const ByteView packet = line->ReceiveDatagram();
            std::string join = std::to_string(PacketType(packet)) + ":";
            for (ByteReader numbers = ByteReader(packet).At(12); numbers.Left() >= 4;)
                join += " " + std::to_string(numbers.U32());
            joins.push_back(join);
            lines_.push_back(std::move(line));
        }
        return joins;
    }

private:
    RealTCPConnection listener_;
    std::vector<std::unique_ptr<RealTCPConnection>> lines_;
};

struct HandoffTest : testing::Test {
    HandoffTest() { player.SignIn(); }

    size_t Countdowns() const { return player.All<GameConnectionStatusWindow>().size(); }

    Player player;
};

TEST(HandoffOfTheServerTest, TheTestPlayerJoinsItsReplay)
{
    // It would ask for one game after another, but there is none with this number.
    Player player(
        {.Server = {"--duel", "replay", "--life", "1"},
         .Client = {"-U", "tester", "-P", "secret", "-R", "-1", "-o"}});
    player.Until([&] { return !player.ServerGot(PacketJoinGameServer).empty(); });
    const Bytes join = player.ServerGot(PacketJoinGameServer)[0];
    const uint32_t game = ByteReader(join).At(12).U32();
    EXPECT_TRUE(game != 0 && game % 8 == 0) << game;
    EXPECT_EQ(ByteReader(join).At(16).U32(), Session.MyUserID);
}

TEST_F(HandoffTest, JoinsAtOnceAsPlayerOrWatcher)
{
    constexpr auto watch = GameServerHandoffPacket::Watch;
    const struct {
        uint32_t game, flags;
        const char* join;
    } cases[] = {{8, 0, "29: 8 1"}, {14, watch, "70: 1"}, {15, watch, "29: 15 1"}};
    Doorman server;
    for (const auto& [game, flags, join] : cases) {
        player.ServerSends(Handoff(game, flags)); // no time passes
        EXPECT_THAT(server.Joins(), ElementsAre(join));
    }
}

TEST_F(HandoffTest, ALateServerIsJoinedOnceAndHoldsNobodyUp)
{
    Doorman other(game_port + 1);
    player.ServerSends(Handoff(8));
    player.ServerSends(Handoff(8));
    player.ServerSends(Handoff(16, 0, 0, game_port + 1));
    EXPECT_THAT(other.Joins(), ElementsAre("29: 16 1"));
    player.Wait(10s);
    const std::string log = player.ClientLog();
    int refusals = 0;
    for (size_t at = 0; (at = log.find("TryToConnect(): Error", at)) != log.npos; ++at)
        ++refusals;
    EXPECT_EQ(refusals, 3) << "it pauses between its attempts";

    Doorman late;
    player.Wait(10s);
    EXPECT_THAT(late.Joins(), ElementsAre("29: 8 1"));
}

TEST_F(HandoffTest, AWindowThatComesBackWaitsForItsTime)
{
    Doorman server;
    player.ServerSends(Handoff(8, 0, 0, game_port + 1));
    KillTimedEventWithThisGameID(8); // it has ended, although it is still in the list
    StartHandOff(*ReadHandoff(Handoff(8).Written()), platform::WallTime() + 3);
    player.Wait(2s);
    EXPECT_THAT(server.Joins(), IsEmpty());
    player.Wait(1s);
    EXPECT_THAT(server.Joins(), ElementsAre("29: 8 1"));
}

TEST_F(HandoffTest, AServerThatNeverAnswersIsGivenUp)
{
    player.ServerSends(Handoff(8));
    player.ServerSends(practice::HandoffPacket({.GameID = 16})); // has no address
    player.Wait(60s);
    EXPECT_EQ(Countdowns(), 0u);
    player.Wait(1s);
    EXPECT_TRUE(player.Shows("Time left: 5 minutes, 59 seconds."));
    player.Wait(359s);
    EXPECT_TRUE(player.Shows("Time left: 0 minutes, 0 seconds."));
    player.Wait(1s);
    EXPECT_EQ(Countdowns(), 0u);
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("Failed to connect to game/draft server.")));
    player.Click("OK");

    player.Wait(179s);
    EXPECT_THAT(player.Boxes(), IsEmpty());
    player.Wait(4s);
    EXPECT_THAT(
        player.Boxes(), ElementsAre("Failed to init game/draft server connection. Could not "
                                    "initialize a connection: Could not connect. (10049)"));
    const auto reports = player.ServerGot(PacketLogOut);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(
        Bytes(reports[0].begin() + PacketHeaderSize, reports[0].end()),
        ByteWriter().U32(1).U32(game_port).Text(address_text).Written());
    EXPECT_TRUE(Session.IsLoggedIn);
}

TEST_F(HandoffTest, ACancelledGameTakesOnlyItsOwnAlong)
{
    constexpr uint32_t tournament = 0x80000008;
    player.ServerSends(Handoff(8));
    player.ServerSends(Handoff(16, 0, tournament));
    player.ServerSends(Handoff(24));
    player.Wait(61s);
    const auto Box = [](const char* text, int game, int kind) {
        new GUISimpleDialogBox(
            OuterMainWindow,
            {.Text = text, .Okay = 1, .IsModal = false, .KeepOpen = kind, .GameID = game});
    };
    Box("own", 8, 0);
    Box("challenge", 8, KeptChallenge);
    Box("other", 24, 0);
    Box("plain", 0, 0);

    player.ServerSends(Packet(PacketCancelGame).U32(0));
    EXPECT_EQ(Countdowns(), 3u);
    player.ServerSends(Packet(PacketCancelGame).U32(tournament));
    EXPECT_EQ(Countdowns(), 2u);
    player.ServerSends(Packet(PacketCancelGame).U32(8).Text("The host has left."));
    EXPECT_EQ(Countdowns(), 1u);
    EXPECT_THAT(
        player.Boxes(),
        testing::UnorderedElementsAre("challenge", "other", "plain", "The host has left."));
    Doorman server;
    player.Wait(5s);
    EXPECT_THAT(server.Joins(), ElementsAre("29: 24 1"));
}

TEST_F(HandoffTest, OneForARunningGameLeavesItsQuestionsOpen)
{
    TestDuel duel(player);
    duel.Line->Send(Packet(PacketAdjourn));
    player.Settle();
    player.ServerSends(practice::HandoffPacket(duel.Line->Handoff));
    EXPECT_EQ(player.Boxes().size(), 1u);
}

TEST_F(HandoffTest, AGameEndsWithoutAWindow)
{
    ASSERT_TRUE(MakeFolders("autosave"));
    for (const char* name : {"autosave/18.dec", "autosave/116.dec", "autosave/124.dec"})
        ASSERT_TRUE(SaveFile(name, {}));
    player.ServerSends(Packet(PacketGameOver).U32(0x80000008).At(20).U8(2));
    EXPECT_THAT(player.ClientLog(), HasSubstr("recieved results for an unkown game"));
    EXPECT_THAT(player.Boxes(), IsEmpty());
    player.ServerSends(Packet(PacketGameOver).U32(16).At(20).U8(1));
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("reference game number: 16")));
    EXPECT_FALSE(Modal);
    EXPECT_THAT(FindMatchingFileNames("autosave/*.dec"), ElementsAre("124.dec"));
    player.Click("OK");

    player.ServerSends(Packet(PacketBye).U32(24));
    EXPECT_THAT(player.Boxes(), ElementsAre("You have a bye this round."));
}

TEST_F(HandoffTest, HandOffsEndWithTheSession)
{
    player.ServerSends(Handoff(8));
    player.Wait(61s);
    Session.LogOut();
    player.Settle();
    Doorman server;
    player.SignIn();
    player.Wait(10s);
    EXPECT_EQ(Countdowns(), 0u);
    EXPECT_THAT(server.Joins(), IsEmpty());
}

TEST_F(HandoffTest, CutPacketsAreDroppedOrReadAsFarAsTheyGo)
{
    Doorman server;
    const auto SendCuts = [&](const ByteWriter& packet, size_t end) {
        for (size_t size = PacketHeaderSize; size < end; ++size)
            player.TheServer().Send(ByteView(packet.Written()).first(size));
        player.Settle();
    };
    SendCuts(Handoff(8), 553);
    SendCuts(Packet(PacketGameOver).U32(8).At(20).U8(1), 21);
    SendCuts(Packet(PacketBye).U32(8), 16);
    SendCuts(Packet(PacketCancelGame).U32(8).Text("No"), 19);
    EXPECT_THAT(server.Joins(), IsEmpty());
    EXPECT_THAT(player.Boxes(), testing::UnorderedElementsAre("N", "No"));
    EXPECT_THAT(player.ClientLog(), HasSubstr("packet 44 of 552 bytes is too short"));
}

} // namespace
