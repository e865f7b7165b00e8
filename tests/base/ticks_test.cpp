#include "base/ticks.h"
#include "platform/os_clock.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

using namespace std::chrono_literals;

namespace {

TEST(TicksTest, CountFollowsTheRate)
{
    const struct {
        int divisor; // 0 leaves the rate of the start
        platform::nanoseconds time;
        uint32_t ticks;
    } cases[] = {
        {0, 10s, 180},        {18532, 10s, 640},          {18532, 15'624'999ns, 0},
        {18532, 15'625us, 1}, {18532, 720h, 165'888'000},
    };
    platform::StopClocks();
    for (const auto& [divisor, time, ticks] : cases) {
        if (divisor != 0)
            SetTimerRate(divisor);
        ResetTimer();
        const uint32_t milliseconds = GetTimer();
        platform::AdvanceClocks(time);
        EXPECT_EQ(GetTimerCount(), ticks);
        EXPECT_NEAR(GetTimer() - milliseconds, time / 1ms, 1);
    }
    platform::FollowSystemClocks();
    ResetTimer();
}

TEST(TicksTest, DelayLastsItsTicks)
{
    SetTimerRate(18532);
    const auto start = platform::MonotonicTime();
    Delay(2);
    EXPECT_GE(platform::MonotonicTime() - start, 31'250us);
}

TEST(TicksTest, CountNeverRunsBehindAResetThreads)
{
    SetTimerRate(1); // so fast that a microsecond too few shows
    std::atomic<bool> over = false;
    std::thread resetter([&] {
        while (!over)
            ResetTimer();
    });
    uint32_t highest = 0;
    for (int i = 0; i < 300'000; ++i)
        highest = std::max(highest, GetTimerCount());
    over = true;
    resetter.join();
    EXPECT_LT(highest, 60u * Second);
}

} // namespace
