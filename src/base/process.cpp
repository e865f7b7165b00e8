#include "base/process.h"

#include "base/fail.h"
#include "base/log.h"
#include "base/window_geometry.h"
#include "base/worker_thread.h"
#include "platform/os_desktop.h"
#include "platform/os_window.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <mutex>
#include <utility>
#include <vector>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

using namespace std::chrono_literals;

const char* ApplicationName = "";
std::atomic<bool> ProgramExiting = false;
bool ProgramNeedsToSleep = false;
void (*ExitCallback)() = nullptr;
std::string LanguageString = "English";
int LanguageTrack = 0;

namespace {

const std::thread::id main_thread = std::this_thread::get_id();

Program the_program;
bool window_is_open = false;

// What the end still has to do, filled when the start steps begin.
std::vector<ProgramStep> exit_steps;
size_t next_exit_step = 0;

std::vector<std::string> unread_messages;
int exit_status = 0;

// A failure on another thread, on its way to the main thread.
std::mutex failure_lock;
std::string thread_failure; // guarded by failure_lock

std::array<WindowEventHandler, 10> handlers{};

void ShutConnections()
{
    if (ExitCallback)
        ExitCallback();
    Log("callin exit functions");
}

void ShowMessages()
{
    if (unread_messages.empty())
        return;
    if (window_is_open)
        platform::HideWindow();
    for (const std::string& message : std::exchange(unread_messages, {}))
        platform::ShowMessage(ApplicationName, message.c_str());
}

[[noreturn]] void EndProcess(int status)
{
    std::fflush(nullptr);
#ifdef __SANITIZE_ADDRESS__
    __lsan_do_leak_check();
#endif
    std::_Exit(status);
}

// The one way out. Each step is taken once: a failure inside a step comes back here and goes on
// with the next.
[[noreturn]] void TakeExitSteps()
{
    ProgramExiting = true;
    while (next_exit_step < exit_steps.size()) {
        const ProgramStep step = exit_steps[next_exit_step++];
        Log("exit %s", step.Name);
        step.Run();
        // No message stands before the window's place is read and the connections are shut.
        if (next_exit_step >= 2)
            ShowMessages();
    }
    ShowMessages();
    EndProcess(exit_status);
}

[[noreturn]] void FailOnMainThread(const char* message)
{
    Log("exiting -- %s", message);
    unread_messages.push_back(message);
    exit_status = 1;
    TakeExitSteps();
}

[[noreturn]] void FailOnOtherThread(const char* message)
{
    const bool too_late = ProgramExiting;
    {
        std::lock_guard lock(failure_lock);
        thread_failure = message;
    }
    GiveUpThread();
    platform::Wake();
    platform::Sleep(15s);
    if (!too_late && !ProgramExiting) {
        Log("the main thread does not answer: %s", message);
        std::_Exit(1);
    }
    for (;;)
        platform::Sleep(1h);
}

// Ends the program when another thread has failed.
void TakeUpThreadFailure()
{
    std::string message;
    {
        std::lock_guard lock(failure_lock);
        message = thread_failure;
    }
    if (!message.empty())
        FailOnMainThread(message.c_str());
}

void ReadLanguage()
{
    std::FILE* file = std::fopen("language.dat", "r");
    if (!file)
        return;
    char name[20] = "", track[10] = "";
    if (std::fgets(name, sizeof name, file) && std::fgets(track, sizeof track, file))
        LanguageTrack = std::atoi(track);
    LanguageString = name;
    LanguageString.erase(std::min(LanguageString.find_first_of("\r\n"), LanguageString.size()));
    std::fclose(file);
}

void TakeStartSteps()
{
    exit_steps = {
        {"NoteCustomWindow", NoteCustomWindow},
        {"ShutConnections", ShutConnections},
    };
    for (const LibrarySteps& library : the_program.Libraries)
        exit_steps.insert(exit_steps.end(), library.Exit.begin(), library.Exit.end());
    exit_steps.push_back({"WriteCustomWindow", WriteCustomWindow});

    for (const LibrarySteps& library : the_program.Libraries) {
        for (const ProgramStep& step : library.Start) {
            Log("start %s", step.Name);
            step.Run();
        }
    }
}

} // namespace

void RunProgram(const Program& program, int count, char** arguments)
{
    constexpr int most_arguments = 20;
    if (count > most_arguments + 1) {
        platform::ShowMessage(program.ApplicationName, "too many arguments on the command line");
        EndProcess(1);
    }
    std::array<char*, most_arguments + 1> own_arguments{};
    std::copy(arguments + 1, arguments + count, own_arguments.begin() + 1);

    BeginProgram(program);
    program.RealMain(count, own_arguments.data());
    FinishProgram();
}

void BeginProgram(const Program& program)
{
    std::set_terminate([] { Fail("An unexpected exception"); });
    the_program = program;
    ApplicationName = program.ApplicationName;

    program.SetMainWindowVars();
    ReadLanguage();
    const char* reason = platform::OpenWindow(
        ApplicationName, {MainWindowLeft, MainWindowTop, MainWindowWidth, MainWindowHeight},
        program.Icon);
    if (reason) {
        Log("Failed to make hmainwindow os Err=%d", errno);
        Log("%s", reason);
        EndProcess(1);
    }
    window_is_open = true;

    TakeStartSteps();
}

void Fail(const char* format, ...)
{
    char message[1024]; // no memory may be left to ask for
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(message, sizeof message, format, arguments);
    va_end(arguments);
    Log("%s", message);
    if (std::this_thread::get_id() == main_thread)
        FailOnMainThread(message);
    else
        FailOnOtherThread(message);
}

void FinishProgram()
{
    Log("exiting -- ");
    TakeExitSteps();
}

void AddWindozeMessageHandler(WindowEventHandler handler)
{
    if (std::ranges::find(handlers, handler) != handlers.end())
        return;
    const auto free = std::ranges::find(handlers, nullptr);
    if (free == handlers.end())
        Fail("too many message handlers, increase limit in os");
    *free = handler;
}

void RemoveWindozeMessageHandler(WindowEventHandler handler)
{
    std::ranges::replace(handlers, handler, nullptr);
}

void OurWindowProc(const platform::Event& event)
{
    if (std::holds_alternative<platform::Woken>(event))
        TakeUpThreadFailure();
    if (ProgramExiting)
        return;
    for (const WindowEventHandler handler : handlers)
        if (handler)
            handler(event);
    if (std::holds_alternative<platform::CloseRequested>(event)) {
        ProgramExiting = true;
        the_program.OSSaysExitProgram();
        FinishProgram();
    }
}

void DoVeryOften()
{
    for (;;) {
        while (const auto event = platform::NextEvent())
            OurWindowProc(*event);
        if (!ProgramNeedsToSleep)
            return;
        platform::WaitForEvent();
    }
}
