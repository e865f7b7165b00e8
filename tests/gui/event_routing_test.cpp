#include "base/text_format.h"
#include "gui/balloon_help.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/framed_window.h"
#include "gui/pop_up_menu.h"
#include "gui/simple_dialog.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"
#include "platform/os_events.h"

#include <gmock/gmock.h>

namespace {

std::string heard;

// Writes down what reaches it.
class Ear : public GUIObject {
public:
    Ear(const char* name, int x, int y, int w, int h) : GUIObject(x, y, w, h) { Title = name; }

    bool WantsKeys = false;

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override
    {
        Write(SPrintF("%s%d(%d,%d)%d", Title, int(type), x, y, modifiers));
        GUIObject::DoButtonEvent(type, x, y, modifiers);
    }
    void DoMouseMovement(int x, int y, unsigned) override
    {
        Write(SPrintF("%s moves(%d,%d)", Title, x, y));
    }
    void MouseIsOverYou(int x, int y) override { Write(SPrintF("%s over(%d,%d)", Title, x, y)); }
    void MouseIsNoLongerOverYou() override { Write(Title + " left"); }
    bool HandleKey(unsigned key, unsigned modifiers) override
    {
        Write(Title + StringPrintF(" key %X,%X", key, modifiers));
        return WantsKeys || GUIObject::HandleKey(key, modifiers);
    }

protected:
    ~Ear() override = default;

private:
    static void Write(const std::string& text) { heard += (heard.empty() ? "" : " ") + text; }
};

std::string Heard()
{
    return std::exchange(heard, {});
}

struct EventRoutingTest : ToolkitTest {
    Ear* const Panel = new Ear("P", 10, 10, 100, 100);
    Ear* const Front = new Ear("F", 10, 10, 30, 30);
    Ear* const Behind = new Ear("B", 20, 20, 30, 30);

    EventRoutingTest()
    {
        Root->AddChild(Panel);
        Panel->AddChild(Front);
        Panel->AddChild(Behind);
        heard.clear();
    }

    static std::string Press(int x, int y, ButtonEventType type = ButtonEventType::LeftPress)
    {
        GUIDoMouseButtonEvent(x, y, type, MouseCtrl);
        return Heard();
    }
    static std::string Move(int x, int y)
    {
        GUIDoMouseMove(x, y, 0);
        return Heard();
    }
};

TEST_F(EventRoutingTest, OnlyTheFrontMostHears)
{
    EXPECT_EQ(Press(35, 35), "P0(25,25)8 F0(15,15)8");
    EXPECT_EQ(Press(55, 55), "P0(45,45)8 B0(25,25)8");
    EXPECT_EQ(Press(60, 60), "P0(50,50)8") << "the right edge is outside";
    EXPECT_EQ(Press(5, 5), "");
    Behind->BringToFront();
    EXPECT_EQ(Press(35, 35), "P0(25,25)8 B0(5,5)8");
    Behind->Disable();
    EXPECT_EQ(Press(35, 35), "P0(25,25)8 F0(15,15)8");
}

TEST_F(EventRoutingTest, TheMouseOwnerHearsEverythingUnlessSomethingIsModal)
{
    MouseOwner = Behind;
    EXPECT_EQ(Press(5, 5), "B0(-25,-25)8");
    EXPECT_EQ(Move(150, 5), "B moves(120,-25)");

    auto* const dialog = new Ear("D", 120, 20, 60, 60);
    auto* const button = new Ear("O", 10, 10, 20, 20);
    Root->AddChild(dialog);
    dialog->AddChild(button);
    Modal = dialog;
    EXPECT_EQ(Press(35, 35), "") << "outside the dialog";
    EXPECT_EQ(Press(125, 25), "") << "not the dialog itself";
    EXPECT_EQ(Press(135, 35), "O0(5,5)8");
    EXPECT_EQ(Press(135, 35, ButtonEventType::LeftRelease), "B1(105,5)8 O1(5,5)8");
    MouseOwner = nullptr;
    dialog->Disable();
    EXPECT_EQ(Press(35, 35), "P0(25,25)8 F0(15,15)8") << "a hidden dialog holds nobody up";
}

TEST_F(EventRoutingTest, TheClickThatClosesABoxReachesNothingBelow)
{
    Panel->Width = ScreenWidth;
    Panel->Height = ScreenHeight;
    const GUIRef<GUISimpleDialogBox> box = new GUISimpleDialogBox(Root, {.Okay = DialogOnlyCloses});
    GUIButton* const okay = box->ButtonFor(DialogOnlyCloses);
    box->X += 50 - okay->AbsoluteX();
    box->Y += 50 - okay->AbsoluteY();
    ClickOn(okay);
    EXPECT_FALSE(box);
    EXPECT_EQ(Heard(), "");

    // Nor does the release of a press that has closed one.
    Modal = Front;
    Press(5, 5);
    Modal = nullptr;
    EXPECT_EQ(Press(35, 35, ButtonEventType::LeftRelease), "");
}

TEST_F(EventRoutingTest, TheDoubleClickThatClosesAWindowReachesNothingBelow)
{
    struct Window : GUIFramedWindow {
        explicit Window(bool only_hides)
            : GUIFramedWindow(15, 15, 90, 80, "", TitleBar::Both), only_hides_(only_hides)
        {
        }
        bool HandleMessage(const GUIMessage& message) override
        {
            if (message.Code == MessageCloseWindow)
                only_hides_ ? Disable() : Destroy(this);
            return true;
        }
        const bool only_hides_;
    };
    for (const bool only_hides : {true, false}) {
        auto* const window = new Window(only_hides);
        Root->AddChildToHead(window);
        window->LayoutChildren();
        const GUIObject* const gadget = window->DragBar->CloseGadget;
        const int x = gadget->AbsoluteX() + 2, y = gadget->AbsoluteY() + 2;
        const GUIRef<GUIObject> shown = window;
        Press(x, y);
        Press(x, y, ButtonEventType::LeftRelease);
        EXPECT_TRUE(!shown || shown->IsHidden());
        EXPECT_EQ(Press(x, y, ButtonEventType::LeftDoubleClick), "");
        EXPECT_EQ(Press(x, y, ButtonEventType::LeftRelease), "");
    }
}

TEST_F(EventRoutingTest, LosingTheFocusEndsADragButClicksNothing)
{
    SetupGUIObjEventHandler();
    const auto LoseFocus = [] {
        platform::PostEvent(platform::Activated{false});
        GUIDoEvents(true);
    };
    const GUIRef<GUISimpleDialogBox> box = new GUISimpleDialogBox(Root, {.Okay = DialogOnlyCloses});
    for (GUIObject* held :
         {(GUIObject*)box->DragBar, (GUIObject*)box->ButtonFor(DialogOnlyCloses)}) {
        Press(held->AbsoluteX() + held->Width / 2, held->AbsoluteY() + held->Height / 2);
        ASSERT_EQ(MouseOwner, held);
        LoseFocus();
        EXPECT_FALSE(MouseOwner);
        ASSERT_TRUE(box);
    }
    const GUIRef<GUIMenuObject> menu = new GUIMenuObject(box, 0, 0);
    LoseFocus();
    EXPECT_TRUE(menu);
}

TEST_F(EventRoutingTest, ABalloonFollowsItsText)
{
    Front->HelpString = "one";
    Move(35, 35);
    for (int ticks = 0; ticks < Front->GetHelpDelay(); ++ticks)
        GUIMouseHasBeenIdleForAWhile();
    GUIRedrawWindows();
    const std::string first = Page();
    Front->HelpString = "a longer one";
    GUIMouseHasBeenIdleForAWhile();
    GUIRedrawWindows();
    EXPECT_NE(Page(), first);
    Front->HelpString = "";
    GUIMouseHasBeenIdleForAWhile();
    EXPECT_FALSE(BalloonHelpObject);
}

TEST_F(EventRoutingTest, ALongBalloonHasBothEdgesOnTheScreen)
{
    for (int words = 0; words < 60; ++words)
        Front->HelpString += "word ";
    Move(35, 35);
    for (int ticks = 0; ticks < Front->GetHelpDelay(); ++ticks)
        GUIMouseHasBeenIdleForAWhile();
    GUIRedrawWindows();
    EXPECT_THAT(Page(), testing::HasSubstr("WWW"));
    EXPECT_THAT(Page(), testing::Not(testing::ContainsRegex("\nW|W\n")));
}

TEST_F(EventRoutingTest, ABalloonGoesWhenItsObjectIsCovered)
{
    Front->HelpString = "one";
    Move(35, 35);
    for (int ticks = 0; ticks < Front->GetHelpDelay(); ++ticks)
        GUIMouseHasBeenIdleForAWhile();
    ASSERT_TRUE(BalloonHelpObject);
    GUIObjList[0]->AddChildToHead(new GUIObject(30, 30, 10, 10));
    GUIMouseHasBeenIdleForAWhile();
    EXPECT_FALSE(BalloonHelpObject);
}

TEST_F(EventRoutingTest, DrawingMayAddSiblings)
{
    struct Breeder : GUIObject {
        using GUIObject::GUIObject;
        void Draw(int, int) override
        {
            for (int i = 0; i < 20; ++i)
                Parent->AddChild(new GUIObject(0, 0, 1, 1));
        }
    };
    Panel->AddChild(new Breeder(0, 0, 5, 5));
    Panel->DrawChildren(0, 0);
    EXPECT_EQ(Panel->Children().size(), 23u);
}

TEST_F(EventRoutingTest, ThePointerEntersAndLeaves)
{
    EXPECT_EQ(Move(35, 35), "F over(15,15)");
    EXPECT_EQ(Move(36, 35), "");
    EXPECT_EQ(Move(55, 55), "F left B over(25,25)");
    Behind->Flags |= FlagMouseMoves;
    EXPECT_EQ(Move(56, 55), "B moves(26,25)");
    EXPECT_EQ(Move(5, 5), "B left");
    Behind->Flags |= FlagMouseTransparent;
    EXPECT_EQ(Move(55, 55), "P over(45,45)");
}

TEST_F(EventRoutingTest, KeysFindTheFocusTheModalObjectOrWhoeverWantsThem)
{
    const auto Key = [](unsigned key) {
        GUIHandleKey(key, 0);
        return Heard();
    };
    constexpr unsigned f1 = GUIKey + 0x3B, alt_x = GUIKey + GUIKeyAlt + 0x2D;
    EXPECT_EQ(Key('a'), "P key 61,0 F key 61,0 B key 61,0");
    Front->WantsKeys = true;
    EXPECT_EQ(Key('a'), "P key 61,0 F key 61,0");

    KeyOwner = Behind;
    EXPECT_EQ(Key('a'), "B key 61,0");
    EXPECT_EQ(Key(f1), "P key 103B,0 F key 103B,0") << "passes the focus by";
    EXPECT_EQ(Key(alt_x), "P key 112D,0 F key 112D,0");
    EXPECT_EQ(Key('\t'), "");
    EXPECT_EQ(KeyOwner, Behind);
    Behind->NextTabObject = Front;
    EXPECT_EQ(Key('\t'), "");
    EXPECT_EQ(KeyOwner, Front);
    Modal = Behind;
    EXPECT_EQ(Key('a'), "F key 61,0") << "he goes on with his line";
    EXPECT_EQ(Key(GUIKeyEscape), "B key 1001,0") << "and loses nothing of it";
    KeyOwner = nullptr;
    EXPECT_EQ(Key('a'), "B key 61,0");

    Modal = nullptr;
    KeyOwner = Front;
    Press(5, 5);
    EXPECT_EQ(KeyOwner, nullptr) << "a press takes the focus away";
}

TEST_F(EventRoutingTest, KeysOfTheKeyboard)
{
    using namespace platform;
    SetupGUIObjEventHandler();
    Panel->WantsKeys = true;
    const std::pair<Event, const char*> cases[] = {
        {KeyPressed{0x1E, 0}, ""}, // a letter comes as text
        {TextTyped{'a'}, "P key 61,0"},
        {TextTyped{'\r'}, "P key A,0"},
        {KeyPressed{0x1C, 0}, ""},
        {KeyPressed{0x1C, CtrlHeld}, "P key 121C,1200"},
        {KeyPressed{0x0F, CtrlHeld}, "P key 120F,1200"},
        {KeyPressed{0xC8, ShiftHeld}, "P key 14C8,1400"},
        {KeyPressed{0x52, 0}, "P key 1052,1000"},
        {KeyPressed{0x2D, AltHeld}, "P key 112D,1100"},
        {KeyPressed{0x44, ShiftHeld}, "P key 1144,1100"},
        {KeyPressed{0x0C, CtrlHeld}, ""},
    };
    for (const auto& [event, expected] : cases) {
        PostEvent(event);
        GUIDoEvents(true);
        EXPECT_EQ(Heard(), expected);
    }
}

} // namespace
