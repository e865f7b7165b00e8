#include "gui/buttons.h"
#include "gui/focus.h"
#include "gui/simple_dialog.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

#include <functional>

namespace {

struct FocusTest : ToolkitTest {
    FocusTest() : ToolkitTest(800, 600)
    {
        Root->AddChild(Chat);
        ClickOn(Chat);
    }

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

TEST_F(FocusTest, WhatOpensByItselfTakesTheKeyboardFromNoFieldOfHis)
{
    const auto clicks_elsewhere = [] { ClickAt(700, 20); };
    const struct {
        const char* name;
        std::function<void()> happens;
        bool is_his;
    } cases[] = {
        {"he has clicked into it", [&] { ClickOn(Chat); }, true},
        {"he has typed in it", [] { Type("h\b"); }, true},
        {"he has clicked elsewhere", clicks_elsewhere, false},
        {"it has got the keyboard by itself", [&] { OfferKeyboard(Chat); }, false},
    };
    for (const auto& [name, happens, is_his] : cases) {
        happens();
        const GUIObject* const owner = KeyOwner;
        const GUIRef<GUISimpleDialogBox> box = OpenBox();
        Type("x");
        EXPECT_EQ(Chat->Text(), is_his ? "x" : "") << name;
        EXPECT_EQ(box->Input->Text(), is_his ? "" : "x") << name;

        ClickAt(box->X + box->Width / 2, box->Y + box->TopBorder + 20); // on its text
        Type("y");
        EXPECT_EQ(box->Input->Text(), is_his ? "y" : "xy") << name;
        ClickOn(box->ButtonFor(DialogOnlyCloses));
        EXPECT_EQ(KeyOwner, owner) << name << ": whoever had the keyboard gets it back";
        Chat->Clear();
    }
}

TEST_F(FocusTest, BesideABoxOnlyAChatTakesEnter)
{
    struct Reader : GUIObject {
        using GUIObject::GUIObject;
        bool HandleMessage(const GUIMessage& message) override
        {
            entered += message.Code == MessageEnter;
            return true;
        }
        int entered = 0;
    };
    auto* const reader = new Reader(0, 50, 100, 20);
    Root->AddChild(reader);
    auto* const line = new GUIStringGadget(0, 0, 100, 20);
    reader->AddChild(line);
    ClickOn(line);
    OpenBox();
    for (const bool is_chat : {false, true}) {
        line->IsChatLine = is_chat;
        Type("hi\n");
        EXPECT_EQ(reader->entered, int(is_chat));
    }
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
