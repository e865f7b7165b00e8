#include "gfx/font2.h"
#include "gui/default_fonts.h"
#include "gui/default_textures.h"
#include "gui/text_box.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

// A box in the corner of the screen, so high that some lines fit exactly.
struct TextBoxTest : ToolkitTest {
    GUITextBox* const Box = new GUITextBox(0, 0, 150, 0, {200, 200, 200});
    const int LineHeight = DefaultGUIObjFont->LineHeight;

    TextBoxTest()
    {
        SetHeight(5);
        Root->AddChild(Box);
    }

    void SetHeight(int lines)
    {
        Box->Height = lines * LineHeight;
        Box->LayoutChildren();
    }

    void AddNumbers(int count)
    {
        for (int i = 0; i < count; ++i)
            Box->AddLineAtBottom(std::to_string(i), i);
    }

    std::vector<std::string> Texts() const
    {
        std::vector<std::string> texts;
        for (const TextLine* line : Box->Lines())
            texts.push_back(line->Text);
        return texts;
    }

    std::vector<int> Selected() const
    {
        std::vector<int> selected;
        for (int i = 0; i < int(Box->Lines().size()); ++i)
            if (Box->Lines()[i]->Selected)
                selected.push_back(i);
        return selected;
    }

    int Top() const { return Box->FirstDisplayedVerticalElement(); }

    void Press(int row, unsigned modifiers = 0)
    {
        GUIDoMouseButtonEvent(5, row * LineHeight, ButtonEventType::LeftPress, modifiers);
    }
    void Release() { GUIDoMouseButtonEvent(5, 5, ButtonEventType::LeftRelease, 0); }
    void Click(int row, unsigned modifiers = 0)
    {
        Press(row, modifiers);
        Release();
    }
    void Drag(int row, unsigned modifiers) { GUIDoMouseMove(5, row * LineHeight, modifiers); }
};

TEST_F(TextBoxTest, BarsComeAndGoWithTheText)
{
    AddNumbers(5);
    EXPECT_TRUE(Box->Children().empty());
    TextLine* const sixth = Box->AddLineAtBottom("5");
    EXPECT_EQ(Box->RightBorder, DefaultDnArrowTexture->Width);
    Box->ScrollToBottom();
    EXPECT_EQ(Top(), 1);
    Box->DeleteLine(sixth);
    EXPECT_TRUE(Box->Children().empty());
    EXPECT_EQ(Top(), 0);

    // A wide line takes a row for its bar, and then there are too many lines.
    Box->Lines()[0]->Text = std::string(100, 'W');
    Box->RecalcHorizontalElements();
    Box->CheckNeedScrollBars();
    EXPECT_EQ(Box->Children().size(), 2);
    Send(Box, {.Code = MessageShowFromColumn, .P1 = 1'000'000});
    EXPECT_EQ(
        Box->FirstDisplayedHorizontalElement() + Box->NDisplayedHorizontalElements(),
        Box->TotalHorizontalElements());
    Box->ClearText();
    Box->CheckNeedScrollBars();
    EXPECT_TRUE(Box->Children().empty());
    EXPECT_EQ(Box->FirstDisplayedHorizontalElement(), 0);
}

// A wrapped text shows the same words in the same colours at any width, and keeps its line breaks
// and links.
TEST_F(TextBoxTest, TextsAreWrappedAnewAtEachWidth)
{
    Box->WordWrap = true;
    Box->LayoutChildren();
    const std::string text = "one @Rtwo three\nfour @[see all the rules@] \xFF \xFF five @Bsix";
    Box->AddLineAtBottom("before", 1);
    TextLine* const first = Box->AddLineAtBottom(text, 2);
    first->OwnedBlock = std::make_shared<int>(7);
    Box->AddLineAtBottom("after", 3);
    for (const int width : {150, 60, 400, 20, 150}) {
        Box->Width = width;
        Box->LayoutChildren();
        std::string joined;
        char colour = 'K';
        int count = 0;
        for (const TextLine* line : Box->Lines()) {
            if (line->Data != 2)
                continue;
            EXPECT_EQ(line->Continuation, count > 0);
            EXPECT_EQ(line->StartColour, colour) << line->Text;
            for (const char* code : {"@R", "@B"})
                if (line->Text.find(code) != std::string::npos)
                    colour = code[1];
            if (line->Text.find("@[") != std::string::npos) {
                EXPECT_NE(line->Text.find("see all the rules@]"), std::string::npos);
            }
            joined += (count++ ? "|" : "") + line->Text;
        }
        EXPECT_EQ(Box->Lines()[1], first);
        EXPECT_TRUE(first->OwnedBlock);
        EXPECT_GE(count, 2);
        EXPECT_EQ(joined[text.find('\n')], '|');
        std::ranges::replace(joined, '|', ' ');
        std::string expected = text;
        std::ranges::replace(expected, '\n', ' ');
        EXPECT_EQ(joined, expected) << width;
    }
    Box->DeleteLine(Box->Lines()[2]);
    EXPECT_THAT(Texts(), ElementsAre("before", "after"));
}

TEST_F(TextBoxTest, AnyTextFits)
{
    std::vector<std::string> texts = {"", "@", "@[", "{", "{2", "\1\1", "\1\1 ", "a\n\nb\n"};
    for (const char* part : {"a", " ", "word ", "@[", "@[a b@] ", "{2}", "\n"}) {
        std::string& text = texts.emplace_back();
        while (text.size() < 100'000)
            text += part;
    }
    for (const bool wrap : {false, true}) {
        Box->WordWrap = wrap;
        for (const std::string& text : texts) {
            Box->AddLineAtBottom(text);
            Box->ScrollToBottom();
            GUIRedrawWindows();
            for (int row = 0; row < 5; ++row)
                GUIDoMouseButtonEvent(100, row * LineHeight, ButtonEventType::LeftDoubleClick, 0);
            Box->HandleKey('a', 0);
            Box->DeleteLine(Box->Lines()[0]);
            EXPECT_TRUE(Box->Lines().empty());
        }
    }
}

TEST_F(TextBoxTest, AReaderFurtherUpIsNotDisturbed)
{
    const auto Chat = [&](const std::string& text) {
        const bool follow = Box->IsScrolledToBottom();
        Box->AddLineAtBottom(text);
        if (follow)
            Box->ScrollToBottom();
    };
    for (int i = 0; i < 100; ++i)
        Chat("text");
    EXPECT_EQ(Top(), 95);
    // A line arrives while the mouse is held.
    Press(2);
    Drag(3, 0);
    Chat("text");
    EXPECT_EQ(Top(), 95);
    Release();
    Chat("text");
    EXPECT_EQ(Top(), 97);

    Send(Box, {.Code = MessageLineUp});
    Chat("text");
    EXPECT_EQ(Top(), 96);
    Send(Box, {.Code = MessageShowFromRow, .P1 = 0});
    EXPECT_EQ(Top(), 91) << "a page at a time";
    Send(Box, {.Code = MessageScrollUp});
    Send(Box, {.Code = MessageShowFromRow, .P1 = 0});
    EXPECT_EQ(Top(), 0) << "or where the player drags it";

    TextLine* const seen = Box->Lines()[50];
    Box->SetTopLine(seen);
    Box->DeleteLine(Box->Lines()[0]);
    EXPECT_EQ(Box->TopLine(), seen);
    Box->SingleSelection(Box->Lines()[0]);
    Box->AddLineAfterHighlightedLine("text");
    EXPECT_EQ(Box->TopLine(), seen);
}

TEST_F(TextBoxTest, TheMouseSelectsLines)
{
    AddNumbers(20);
    Click(1);
    EXPECT_THAT(Selected(), ElementsAre(1));
    Click(3, MouseShift);
    EXPECT_THAT(Selected(), ElementsAre(1, 2, 3));
    Press(2);
    Drag(4, MouseShift);
    EXPECT_THAT(Selected(), ElementsAre(2, 3, 4));
    Drag(3, MouseShift);
    EXPECT_THAT(Selected(), ElementsAre(2, 3));
    Drag(0, MouseShift);
    EXPECT_THAT(Selected(), ElementsAre(0, 1, 2));
    Release();

    Box->Flags |= FlagKeepSelection;
    Click(4);
    EXPECT_THAT(Selected(), ElementsAre(0, 1, 2));
    Box->Flags &= ~FlagKeepSelection;

    // A line that is cut off at the bottom.
    Box->Height += LineHeight / 2;
    Click(5);
    EXPECT_THAT(Selected(), ElementsAre(5));
    EXPECT_EQ(Top(), 1);

    Box->ClearText();
    Box->AddLineAtBottom("0");
    Click(0);
    Click(1);
    EXPECT_THAT(Selected(), ElementsAre());
}

TEST_F(TextBoxTest, KeysSelectLines)
{
    AddNumbers(30);
    SetHeight(10);
    KeyOwner = Box;
    Box->SingleSelection(Box->Lines()[3]);
    constexpr unsigned shift = GUIKeyShift;
    const struct {
        unsigned key, modifiers;
        std::vector<int> selected;
        int top;
    } steps[] = {
        {GUIKeyDown, 0, {4}, 0},
        {GUIKeyDown + shift, shift, {4, 5}, 0},
        {GUIKeyDown + shift, shift, {4, 5, 6}, 0},
        {GUIKeyUp + shift, shift, {4, 5}, 0},
        {GUIKeyDown, 0, {6}, 0},
        {GUIKeyPageDown, 0, {18}, 9},
        {GUIKeyDown, 0, {19}, 10},
        {GUIKeyPageDown, 0, {28}, 19},
        {GUIKeyPageDown, 0, {29}, 20},
        {GUIKeyDown, 0, {29}, 20},
        {GUIKeyPageUp, 0, {11}, 11},
        {GUIKeyUp, 0, {10}, 10},
        {GUIKeyPageUp, 0, {1}, 1},
        {GUIKeyPageUp, 0, {0}, 0},
        {GUIKeyUp, 0, {0}, 0},
    };
    int count = 0;
    for (const auto& [key, modifiers, selected, top] : steps) {
        GUIHandleKey(key, modifiers | GUIKey);
        EXPECT_EQ(Selected(), selected) << count;
        EXPECT_EQ(Top(), top) << count;
        ++count;
    }
}

TEST_F(TextBoxTest, LettersFindLines)
{
    for (const char* text : {"Bob", "Ann", "@Rbert", "@W@i", "", "{2}B"})
        Box->AddLineAtBottom(text);
    EXPECT_FALSE(Box->HandleKey('b', 0)) << "not with FlagDisplayOnly";
    Box->Flags &= ~FlagDisplayOnly;
    for (const int found : {0, 2, 0}) {
        EXPECT_TRUE(Box->HandleKey('b', 0));
        EXPECT_THAT(Selected(), ElementsAre(found));
    }
    Box->HandleKey('x', 0);
    EXPECT_THAT(Selected(), ElementsAre(0));
    Box->DeleteLine(Box->Lines()[0]);
    Box->HandleKey('B', 0);
    EXPECT_THAT(Selected(), ElementsAre(1));
    Box->HandleKey(GUIKeyUp, GUIKey); // goes on from there
    EXPECT_THAT(Selected(), ElementsAre(0));
}

TEST_F(TextBoxTest, SortsByTextAndShowsTheFirstLine)
{
    for (const char* text : {"@Rbeta", "Alpha", "gamma", "a", "b", "c", "A"})
        Box->AddLineAtBottom(text);
    Box->ScrollToBottom();
    Box->Sort();
    EXPECT_THAT(Texts(), ElementsAre("a", "A", "Alpha", "b", "@Rbeta", "c", "gamma"));
    EXPECT_EQ(Top(), 0);
}

} // namespace
