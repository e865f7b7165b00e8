#pragma once

#include "base/process.h"

// The client's start, main loop and end. Main thread only.

// What RunProgram needs to run the client. The icon is a PNG picture, or nothing.
Program ClientProgram(std::span<const unsigned char> icon);

// The program's RealMain is StartClient, and then one pass after the other. Tests call the two
// themselves, after BeginProgram.

// Ends with the sign-in window on the screen. Argument 0 doesn't count.
void StartClient(std::span<char* const> arguments);

// Sleeps until there is something to do, unless told not to.
void DoMainLoopPass(bool no_wait);
