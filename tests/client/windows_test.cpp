#include "client/admin/administration_window.h"
#include "client/chat/voice_chat_window.h"
#include "client/child_process.h"
#include "client/collection/collection_window.h"
#include "client/decks/constructed_editor.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/player.h"
#include "client/test_server.h"
#include "client/tournaments/tournament_window.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/tab_list.h"
#include "session/login_session.h"
#include "session/server_clock.h"
#include "session/test_player.h"
#include "shell/command_line.h"
#include "shell/sign_in_window.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

constexpr char disconnected[] = "You have lost your connection to the server.";

// The id that each packet begins with.
std::vector<uint32_t> IDs(const std::vector<Bytes>& packets)
{
    std::vector<uint32_t> ids;
    for (const Bytes& packet : packets)
        ids.push_back(ByteReader(packet).At(12).U32());
    return ids;
}

ByteWriter Notice(std::string_view text)
{
    return Packet(PacketNotice).U8(0).Text(text);
}

TEST(WindowsTest, APlayerSignsInAtTheSecondAttempt)
{
    Player player;
    player.Type("tester\twr");
    player.OpenTab(MainWindow->ConstructedDeckEditor);
    player.OpenTab(MainWindow->SignIn);
    player.Type("ong");
    EXPECT_TRUE(player.Shows("tester"));
    EXPECT_TRUE(player.Shows("*****"));
    EXPECT_FALSE(player.Shows("wrong"));
    player.Click("Log On");
    EXPECT_THAT(player.Boxes(), ElementsAre("This is not your password."));
    player.Wait(1s);
    player.Click("OK");
    EXPECT_THAT(player.Boxes(), IsEmpty());

    // The name has stayed, and what he types takes the password's place.
    player.Type("wrong\n");
    EXPECT_THAT(player.Boxes(), ElementsAre("This is not your password."));
    player.Wait(1s);
    player.Click("OK");
    player.Type("secret\n");
    EXPECT_FALSE(player.Shows("User Name"));
    EXPECT_EQ(Session.MyName, "tester");
    EXPECT_EQ(GfxDevice::Width, 800);
    EXPECT_EQ(GfxDevice::Height, 580);

    // The keyboard is in the new window's first field.
    Session.LogOut();
    player.UntilShown("User Name");
    EXPECT_THAT(player.Boxes(), IsEmpty());
    player.Type("Mara\tsecret\n");
    EXPECT_TRUE(player.TheServer().FindUser("Mara"));
}

TEST(WindowsTest, TabsAndFirstRequestsComeInTheirOrder)
{
    Player player({.Server = {"--account", "0x188"}});
    const ValdrinMainWindow& main = *MainWindow;
    using Tabs = std::vector<GUIObject*>;
    EXPECT_EQ(
        main.Tabs->SubWindows(), (Tabs{main.SignIn, main.ConstructedDeckEditor, main.Collection}));
    player.SignIn();
    EXPECT_EQ(
        main.Tabs->SubWindows(),
        (Tabs{main.Room, main.ConstructedDeckEditor, main.Collection, main.AdminWindow}));
    EXPECT_FALSE(main.Room->IsHidden());

    std::vector<int> types;
    for (const Server::Arrival& arrival : player.TheServer().Arrivals)
        types.push_back(PacketType(arrival.Packet));
    const int first_requests[] = {
        PacketBuddyStatusRequest, PacketCollectionSums, PacketStringTableSize};
    EXPECT_FALSE(std::ranges::search(types, first_requests).empty())
        << testing::PrintToString(types);

    player.OpenTab(main.Collection);
    player.ServerSends(Packet(PacketShowFirstTab));
    EXPECT_FALSE(main.Room->IsHidden());
}

TEST(WindowsTest, WhatGoesWrongIsTold)
{
    Player player;
    player.StopServer();
    player.TryToSignIn();
    EXPECT_THAT(player.Boxes(), ElementsAre(StartsWith("Cannot establish a connection")));
    player.Click("OK");

    player.StartServer({"--silent"});
    player.Click("Log On");
    player.Wait(60s);
    EXPECT_TRUE(player.Shows("sending login information"));
    player.Wait(2s);
    EXPECT_THAT(player.Boxes(), ElementsAre(StartsWith(disconnected)));
    player.Click("OK");
    player.StartServer();
    player.SignIn();

    // What the server says about being too busy is shown once and outlives the windows.
    player.ServerSends(Notice("This server is too busy"));
    player.ServerSends(Notice("This server is too busy"));
    player.ServerSends(Packet(PacketServersBusy));
    EXPECT_THAT(player.Boxes(), ElementsAre("This server is too busy"));
    EXPECT_TRUE(player.Shows("reconnect in 30 seconds"));
}

TEST(WindowsTest, BusyServersAreWaitedFor)
{
    Player player({.Server = {"--busy", "3"}});
    player.TryToSignIn("tester", "wrong");
    EXPECT_TRUE(player.Shows("reconnect in 30 seconds"));
    player.Click("Cancel");
    EXPECT_FALSE(player.Shows("reconnect in"));

    // A refusal ends the waiting, too.
    player.Click("Log On");
    player.Wait(59s);
    EXPECT_TRUE(player.Shows("reconnect in 1 seconds"));
    player.UntilShown("This is not your password.");
    player.Click("OK");
    EXPECT_FALSE(player.Shows("reconnect in"));

    player.TheServer().BusyLogIns = 1;
    player.SignIn();
    EXPECT_FALSE(player.Shows("reconnect in"));
}

TEST(WindowsTest, TournamentsStandOnTheLowestLine)
{
    Player player({.Server = {"--notices"}});
    player.SignIn();
    player.Click("OK");
    const auto tournaments = player.All<TournMessageWindow>();
    ASSERT_EQ(tournaments.size(), 2u);
    TournMessageWindow *const second = tournaments[0], *const first = tournaments[1];
    EXPECT_THAT(player.ShownTexts(first), ElementsAre(EndsWith("Starts in: 10 min")));
    EXPECT_THAT(player.ShownTexts(second), ElementsAre(EndsWith("Round 1 ends in: :50")));
    EXPECT_EQ(first->X + first->Width, 750);
    EXPECT_EQ(second->X + second->Width, first->X);

    player.Wait(51s);
    player.PointAt("Waiting for end of Rnd 1");
    player.UntilShown("(Waiting for round 1 to end)");

    // Who drops out before the start takes back the entry.
    for (const auto& [tournament, answer] :
         {std::pair(first, "No"), {first, "Yes"}, {second, "Yes"}}) {
        player.RightClick(tournament);
        player.Click("Drop");
        EXPECT_THAT(player.Boxes(), ElementsAre("Are you sure you want to drop?"));
        player.Click(answer);
    }
    const uint32_t first_id = first->Status.TournamentID;
    EXPECT_THAT(IDs(player.ServerGot(PacketCancelGame)), ElementsAre(first_id));
    EXPECT_THAT(IDs(player.ServerGot(PacketResign)), ElementsAre(second->Status.TournamentID));

    // The answer counts for the tournament as it is by then.
    player.RightClick(first);
    player.Click("Drop");
    player.ServerSends(Packet(PacketTournamentStatus).U32(first_id).U32(100).U32(4).U32(~1u).U8(1));
    player.Wait(1s);
    player.Click("Yes");
    EXPECT_EQ(IDs(player.ServerGot(PacketResign)).back(), first_id);

    // No time takes the window away.
    player.ServerSends(Packet(PacketTournamentStatus).U32(first_id).At(29));
    EXPECT_THAT(player.All<TournMessageWindow>(), ElementsAre(second));
}

TEST(WindowsTest, TheServerTellsAndAsks)
{
    Player player;
    player.SignIn();
    for (const auto& [number, answer] : {std::pair(77, "Yes"), {78, "No"}}) {
        player.ServerSends(Packet(PacketServerQuestion).U32(number).Text("Shall we?"));
        EXPECT_THAT(player.Boxes(), ElementsAre("Shall we?"));
        player.Click(answer);
    }
    EXPECT_THAT(IDs(player.ServerGot(PacketResign)), ElementsAre(77));

    player.ServerSends(Notice("Hello\xFF"
                              "file:webhelp/account.htm"));
    EXPECT_THAT(player.Boxes(), ElementsAre("Hello"));
    player.Click("Help");
    EXPECT_THAT(player.OpenedPage(), EndsWith("webhelp/account.htm"));
    player.Click("OK");

    player.ServerSends(Packet(PacketServerQuestion).At(15));
    EXPECT_THAT(player.Boxes(), IsEmpty());
    EXPECT_THAT(player.ClientLog(), HasSubstr("packet 158 of 15 bytes is too short"));
}

TEST(WindowsTest, AnotherPlayerCannotTakeOverAVoiceChatNorEndIt)
{
    Player player;
    player.SignIn();
    player.ServerSends(Packet(PacketVoiceChatStarted).U32(5).Text("Tadeus"));
    player.ServerSends(Packet(PacketVoiceChatStarted).U32(6).Text("Mara"));
    player.ServerSends(Packet(PacketVoiceChatEnded).U32(6));
    EXPECT_TRUE(player.Shows("(Voice) Tadeus"));
    player.ServerSends(Packet(PacketVoiceChatEnded).U32(5));
    EXPECT_FALSE(player.Shows("(Voice)"));

    player.ServerSends(Packet(PacketVoiceChatStarted).U32(6).Text("Mara"));
    player.Click(player.The<GUIButton>(player.The<VoiceChatStatusWindow>()));
    EXPECT_FALSE(player.Shows("(Voice)"));
    EXPECT_THAT(IDs(player.ServerGot(PacketVoiceChatEnded)), ElementsAre(6));
}

TEST(WindowsTest, TheWindowKeepsItsSizeForTheNextStart)
{
    const TempFolder folder;
    ASSERT_EQ(0, InChildProcess([&] {
                  Player player({.Folder = folder.Path()});
                  player.SignIn();
                  player.Resize(900, 700);
                  player.CloseProgram();
              }));
    Player player({.Folder = folder.Path()});
    player.SignIn();
    EXPECT_EQ(MainWindow->Width, 900);
}

TEST(WindowsTest, ATestPlayerTriesAgainAndThenRunsItsCommand)
{
    Player player(
        {.Client = {
             "-U", "robot", "-P", "wrong", "-n", "3", "-w", "10", "-c", "echo called >> calls"}});
    for (const auto& [seconds, attempts, calls] :
         {std::tuple(9, 1, ""),
          {1, 2, ""},
          {10, 3, ""},
          {10, 3, "called\n"},
          {10, 4, "called\n"}}) {
        player.Wait(std::chrono::seconds(seconds));
        EXPECT_EQ(player.ServerGot(PacketLogIn).size(), size_t(attempts));
        EXPECT_EQ(player.ReadFile("calls"), calls);
    }
}

TEST(WindowsTest, TheClockKnowsTimeZones)
{
    Player player;
    player.SignIn();
    const struct {
        int MinutesAhead; // of the computer's clock
        int Hours;
    } cases[] = {{44, 0}, {50, 1}, {44, 1}, {-211, -4}, {-210, -3}, {90, 1}, {91, 2}};
    for (const auto& [minutes, hours] : cases) {
        TimeDiff = -60 * minutes;
        player.Wait(500ms);
        EXPECT_EQ(TimeZoneDiff, hours) << minutes;
    }
}

TEST(TimeTextTest, TheTimeLeftIsAsPreciseAsItNeedsToBe)
{
    const struct {
        unsigned Seconds;
        const char* Text;
    } cases[] = {
        {90'061, "@Y1 d 1 h "}, {86'400, "@Y1 d 0 h "}, {345'600, "@Y4 days "},
        {3661, "@Y1 h 1 m "},   {3600, "@Y1 h  "},      {245, "@Y4 min"},
        {290, "@Y5 min"},       {185, "@Y3:05 "},       {25, "@Y:25 "},
    };
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(ConvertTimeInSecondsToEnglish(seconds, 'Y'), text);
}

TEST(CommandLineTest, SwitchesDescribeTheTestPlayer)
{
    const struct {
        std::vector<const char*> Arguments;
        bool IsValid;
        std::string Partner;
    } cases[] = {
        {{"-U", "tester", "-P", "secret", "-R", "5"}, true, ""},
        {{"-U", "tester", "-P", "secret", "-T", "5"}, false, ""},
        {{"-U", "tester", "-P", "secret", "-R", "5", "-T", "0"}, true, ""},
        {{"-U", "tester", "-R", "5"}, false, ""},
        {{"-U", "tester", "-P", "secret", "stop", "-R", "5"}, false, ""},
        {{"-U", "tester", "-P", "secret", "-n", "3", "-w", "10", "-c"}, true, ""},
        {{"-U", "stest4", "-P", "secret", "-R", "1", "-A"}, true, "stest3"},
        {{"-U", "stest4", "-P", "secret", "-A", "Mara", "-R", "1"}, true, "Mara"},
        {{"-U", "stest5", "-P", "secret", "-R", "1", "-A"}, true, ""},
        {{"-U", "me", "-P", "secret", "-A", "Mara", "-R"}, false, "Mara"},
    };
    for (const auto& [arguments, is_valid, partner] : cases) {
        std::vector<char*> line = {nullptr};
        for (const char* argument : arguments)
            line.push_back(const_cast<char*>(argument));
        Autobot = nullptr;
        ReadCommandLine(line);
        ASSERT_TRUE(Autobot);
        EXPECT_EQ(Autobot->Valid, is_valid) << testing::PrintToString(arguments);
        EXPECT_EQ(Autobot->PartnerName, partner);
    }
}

} // namespace
