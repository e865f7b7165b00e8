#include "base/base_steps.h"
#include "base/fail.h"
#include "base/log.h"
#include "base/process.h"
#include "base/window_geometry.h"
#include "platform/os_clock.h"
#include "platform/os_window.h"
#include "temp_folder.h"

#include <gtest/gtest.h>

#include <csignal>
#include <thread>

using namespace std::chrono_literals;

namespace {

void Nothing() {}

// A program of two libraries. Cases replace what they need.
constexpr ProgramStep first_start[] = {{"A", Nothing}, {"B", Nothing}};
constexpr ProgramStep first_exit[] = {{"C", Nothing}, {"D", Nothing}};
constexpr ProgramStep second_exit[] = {{"E", Nothing}};
constexpr LibrarySteps libraries[] = {{first_start, first_exit}, {{}, second_exit}};

const Program plain = {
    .ApplicationName = "Test",
    .Icon = {},
    .Libraries = libraries,
    .SetMainWindowVars = Nothing,
    .RealMain = [](int, char**) {},
    .OSSaysExitProgram = Nothing,
};

// The steps that the log names, in order.
std::string Steps(const std::string& log)
{
    std::string steps;
    std::istringstream lines(log);
    for (std::string line; std::getline(lines, line);)
        for (const char* kind : {" : start ", " : exit "})
            if (const size_t at = line.find(kind); at != std::string::npos)
                steps += line.substr(at + 3) + "\n";
    return steps;
}

constexpr char all_steps[] = "start A\nstart B\nexit NoteCustomWindow\nexit ShutConnections\n"
                             "exit C\nexit D\nexit E\nexit WriteCustomWindow\n";

// Runs a program in a process and a folder of its own.
void ExpectEnd(
    const TempFolder& folder, Program program, int status, const std::string& messages,
    std::vector<char*> arguments = {nullptr})
{
    EXPECT_EXIT(
        {
            std::filesystem::current_path(folder.Path());
            RunProgram(program, int(arguments.size()), arguments.data());
        },
        testing::ExitedWithCode(status), testing::Eq(messages));
}

TEST(ProcessTest, EveryFailureIsShownOnceAndEndsWithStatus1)
{
    Program in_main = plain;
    in_main.RealMain = [](int, char**) { Fail("no %s", "cards"); };

    Program in_thread = plain;
    in_thread.RealMain = [](int, char**) {
        std::thread([] { Fail("no cards"); }).detach();
        for (;;) {
            platform::WaitForEvent();
            DoVeryOften();
        }
    };

    Program before_window = plain;
    before_window.SetMainWindowVars = [] { Fail("no cards"); };

    static constexpr ProgramStep failing_exit[] = {{"C", [] { Fail("no cards"); }}, {"D", Nothing}};
    static constexpr LibrarySteps with_failing_exit[] = {{first_start, failing_exit}, libraries[1]};
    Program in_exit_step = plain;
    in_exit_step.Libraries = with_failing_exit;

    const struct {
        const char* name;
        const Program& program;
        const char* steps;
    } cases[] = {
        {"main thread", in_main, all_steps},
        {"second thread", in_thread, all_steps},
        {"before the window exists", before_window, ""},
        {"exit step", in_exit_step, all_steps},
    };
    for (const auto& [name, program, steps] : cases) {
        SCOPED_TRACE(name);
        const TempFolder folder;
        ExpectEnd(folder, program, 1, "no cards\n");
        EXPECT_EQ(Steps(folder.Read("game.log")), steps);
    }
}

TEST(ProcessTest, AThreadEndsTheProcessWhenTheMainThreadDoesNotAnswer)
{
    Program program = plain;
    program.RealMain = [](int, char**) {
        std::thread([] { Fail("no cards"); }).detach();
        for (;;) {
            std::this_thread::sleep_for(1ms);
            platform::AdvanceClocks(1s);
        }
    };
    const TempFolder folder;
    ExpectEnd(folder, program, 1, "");
    EXPECT_NE(folder.Read("game.log").find("no cards"), std::string::npos);
}

TEST(ProcessTest, OrderlyEndsHaveStatus0)
{
    Program closed = plain;
    closed.RealMain = [](int, char**) {
        std::raise(SIGTERM);
        for (;;) {
            platform::WaitForEvent();
            DoVeryOften();
        }
    };
    closed.OSSaysExitProgram = [] { Log("logged out"); };
    const struct {
        const Program& program;
        bool logs_out;
    } cases[] = {{plain, false}, {closed, true}};
    for (const auto& [program, logs_out] : cases) {
        const TempFolder folder;
        ExpectEnd(folder, program, 0, "");
        const std::string log = folder.Read("game.log");
        EXPECT_EQ(Steps(log), all_steps);
        EXPECT_EQ(log.find("logged out") != std::string::npos, logs_out);
    }
}

TEST(ProcessTest, KnowsThePlayersLanguage)
{
    Program program = plain;
    program.RealMain = [](int, char**) { Fail("%s %d", LanguageString.c_str(), LanguageTrack); };
    ExpectEnd(TempFolder(), program, 1, "English 0\n");
    for (const char* file : {"German\n2\n", "German\r\n2\r\n"}) {
        const TempFolder folder;
        folder.Write("language.dat", file);
        ExpectEnd(folder, program, 1, "German 2\n");
    }
}

TEST(ProcessTest, TakesUpTo20Arguments)
{
    Program program = plain;
    program.RealMain = [](int count, char** arguments) {
        Log("%d %s %s", count, arguments[0] ? "name" : "null", count > 1 ? arguments[20] : "");
    };
    char word[] = "x";
    const struct {
        size_t count;
        int status;
        const char *message, *log;
    } cases[] = {
        {1, 0, "", " : 1 null \n"},
        {21, 0, "", " : 21 null x\n"},
        {22, 1, "too many arguments on the command line\n", ""},
    };
    for (const auto& [count, status, message, log] : cases) {
        const TempFolder folder;
        ExpectEnd(folder, program, status, message, std::vector<char*>(count, word));
        EXPECT_NE(folder.Read("game.log").find(log), std::string::npos) << count;
    }
}

TEST(ProcessTest, ThePlayersWindowComesBackAsItWas)
{
    Program program = plain;
    program.SetMainWindowVars = [] {
        Update_wincfg = true;
        ReadCustomWindow();
        MainWindowWidth = 731;
        MainWindowHeight = 556;
    };
    Program logged_in = program;
    logged_in.RealMain = [](int, char**) { ApplyCustomWindow(); };
    Program resized = logged_in;
    resized.RealMain = [](int, char**) {
        ApplyCustomWindow();
        platform::SetWindowPlace({30, 40, 900, 700});
    };

    const TempFolder folder;
    const struct {
        const Program& program;
        const char* stored;
    } runs[] = {
        {program, "804 581 0 0\n"},    // never logged in: what is read without a file
        {resized, "904 701 30 40\n"},  // the player makes the window larger
        {program, "904 701 30 40\n"},  // a run without log-in keeps that
        {logged_in, "904 701 30 40\n"} // and the next log-in loses no pixel
    };
    for (const auto& run : runs) {
        ExpectEnd(folder, run.program, 0, "");
        EXPECT_EQ(folder.Read("win.cfg"), run.stored);
    }
}

TEST(ProcessTest, ACustomWindowFitsOnTheScreen)
{
    Program program = plain;
    program.SetMainWindowVars = [] {
        Update_wincfg = true;
        ReadCustomWindow();
    };
    program.RealMain = [](int, char**) { ApplyCustomWindow(); };
    // SDL's dummy screen has 1024 x 768 pixels.
    const std::pair<const char*, const char*> cases[] = {
        {"304 201 10 20", "804 581 10 20\n"}, {"5004 5001 10 20", "1028 769 0 0\n"},
        {"904 701 -50 -60", "904 701 0 0\n"}, {"904 701 500 600", "904 701 124 68\n"},
        {"nonsense", "804 581 0 0\n"},
    };
    for (const auto& [stored, applied] : cases) {
        const TempFolder folder;
        folder.Write("win.cfg", stored);
        ExpectEnd(folder, program, 0, "");
        EXPECT_EQ(folder.Read("win.cfg"), applied) << stored;
    }
}

} // namespace
