#include "platform/os_clock.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

using namespace std::chrono_literals;

namespace {

struct ClockTest : testing::Test {
    ~ClockTest() override { platform::FollowSystemClocks(); }
};

TEST_F(ClockTest, StoppedClocksMoveOnlyWhenTheyAreSet)
{
    platform::StopClocks();
    platform::SetWallTime(1000);
    const auto start = platform::MonotonicTime();
    std::this_thread::sleep_for(2ms);
    EXPECT_EQ(platform::MonotonicTime(), start);

    platform::AdvanceClocks(61s);
    EXPECT_EQ(platform::MonotonicTime(), start + 61s);
    EXPECT_EQ(platform::WallTime(), 1061);
}

TEST_F(ClockTest, SleepEndsWhenTheClockIsSetThreads)
{
    platform::StopClocks();
    std::atomic<bool> over = false;
    std::thread sleeper([&] {
        platform::Sleep(60s);
        over = true;
    });
    // The sleeper may begin late, so the clock moves until it is up.
    while (!over)
        platform::AdvanceClocks(1s);
    sleeper.join();
    EXPECT_GE(platform::MonotonicTime(), 60s);
}

} // namespace
