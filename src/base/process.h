#pragma once

#include "platform/os_events.h"

#include <atomic>
#include <span>
#include <string>

// How a program starts, runs and ends.
//
// Each program describes itself in a Program and hands it to RunProgram. From there on the main
// thread owns everything here.

// One thing that a library does at the program's start or end. The log names it.
struct ProgramStep {
    const char* Name;
    void (*Run)();
};

// What one library does at the program's start and end. An exit step does only what the outside
// notices: memory goes with the process.
struct LibrarySteps {
    std::span<const ProgramStep> Start;
    std::span<const ProgramStep> Exit;
};

struct Program {
    const char* ApplicationName;             // the title of the main window
    std::span<const unsigned char> Icon;     // a PNG picture, or nothing
    std::span<const LibrarySteps> Libraries; // in the order in which they start and end
    void (*SetMainWindowVars)(); // fills base/window_geometry.h before the window is made
    void (*RealMain)(int count, char** arguments);
    void (*OSSaysExitProgram)(); // the player closed the window; the program ends when it returns
};

// The title of the running program, for messages.
extern const char* ApplicationName;

// Makes the main window, still hidden, runs the start steps and then RealMain. Argument 0 is null
// and counts; the player's own are 1 to 20.
[[noreturn]] void RunProgram(const Program& program, int count, char** arguments);

// All that RunProgram does before RealMain, for tests that take its place. Once in a process.
void BeginProgram(const Program& program);

// Set when the end has begun. From then on no event reaches a handler.
extern std::atomic<bool> ProgramExiting;

// While set, DoVeryOften keeps waiting for the event whose handler clears it.
extern bool ProgramNeedsToSleep;

// Called first on every way out: closes connections and joins the program's threads.
extern void (*ExitCallback)();

// The orderly end, with status 0 (a fatal error's is base/fail.h). Main thread only.
[[noreturn]] void FinishProgram();

// Handlers of the main window's events. Each sees every event, in the order of their registration;
// none can stop the others. Adding one twice keeps one.
using WindowEventHandler = void (*)(const platform::Event& event);
void AddWindozeMessageHandler(WindowEventHandler handler);
void RemoveWindozeMessageHandler(WindowEventHandler handler);

// Hands an event to the handlers. Whoever takes events from the platform passes them on here.
void OurWindowProc(const platform::Event& event);

// Handles all events that wait, so that a long piece of work keeps the window alive.
void DoVeryOften();

// The player's language, from language.dat; track 0 is the default language.
extern std::string LanguageString;
extern int LanguageTrack;
