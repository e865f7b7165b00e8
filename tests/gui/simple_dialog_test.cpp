#include "base/text_format.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/framed_text_window.h"
#include "gui/simple_dialog.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

namespace {

std::string heard;

struct Asker : GUIObject {
    explicit Asker(const char* title) : GUIObject(0, 0, 10, 10) { Title = title; }

    bool HandleMessage(const GUIMessage& message) override
    {
        if (message.Code != MessageChildDestroyed)
            heard += SPrintF("%s %d %s", Title, message.Code, TypedText(message));
        return true;
    }
};

enum { Yes = 1, Okay, No, Cancel, Respond };

struct SimpleDialogTest : ToolkitTest {
    SimpleDialogTest() : ToolkitTest(800, 600)
    {
        Owner->Width = 800;
        Owner->Height = 600;
        Root->AddChild(Owner);
        Owner->AddChild(Target);
        heard.clear();
    }

    static void Type(std::string_view text)
    {
        for (const char character : text)
            GUIHandleKey(uint8_t(character), 0);
    }

    Asker* const Owner = new Asker("owner");
    Asker* const Target = new Asker("target");
};

TEST_F(SimpleDialogTest, AnswersAndCloses)
{
    constexpr int gadget = -100, nothing = 0;
    const struct {
        const char* name;
        SimpleDialog dialog;
        const char* typed;
        int clicked;
        std::string answer;
        bool closes = true;
    } cases[] = {
        {"a button", {.Yes = Yes, .No = No}, "", Yes, "owner 1 "},
        {"a button that only closes", {.Yes = Yes, .No = DialogOnlyCloses}, "", -1, ""},
        {"the gadget, as No", {.Yes = Yes, .No = No, .Cancel = Cancel}, "", gadget, "owner 3 "},
        {"the gadget, as the only button", {.Okay = Okay}, "", gadget, "owner 2 "},
        {"the gadget without such a button", {.Yes = Yes, .HelpPage = ""}, "", gadget, "", false},
        {"a typed text", {.Okay = Okay, .Prompt = "Name:"}, "Ann", Okay, "owner 2 Ann"},
        {"Enter", {.Yes = Yes, .Okay = Okay, .Prompt = "Name:"}, "Ann\n", nothing, "owner 1 Ann"},
        {"Enter with a meaning of its own",
         {.Yes = Yes, .No = No, .Prompt = "Excuse:", .Enter = No},
         "Ill\n",
         nothing,
         "owner 3 Ill"},
        {"Enter without a text", {.Okay = Okay, .Prompt = "Name:"}, "\n", nothing, "", false},
        {"Enter without a field", {.Okay = Okay}, "\n", nothing, "", false},
        {"one that stays", {.Okay = Okay, .KeepOpen = 1}, "", Okay, "owner 2 ", false},
    };
    for (const auto& [name, dialog, typed, clicked, answer, closes] : cases) {
        const GUIRef<GUISimpleDialogBox> box = new GUISimpleDialogBox(Owner, dialog);
        Type(typed);
        if (clicked)
            ClickOn(clicked == gadget ? box->DragBar->CloseGadget : box->ButtonFor(clicked));
        EXPECT_EQ(heard, answer) << name;
        EXPECT_EQ(!box, closes) << name;
        EXPECT_EQ(!Modal, closes) << name;
        Destroy(box);
        heard.clear();
    }
}

TEST_F(SimpleDialogTest, OnlyALivingTargetHearsTheAnswer)
{
    const auto ask = [&] {
        return new GUISimpleDialogBox(Owner, {.Okay = Okay, .Target = Target});
    };
    ClickOn(ask()->ButtonFor(Okay));
    EXPECT_EQ(heard, "target 2 ");
    heard.clear();

    const GUIRef<GUISimpleDialogBox> box = ask();
    Destroy(Target);
    ClickOn(box->ButtonFor(Okay));
    EXPECT_FALSE(box);
    EXPECT_EQ(heard, "");
}

TEST_F(SimpleDialogTest, IsAnsweredBeforeAnythingElse)
{
    auto* const other = new GUIButton(0, 0, 50, "", 7);
    Owner->AddChildToHead(other);
    auto* const first = new GUISimpleDialogBox(Owner, {.Okay = Okay});
    ClickOn(other);
    EXPECT_EQ(heard, "");
    ClickOn(first->ButtonFor(Okay));
    ClickOn(other);
    EXPECT_EQ(heard, "owner 2 owner 7 ");

    // One that can wait doesn't take the keyboard from somebody who types.
    auto* const field = new GUIStringGadget(0, 50, 50, 20);
    Owner->AddChildToHead(field);
    ClickOn(field);
    new GUISimpleDialogBox(Owner, {.Okay = Okay, .Prompt = "Excuse:", .IsModal = false});
    Type("a");
    EXPECT_EQ(field->Text(), "a");
    ClickOn(other);
    EXPECT_EQ(heard, "owner 2 owner 7 owner 7 ");
}

TEST_F(SimpleDialogTest, IsAsLargeAsItsButtonsAndTextNeed)
{
    const struct {
        const char* name;
        SimpleDialog dialog;
        int width, height;
    } cases[] = {
        {"one button", {.Text = "Done.", .Okay = 1}, 325, 195},
        {"six", {.Yes = 1, .Okay = 2, .No = 3, .Cancel = 4, .Ignore = 5, .HelpPage = ""}, 720, 432},
        {"a text for which the screen is too small",
         {.Text = std::string(1000, 'm'), .Okay = 1},
         795,
         477},
    };
    for (const auto& [name, dialog, width, height] : cases) {
        auto* const box = new GUISimpleDialogBox(Owner, dialog);
        EXPECT_EQ(box->Width, width) << name;
        EXPECT_EQ(box->Height, height) << name;
        Destroy(box);
    }

    std::string text;
    for (int i = 0; i < 150; ++i)
        text += "word ";
    auto* const box = new GUISimpleDialogBox(Owner, {.Text = text, .Okay = 1});
    box->Font->TextSizeAndWrap(text, box->Width - 12);
    EXPECT_LE(box->TopBorder + box->Font->TextSize(text).Height, box->ButtonFor(1)->Y);
}

TEST_F(SimpleDialogTest, ANoticeIsClosedWithoutAnAnswer)
{
    TextureMap* const picture = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
    for (const bool by_gadget : {true, false}) {
        const GUIRef<GUIFramedTextWindow> notice = new GUIFramedTextWindow(0, 0, "", picture);
        Owner->AddChildToHead(notice);
        EXPECT_EQ(notice->Width, notice->LeftBorder + picture->Width + notice->RightBorder);
        ClickOn(by_gadget ? notice->DragBar->CloseGadget : notice->Children().back());
        EXPECT_FALSE(notice);
        EXPECT_EQ(heard, "");
    }
}

TEST_F(SimpleDialogTest, GoWithTheirGame)
{
    for (const int game : {1, 2, 1})
        new GUISimpleDialogBox(Owner, {.Okay = 1, .GameID = game});
    for (GUISimpleDialogBox* box : DialogsOfGame(1))
        Destroy(box);
    EXPECT_TRUE(DialogsOfGame(1).empty());
    EXPECT_EQ(DialogsOfGame(2).size(), 1);
}

} // namespace
