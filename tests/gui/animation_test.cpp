#include "base/ticks.h"
#include "gui/animation.h"
#include "gui/buttons.h"
#include "gui/default_textures.h"
#include "gui/toolkit_fixture.h"
#include "platform/os_clock.h"
#include "platform/os_events.h"

using namespace std::chrono_literals;

namespace {

// Counts its ticks and steps, and asks for the next step after a delay.
struct Clockwork : GUIObject {
    explicit Clockwork(int delay) : GUIObject(0, 0, 10, 10), Delay(delay) {}

    int Delay, Ticks = 0, Steps = 0;
    void HandleTimerTick() override { ++Ticks; }
    void Animate() override
    {
        ++Steps;
        if (Delay)
            CallAnimateAgainIn(Delay);
    }

protected:
    ~Clockwork() override = default;
};

struct AnimationTest : ToolkitTest {
    AnimationTest()
    {
        SetTimerRate(18532);
        platform::StopClocks();
        SetupGUIObjEventHandler();
        GUIDoEvents(true);
    }
    ~AnimationTest() override { platform::FollowSystemClocks(); }

    static void Pass(platform::milliseconds time)
    {
        platform::AdvanceClocks(time);
        GUIDoEvents(true);
    }
};

TEST_F(AnimationTest, StepsComeAtTheShortestDelayAndOnlyWhileSomebodyAsks)
{
    auto* const slow = new Clockwork(64);
    auto* const fast = new Clockwork(4); // 62 ms
    Root->AddChild(slow);
    Root->AddChild(fast);
    GUIAnimateWindows();
    Pass(61ms);
    EXPECT_EQ(fast->Steps, 1);
    Pass(1ms);
    EXPECT_EQ(fast->Steps, 2);
    EXPECT_EQ(slow->Steps, 2);

    fast->Disable();
    Pass(62ms);
    EXPECT_EQ(slow->Steps, 3);
    slow->Delay = 0;
    Pass(1s);
    Pass(10s);
    EXPECT_EQ(slow->Steps, 4);
}

TEST_F(AnimationTest, ATickEveryHalfSecondAndWhenItIsOverdue)
{
    auto* const clock = new Clockwork(0);
    Root->AddChild(clock);
    Pass(499ms);
    EXPECT_EQ(clock->Ticks, 0);
    Pass(1ms);
    EXPECT_EQ(clock->Ticks, 1);

    SetGUITickPeriod(10'000); // as when something slows the timer down
    Pass(1s);
    platform::Wake();
    GUIDoEvents(true);
    EXPECT_EQ(clock->Ticks, 1);
    Pass(16ms);
    platform::Wake();
    GUIDoEvents(true);
    EXPECT_EQ(clock->Ticks, 2);
}

TEST_F(AnimationTest, AHeldArrowMakesTheTickFaster)
{
    auto* const clock = new Clockwork(0);
    Root->AddChild(clock);
    GUIObject* arrow;
    const auto ticks_in_a_second = [&] {
        clock->Ticks = 0;
        for (int i = 0; i < 20; ++i)
            Pass(50ms);
        return clock->Ticks;
    };
    const auto press = [&] {
        arrow = NewArrowButton(DefaultUpArrowTexture, 1);
        Root->AddChild(arrow);
        arrow->BringToFront();
        GUIDoMouseButtonEvent(5, 5, ButtonEventType::LeftPress, 0);
    };
    press();
    EXPECT_EQ(ticks_in_a_second(), 10);
    GUIDoMouseButtonEvent(5, 5, ButtonEventType::LeftRelease, 0);
    EXPECT_EQ(ticks_in_a_second(), 2);
    press();
    Destroy(arrow);
    EXPECT_EQ(ticks_in_a_second(), 2);
}

} // namespace
