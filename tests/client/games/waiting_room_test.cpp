#include "client/chat/chat_panel.h"
#include "client/games/game_steps.h"
#include "client/games/waiting_room.h"
#include "client/lobby/lobby_games.h"
#include "client/main_window.h"
#include "client/message_boxes.h"
#include "client/test_server.h"
#include "net/real_tcp_connection.h"
#include "practice/server/serve_handoffs.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr uint32_t tournament = 0x80000100;

struct WaitingRoom : testing::Test {
    WaitingRoom() { player.SignIn(); }

    std::vector<Bytes> PayloadsOf(PacketKind type)
    {
        std::vector<Bytes> payloads;
        for (const Bytes& packet : player.ServerGot(type))
            payloads.emplace_back(packet.begin() + 12, packet.end());
        return payloads;
    }

    bool CanStart()
    {
        return std::ranges::count(player.All<GUIButton>(), "Start", &GUIButton::Label) > 0;
    }

    size_t OpenRooms() { return player.All<GameStatusWindow>().size(); }

    static TestTable ThreeOfFour() { return {.Seats = 4, .Names = {"tester", "Ann", "Bob"}}; }

    Player player;
};

TEST_F(WaitingRoom, TheHostStartsOnceEnoughPlayersHaveSatDown)
{
    player.ServerSends(TestTable{.Names = {"tester"}}.Status());
    EXPECT_TRUE(player.Shows("Waiting for Players"));
    EXPECT_TRUE(player.Shows("This is a Constructed Open Harbour game."));
    EXPECT_FALSE(CanStart());

    player.ServerSends(TestTable{}.Status());
    EXPECT_TRUE(player.Shows("Press Start to Begin"));
    player.ServerSends(TestTable{.Names = {"tester"}}.Status());
    EXPECT_EQ(OpenRooms(), 1u);
    player.Click("Start");
    EXPECT_THAT(PayloadsOf(PacketStartGame), ElementsAre(Bytes{0x20, 3, 0, 0}));

    player.Click("Leave");
    EXPECT_THAT(PayloadsOf(PacketCancelGame), ElementsAre(Bytes{0x20, 3, 0, 0, 0}));
    EXPECT_EQ(OpenRooms(), 1u) << "the server doesn't know this game, and has not answered";
}

TEST_F(WaitingRoom, AGuestNeitherStartsNorMovesPlayers)
{
    TestTable table = ThreeOfFour();
    table.Host = 77;
    player.ServerSends(table.Status());
    EXPECT_FALSE(CanStart());
    const AvatarRoom* const area = player.The<AvatarRoom>();
    player.Drag(OnSeat(area, 2), OnSeat(area, 0));
    EXPECT_THAT(PayloadsOf(PacketSwapSeats), IsEmpty());
}

TEST_F(WaitingRoom, ATournamentAsksBeforeItStartsWithFewerThanEight)
{
    player.ServerSends(TestTable{.ID = tournament, .Seats = 8}.Status());
    player.Click("Start");
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("fewer than 8 players?")));
    player.Click("No");
    EXPECT_THAT(PayloadsOf(PacketStartGame), IsEmpty());
    player.Click("Start");
    player.Click("Yes");
    EXPECT_EQ(PayloadsOf(PacketStartGame).size(), 1u);

    player.Click("Start");
    player.ServerSends(Packet(PacketCancelGame).U32(tournament));
    EXPECT_THAT(player.Boxes(), IsEmpty());

    player.ServerSends(TestTable{.ID = 0x80000000, .Seats = 8}.Status());
    player.Click("Start");
    EXPECT_EQ(PayloadsOf(PacketStartGame).size(), 2u);
}

TEST_F(WaitingRoom, ItWaitsOnTheTaskBarWhileABoxIsOpen)
{
    for (const bool is_queue : {false, true}) {
        const TestTable table = {.IsQueue = is_queue};
        ShowWarningBox("Read me first");
        player.ServerSends(table.Status());
        EXPECT_EQ(OpenRooms(), 0u);
        EXPECT_TRUE(IconifiedFramedWindowArray.back()->HasChangedWhileMinimized());
        player.Click("Yes");
        player.ServerSends(table.Status());
        EXPECT_EQ(OpenRooms(), is_queue ? 0u : 1u) << "only a game comes back by itself";
        DropGameTable(table.ID);
    }
}

TEST_F(WaitingRoom, ItClosesWhenItsGameBeginsOrIsOff)
{
    using Handoff = GameServerHandoffPacket;
    constexpr uint16_t port = 9900;
    const auto handoff = [](uint32_t game, uint32_t of_tournament, uint32_t flags = 0) {
        return practice::HandoffPacket(
            {.Address = address,
             .Port = port,
             .GameID = game,
             .TournamentID = of_tournament,
             .Flags = flags,
             .NSeats = 2});
    };
    RealTCPConnection game_server;
    game_server.Listen(port, address);
    const struct {
        uint32_t Table;
        ByteWriter Packet;
        bool Closes;
    } cases[] = {
        {800, handoff(800, 0), true},
        {808, handoff(808, 0, Handoff::Watch), false},
        {tournament, handoff(816, tournament), true},
        {tournament, handoff(831, tournament), true},
        {840, Packet(PacketCancelGame).U32(848), false},
        {840, Packet(PacketCancelGame).U32(840).Text("No time"), true},
        {840, Packet(PacketBye).U32(840), true},
    };
    for (const auto& [table, packet, closes] : cases) {
        Destroy(Modal);
        player.ServerSends(TestTable{.ID = table}.Status());
        player.ServerSends(packet);
        EXPECT_EQ(OpenRooms(), closes ? 0u : 1u) << testing::PrintToString(packet.Written());
        DropGameTable(table);
    }
}

TEST_F(WaitingRoom, TheHostDragsAPlayerOntoAnotherSeat)
{
    player.ServerSends(ThreeOfFour().Status());
    const AvatarRoom* const area = player.The<AvatarRoom>();
    const std::vector<PlayerEntry>& seats = area->Seats();

    player.Drag(OnSeat(area, 1), {area, 360, 285});
    player.Drag({area, seats[1].X + 10, seats[1].Y + 210}, OnSeat(area, 2)); // beside him
    EXPECT_THAT(PayloadsOf(PacketSwapSeats), IsEmpty());

    player.Press(OnSeat(area, 1));
    player.PointAt(OnSeat(area, 3));
    EXPECT_EQ(seats[1].State, PlayerEntry::Highlighted);
    player.Release();
    EXPECT_THAT(PayloadsOf(PacketSwapSeats), ElementsAre(Bytes{0x20, 3, 0, 0, 1, 3, 0, 0}));
    EXPECT_EQ(seats[1].Name, "");
    EXPECT_EQ(seats[3].Name, "Ann");
    EXPECT_EQ(seats[3].State, PlayerEntry::Swapped);

    player.Drag(OnSeat(area, 3), OnSeat(area, 0));
    EXPECT_EQ(PayloadsOf(PacketSwapSeats).size(), 1u);
    player.ServerSends(ThreeOfFour().Status());
    EXPECT_EQ(seats[1].State, PlayerEntry::Movable);
}

TEST_F(WaitingRoom, APlayerDroppedOnASeatTakesThatOneAndNotItsNeighbour)
{
    for (const uint8_t to : {1, 2, 3, 4, 5}) {
        player.ServerSends(TestTable{.Seats = 6}.Status());
        const AvatarRoom* const area = player.The<AvatarRoom>();
        player.Drag(OnSeat(area, 0), OnSeat(area, to));
        EXPECT_EQ(PayloadsOf(PacketSwapSeats).at(to - 1), (Bytes{0x20, 3, 0, 0, 0, to, 0, 0}));
    }
}

TEST_F(WaitingRoom, AStatusOfAnyLengthEndsADrag)
{
    const Bytes whole = ThreeOfFour().Status().Written();
    for (size_t size = 29; size <= whole.size(); ++size) {
        player.ServerSends(ThreeOfFour().Status());
        const AvatarRoom* const area = player.The<AvatarRoom>();
        player.Press(OnSeat(area, 2));
        player.PointAt(OnSeat(area, 0));
        ASSERT_EQ(area->Seats()[0].State, PlayerEntry::Highlighted);
        player.ServerSends(ByteWriter().Raw(ByteView(whole).first(size)));
        player.Release();

        const auto is_taken = [](const PlayerEntry& seat) { return !seat.Name.empty(); };
        const int whole_records = (size >= 39) + (size >= 46) + (size >= 53);
        EXPECT_EQ(std::ranges::count_if(area->Seats(), is_taken), whole_records) << size;
    }
    EXPECT_THAT(PayloadsOf(PacketSwapSeats), IsEmpty());
}

TEST_F(WaitingRoom, APlayerWhoseSeatIsNotAtTheTableDoesNotCount)
{
    for (int seats = 1; seats <= 8; ++seats) {
        ByteWriter status = TestTable{.Seats = seats, .Least = 8, .Names = {}}.Status();
        status.At(24).U16(0xFFFF).At(29);
        for (int seat = 0; seat < 256; ++seat)
            status.Text("Somebody with a name far too long for it").U8(uint8_t(seat)).U16(0xC0FF);
        player.ServerSends(status);
        EXPECT_EQ(CanStart(), seats == 8);
        DropGameTable(800);
    }
}

} // namespace
