#include "client/main_window.h"
#include "client/session/login_session.h"
#include "client/shell/command_line.h"
#include "client/shell/login_retry_window.h"
#include "client/shell/outer_main_window.h"
#include "client/shell/server_clock.h"
#include "client/shell/session_windows.h"
#include "client/shell/sign_in_window.h"
#include "client/shell/test_player.h"
#include "client/shell/tournament_window.h"
#include "client/shell/voice_chat_window.h"
#include "client/test_server.h"
#include "gui/buttons.h"
#include "gui/simple_dialog.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

#include <gmock/gmock.h>

#include <thread>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// Private to the windows of tournaments and the main window.
constexpr int menu_drop = 0x40001389, drop_confirmed = 0x4000138B, question_yes = 0x400F430A;

constexpr char greeting[] = "Welcome to the practice server, tester.";
constexpr char disconnected[] = "@WYou have lost your connection to the server.";

// The client's windows with a practice server. Time stands still unless a test moves it.
struct WindowsTest : ToolkitTest {
    WindowsTest() : ToolkitTest(731, 556)
    {
        platform::StopClocks();
        Session.Shell = &windows;
        Session.ChooseServers(address_text);
        windows.OpenSignIn();
    }
    ~WindowsTest() override
    {
        Session.LogOut();
        Session.DoPass();
        platform::FollowSystemClocks();
    }

    // Lets both sides work until it has happened. False when it never does.
    template <class Condition>
    static bool Until(Condition has_happened)
    {
        const auto end = std::chrono::steady_clock::now() + 20s;
        while (!has_happened()) {
            if (std::chrono::steady_clock::now() > end)
                return false;
            {
                const KeepDestroyed keep;
                Session.DoPass();
            }
            GUIRedrawWindows();
            for (Server* const server : Server::running)
                server->Serve(0ns);
            std::this_thread::sleep_for(50us);
        }
        return true;
    }

    static void Type(std::string_view text)
    {
        for (const char character : text)
            GUIHandleKey(uint8_t(character), 0);
    }

    // The texts of the message boxes that are open.
    static Lines Messages()
    {
        Lines texts;
        for (const GUISimpleDialogBox* box : Find<GUISimpleDialogBox>())
            texts.insert(texts.begin(), box->Dialog.Text);
        return texts;
    }
    static bool HasMessage(std::string_view start)
    {
        return std::ranges::any_of(
            Messages(), [&](const std::string& text) { return text.starts_with(start); });
    }
    static void Answer(int message) { ClickOn(Find<GUISimpleDialogBox>()[0]->ButtonFor(message)); }

    template <class Window>
    static std::vector<Window*> Find()
    {
        std::vector<Window*> found;
        for (GUIObject* child : OuterMainWindow->Children())
            if (auto* const window = dynamic_cast<Window*>(child))
                found.push_back(window);
        return found;
    }

    static void SignIn()
    {
        Type("tester\tsecret\n");
        ASSERT_TRUE(Until([] { return HasMessage(greeting); }));
        Answer(DialogOnlyCloses);
    }

    SessionWindows windows;
};

TEST_F(WindowsTest, APlayerSignsInAtTheSecondAttempt)
{
    WholeServer server({"--notices"});
    Type("tester\twrong\n");
    ASSERT_TRUE(Until([] { return HasMessage("This is not your password."); }));
    Answer(DialogOnlyCloses);
    EXPECT_THAT(Messages(), IsEmpty());

    // The name has stayed, and the keyboard is there again.
    Type("\t\b\b\b\b\bsecret\n");
    ASSERT_TRUE(Until([] { return HasMessage(greeting); }));
    EXPECT_FALSE(MainWindow->SignIn);
    EXPECT_EQ(GfxDevice::Width, 800);
    EXPECT_EQ(GfxDevice::Height, 580);

    Session.LogOut();
    ASSERT_TRUE(Until([] { return MainWindow->SignIn != nullptr; }));
    EXPECT_THAT(Messages(), IsEmpty());
    SignIn();
}

TEST_F(WindowsTest, WhatGoesWrongIsTold)
{
    Type("tester\tsecret\n");
    EXPECT_THAT(Messages(), ElementsAre(StartsWith("Cannot establish a connection")));
    Answer(DialogOnlyCloses);

    WholeServer server({"--notices"});
    server.Silent = true;
    Type("\t\n");
    ASSERT_TRUE(Until([] { return Session.SignInStatus == SignInStep::SendingLogIn; }));
    platform::AdvanceClocks(61s);
    ASSERT_TRUE(Until([] { return !Messages().empty(); }));
    EXPECT_THAT(Messages(), ElementsAre(StartsWith(disconnected)));
    Answer(DialogOnlyCloses);
    server.Silent = false;
    SignIn();

    // What the server says about being too busy is shown once and outlives the windows.
    const Bytes busy = ByteWriter().At(10).U16(47).U8(0).Text("This server is too busy").Written();
    server.Send(busy);
    server.Send(busy);
    server.Send(ByteWriter().At(10).U16(177).Written());
    ASSERT_TRUE(Until([] { return MainWindow->SignIn != nullptr; }));
    EXPECT_THAT(Messages(), ElementsAre("This server is too busy", StartsWith(disconnected)));
}

TEST_F(WindowsTest, BusyServersAreWaitedFor)
{
    WholeServer server({"--notices"});
    server.BusyLogIns = 2;
    const auto is_waiting = [] { return Find<LoginRetryWindow>().size() == 1; };
    Type("tester\tsecret\n");
    ASSERT_TRUE(Until(is_waiting));
    for (GUIObject* child : Find<LoginRetryWindow>()[0]->Children())
        if (const auto* button = dynamic_cast<GUIButton*>(child))
            ClickOn(button);
    EXPECT_FALSE(is_waiting());

    MainWindow->SignIn->TakeKeyboard();
    Type("\t\n");
    ASSERT_TRUE(Until(is_waiting));
    platform::AdvanceClocks(30s);
    ASSERT_TRUE(Until([] { return HasMessage(greeting); }));
    EXPECT_FALSE(is_waiting());
}

TEST_F(WindowsTest, TournamentsStandOnTheLowestLine)
{
    WholeServer server({"--notices"});
    SignIn();
    auto tournaments = Find<TournMessageWindow>();
    ASSERT_EQ(tournaments.size(), 2u);
    TournMessageWindow &second = *tournaments[0], &first = *tournaments[1];
    EXPECT_EQ(first.HelpText(), "@K{t}1 @KStarts in: @K10 min");
    EXPECT_EQ(second.HelpText(), "@K{t}2 @KRound 1 ends in: @K:50 ");
    EXPECT_EQ(first.X + first.Width, 750);
    EXPECT_EQ(second.X + second.Width, first.X);

    platform::AdvanceClocks(51s);
    EXPECT_EQ(second.HelpText(), "{t}Tournament 2 (Waiting for round 1 to end)");

    // Who drops out before the start takes back the entry.
    const std::pair<TournMessageWindow*, const char*> drops[] = {
        {&first, "tester sends 58, 17 bytes, number 3"},
        {&second, "tester sends 121, 16 bytes, number 4"},
    };
    for (const auto& [tournament, sent] : drops) {
        Send(tournament, {.Code = MessageMenuChosen, .P1 = menu_drop});
        EXPECT_THAT(Messages(), ElementsAre("Are you sure you want to drop?"));
        Answer(drop_confirmed);
        EXPECT_TRUE(Until([&, line = sent] { return server.HasLogged(line); }));
    }

    TournamentStatus status = first.Status;
    status.EndTime = 0;
    OuterMainWindow->ShowTournament(status);
    EXPECT_THAT(Find<TournMessageWindow>(), ElementsAre(&second));
}

TEST_F(WindowsTest, TheServerAsksAndConnectsVoices)
{
    WholeServer server({"--notices"});
    SignIn();
    const auto send = [&](int type, uint32_t id, const char* text) {
        server.Send(ByteWriter().At(10).U16(uint16_t(type)).U32(id).Text(text).Written());
    };
    send(158, 77, "Shall we?");
    ASSERT_TRUE(Until([] { return HasMessage("Shall we?"); }));
    Answer(question_yes);
    EXPECT_TRUE(Until([&] { return server.HasLogged("tester sends 121, 16 bytes, number 3"); }));

    // Another player can't take over the chat, nor end it.
    send(179, 5, "Tadeus");
    send(179, 6, "Mara");
    send(181, 6, "");
    send(158, 78, "Done?");
    ASSERT_TRUE(Until([] { return HasMessage("Done?"); }));
    ASSERT_TRUE(OuterMainWindow->VoiceWindow);
    EXPECT_EQ(OuterMainWindow->VoiceWindow->PeerID(), 5u);
    send(181, 5, "");
    EXPECT_TRUE(Until([] { return !OuterMainWindow->VoiceWindow; }));
}

TEST_F(WindowsTest, ATestPlayerTriesAgainAndThenRunsItsCommand)
{
    Autobot = std::make_unique<RobotInfo>(RobotInfo{
        .UserName = "robot",
        .Password = "secret",
        .Command = "echo called >> calls",
        .Flags = RobotInfo::OnlySignsIn,
        .AttemptLimit = 3,
        .RetrySeconds = 10,
    });
    Autobot->StartWaiting();
    for (const auto& [seconds, attempts, calls] :
         {std::tuple(9, 0, ""),
          {1, 1, ""},
          {10, 2, ""},
          {10, 2, "called\n"},
          {10, 3, "called\n"}}) {
        platform::AdvanceClocks(std::chrono::seconds(seconds));
        GUITick();
        EXPECT_EQ(Messages().size(), size_t(attempts)) << "that nobody answers";
        EXPECT_EQ(folder.Read("calls"), calls);
    }
    Autobot = nullptr;
}

TEST_F(WindowsTest, TheClockKnowsTimeZones)
{
    auto* const clock = Find<KestTimeClock>()[0];
    const struct {
        int MinutesAhead; // of the computer's clock
        int Hours;
    } cases[] = {{44, 0}, {50, 1}, {44, 1}, {-211, -4}, {-210, -3}, {90, 1}, {91, 2}};
    for (const auto& [minutes, hours] : cases) {
        TimeDiff = -60 * minutes;
        clock->HandleTimerTick();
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
        EXPECT_EQ(Autobot->IsValid(), is_valid) << testing::PrintToString(arguments);
        EXPECT_EQ(Autobot->PartnerName, partner);
    }
}

} // namespace
