#include "base/text_format.h"
#include "gui/animation.h"
#include "gui/framed_window.h"
#include "gui/task_bar.h"
#include "gui/toolkit_fixture.h"

namespace {

using Points = std::vector<std::pair<int, int>>;

// The window's borders are as wide as those of the art: 6, and 22 at the top.
struct FramedWindowTest : ToolkitTest {
    GUIFramedWindow* const Window = AddWindow("Window");

    GUIFramedWindow* AddWindow(const char* title)
    {
        auto* const window = new GUIFramedWindow(20, 20, 100, 80, title, TitleBar::Both);
        Root->AddChild(window);
        return window;
    }

    // Presses at the first place and moves on to the others.
    static void Drag(const Points& points)
    {
        const auto [x, y] = points.front();
        GUIDoMouseButtonEvent(x, y, ButtonEventType::LeftPress, 0);
        for (const auto& [to_x, to_y] : points)
            GUIDoMouseMove(to_x, to_y, 0);
        GUIDoMouseButtonEvent(0, 0, ButtonEventType::LeftRelease, 0);
    }

    static std::string Place(const GUIObject* object)
    {
        return SPrintF("%d,%d %dx%d", object->X, object->Y, object->Width, object->Height);
    }
};

TEST_F(FramedWindowTest, EdgesAndTitleBarFollowThePointerWithinLimits)
{
    Root->LeftBorder = Root->RightBorder = Root->BottomBorder = 10;
    const struct {
        const char* name;
        Points drag;
        const char* place;
    } cases[] = {
        {"right", {{118, 60}, {128, 70}}, "20,20 110x80"},
        {"right, as far as the parent lets it", {{118, 60}, {300, 60}}, "20,20 170x80"},
        {"right, and back to the pointer", {{118, 60}, {300, 60}, {128, 60}}, "20,20 110x80"},
        {"right, down to the least width", {{118, 60}, {0, 60}}, "20,20 63x80"},
        {"left", {{21, 60}, {31, 70}}, "30,20 90x80"},
        {"left, as far as the parent lets it", {{21, 60}, {0, 60}}, "10,20 110x80"},
        {"left, in one step below the least width", {{21, 60}, {100, 60}}, "20,20 100x80"},
        {"bottom", {{60, 98}, {70, 108}}, "20,20 100x90"},
        {"bottom, as far as the parent lets it", {{60, 98}, {70, 200}}, "20,20 100x120"},
        {"corner", {{118, 98}, {128, 108}}, "20,20 110x90"},
        {"inside", {{60, 60}, {70, 70}}, "20,20 100x80"},
        {"title bar", {{60, 30}, {70, 40}}, "30,30 100x80"},
        {"title bar, near the edge", {{21, 21}, {31, 31}}, "30,30 100x80"},
        {"title bar, beyond the parent", {{60, 30}, {300, 300}}, "90,60 100x80"},
        {"title bar, and back to the pointer", {{60, 30}, {300, 0}, {70, 40}}, "30,30 100x80"},
    };
    Window->MinExtraWidth = 50;
    for (const auto& [name, drag, place] : cases) {
        Drag(drag);
        EXPECT_EQ(Place(Window), place) << name;
        Window->X = Window->Y = 20;
        Window->Width = 100;
        Window->Height = 80;
    }

    Window->ResizableEdges = 0;
    Drag({{118, 98}, {128, 108}});
    EXPECT_EQ(Place(Window), "20,20 100x80");
    Window->Flags |= FlagWholeDragHandle;
    Drag({{60, 60}, {70, 70}});
    EXPECT_EQ(Place(Window), "30,30 100x80");
    Window->Flags |= FlagNotMovable;
    Drag({{60, 60}, {70, 70}});
    EXPECT_EQ(Place(Window), "30,30 100x80");
}

TEST_F(FramedWindowTest, ComesIntoSightWhenItsParentGetsSmaller)
{
    const struct {
        const char* name;
        Area place;
        unsigned edges;
        const char* in_smaller;
    } cases[] = {
        {"inside", {30, 10, 70, 60}, AllEdges, "30,10 70x60"},
        {"outside", {120, 80, 70, 60}, AllEdges, "30,20 70x60"},
        {"too large", {10, 10, 180, 130}, AllEdges, "0,0 100x80"},
        {"too high, but only its width can change", {10, 10, 180, 130}, LeftEdge, "0,-50 100x130"},
        {"too large, and of fixed size", {10, 10, 180, 130}, 0, "-80,-50 180x130"},
    };
    const auto resize_parent = [&](int width, int height) {
        Root->Width = width;
        Root->Height = height;
        Root->LayoutChildren();
    };
    for (const auto& [name, place, edges, in_smaller] : cases) {
        resize_parent(ScreenWidth, ScreenHeight);
        Window->PlaceAt(place);
        Window->ResizableEdges = edges;
        resize_parent(100, 80);
        EXPECT_EQ(Place(Window), in_smaller) << name;
        resize_parent(ScreenWidth, ScreenHeight);
        EXPECT_EQ(Window->Bounds(), place) << name;
    }

    Window->PlaceAt({120, 80, 70, 60});
    resize_parent(100, 80);
    Window->Width = 50;
    Root->LayoutChildren();
    EXPECT_EQ(Place(Window), "30,20 50x60") << "what the player has resized stays there";
}

TEST_F(FramedWindowTest, ThePointerShowsWhatCanBeDragged)
{
    const auto shape = [&](int x, int y) { return Window->GetMouseCursor(20 + x, 20 + y); };
    EXPECT_EQ(shape(98, 40), 0x101);
    EXPECT_EQ(shape(1, 40), 0x102);
    EXPECT_EQ(shape(50, 78), 0x104);
    EXPECT_EQ(shape(98, 78), 0x105);
    EXPECT_EQ(shape(50, 40), 1);
    EXPECT_EQ(shape(50, 10), 1) << "the title bar moves the window";
    Window->DragBar->Disable();
    EXPECT_EQ(shape(50, 10), 0x108);
    Window->ResizableEdges = 0;
    EXPECT_EQ(shape(98, 78), 1);
}

struct TaskBarTest : FramedWindowTest {
    GUIIconifiedTaskbar* const Bar = new GUIIconifiedTaskbar(0, 0);

    TaskBarTest()
    {
        Root->AddChild(Bar);
        Bar->Width = 800;
        Bar->Height = 13;
    }

    std::vector<std::string> Buttons() const
    {
        std::vector<std::string> buttons;
        for (const GUIObject* button : Bar->Children())
            buttons.push_back(Place(button));
        return buttons;
    }
};

TEST_F(TaskBarTest, HasAButtonForEachMinimisedWindowWhosePlaceIsShown)
{
    using Places = std::vector<std::string>;
    auto* const room = new GUIObject(0, 0, 100, 100);
    Root->AddChild(room);
    auto* const inner = new GUIFramedWindow(0, 0, 50, 50, "@WIn @Gthe @@room");
    room->AddChild(inner);
    GUIFramedWindow* const other = AddWindow("Other");
    for (GUIFramedWindow* window : {Window, other, inner})
        window->Minimize();
    EXPECT_EQ(Buttons(), (Places{"588,0 160x13", "426,0 160x13", "264,0 160x13"}));
    EXPECT_EQ(Bar->Children()[2]->HelpText(), "@KIn @Gthe @@room");

    room->Disable();
    LayOutScreen();
    EXPECT_EQ(Buttons(), (Places{"588,0 160x13", "426,0 160x13"}));
    Destroy(other);
    EXPECT_EQ(Buttons(), (Places{"588,0 160x13"}));

    for (int i = 0; i < 99; ++i)
        AddWindow("One of many")->Minimize();
    EXPECT_EQ(Buttons().back(), "-650,0 12x13");
}

TEST_F(TaskBarTest, AButtonBlinksForNewsAndBringsTheWindowBack)
{
    GUIFramedWindow* const front = AddWindow("Front");
    front->BringToFront();
    const auto tick = [] {
        while (GUIRedrawWindows()) {
        }
        GUITick();
        return SomethingToRedraw();
    };
    Window->ContentsChanged();
    Window->Minimize();
    EXPECT_FALSE(tick());
    Window->ContentsChanged();
    EXPECT_TRUE(tick());

    Window->Width = 10; // as when its parent lays it out
    const auto click = [&] {
        const int x = Bar->Children()[0]->X + 5;
        GUIDoMouseButtonEvent(x, 5, ButtonEventType::LeftPress, 0);
        GUIDoMouseButtonEvent(x, 5, ButtonEventType::LeftRelease, 0);
    };
    Bar->Width = ScreenWidth;
    LayOutScreen();
    click();
    EXPECT_FALSE(Window->IsHidden());
    EXPECT_EQ(Place(Window), "20,20 100x80");
    EXPECT_EQ(Root->Children().front(), Window);
    EXPECT_TRUE(Bar->Children().empty());
    EXPECT_FALSE(tick());

    Window->Flags |= FlagNeverToFront;
    Window->Minimize();
    click();
    EXPECT_EQ(Root->Children().back(), Window);
}

} // namespace
