#include "base/files.h"
#include "client/chat/chat_panel.h"
#include "client/child_process.h"
#include "client/guest.h"
#include "client/lobby/lobby_player.h"
#include "gfx/gfx_device.h"
#include "gfx/true_color_bitmap.h"
#include "gui/balloon_help.h"
#include "gui/scroll_bar.h"
#include "gui/tab_list.h"
#include "net/packet_types.h"
#include "session/login_session.h"
#include "session/server_clock.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

#include <fstream>
#include <numeric>

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

GUIUnFramedChatBox* Chat(Player& player)
{
    return player.The<GUIUnFramedChatBox>(MainWindow->Room);
}

bool HasBackButton(Player& player)
{
    const auto buttons = player.All<GUIButton>(MainWindow->Room);
    return std::ranges::count(buttons, "Back", &GUIObject::HelpString) > 0;
}

GUIObject* AddOtherTab(Player& player)
{
    auto* const tab = new GUIBackdropWindow(50, 50, 100, 100, 0, 0, 0);
    tab->Disable();
    MainWindow->AddChild(tab);
    MainWindow->Tabs->AddSubWindow(tab);
    player.Settle();
    return tab;
}

Bytes PixelsOf(const GUIObject* window)
{
    const auto screen = CurGfxDevice->ScreenCapture();
    Bytes pixels;
    for (int y = window->AbsoluteY(); y < window->AbsoluteY() + window->Height; ++y) {
        const auto row = screen->RGBData.begin() + 3 * (y * screen->Width + window->AbsoluteX());
        pixels.insert(pixels.end(), row, row + 3 * window->Width);
    }
    return pixels;
}

TEST(LobbyTest, TheHallFitsTheSmallestWindowAndTakesWhatIsTyped)
{
    LobbyPlayer player({.Width = 800, .Height = 580});
    for (const char* name : {"tester", "Maribel", "Saffi", "Games"})
        EXPECT_TRUE(player.Shows(name, player.Canvas())) << name;
    EXPECT_THAT(player.All<GUIScrollBar>(player.Display()), IsEmpty());
    EXPECT_THAT(player.LinesOf(Chat(player)->UserList), Contains("tester"));

    player.Click({player.Canvas(), 330, 5}); // which takes the keyboard from the chat
    player.Type("Good evening\n");
    EXPECT_THAT(player.LinesOf(Chat(player)->ChatText), Contains("tester: Good evening"));

    const Bytes at_first = PixelsOf(player.Canvas());
    player.Until([&] { return PixelsOf(player.Canvas()) != at_first; });
    EXPECT_THAT(player.ClientLog(), Not(HasSubstr("missing picture")));
}

TEST(LobbyTest, SignpostsBackAndHome)
{
    LobbyPlayer player;
    const auto IsIn = [&](const char* title) {
        return player.Display()->Title == title && Chat(player)->Frame->Title == title;
    };
    player.Type("Anybody here?\n");
    EXPECT_FALSE(HasBackButton(player));

    player.Click(Spot("Games").In(player.Canvas()));
    EXPECT_TRUE(IsIn("Games"));
    EXPECT_THAT(player.LinesOf(Chat(player)->ChatText), ElementsAre(HasSubstr("New Game")));
    EXPECT_THAT(MainWindow->Room->Room().GameTypes, Contains(0x44));
    player.Type("Or here?\n");
    player.Click(player.WithHelp("Back"));
    EXPECT_TRUE(IsIn("The Hall"));
    EXPECT_TRUE(player.Shows("Anybody here?"));
    EXPECT_FALSE(player.Shows("Or here?"));
    EXPECT_FALSE(HasBackButton(player));

    player.Click(Spot("Clans").In(player.Canvas()));
    player.Click(player.WithHelp("Help"));
    EXPECT_THAT(player.OpenedPage(), EndsWith("webhelp/clans_room.htm"));
    player.Click(player.WithHelp("Home"));
    EXPECT_TRUE(IsIn("The Hall"));
    player.Click(player.WithHelp("Back"));
    EXPECT_TRUE(IsIn("Clans"));
    player.Click(player.WithHelp("Back"));
    EXPECT_TRUE(IsIn("The Hall"));
    EXPECT_THAT(
        player.LinesOf(Chat(player)->ChatText), Contains(HasSubstr("Back in the hall")).Times(1));
    EXPECT_FALSE(HasBackButton(player));
    player.Click(player.WithHelp("Home")); // where he is already
    EXPECT_FALSE(HasBackButton(player));
}

TEST(LobbyTest, LogOutAsksAndLeavesNothingBehind)
{
    LobbyPlayer player;
    player.Type("My secret\n");
    player.Click(Spot("Games").In(player.Canvas()));
    player.Click(player.WithHelp("Log Out"));
    EXPECT_THAT(player.Boxes(), ElementsAre("Are you sure you want to log out?"));
    player.Click("No");
    EXPECT_THAT(player.ServerGot(PacketLogOut), IsEmpty());

    player.Click(player.WithHelp("Log Out"));
    player.Click("Yes");
    player.UntilShown("User Name");
    EXPECT_EQ(player.ServerGot(PacketLogOut).size(), 1u);
    EXPECT_THAT(player.Boxes(), IsEmpty());

    player.SignIn("other");
    EXPECT_TRUE(player.Shows("other", player.Canvas()));
    EXPECT_FALSE(player.Shows("tester"));
    EXPECT_FALSE(HasBackButton(player));
}

TEST(LobbyTest, TheRoomsFlagsShapeItsChat)
{
    const struct {
        uint32_t Room, Account;
        bool UserList, InputLine;
        int Height; // 0 for three tenths
    } cases[] = {
        {RoomOpenChat, 0, true, true, 0},
        {0, 0, true, false, 0},
        {0, AccountWritesInAllRooms, true, true, 0},
        {RoomSmallChat, 0, false, false, 110},
        {RoomSmallChat, AccountWritesInAllRooms, false, true, 125},
        {RoomSmallChat | RoomOpenChat, 0, true, true, 110},
    };
    LobbyPlayer player;
    uint16_t number = 200;
    for (const auto& [room, account, user_list, input_line, height] : cases) {
        SCOPED_TRACE(number);
        Session.AccountFlags = account;
        player.ServerSends(Packet(PacketChangeRoom).U16(number).At(16));
        player.ShowRoom(BareRoom(room, number++));
        const int all = MainWindow->Room->Height;
        EXPECT_EQ(Chat(player)->Frame->Height, height ? height : all - all * 7 / 10);
        EXPECT_EQ(!Chat(player)->UserList->IsHidden(), user_list);
        const size_t lines = player.ServerGot(PacketChat).size();
        player.Type("x\n");
        EXPECT_EQ(player.ServerGot(PacketChat).size(), lines + input_line);
    }
}

TEST(LobbyTest, EveryWayOfSendingAStateGivesTheSamePicture)
{
    LobbyPlayer player;
    GUIObject* const other_tab = AddOtherTab(player);
    const RoomState room = RichRoom();
    RoomState before = room;
    before.Texts.back().Text = "@YRead it";
    player.ShowRoom(room);
    const Bytes picture = PixelsOf(player.Display());

    const auto Slowly = [&](std::span<const ByteWriter> packets) {
        for (const ByteWriter& packet : packets) {
            player.Wait(3s);
            player.ServerSends(packet);
        }
    };
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"slowly",
         [&] {
             const auto packets = player.Packets(room, 100);
             Slowly(std::span(packets).first(packets.size() - 1));
             EXPECT_TRUE(player.Shows("Read me"));
             EXPECT_FALSE(player.Shows("New Game"));
             Slowly(std::span(packets).last(1));
         }},
        {"as differences",
         [&] {
             const Bytes old = player.Written(before), now = player.Written(room);
             const size_t same = std::ranges::mismatch(old, now).in1 - old.begin();
             ByteWriter script; // copy, two new bytes, copy
             script.U8(0).U16(uint16_t(same)).U16(0).U8(2).Raw(std::span(now).subspan(same, 2));
             script.U8(0).U16(uint16_t(now.size() - same - 2)).U16(2);
             Slowly(practice::RoomPackets(script.Written(), {200, ++player.UpdateID, true, 5}));
         }},
        {"with a repeated head",
         [&] {
             player.ShowRoom(room);
             --player.UpdateID;
             Slowly(player.Packets(before, 200));
         }},
        {"behind another tab, where it is half there when the player comes back",
         [&] {
             player.OpenTab(other_tab);
             player.ShowRoom(BareRoom());
             const auto packets = player.Packets(room, 300);
             Slowly(std::span(packets).first(1));
             player.OpenTab(MainWindow->Room);
             player.OpenTab(other_tab);
             Slowly(std::span(packets).subspan(1));
             player.OpenTab(MainWindow->Room);
         }},
    };
    for (const auto& [name, send] : ways) {
        player.ShowRoom(before);
        ASSERT_FALSE(PixelsOf(player.Display()) == picture);
        send();
        EXPECT_TRUE(PixelsOf(player.Display()) == picture) << name;
    }
}

TEST(LobbyTest, ADamagedStateEndsTheProgram)
{
    const TempFolder folder;
    EXPECT_EQ(1, InChildProcess([&] {
                  LobbyPlayer player({.Folder = folder.Path()});
                  Bytes state = player.Written(RichRoom());
                  state.pop_back();
                  player.ServerSends(practice::RoomPackets(state, {200, 1}).front());
              }));
    std::string log;
    std::getline(std::ifstream(std::string(folder.Path()) + "/game.log"), log, '\0');
    EXPECT_THAT(log, HasSubstr("ROOMCONTENT ERROR LOGS"));
    EXPECT_THAT(log, HasSubstr("statesize mismatch- ROOMCONTENT_SPREADSHEET_ENTRY"));
}

TEST(LobbyTest, AHuffFileOfAnotherCodeGivesWayToThatOfTheDataFolder)
{
    const TempFolder folder;
    ByteCounts counts{};
    std::iota(counts.rbegin(), counts.rend(), 1);
    const Bytes other = CountsFile(counts);
    folder.Write("huff.dat", {other.begin(), other.end()});
    LobbyPlayer player({.Folder = folder.Path()});
    const Bytes good = ReadRequiredFile(GetCDPath() + "huff.dat");
    const Bytes state = practice::WriteRoomState(RichRoom(), OrFail(RoomTextCode::FromFile(good)));
    player.ServerSends(practice::RoomPackets(state, {200, 1}).front());
    player.ToggleView();
    EXPECT_TRUE(player.Shows("Coffee"));
}

TEST(LobbyTest, TheServersTimeAndTheCountsOfBytes)
{
    LobbyPlayer player({.Client = {"-q"}});
    RoomState room = BareRoom();
    room.Tables = {{{}, "~~&~", {}}};
    player.ServerSends(
        player.Packets(room).front().At(16).U32(uint32_t(platform::WallTime() - 90)));
    EXPECT_EQ(TimeDiff, 90);
    const std::string counts = player.ReadFile("freq.out");
    ASSERT_EQ(counts.size(), 1024u);
    EXPECT_EQ(counts[4 * '~'], 1 + 3);
}

TEST(LobbyTest, TheNewsMovesOn)
{
    LobbyPlayer player({.Width = 800, .Height = 580});
    const auto Titles = [&] {
        std::vector<TickerWindow*> tiles = player.All<TickerWindow>();
        std::ranges::sort(tiles, {}, &GUIObject::Y);
        std::string titles;
        for (const TickerWindow* tile : tiles)
            titles += tile->Item.Title + (tile->Highlighted ? "*" : "");
        return titles;
    };
    player.UntilShown("Welcome!");
    player.Click("Free tables");
    EXPECT_THAT(player.OpenedPage(), EndsWith("games_room.htm"));
    EXPECT_EQ(Titles(), "Welcome!\nFree tables\n*Draft night\n");
    player.Wait(10500ms);
    EXPECT_EQ(Titles(), "Free tables\nDraft night\n*Clans\n");
    player.Wait(21s);
    EXPECT_EQ(Titles(), "Clans\nThe clock\n*Welcome!\n");
}

TEST(LobbyTest, AnInvitationToATeamIsAnswered)
{
    LobbyPlayer player;
    for (const bool yes : {true, false}) {
        player.ServerSends(Packet(PacketTeamInvite).U32(901).U32(77).Text("Join the Owls?"));
        EXPECT_THAT(player.Boxes(), ElementsAre("Join the Owls?"));
        player.Click(yes ? "Yes" : "No");
        const Bytes answer = player.ServerGot(PacketTeamInviteAnswer).back();
        EXPECT_THAT(
            std::span(answer).subspan(12), ElementsAre(77, 0, 0, 0, 0x85, 3, 0, 0, yes, 0, 0, 0));
    }
}

TEST(LobbyTest, TheClansRoomAsksForANewClan)
{
    LobbyPlayer player;
    player.Click(Spot("Clans").In(player.Canvas()));
    EXPECT_FALSE(player.Shows("Message", player.Display())); // only a captain has one
    player.Click("New Clan");
    player.Type("Owls");
    player.Click(player.WithHelp("OK"));
    EXPECT_EQ(ByteReader(player.ServerGot(PacketClanRequest).at(0)).At(46).Text(), "Owls");
}

} // namespace
