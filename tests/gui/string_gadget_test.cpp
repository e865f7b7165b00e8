#include "gui/default_fonts.h"
#include "gui/string_gadget.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"
#include "platform/os_desktop.h"

#include <map>
#include <random>

namespace {

const std::map<std::string, unsigned> keys = {
    {"Backspace", '\b'},
    {"Enter", '\n'},
    {"Ctrl+A", 1},
    {"Ctrl+C", 3},
    {"Ctrl+Q", 17},
    {"Ctrl+V", 22},
    {"Ctrl+X", 24},
    {"Escape", GUIKeyEscape},
    {"Home", GUIKeyHome},
    {"End", GUIKeyEnd},
    {"Left", GUIKeyLeft},
    {"Right", GUIKeyRight},
    {"Up", GUIKeyUp},
    {"Down", GUIKeyDown},
    {"Delete", GUIKeyDelete},
    {"Shift+Home", GUIKeyHome + GUIKeyShift},
    {"Shift+End", GUIKeyEnd + GUIKeyShift},
    {"Shift+Left", GUIKeyLeft + GUIKeyShift},
    {"Shift+Insert", GUIKeyInsert + GUIKeyShift},
    {"Ctrl+Insert", GUIKeyInsert + GUIKeyCtrl},
    {"Ctrl+Delete", GUIKeyDelete + GUIKeyCtrl},
};

// Types a text, in which "[Left]" is a key.
void Type(const std::string& script)
{
    for (size_t i = 0; i < script.size(); ++i) {
        unsigned key = uint8_t(script[i]);
        if (key == '[') {
            const size_t end = script.find(']', i);
            key = keys.at(script.substr(i + 1, end - i - 1));
            i = end;
        }
        GUIHandleKey(key, key & (GUIKey | GUIKeyShift | GUIKeyCtrl));
    }
}

struct StringGadgetTest : ToolkitTest {
    // Does with an entered text what the test says.
    struct Dialog : GUIObject {
        using GUIObject::GUIObject;
        std::function<void(GUIStringGadget&)> Enter = [](GUIStringGadget& field) { field.Clear(); };
        bool HandleMessage(const GUIMessage& message) override
        {
            if (message.Code != MessageEnter)
                return false;
            Enter(*static_cast<GUIStringGadget*>(message.P3));
            return true;
        }
    };

    Dialog* const Parent = new Dialog(0, 0, ScreenWidth, ScreenHeight);
    GUIStringGadget* const Field = NewField(10);

    StringGadgetTest()
    {
        Root->AddChild(Parent);
        KeyOwner = Field;
        platform::SetClipboard("");
    }

    GUIStringGadget* NewField(int y)
    {
        auto* const field = new GUIStringGadget(10, y, 100, 22);
        Parent->AddChild(field);
        return field;
    }

    void Mouse(ButtonEventType type, int x)
    {
        GUIDoMouseButtonEvent(Field->X + x, Field->Y + 10, type, 0);
    }
    void Click(int x)
    {
        Mouse(ButtonEventType::LeftPress, x);
        Mouse(ButtonEventType::LeftRelease, x);
    }
    void Drag(int from, int to)
    {
        Mouse(ButtonEventType::LeftPress, from);
        GUIDoMouseMove(Field->X + to, 0, 0);
        Mouse(ButtonEventType::LeftRelease, to);
    }
    static Bytes Screen()
    {
        Need_Redraw = true;
        GUIRedrawWindows();
        return CurGfxDevice->ScreenCapture()->RGBData;
    }
};

TEST_F(StringGadgetTest, WhatIsTyped)
{
    const std::pair<const char*, const char*> cases[] = {
        // An @ and a picture are stored as several characters, but are one for the player.
        {"a@b[Left][Left]x", "ax@@b"},
        {"a@@[Backspace]", "a@@"},
        {"a@b[Home][Right][Delete]", "ab"},
        {"a[Ctrl+Q]bc", "a{B}c"},
        {"a[Ctrl+Q]b[Left]x", "ax{B}"},
        {"a[Ctrl+Q]b[Backspace]", "a"},
        {"[Ctrl+Q]b[Home][Delete]", ""},
        {"[Ctrl+Q]#[Ctrl+Q][Ctrl+Q]b[Ctrl+Q][Backspace]i", "bi"},
        {"{a}", "a"},
        {"[Left][Backspace]a[Right][Delete]b", "ab"},
        // Selections
        {"abc[Shift+Left][Shift+Left]x", "ax"},
        {"abc[Shift+Left][Left]x", "axbc"},
        {"abc[Home][Shift+End][Delete]", ""},
        {"abc[Shift+Home][Ctrl+A]", "abc"},
        {"abc[Shift+Home][Escape]d", "d"},
        {"a@[Ctrl+Q]b[Shift+Home][Ctrl+C][End]-[Ctrl+V]", "a@@{B}-a@@{B}"},
        {"abc[Shift+Left][Ctrl+X][Home][Ctrl+V][Shift+Insert]", "ccab"},
        {"abc[Ctrl+Insert][Shift+Left][Ctrl+Delete][Ctrl+V]", "abc"},
    };
    for (const auto& [script, text] : cases) {
        Field->Clear();
        Type(script);
        EXPECT_EQ(Field->Text(), text) << script;
    }
}

TEST_F(StringGadgetTest, TheClipboardHoldsPlainText)
{
    Field->Set("a@@b@Rc{B}@");
    Type("[Ctrl+C]");
    EXPECT_EQ(platform::GetClipboard(), "a@bc{B}");

    platform::SetClipboard("x{B}y\n@{#}\t{");
    Type("[Escape][Ctrl+V]");
    EXPECT_EQ(Field->Text(), "x{B}y@@#");
}

TEST_F(StringGadgetTest, TextsStayShorterThanTheLimit)
{
    Field->SizeLimit = 12;
    Type("0123456789abc");
    EXPECT_EQ(Field->Text(), "0123456789a");
    Type("[Shift+Left]b");
    EXPECT_EQ(Field->Text(), "0123456789b");
    Type("[Backspace]@[Backspace][Ctrl+Q]b[Ctrl+Q]b");
    EXPECT_EQ(Field->Text(), "012345678");
    Type("[Backspace][Ctrl+Q]b");
    EXPECT_EQ(Field->Text(), "01234567{B}");

    platform::SetClipboard("0123456@89abc");
    Type("[Escape][Ctrl+V]");
    EXPECT_EQ(Field->Text(), "0123456@@89");

    Field->SizeLimit = 5000;
    platform::SetClipboard(std::string(3000, 'x'));
    Type("[Ctrl+V]x");
    EXPECT_EQ(Field->Text().size(), 1023u);
    Field->Set(std::string(3000, 'x'));
    EXPECT_EQ(Field->Text().size(), 1023u);

    Field->DigitsOnly = true;
    Type("[Escape]1a2.3[Ctrl+Q]4");
    EXPECT_EQ(Field->Text(), "1234");
}

TEST_F(StringGadgetTest, APasswordCannotBeReadBack)
{
    Field->IsPassword = true;
    Type("secret[Ctrl+C][Shift+Home][Ctrl+Insert][Ctrl+X]");
    EXPECT_EQ(Field->Text(), "");
    EXPECT_EQ(platform::GetClipboard(), "");
    Type("secret[Enter][Up]");
    EXPECT_EQ(Field->Text(), "");

    // Wide and narrow letters look the same and stand in the same place.
    Type("wwwwww");
    Click(30);
    const Bytes wide = Screen();
    Field->Set("iiiiii");
    Click(30);
    EXPECT_TRUE(Screen() == wide);
}

TEST_F(StringGadgetTest, EnteredLinesComeBack)
{
    Type("one[Enter]two[Enter]three[Enter]two[Enter][Enter]");
    const std::pair<const char*, const char*> steps[] = {
        {"[Up]", "two"}, {"[Up]", "three"}, {"[Up]", "one"}, {"[Up]", "one"},   {"[Down]", "three"},
        {"[Up]", "one"}, {"x", "onex"},     {"[Down]", ""},  {"[Down]", "two"}, {"[Down]", "two"},
    };
    for (const auto& [key, text] : steps) {
        Type(key);
        EXPECT_EQ(Field->Text(), text) << key;
    }
}

TEST_F(StringGadgetTest, EnterPassesTheKeyboardOn)
{
    GUIStringGadget* const next = NewField(40);
    next->Set("ab");
    Field->NextTabObject = next;
    Type("x[Enter]c");
    EXPECT_EQ(next->Text(), "abc");

    // The parent may open a window that takes it.
    GUIStringGadget* const opened = NewField(80);
    opened->NextTabObject = next;
    Parent->Enter = [&](GUIStringGadget&) { KeyOwner = opened; };
    KeyOwner = Field;
    Type("[Enter]d");
    EXPECT_EQ(opened->Text(), "d");

    // Or close the whole dialog.
    Parent->Enter = [&](GUIStringGadget&) { Destroy(Parent); };
    Type("[Enter]x");
    EXPECT_EQ(KeyOwner, nullptr);
}

TEST_F(StringGadgetTest, TheMouseMovesTheCaretAndSelects)
{
    const int letter = MedFont->TextWidth("o"), middle = 6 + letter / 2;
    Type("oo@oo");
    Click(middle);
    Type("1");
    EXPECT_EQ(Field->Text(), "o1o@@oo");
    Drag(1, 1000);
    Type("oo@oo");
    EXPECT_EQ(Field->Text(), "oo@@oo");
    Drag(middle + letter, -1000);
    Type("x");
    EXPECT_EQ(Field->Text(), "x@@oo");
    Mouse(ButtonEventType::LeftDoubleClick, middle);
    Type("y");
    EXPECT_EQ(Field->Text(), "y");

    Field->Flags |= FlagNotMovable;
    Drag(1, 1000);
    Type("z");
    EXPECT_EQ(Field->Text(), "zy");
    Field->Flags |= FlagDisplayOnly;
    Click(1);
    EXPECT_EQ(KeyOwner, nullptr);
}

// A click into a text that has scrolled leaves it where it is: a hand that shakes selects nothing.
TEST_F(StringGadgetTest, TheTextScrollsOnlyAsFarAsTheCaretNeeds)
{
    const int letter = MedFont->TextWidth("o");
    Type(std::string(50, 'o'));
    Screen();
    Mouse(ButtonEventType::LeftPress, 50);
    const Bytes pressed = Screen();
    GUIDoMouseMove(Field->X + 51, 0, 0);
    EXPECT_TRUE(Screen() == pressed);
    Mouse(ButtonEventType::LeftRelease, 51);
    Type("x");
    const size_t hidden = 50 - 93 / letter;
    EXPECT_EQ(Field->Text().find('x'), hidden + (50 - 6) / letter + 1);

    // What is deleted at the end makes room for what was hidden.
    Type("[End]" + std::string(30, '\b'));
    const Bytes deleted = Screen();
    const std::string left = Field->Text();
    Field->Clear();
    Screen();
    Field->Set(left);
    EXPECT_TRUE(Screen() == deleted);
}

TEST_F(StringGadgetTest, AnyTextCanBeEdited)
{
    std::mt19937 random(1);
    constexpr std::string_view frequent("@{}\1\1\0ab", 8);
    for (int i = 0; i < 100; ++i) {
        std::string text(random() % 10, ' ');
        for (char& byte : text)
            byte = frequent[random() % frequent.size()];
        Field->Set(text);
        for (int step = 0; step < 10; ++step) {
            auto key = keys.begin();
            std::advance(key, random() % keys.size());
            Type("[" + key->first + "]");
            Drag(int(random() % 120), int(random() % 120));
            Screen();
        }
    }
}

} // namespace
