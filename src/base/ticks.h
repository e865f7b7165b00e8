#pragma once

#include <atomic>
#include <cstdint>

// The program's count of ticks, by which it times animations, time-outs and repeats. Any thread may
// call everything here. Counts wrap at 32 bits, so compare the difference of two.

// Ticks in a second: 18 until SetTimerRate sets another rate.
extern std::atomic<int> Second;

// Sets the rate to 1186048 / divisor ticks a second, so 18532 gives 64.
void SetTimerRate(int divisor);

// Ticks since the program's start or the last ResetTimer.
uint32_t GetTimerCount();
void ResetTimer();

// Sleeps for a number of ticks.
void Delay(int ticks);

// Milliseconds since the program's start, whatever the rate and the resets.
uint32_t GetTimer();
