#include "base/text_format.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "gui/drag_bars.h"
#include "gui/drop_down_box.h"
#include "gui/number_gadget.h"
#include "gui/scroll_bar.h"
#include "gui/slide_bar.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

#include <functional>

namespace {

std::string heard;

// Writes down the messages that reach it, with those of their values that aren't 0.
struct Listener : GUIObject {
    using GUIObject::GUIObject;

    bool HandleMessage(const GUIMessage& message) override
    {
        heard += SPrintF("%s %d", Title, message.Code);
        const auto number = [](const char* name, intptr_t value) {
            if (value)
                heard += SPrintF(" %s=%d", name, int(value));
        };
        const auto object = [](const char* name, void* value) {
            if (value)
                heard += SPrintF(" %s=%s", name, static_cast<GUIObject*>(value)->Title);
        };
        number("P1", message.P1);
        number("P2", message.P2);
        if (message.Code == MessageLinkClicked)
            heard += " " + *static_cast<std::string*>(message.P3);
        else
            object("P3", message.P3);
        object("P4", message.P4);
        heard += "\n";
        return false;
    }
};

// Counts its content: 100 elements, of which it shows 10.
struct Content : Listener {
    Content() : Listener(0, 0, 60, 100)
    {
        auto* const bar = new GUIScrollBar(44, 0, 16, 100, ScrollBarType::Vertical, this);
        bar->Back->Title = "up";
        bar->Forward->Title = "down";
        bar->Slider->Title = "slider";
    }

    int First = 0;
    int TotalVerticalElements() const override { return 100; }
    int NDisplayedVerticalElements() const override { return 10; }
    int FirstDisplayedVerticalElement() const override { return First; }
    float GetScrollYSpeed() const override { return 4; }
    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code == MessageShowFromRow)
            First = int(message.P1);
        return Listener::HandleMessage(message);
    }
};

struct Setting : Listener {
    Setting() : Listener(0, 0, 110, 16)
    {
        AddChild(new GUIHorizontalSlideBar(this, 0, 0, 110, 16, 0, 100, 50));
    }
};

GUIObject* NewNumber(int value)
{
    auto* const number = new GUINumberGadget(0, 0, value, 10, 0);
    number->Up->Title = "up";
    number->Down->Title = "down";
    return number;
}

// Two lines, "first" and "second". Their data are 1 and 2.
GUIObject* NewTextBox(uint32_t state = 0)
{
    auto* const box = new GUITextBox(0, 0, 100, 80, {});
    box->AddLineAtBottom("@[to the rules@]", 1)->Title = "first";
    box->AddLineAtBottom("@[W", 2)->Title = "second";
    box->Flags &= ~FlagDisplayOnly;
    box->StateFlags |= state;
    return box;
}

GUIObject* NewTable()
{
    auto* const table = new ColumnarTextBox(0, 0, 100, 80);
    table->AddColumn("Name", 50);
    table->AddColumn("Game", 50);
    table->Children().back()->Title = "separator";
    return table;
}

// What a player does. The places count from the upper left corner of the panel.
constexpr int panel_x = 10, panel_y = 20;
void Move(int x, int y)
{
    GUIDoMouseMove(panel_x + x, panel_y + y, 0);
}
void Press(int x, int y, ButtonEventType type = ButtonEventType::LeftPress)
{
    GUIDoMouseButtonEvent(panel_x + x, panel_y + y, type, 0);
}
void Release(int x, int y)
{
    Press(x, y, ButtonEventType::LeftRelease);
}
void Click(int x, int y)
{
    Press(x, y);
    Release(x, y);
}

int bound;

struct ControlMessagesTest : ToolkitTest {};

// Each control, "it", stands in the corner of a panel on a screen, and both of these listen.
TEST_F(ControlMessagesTest, ReachWhomTheyShould)
{
    const struct {
        const char* name;
        std::function<GUIObject*()> make;
        void (*happen)();
        std::string messages;
    } cases[] = {
        {"two clicks on a button", [] { return new GUIButton(0, 0, 50, "", 7); },
         [] {
             Click(10, 10);
             Click(10, 10);
         },
         "panel 7 P1=1 P3=it\n"
         "panel 7 P3=it\n"},
        {"a button that the pointer leaves", [] { return new GUIButton(0, 0, 50, "", 7); },
         [] {
             Press(10, 10);
             Move(60, 10);
             Release(60, 10);
         },
         ""},
        {"and comes back to", [] { return new GUIButton(0, 0, 50, "", 7); },
         [] {
             Press(10, 10);
             Move(60, 10);
             Move(10, 10);
             Release(10, 10);
         },
         "panel 7 P1=1 P3=it\n"},
        {"a right click", [] { return new GUIButton(0, 0, 50, "", 7); },
         [] {
             Press(10, 10, ButtonEventType::RightPress);
             Press(10, 10, ButtonEventType::RightRelease);
         },
         "panel 5014 P3=it\n"},
        {"a check box whose value the program changes",
         [] { return new GUIToggleButton(0, 0, 7, &bound); },
         [] {
             Click(5, 5);
             bound = 0;
             Click(5, 5);
             Click(5, 5);
         },
         "panel 7 P1=1 P3=it\n"
         "panel 4008 P4=it\n"
         "panel 7 P1=1 P3=it\n"
         "panel 4008 P4=it\n"
         "panel 7 P3=it\n"
         "panel 4008 P4=it\n"},
        {"a check box that the pointer leaves", [] { return new GUIToggleButton(0, 0, 7, &bound); },
         [] {
             Press(5, 5);
             Move(60, 5);
             Release(60, 5);
         },
         "panel 4008 P4=it\n"},
        {"the gadgets of a window",
         [] {
             auto* const window = new Listener(0, 0, 100, 50);
             window->AddChild(new GUIDragBar(0, 0, 100, 20, TitleBar::Both));
             return window;
         },
         [] {
             Click(85, 10);
             Click(65, 10);
         },
         "it 6001 P3=it\n"
         "it 6002 P3=it\n"},
        {"a panel that is dragged",
         [] {
             return new GUIDraggableBackdropWindow(
                 CurGfxDevice->LoadTexture("buttons/btn01cu.tga"), 0, 0);
         },
         [] {
             Press(10, 10);
             Move(20, 10);
             Move(30, 10);
             Release(30, 10);
         },
         "panel 5000 P3=it\n"
         "panel 5000 P3=it\n"
         "screen 6004\n"},
        {"a drop-down box",
         [] {
             auto* const box = new GUIDropDownBox(0, 0, 100);
             for (const char* text : {"One", "Two", "Three"})
                 box->AddItem(text);
             return box;
         },
         [] {
             Click(90, 10);
             Click(10, 45);
             Click(90, 10);
             Click(150, 90); // beside its menu
         },
         "panel 60000 P1=1 P2=-1 P4=it\n"},
        {"Enter and a right click in a text field",
         [] { return new GUIStringGadget(0, 0, 50, 22); },
         [] {
             Click(10, 10);
             GUIHandleKey('\n', 0);
             Press(10, 12, ButtonEventType::RightPress);
             Press(10, 12, ButtonEventType::RightRelease);
         },
         "panel 2000 P3=it\n"
         "panel 6063 P1=10 P2=12\n"},
        {"the arrows of a number", [] { return NewNumber(9); },
         [] {
             Click(30, 5);
             Click(30, 5); // no higher
             Click(30, 15);
         },
         "panel 6000 P1=1 P3=up\n"
         "panel 6000 P1=1 P3=down\n"},
        {"the arrows of a scroll bar", [] { return new Content; },
         [] {
             Click(50, 95);
             Click(50, 95);
             Click(50, 5);
         },
         "it 4004 P1=4\n"
         "it 4001 P1=1 P3=down\n"
         "it 4004 P1=8\n"
         "it 4001 P3=down\n"
         "it 4004 P1=4\n"
         "it 4000 P1=1 P3=up\n"},
        {"the slider of a scroll bar", [] { return new Content; },
         [] {
             Press(50, 17);
             Move(50, 47);
             Move(50, 200);
             Release(50, 200);
         },
         "it 4004 P1=43\n"
         "it 5000 P3=slider\n"
         "it 4004 P1=90\n"
         "it 5000 P3=slider\n"
         "it 6004\n"},
        {"the track of a scroll bar", [] { return new Content; },
         [] {
             Click(50, 60);
             Press(50, 60, ButtonEventType::LeftDoubleClick);
         },
         "it 4004 P1=8\n"
         "it 4004 P1=17\n"},
        {"lines of text", [] { return NewTextBox(); },
         [] {
             Click(5, 20);
             Press(5, 5, ButtonEventType::RightPress);
             Click(5, 70);
         },
         "panel 5004 P1=2 P3=it P4=second\n"
         "panel 5008 P1=5 P2=20 P4=it\n"
         "panel 5002 P1=5 P2=5 P3=it P4=first\n"
         "panel 5015 P3=it\n"
         "panel 5008 P1=5 P2=70 P4=it\n"},
        {"links in a text", [] { return NewTextBox(); },
         [] {
             std::string doubled;
             for (const auto& [x, y] : {std::pair(5, 5), {95, 5}, {5, 20}}) {
                 Click(x, y);
                 heard.clear();
                 Press(x, y, ButtonEventType::LeftDoubleClick);
                 doubled += heard;
             }
             heard = doubled;
         },
         "panel 6062 to the rules\n"
         "panel 5003 P1=95 P2=5 P3=it P4=first\n"
         "panel 5003 P1=5 P2=20 P3=it P4=second\n"},
        {"links that one press follows", [] { return NewTextBox(StateLinksAtPress); },
         [] {
             Click(5, 5);
             Click(95, 5);
         },
         "panel 6062 to the rules\n"
         "panel 5003 P1=95 P2=5 P3=it P4=first\n"
         "panel 5004 P1=1 P3=it P4=first\n"
         "panel 5008 P1=95 P2=5 P4=it\n"},
        {"keys in a text", [] { return NewTextBox(); },
         [] {
             Click(5, 70);
             heard.clear();
             GUIHandleKey(GUIKeyDown, GUIKey);
             GUIHandleKey('w', 0);
             GUIHandleKey('\n', 0);
         },
         "panel 5005 P1=2 P3=second P4=second\n"
         "panel 5006 P1=2 P3=panel P4=second\n"},
        {"a title and a line between columns", NewTable,
         [] {
             Click(20, 5);
             Press(51, 50);
             Release(51, 50);
             Press(51, 50);
             Move(61, 50);
             Release(61, 50);
         },
         "panel 5015 P3=it\n"
         "panel 5008 P1=20 P2=5 P4=it\n"
         "panel 4006 P1=60 P3=separator\n"
         "panel 4007 P3=separator\n"},
        {"a slide bar", [] { return new Setting; },
         [] {
             Press(55, 8); // on its knob
             Move(65, 8);
             Move(300, 8);
             Move(-300, 8);
             Release(-300, 8);
             Click(15, 8); // beside it
             Click(90, 8); // far from it
         },
         "it 6003 P1=60\n"
         "it 6003 P1=100\n"
         "it 6003\n"
         "it 6003 P1=13\n"
         "it 6003 P1=30\n"},
    };
    for (const auto& [name, make, happen, messages] : cases) {
        auto* const screen = new Listener(0, 0, ScreenWidth, ScreenHeight);
        auto* const panel = new Listener(panel_x, panel_y, 150, 100);
        GUIObject* const control = make();
        screen->Title = "screen";
        panel->Title = "panel";
        control->Title = "it";
        Root->AddChild(screen);
        screen->AddChild(panel);
        panel->AddChild(control);
        bound = 0;
        heard.clear();
        happen();
        EXPECT_EQ(heard, messages) << name;
        Destroy(screen);
    }
}

} // namespace
