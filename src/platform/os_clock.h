#pragma once

#include <chrono>
#include <cstdint>

// The program's two clocks, and waiting by them. Any thread may call everything here.
namespace platform {

using std::chrono::milliseconds;
using std::chrono::nanoseconds;
using std::chrono::seconds;

// Time since the program's start. Never runs backwards.
nanoseconds MonotonicTime();

// Seconds since 1970, as the computer's clock has them.
int64_t WallTime();

// Returns when the time is over by the monotonic clock.
void Sleep(nanoseconds time);

// For tests, so that a rule of sixty seconds is tested in a millisecond. Every wait with a limit
// looks at its clock again when one of these is called.
void AdvanceClocks(nanoseconds time);
void StopClocks(); // both stand still until AdvanceClocks moves them
void SetWallTime(int64_t seconds_since_1970);
void FollowSystemClocks();

} // namespace platform
