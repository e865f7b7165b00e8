#include "platform/os_events.h"
#include "platform/os_window.h"

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

using namespace std::chrono_literals;
using namespace platform;

namespace {

// What happens next, by its place among the events' types, and -1 for nothing.
int NextKind()
{
    const auto event = NextEvent();
    return event ? int(event->index()) : -1;
}

template <class T>
const int kind = int(Event(T{}).index());

struct EventsTest : testing::Test {
    EventsTest()
    {
        ScreenSize(); // the desktop is there before other threads post, as in every program
        while (NextEvent())
            ;
        StopClocks();
    }
    ~EventsTest() override
    {
        StopTimer(TimerId::Animation);
        StopTimer(TimerId::Tick);
        FollowSystemClocks();
    }
};

TEST_F(EventsTest, WakeUpsMergeAndOtherEventsKeepTheirOrder)
{
    PostEvent(KeyPressed{1, 0});
    Wake();
    Wake();
    PostEvent(Exposed());
    EXPECT_EQ(NextKind(), kind<KeyPressed>);
    EXPECT_EQ(NextKind(), kind<Woken>);
    EXPECT_EQ(NextKind(), kind<Exposed>);
    EXPECT_EQ(NextKind(), -1);
    Wake();
    EXPECT_EQ(NextKind(), kind<Woken>);
}

TEST_F(EventsTest, ATimerWaitsAtMostOnceBehindOtherEvents)
{
    SetTimer(TimerId::Tick, 500ms);
    AdvanceClocks(499ms);
    EXPECT_EQ(NextKind(), -1);
    AdvanceClocks(10s);
    PostEvent(Exposed());
    EXPECT_EQ(NextKind(), kind<Exposed>);
    EXPECT_EQ(NextKind(), kind<Timer>);
    EXPECT_EQ(NextKind(), -1);

    SetTimer(TimerId::Tick, 100ms); // replaces the half second that runs
    AdvanceClocks(100ms);
    EXPECT_EQ(NextKind(), kind<Timer>);
}

TEST_F(EventsTest, ATimerThatIsServedLateKeepsItsBeat)
{
    SetTimer(TimerId::Tick, 500ms);
    AdvanceClocks(600ms);
    EXPECT_EQ(NextKind(), kind<Timer>);
    AdvanceClocks(400ms);
    EXPECT_EQ(NextKind(), kind<Timer>);
}

TEST_F(EventsTest, OtherThreadsSocketsAndTheClockEndAWait)
{
    std::thread other([] {
        std::this_thread::sleep_for(5ms);
        Wake();
    });
    WaitForEvent();
    EXPECT_EQ(NextKind(), kind<Woken>);
    other.join();

    SetTimer(TimerId::Tick, 1h);
    other = std::thread([] {
        std::this_thread::sleep_for(5ms);
        AdvanceClocks(1h);
    });
    WaitForEvent();
    EXPECT_EQ(NextKind(), kind<Timer>);
    other.join();

    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    WatchSocket(ends[0]);
    for (int round = 0; round < 2; ++round) {
        ASSERT_EQ(write(ends[1], "x", 1), 1);
        WaitForEvent();
        const auto event = NextEvent();
        ASSERT_TRUE(event && std::holds_alternative<SocketReady>(*event));
        EXPECT_EQ(std::get<SocketReady>(*event).Socket, ends[0]);
        std::this_thread::sleep_for(2ms);
        EXPECT_EQ(NextKind(), -1) << "the socket was not read yet";
        char byte;
        ASSERT_EQ(read(ends[0], &byte, 1), 1);
        WatchSocket(ends[0]);
    }
    close(ends[0]);
    close(ends[1]);
}

} // namespace
