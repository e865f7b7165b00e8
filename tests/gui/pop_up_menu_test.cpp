#include "base/text_format.h"
#include "gfx/font2.h"
#include "gui/animation.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/drop_down_box.h"
#include "gui/pop_up_menu.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

#include <functional>

namespace {

// Writes down what menus answer.
struct Chooser : GUIObject {
    using GUIObject::GUIObject;
    std::string Heard;

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code == MessageMenuChosen || message.Code == MessageMenuClosed)
            Heard += SPrintF(
                "%s%d for %d ", message.Code == MessageMenuChosen ? "" : "closed ", int(message.P1),
                int(message.P2));
        sender = message.P4;
        return true;
    }
    void* sender = nullptr;
};

struct MenuTest : ToolkitTest {
    MenuTest() : ToolkitTest(640, 400) { Root->AddChild(Target); }

    Chooser* const Target = new Chooser(100, 50, 200, 200);
    const int RowHeight = DefaultGUIObjFont->LineHeight + 2;

    // A menu of so many entries, at the target's corner.
    GUIMenuObject* Open(int entries)
    {
        auto* const menu = new GUIMenuObject(Target, 0, 0);
        for (int i = 0; i < entries; ++i)
            menu->AddItem("Entry");
        menu->UserValue = 7;
        return menu;
    }

    static int MiddleOf(int row, int row_height) { return 4 + row * row_height + row_height / 2; }
    void ClickRow(const GUIObject* menu, int row) const
    {
        ClickAt(menu->AbsoluteX() + 10, menu->AbsoluteY() + MiddleOf(row, RowHeight));
    }
    void PointAt(const GUIObject* menu, int row) const
    {
        GUIDoMouseMove(menu->AbsoluteX() + 10, menu->AbsoluteY() + MiddleOf(row, RowHeight), 0);
    }
};

TEST_F(MenuTest, TheNextClickChoosesOrCloses)
{
    const struct {
        const char* name;
        std::function<void(GUIMenuObject*)> happen;
        std::string heard;
    } cases[] = {
        {"an entry", [&](GUIMenuObject* menu) { ClickRow(menu, 2); }, "2 for 7 "},
        {"its edge", [&](GUIMenuObject* menu) { ClickAt(menu->X + 10, menu->Y + 1); },
         "closed 0 for 7 "},
        {"beside it", [&](GUIMenuObject*) { ClickAt(600, 300); }, "closed 0 for 7 "},
        {"the second line of a long entry",
         [&](GUIMenuObject* menu) {
             std::string text = "@G";
             for (int i = 0; i < 60; ++i)
                 text += "word ";
             menu->AddItem(text, 50);
             menu->AddItem("Next");
             ClickRow(menu, 4);
         },
         "50 for 7 "},
        {"an entry without its target",
         [&](GUIMenuObject* menu) {
             Destroy(Target);
             ClickRow(menu, 0);
         },
         ""},
    };
    for (const auto& [name, happen, heard] : cases) {
        const GUIRef<GUIMenuObject> menu = Open(3);
        const KeepDestroyed keep;
        happen(menu);
        EXPECT_FALSE(menu) << name;
        EXPECT_FALSE(MouseOwner) << name;
        EXPECT_EQ(std::exchange(Target->Heard, ""), heard) << name;
    }
}

TEST_F(MenuTest, ScrollsWhileThePointerRestsOnAnArrow)
{
    const auto first = [&](int ticks, int row, int arrow_clicks) {
        GUIMenuObject* const menu = Open(30);
        EXPECT_EQ(menu->Height, 8 + 10 * RowHeight);
        PointAt(menu, 9);
        for (int i = 0; i < ticks; ++i)
            GUITick();
        for (int i = 0; i < arrow_clicks; ++i)
            ClickRow(menu, 9);
        ClickRow(menu, row);
        return std::exchange(Target->Heard, "");
    };
    EXPECT_EQ(first(0, 0, 0), "0 for 7 ");
    EXPECT_EQ(first(0, 1, 1), "1 for 7 "); // the first row is now an arrow
    EXPECT_EQ(first(2, 1, 0), "6 for 7 ");
    EXPECT_EQ(first(50, 1, 0), "21 for 7 ");
    EXPECT_EQ(first(50, 9, 0), "29 for 7 ");

    GUIMenuObject* const menu = Open(30);
    PointAt(menu, 9);
    GUITick();
    PointAt(menu, 0);
    GUITick();
    ClickRow(menu, 0);
    EXPECT_EQ(Target->Heard, "0 for 7 ");
}

TEST_F(MenuTest, GoesWithItsTarget)
{
    const GUIRef<GUIMenuObject> menu = Open(3);
    Destroy(Target);
    GUITick();
    EXPECT_FALSE(menu);
}

TEST_F(MenuTest, WorksInAWindowThatMustBeAnsweredFirst)
{
    Modal = Target;
    ClickRow(Open(3), 1);
    EXPECT_EQ(Target->Heard, "1 for 7 ");

    const GUIRef<GUIMenuObject> menu = Open(3);
    auto* const beside = new GUIButton(0, 150, 100, "OK", 1);
    Target->AddChild(beside);
    ClickOn(beside);
    EXPECT_FALSE(menu);
    EXPECT_EQ(beside->State, 0);
}

struct DropDownBoxTest : MenuTest {
    GUIDropDownBox* const Box = new GUIDropDownBox(60, 180, 140);

    DropDownBoxTest() { Target->AddChild(Box); }
    std::string Shown() const { return Box->TextField->Text(); }
};

TEST_F(DropDownBoxTest, SelectsByValue)
{
    EXPECT_EQ(Box->GetSelectedValue(), 0);
    EXPECT_FALSE(Box->SelectItem(0));
    Box->ResetBox();
    Box->AddItem("a");
    Box->AddItem("b");
    Box->AddItem("c", 10);
    Box->AddItem("d");
    Box->AddItem("e", 1);
    EXPECT_EQ(Shown(), "a");
    EXPECT_TRUE(Box->SelectItem(11));
    EXPECT_EQ(Shown(), "d");
    EXPECT_TRUE(Box->SelectItem(1));
    EXPECT_EQ(Shown(), "e");
    EXPECT_FALSE(Box->SelectItem(5));
    EXPECT_EQ(Box->GetSelectedValue(), 1);
    Box->ResetBox();
    EXPECT_EQ(Box->GetSelectedValue(), 0);
}

TEST_F(DropDownBoxTest, OpensAMenuOnTheScreenAndTakesItsAnswer)
{
    for (const char* text : {"One", "Two", "Three"})
        Box->AddItem(text);
    const auto open = [&] {
        ClickOn(Box->Button);
        return MouseOwner;
    };
    ClickRow(open(), 2);
    EXPECT_EQ(Shown(), "Three");
    EXPECT_EQ(Target->Heard, "2 for -1 ");
    EXPECT_EQ(Target->sender, Box);

    open();
    ClickAt(0, 0);
    EXPECT_EQ(Shown(), "Three");
    EXPECT_EQ(Target->Heard, "2 for -1 ");

    Destroy(open()); // as when the screen is built anew
    Target->X = Root->Width - Target->Width;
    Target->Y = Root->Height - Target->Height;
    const GUIRef<GUIObject> menu = open();
    ASSERT_TRUE(menu);
    EXPECT_EQ(menu->X + menu->Width, Root->Width - 20);
    EXPECT_EQ(menu->Y + menu->Height, Root->Height);
}

} // namespace
