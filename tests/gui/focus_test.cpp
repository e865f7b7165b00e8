#include "gui/animation.h"
#include "gui/buttons.h"
#include "gui/focus.h"
#include "gui/simple_dialog.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "gui/toolkit_fixture.h"

namespace {

using namespace std::chrono_literals;

struct FocusTest : ToolkitTest {
    FocusTest() : ToolkitTest(800, 600)
    {
        platform::StopClocks();
        Root->AddChild(Chat);
        ClickOn(Chat);
    }

    ~FocusTest() override { platform::FollowSystemClocks(); }

    static void Type(std::string_view text)
    {
        for (const char character : text)
            GUIHandleKey(uint8_t(character), 0);
    }

    // As when a packet asks for it.
    GUISimpleDialogBox* OpenBox() const
    {
        return new GUISimpleDialogBox(
            Root, {.Okay = DialogOnlyCloses, .LongText = "Hello", .Prompt = "Response:"});
    }

    GUIStringGadget* const Chat = new GUIStringGadget(0, 0, 100, 20);
};

TEST_F(FocusTest, WhatOpensByItselfLeavesTheKeyboardToWhoeverIsTyping)
{
    const struct {
        const char *name, *typed;
        platform::nanoseconds pause;
        bool is_typing;
    } cases[] = {
        {"half a line", "we sell", 1min, true},
        {"a line that has just been entered and taken", "h\b", 900ms, true},
        {"and one from before", "h\b", 1s, false},
        {"a text that is entered and stays", "Best.dec\n", 0s, false},
        {"nothing", "", 0s, false},
    };
    for (const auto& [name, typed, pause, is_typing] : cases) {
        ClickOn(Chat);
        Chat->Clear();
        platform::AdvanceClocks(1min);
        Type(typed);
        platform::AdvanceClocks(pause);
        const GUIRef<GUISimpleDialogBox> box = OpenBox();
        const std::string before = Chat->Text();
        Type("x");
        EXPECT_EQ(Chat->Text(), before + (is_typing ? "x" : "")) << name;
        EXPECT_EQ(box->Input->Text(), is_typing ? "" : "x") << name;

        ClickAt(box->X + box->Width / 2, box->Y + box->TopBorder + 20); // on its text
        Type("y");
        EXPECT_EQ(box->Input->Text(), is_typing ? "y" : "xy") << name;
        ClickOn(box->ButtonFor(DialogOnlyCloses));
        EXPECT_EQ(KeyOwner, Chat) << name << ": whoever had the keyboard gets it back";
    }
}

TEST_F(FocusTest, ABoxGetsTheKeyboardOnceTheLineIsFinished)
{
    const auto owner_after = [](platform::nanoseconds pause) {
        platform::AdvanceClocks(pause);
        GUITick();
        return KeyOwner.Get();
    };
    Type("we sell");
    const GUISimpleDialogBox* const box = OpenBox();
    EXPECT_EQ(owner_after(1min), Chat);
    Type("\n");
    Chat->Clear(); // it has been sent
    EXPECT_EQ(owner_after(900ms), Chat);
    EXPECT_EQ(owner_after(100ms), box->Input);
}

TEST_F(FocusTest, WhatThePlayerOpensGetsTheKeyboard)
{
    struct Opener : GUIObject {
        using GUIObject::GUIObject;
        bool HandleKey(unsigned key, unsigned) override
        {
            if (key == GUIKey + 0x3B)
                new GUISimpleDialogBox(this, {.Okay = DialogOnlyCloses, .Prompt = "Reason:"});
            return true;
        }
    };
    Root->AddChild(new Opener(0, 0, 800, 600));
    Type("we sell");
    GUIHandleKey(GUIKey + 0x3B, GUIKey);
    Type("x");
    EXPECT_EQ(Chat->Text(), "we sell");
}

TEST_F(FocusTest, OfSeveralModalWindowsTheNewestThatIsOpenComesFirst)
{
    auto* const button = new GUIButton(0, 50, 50, "", 7);
    Root->AddChildToHead(button);
    GUISimpleDialogBox *const first = OpenBox(), *const second = OpenBox(),
                              *const third = OpenBox();
    button->BringToFront(); // also of those that wait
    Destroy(second);
    EXPECT_EQ(Modal, third);
    ClickOn(third->ButtonFor(DialogOnlyCloses));
    EXPECT_EQ(Modal, first);
    EXPECT_EQ(KeyOwner, first->Input);
    EXPECT_EQ(Root->Children().front(), first);
    EndModal(first);
    EXPECT_FALSE(Modal);
}

TEST_F(FocusTest, LettersTypedIntoAListGoOnToItsLine)
{
    auto* const lines = new GUITextBox(0, 50, 100, 100, {});
    lines->NextTabObject = Chat;
    Root->AddChild(lines);
    lines->AddLineAtBottom("one");
    lines->AddLineAtBottom("two");
    ClickOn(lines);
    GUIHandleKey(GUIKeyDown, GUIKey);
    EXPECT_EQ(KeyOwner, lines);
    Type("hi");
    EXPECT_EQ(Chat->Text(), "hi");
    EXPECT_EQ(KeyOwner, Chat);
}

} // namespace
