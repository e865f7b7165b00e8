#include "base/ticks.h"

#include "platform/os_clock.h"

using platform::nanoseconds;
using platform::seconds;

std::atomic<int> Second = 18;

namespace {

std::atomic<nanoseconds> start_time = nanoseconds(0);

} // namespace

void SetTimerRate(int divisor)
{
    Second = 1186048 / divisor;
}

uint32_t GetTimerCount()
{
    // Read before the clock: a reset in between must not put the start after now.
    const nanoseconds start = start_time;
    return (platform::MonotonicTime() - start) * Second.load() / seconds(1);
}

void ResetTimer()
{
    start_time = platform::MonotonicTime();
}

void Delay(int ticks)
{
    platform::Sleep(nanoseconds(seconds(ticks)) / Second.load());
}

uint32_t GetTimer()
{
    return platform::MonotonicTime() / platform::milliseconds(1);
}
