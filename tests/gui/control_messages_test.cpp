#include "base/text_format.h"
#include "gui/buttons.h"
#include "gui/drag_bars.h"
#include "gui/toolkit_fixture.h"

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
        object("P3", message.P3);
        object("P4", message.P4);
        heard += "\n";
        return false;
    }
};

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
