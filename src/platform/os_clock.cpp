#include "platform/os_clock.h"

#include "platform/clock_waits.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <vector>

namespace platform {
namespace {

// A clock of the computer, and what tests have done to it.
struct Clock {
    nanoseconds (*system)();
    std::atomic<int64_t> offset = 0;
    std::atomic<int64_t> stopped_at = running;

    static constexpr int64_t running = INT64_MIN;

    nanoseconds Read() const
    {
        const int64_t stopped = stopped_at;
        return (stopped == running ? system() : nanoseconds(stopped)) + nanoseconds(offset);
    }
};

const auto program_start = std::chrono::steady_clock::now();

Clock monotonic{[] { return nanoseconds(std::chrono::steady_clock::now() - program_start); }};
Clock wall{[] { return nanoseconds(std::chrono::system_clock::now().time_since_epoch()); }};

std::mutex listener_lock;
std::vector<const std::function<void()>*> listeners; // guarded by listener_lock

void TellListeners()
{
    std::lock_guard lock(listener_lock);
    for (const auto* look_again : listeners)
        (*look_again)();
}

} // namespace

ClockListener::ClockListener(std::function<void()> look_again) : look_again_(std::move(look_again))
{
    std::lock_guard lock(listener_lock);
    listeners.push_back(&look_again_);
}

ClockListener::~ClockListener()
{
    std::lock_guard lock(listener_lock);
    std::erase(listeners, &look_again_);
}

bool ClocksStopped()
{
    return monotonic.stopped_at != Clock::running;
}

nanoseconds MonotonicTime()
{
    return monotonic.Read();
}

int64_t WallTime()
{
    return std::chrono::floor<seconds>(wall.Read()).count();
}

void Sleep(nanoseconds time)
{
    const nanoseconds end = MonotonicTime() + time;
    std::mutex lock;
    std::condition_variable clock_set;
    ClockListener listener([&] {
        std::lock_guard locked(lock);
        clock_set.notify_all();
    });
    std::unique_lock locked(lock);
    for (nanoseconds left; (left = end - MonotonicTime()) > nanoseconds(0);) {
        if (ClocksStopped())
            clock_set.wait(locked);
        else
            clock_set.wait_for(locked, left);
    }
}

void AdvanceClocks(nanoseconds time)
{
    monotonic.offset += time.count();
    wall.offset += time.count();
    TellListeners();
}

void StopClocks()
{
    monotonic.stopped_at = monotonic.system().count();
    wall.stopped_at = wall.system().count();
    TellListeners();
}

void SetWallTime(int64_t seconds_since_1970)
{
    wall.offset += (nanoseconds(seconds(seconds_since_1970)) - wall.Read()).count();
    TellListeners();
}

void FollowSystemClocks()
{
    for (Clock* clock : {&monotonic, &wall}) {
        clock->offset = 0;
        clock->stopped_at = Clock::running;
    }
    TellListeners();
}

} // namespace platform
