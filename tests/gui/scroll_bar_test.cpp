#include "base/ticks.h"
#include "gui/buttons.h"
#include "gui/drag_bars.h"
#include "gui/scroll_bar.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"
#include "platform/os_clock.h"

using namespace std::chrono_literals;

namespace {

// Rows that one scrolls. The track is 180 pixels high.
struct Rows : GUIObject {
    Rows() : GUIObject(0, 0, 60, 212) {}

    int Total = 100, Displayed = 10, First = 0;
    int TotalVerticalElements() const override { return Total; }
    int NDisplayedVerticalElements() const override { return Displayed; }
    int FirstDisplayedVerticalElement() const override { return First; }
    float GetScrollYSpeed() const override { return 3; }
    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code == MessageShowFromRow)
            First = int(message.P1);
        return false;
    }
};

struct ScrollBarTest : ToolkitTest {
    Rows* const List = new Rows;
    GUIScrollBar* const Bar = new GUIScrollBar(44, 0, 16, 212, ScrollBarType::Vertical, List);

    ScrollBarTest() { Root->AddChild(List); }
};

TEST_F(ScrollBarTest, TheSliderShowsWhatPartIsSeen)
{
    const struct {
        int total, displayed, first, place, size;
    } cases[] = {
        {100, 10, 0, 16, 18},   {100, 10, 45, 97, 18},   {100, 10, 90, 178, 18},
        {100, 10, 95, 178, 18}, {1000, 10, 990, 190, 6}, // never too small to be seen
        {10, 10, 0, 16, 6},     {0, 0, 0, 16, 6},
    };
    for (const auto& [total, displayed, first, place, size] : cases) {
        List->Total = total;
        List->Displayed = displayed;
        List->First = first;
        Bar->RethinkSliderPosAndSize();
        EXPECT_EQ(Bar->Slider->Y, place) << total << " " << first;
        EXPECT_EQ(Bar->Slider->Height, size) << total << " " << first;
    }
}

// Also where several rows share a pixel.
TEST_F(ScrollBarTest, EachRowHasAPlaceOfItsOwn)
{
    for (const int total : {17, 100, 12345}) {
        List->Total = total;
        for (int row = 0; row <= total - 10; ++row) {
            List->First = row;
            Bar->RethinkSliderPosAndSize();
            Bar->ScrollBasedUponSliderPos();
            ASSERT_EQ(List->First, row) << total;
        }
    }
}

TEST_F(ScrollBarTest, StepsEndWithTheContent)
{
    List->Total = 20;
    const auto Step = [&](int message) {
        Send(Bar, {.Code = message});
        return List->First;
    };
    for (const int first : {3, 6, 9, 10, 10})
        EXPECT_EQ(Step(MessageScrollDown), first);
    for (const int first : {7, 4, 1, 0, 0})
        EXPECT_EQ(Step(MessageScrollUp), first);
    List->Total = 5;
    EXPECT_EQ(Step(MessageScrollDown), 0);
    Bar->Height = 20; // less than its arrows
    List->Total = 20;
    Bar->LayoutChildren();
    Bar->ScrollBasedUponSliderPos();
    EXPECT_EQ(List->First, 0);
}

TEST_F(ScrollBarTest, TheSliderFollowsThePointer)
{
    for (const auto press : {ButtonEventType::LeftPress, ButtonEventType::LeftDoubleClick}) {
        GUIDoMouseButtonEvent(50, 20, press, 0);
        GUIDoMouseMove(50, 101, 0);
        EXPECT_EQ(List->First, 45);
        GUIDoMouseMove(50, 20, 0);
        EXPECT_EQ(List->First, 0);
        GUIDoMouseButtonEvent(50, 20, ButtonEventType::LeftRelease, 0);
    }
}

TEST_F(ScrollBarTest, AHeldArrowRepeatsAfterASecond)
{
    SetTimerRate(18532);
    platform::StopClocks();
    SetupGUIObjEventHandler();
    const auto TicksPass = [](int count) {
        for (int i = 0; i < count; ++i) {
            platform::AdvanceClocks(100ms);
            GUIDoEvents(true);
        }
    };
    const auto OnUpArrow = [](ButtonEventType type) { GUIDoMouseButtonEvent(50, 5, type, 0); };
    List->First = 90;
    OnUpArrow(ButtonEventType::LeftPress);
    TicksPass(11);
    EXPECT_EQ(List->First, 90);
    TicksPass(5);
    EXPECT_EQ(List->First, 75);
    GUIDoMouseMove(150, 100, 0);
    TicksPass(5);
    GUIDoMouseMove(50, 5, 0);
    TicksPass(5);
    EXPECT_EQ(List->First, 75) << "the pointer had left it";
    OnUpArrow(ButtonEventType::LeftRelease);
    EXPECT_EQ(List->First, 72);
    platform::FollowSystemClocks();
}

} // namespace
