#include "client/chat/chat_panel.h"
#include "client/guest.h"
#include "client/lobby/lobby_player.h"
#include "client/test_server.h"
#include "gui/drag_bars.h"
#include "gui/event_routing.h"
#include "gui/scroll_bar.h"
#include "gui/toolkit_messages.h"
#include "hex.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_rooms.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "session/test_player.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

namespace {

SpreadSheetEntryItem Row(RoomAction kind, uint32_t id, uint32_t type, const std::string& cells)
{
    return {{.Action = kind, .First = type, .ID = id}, cells};
}

RoomButtonItem Button(RoomAction action, const char* label, uint32_t id = 0, uint32_t flags = 0)
{
    return {{.Flags = flags, .Action = action, .ID = id}, label};
}

RoomState RoomOfRows(uint32_t flags = RoomOpenChat)
{
    RoomState room = BareRoom(flags);
    room.Tables = {
        {{},
         "What&Note",
         {Row(ActionJoin, 0x10, 4, "To join&"), Row(ActionWatch, 0x18, 4, "To watch&"),
          Row(ActionGoTo, 0x6A, 0x33, "To visit&"), Row(ActionReplay, 0x20, 0x34, "To replay&"),
          Row(ActionReplay, 0x28, 0x35, "Featured&{q}"),
          Row(ActionNone, 0x30, 0x36, "Owls&wise")}}};
    return room;
}

// The player is the captain of a team that is still forming.
RoomState RoomOfTeams()
{
    RoomState room = BareRoom();
    room.Tables = {
        {{.First = 1}, "Team&Members", {Row(ActionTeam, 0x40, 0x41, "@BGulls@K&Ann, Bob")}},
        {{.First = 1},
         "Team&Members",
         {Row(ActionTeam, 0x42, 0x43, "@BOtters@K&tester, Cy"),
          Row(ActionLonePlayer, 0x385, 0x44, "Alone&")}}};
    return room;
}

// From right to left.
std::vector<std::string> Buttons(LobbyPlayer& player)
{
    std::vector<RoomDisplayBtn*> buttons = player.All<RoomDisplayBtn>();
    std::ranges::sort(buttons, std::greater(), &GUIObject::X);
    std::vector<std::string> labels;
    for (const RoomDisplayBtn* button : buttons)
        labels.push_back(button->Label + (button->Flags & FlagDisabled ? " (greyed)" : ""));
    return labels;
}

TEST(RoomDisplayTest, ATableStaysAsItIsWhenSomebodyEnters)
{
    LobbyPlayer player;
    auto& rooms = player.TheServer().Get<practice::Rooms>();
    for (uint32_t i = 1; i <= 60; ++i)
        rooms.ShowGame(
            practice::GamesRoom, {.ID = 800 + 8 * i,
                                  .Type = 4,
                                  .Title = SPrintF("Game %d", i),
                                  .Time = 600 * (i * 7 % 61)});
    rooms.ShowGame(practice::GamesRoom, {.ID = 800, .Title = "Timeless"});
    player.Click(Spot("Games").In(player.Canvas()));
    player.ToggleView();
    const auto Table = [&] { return player.The<RoomSpreadSheet>(); };
    const auto PlaceOf = [&](const char* title) {
        const auto rows = player.LinesOf(Table());
        return std::ranges::find_if(rows, [&](auto& row) { return row.starts_with(title); }) -
               rows.begin();
    };

    player.Click("Time");
    EXPECT_LT(PlaceOf("Timeless"), PlaceOf("Bring your best")); // the latest game
    player.Click("Time");
    const auto lines = player.LinesOf(Table());
    EXPECT_THAT(lines.front(), StartsWith("Game 35")); // 35 * 7 is 1 more than 4 * 61
    EXPECT_GT(PlaceOf("Timeless"), PlaceOf("Bring your best"));
    player.Click("Game 35");
    for (int i = 0; i < 30; ++i)
        Send(Table(), {.Code = MessageLineDown});
    const GUIRef<RoomSpreadSheet> before = Table();

    Guest guest(player, "guest");
    guest.Send(Packet(PacketChangeRoom).U16(practice::GamesRoom).At(16));
    EXPECT_FALSE(before);
    EXPECT_EQ(player.LinesOf(Table()), lines);
    EXPECT_EQ(Table()->SelectedRow(), Table()->Lines().front());
    EXPECT_EQ(Table()->FirstDisplayedVerticalElement(), 30);
    EXPECT_EQ(KeyOwner.Get(), Table());
    EXPECT_THAT(Buttons(player), ElementsAre("New Game", "Join"));

    player.PressKey(GUIKeyDown);
    EXPECT_EQ(player.Display()->ButtonFor(ActionJoin)->First, RoomRow(*Table()->Lines()[1]).ID);
    player.ToggleView();
    EXPECT_THAT(Buttons(player), ElementsAre("New Game"));

    player.ShowRoom(RoomOfRows());
    EXPECT_EQ(Table()->SortColumn, -1);
}

TEST(RoomDisplayTest, ADoubleClickMeansTheRowOfItsFirstClick)
{
    LobbyPlayer player;
    RoomState room = BareRoom();
    room.Tables = {{{}, "Game", {}}};
    for (uint32_t i = 0; i < 60; ++i)
        room.Tables[0].Rows.push_back(Row(ActionWatch, i, 4, "One of many"));
    player.ShowRoom(room);
    const auto* const table = player.The<RoomSpreadSheet>();
    const int y = table->Height - table->BottomBorder - 2;
    const auto lowest = uint32_t(y - table->TopExclusion()) / table->LineHeightPixels();
    player.DoubleClick({table, 20, y}); // the button Watch comes up there
    const std::vector<Bytes> watched = player.ServerGot(PacketWatchGame);
    ASSERT_THAT(watched, SizeIs(1));
    EXPECT_EQ(ByteReader(watched[0]).At(12).U32(), lowest);

    player.ServerSends(practice::ChatPacket({CHAT_PRIVATE, 711}, 711, "@KAnn: Hi"));
    player.DoubleClick(FindChatPanel(CHAT_PRIVATE, 711)->Frame->DragBar->CloseGadget);
    EXPECT_THAT(player.ServerGot(PacketWatchGame), SizeIs(1)) << "the table lay behind it";
}

TEST(RoomDisplayTest, ARoomThatChangesEverySecondWaitsForTheHand)
{
    LobbyPlayer player;
    RoomState room = BareRoom();
    room.Buttons = {Button(ActionEventCommand11, "Eleven")};
    room.Tables = {{{}, "What", {}}};
    for (uint32_t i = 1; i <= 200; ++i)
        room.Tables[0].Rows.push_back(Row(ActionWatch, i, 4, "Game"));
    const auto SomethingHappens = [&] {
        player.Wait(1s);
        room.Head.Title += "!";
        player.ShowRoom(room);
    };
    SomethingHappens();
    for (int i = 0; i < 40; ++i) {
        player.Press("Eleven");
        SomethingHappens();
        player.Release();
        EXPECT_EQ(player.Display()->Title, room.Head.Title);
    }
    EXPECT_THAT(player.ServerGot(PacketRoomButton11), SizeIs(40));

    const auto Table = [&] { return player.The<RoomSpreadSheet>(); };
    player.Press(player.The<GUIScrollBar>(Table())->Slider);
    for (int y = 0; y < Table()->Height; y += 40) {
        player.PointAt({Table(), Table()->Width - 5, y});
        SomethingHappens();
    }
    player.Release();
    EXPECT_EQ(player.Display()->Title, room.Head.Title);
    EXPECT_EQ(
        Table()->FirstDisplayedVerticalElement(), 200 - Table()->NDisplayedVerticalElements());
}

// 150 people, and a list of 60 games.
RoomState FullHall()
{
    RoomState room = BareRoom(RoomOpenChat, practice::GamesRoom);
    for (uint32_t i = 0; i < 150; ++i)
        room.Pictures.push_back({
            .Item = {.X = int16_t(i % 15 * 90), .Y = int16_t(i / 15 * 110), .ID = 1000 + i},
            .Base = 1 + i % practice::AvatarCount,
            .Kind = PictureOfPerson,
            .HelpText = SPrintF("Player %d", i),
        });
    room.Tables = {{{}, "What&Note", {}}};
    for (uint32_t i = 0; i < 60; ++i)
        room.Tables[0].Rows.push_back(
            Row(ActionWatch, 8 + 8 * i, 4, SPrintF("Game %d&", 10 + i * 7 % 60)));
    return room;
}

TEST(RoomDisplayTest, AFullHallLeavesThePlayerWhereHeIs)
{
    LobbyPlayer player;
    const RoomState hall = FullHall();
    player.ShowRoom(hall);
    Send(player.Canvas(), {.Code = MessageShowFromRow, .P1 = 300});
    player.ToggleView();
    player.Click("What");
    player.Click("Game 15");
    Send(player.The<RoomSpreadSheet>(), {.Code = MessageShowFromRow, .P1 = 10});

    const auto Place = [&] {
        const RoomSpreadSheet& table = *player.Display()->Tables.All().front();
        const TextLine* const selected = table.SelectedRow();
        return std::tuple(
            table.IsHidden(), table.SortColumn, selected ? selected->Text : "",
            table.FirstDisplayedVerticalElement(), player.Canvas()->ScrollY);
    };
    const auto before = Place();
    EXPECT_EQ(before, std::tuple(false, 0, "Game 15&", 10, 300));
    for (int i = 0; i < 3; ++i) {
        const auto fragments = player.Packets(hall);
        EXPECT_THAT(fragments, SizeIs(2));
        player.Wait(5s);
        for (const ByteWriter& fragment : fragments) {
            player.ServerSends(fragment);
            EXPECT_EQ(Place(), before);
        }
    }

    // On a slow line he sees the room grow: first the people, then the games.
    const auto SendSlowly = [&](std::span<const ByteWriter> fragments) {
        for (const ByteWriter& fragment : fragments) {
            player.ServerSends(fragment);
            player.Wait(3s);
        }
    };
    SendSlowly(player.Packets(hall, 1000));
    EXPECT_EQ(Place(), before);

    // What he picks meanwhile stays picked.
    const auto fragments = player.Packets(hall, 1000);
    SendSlowly(std::span(fragments).first(fragments.size() - 1));
    EXPECT_THAT(player.The<RoomSpreadSheet>()->Lines(), SizeIs(testing::Lt(60)));
    player.Click({player.The<RoomSpreadSheet>(), 20, 100});
    const std::string picked = player.The<RoomSpreadSheet>()->SelectedRow()->Text;
    EXPECT_NE(picked, "Game 15&");
    SendSlowly(std::span(fragments).last(1));
    EXPECT_EQ(player.The<RoomSpreadSheet>()->SelectedRow()->Text, picked);
}

TEST(RoomDisplayTest, EachRowBringsItsButtons)
{
    const struct {
        uint32_t Account, Room;
        const char* Row;
        std::vector<std::string> Buttons;
    } cases[] = {
        {0, 0, "To join", {"Join"}},
        {0, 0, "To watch", {"Watch"}},
        {0, 0, "To replay", {"Replay"}},
        {0, RoomListsEvents, "To visit", {"Go To"}},
        {0, 0, "Owls", {}},
        {AccountManagesEvents, 0, "To join", {"Join"}},
        {AccountManagesEvents, 0, "To visit", {"Go To", "Delete", "Finish"}},
        {AccountManagesEvents, RoomListsEvents, "Owls", {"Delete", "Finish"}},
    };
    LobbyPlayer player;
    player.ShowRoom(RoomOfRows()); // which opens the tables
    for (const auto& [account, flags, row, buttons] : cases) {
        SCOPED_TRACE(row);
        Session.AccountFlags = account;
        RoomState room = RoomOfRows(flags);
        room.Texts = {{{.X = 20, .Y = 20}, "On the picture"}};
        player.ShowRoom(room);
        player.Click("Featured");
        player.Click(row);
        EXPECT_THAT(Buttons(player), ElementsAreArray(buttons));
        player.ToggleView();
        player.ShowRoom(room);
        EXPECT_THAT(Buttons(player), IsEmpty());
        player.ToggleView();
        EXPECT_THAT(Buttons(player), ElementsAreArray(buttons));
        player.Click({player.The<RoomSpreadSheet>(), 20, 200});
        EXPECT_THAT(Buttons(player), IsEmpty());
    }
}

TEST(RoomDisplayTest, TheServersButtonsAreForWhomTheyConcern)
{
    LobbyPlayer player;
    RoomState room = RoomOfRows();
    room.Buttons = {
        Button(ActionJoin, "Enter", 0, ButtonForOthers),
        Button(ActionDrop, "Drop", 0, ButtonForParticipants),
        Button(ActionNewTournament, "Manage", 0, ItemForManagers),
        Button(ActionDeleteClan, "Dissolve"),
        Button(ActionNewGame, "Call the neighbours"),
    };
    player.ShowRoom(room);
    EXPECT_THAT(Buttons(player), ElementsAre("Enter", "Call the neig.."));
    room.Tables[0].Rows.push_back(Row(ActionNone, Session.MyUserID, 0, "Me"));
    player.ShowRoom(room);
    EXPECT_THAT(Buttons(player), ElementsAre("Drop", "Call the neig.."));

    player.ShowRoom(RoomOfTeams());
    EXPECT_THAT(Buttons(player), ElementsAre("Name Team", "Resign Team", "Invite (greyed)"));
    player.Click("Alone");
    EXPECT_THAT(Buttons(player), ElementsAre("Name Team", "Resign Team", "Invite"));
    player.RightClick("Gulls");
    EXPECT_FALSE(player.Shows("Name team"));
}

TEST(RoomDisplayTest, TheTestPlayerGoesToItsEventAndJoinsOnce)
{
    LobbyPlayer player;
    Autobot = std::make_unique<RobotInfo>(
        RobotInfo{.Flags = RobotInfo::Joins, .GameNumber = 0x33, .HasSignedIn = true});
    RoomState room = RoomOfRows();
    player.ShowRoom(room);
    EXPECT_EQ(Session.MyRoomID, 0x6A);

    room = BareRoom();
    room.Buttons = {{{.Action = ActionJoin, .First = 1, .ID = 0x58}, "Enter"}};
    player.ShowRoom(room);
    room.Tables = {{{}, "Who", {Row(ActionNone, Session.MyUserID, 0, "Me")}}};
    player.ShowRoom(room);
    const std::vector<Bytes> joins = player.ServerGot(PacketJoinGame);
    ASSERT_EQ(joins.size(), 1u);
    EXPECT_EQ(ByteReader(joins[0]).At(12).U32(), 0x58u);
}

TEST(RoomDisplayTest, EveryCommandSendsItsPacket)
{
    RoomState rows = RoomOfRows();
    rows.Buttons = {
        Button(ActionDrop, "Drop", 0x50), Button(ActionEventCommand10, "Ten", 0x51),
        Button(ActionEventCommand11, "Eleven", 0x52), Button(ActionEventCommand12, "Twelve", 0x53)};
    RoomState events = RoomOfRows(RoomListsEvents), clans = RoomOfRows();
    clans.Buttons = {Button(ActionDeleteClan, "Dissolve")};
    const RoomState plain = RoomOfRows(), teams = RoomOfTeams();

    // A step is a click; after + a double click, after > a right click; after = it is typed.
    const struct {
        const RoomState& Room;
        std::vector<std::string> Steps;
        int Type;
        const char* Hex; // from offset 12
    } cases[] = {
        {plain, {"To watch", "Watch"}, 66, "18000000"},
        {plain, {"+To watch"}, 66, "18000000"},
        {plain, {"To replay", "Replay"}, 104, "20000000"},
        {plain, {"+To replay"}, 104, "20000000"},
        {plain, {">Featured", "Replay game"}, 104, "28000000"},
        {plain, {">To replay", "Make feature match"}, 210, "2000000034000000"},
        {plain, {"To visit", "Delete", "Yes"}, 165, "33000000"},
        {events, {"To visit", "Finish", "Yes"}, 211, "6a000000"},
        {clans, {"Owls", "Dissolve", "Yes"}, 230, "30000000"},
        {rows, {"Drop", "Yes"}, 58, "5000000000"},
        {rows, {"Ten"}, 168, "51000000010000000200000003000000612e74676100000000"},
        {rows, {"Eleven"}, 169, "52000000"},
        {rows, {"Twelve"}, 170, "53000000"},
        {teams, {"Resign Team"}, 87, "43000000"},
        {teams, {"Name Team", "=Hi\n"}, 86, "43000000486900"},
        {teams, {">Otters", "Name team", "=Ho", "Yes"}, 86, "43000000486f00"},
        {teams, {"Alone", "Invite"}, 64, "850300004400000000"},
        {teams, {">Alone", "Invite to team"}, 64, "850300004400000000"},
        {plain, {"To visit", "Go To"}, 81, "6a000000"},
        {plain, {"+To visit"}, 81, "6a000000"},
        {teams, {">Alone", "Information"}, 183, "85030000"},
    };
    LobbyPlayer player({.Server = {"--account", "0x1020"}});
    player.TheServer().Add<NoSpectators>();
    GlobalPrefs.MyTurnStops = 1;
    GlobalPrefs.OthersTurnStops = 2;
    GlobalPrefs.AutoYields = 3;
    GlobalPrefs.BackgroundName = "a.tga";
    for (const auto& [room, steps, type, hex] : cases) {
        SCOPED_TRACE(steps.back() + " after " + steps.front());
        player.ShowRoom(BareRoom(0, 201));
        const size_t sent = player.ServerGot(type).size();
        for (const std::string& step : steps) {
            player.ShowRoom(room); // which leaves menus and questions without their row
            if (step[0] == '+')
                player.DoubleClick(step.substr(1));
            else if (step[0] == '>')
                player.RightClick(step.substr(1));
            else if (step[0] == '=')
                player.Type(step.substr(1));
            else
                player.Click(step);
        }
        const std::vector<Bytes> packets = player.ServerGot(type);
        ASSERT_EQ(packets.size(), sent + 1);
        EXPECT_EQ(Bytes(packets.back().begin() + 12, packets.back().end()), FromHex(hex));
    }
}

} // namespace
