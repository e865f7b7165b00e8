#include "gfx/font2.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "gui/default_fonts.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_messages.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using namespace std::string_literals;

TEST(TableFields, StandBetweenAmpersands)
{
    const std::string wide = "a\1\1&\0b\0&\0&\x26"s; // its last character is U+2626
    const struct {
        std::string text;
        std::vector<std::string> fields;
    } cases[] = {
        {"Ann&12&Waiting", {"Ann", "12", "Waiting", ""}},
        {"x&&z", {"x", "", "z", ""}},
        {"x", {"x", "", ""}},
        {"&", {"", "", ""}},
        {"", {"", ""}},
        {CellText("Ann & Bob&") + "&12", {"Ann & Bob&", "12"}},
        {wide, {"a\1\1", "\1\1b\0"s, "\1\1&\x26"}},
    };
    for (const auto& [text, fields] : cases)
        for (size_t i = 0; i < fields.size(); ++i)
            EXPECT_EQ(GetNthField(int(i), text), fields[i]) << text << " " << i;
}

struct ColumnarTextBoxTest : ToolkitTest {
    ColumnarTextBox* const Table = new ColumnarTextBox(0, 0, 200, 150);
    const int TitleHeight = DefaultGUIObjFont->LineHeight;

    ColumnarTextBoxTest() { Root->AddChild(Table); }

    std::vector<intptr_t> Order() const
    {
        std::vector<intptr_t> order;
        for (const TextLine* line : Table->Lines())
            order.push_back(line->Data);
        return order;
    }

    void AddLines(std::initializer_list<const char*> texts)
    {
        for (intptr_t data = 0; const char* text : texts)
            Table->AddLineAtBottom(text, data++);
    }

    void Press(int x, int y, ButtonEventType type = ButtonEventType::LeftPress)
    {
        GUIDoMouseButtonEvent(x, y, type, 0);
    }
    void Release(int x, int y) { GUIDoMouseButtonEvent(x, y, ButtonEventType::LeftRelease, 0); }
    void Click(int x, int y, ButtonEventType type = ButtonEventType::LeftPress)
    {
        Press(x, y, type);
        Release(x, y);
    }
    void Drag(int from, int to)
    {
        Press(from, 60);
        GUIDoMouseMove(from + (to - from) / 2, 60, 0);
        GUIDoMouseMove(to, 60, 0);
        Release(to, 60);
    }
};

TEST_F(ColumnarTextBoxTest, TitlesSort)
{
    const LineOrder by_length = [](const TextLine& a, const TextLine& b) {
        const int order =
            int(GetNthField(ColumnNum, a.Text).size()) - int(GetNthField(ColumnNum, b.Text).size());
        return ColumnSortDir ? order : -order;
    };
    Table->AddColumn("Name", 60);
    Table->AddColumn("Pile", 60);
    Table->AddColumn("Length", 60, by_length);
    AddLines({"@Rzebra&Pile 10&xx", "Ann&Pile 2&xxx", "bob&pile 2&x", "@W@Gann&Pile 2&x"});
    Table->SingleSelection(Table->Lines()[1]);
    constexpr auto once = ButtonEventType::LeftPress, again = ButtonEventType::LeftDoubleClick;
    const struct {
        int x;
        ButtonEventType press;
        std::vector<intptr_t> order;
    } clicks[] = {
        {30, once, {3, 1, 2, 0}},  // and the third column decides between both Anns
        {30, once, {0, 2, 1, 3}},  //
        {90, once, {3, 1, 2, 0}},  // by the pile, then by the name
        {90, again, {0, 2, 1, 3}}, //
        {150, once, {3, 2, 0, 1}}, // then by the pile, then by the name
        {190, once, {1, 0, 2, 3}}, // the last column reaches to the edge
        {60, once, {3, 1, 2, 0}},  // the line between two titles, which then would be dragged
    };
    for (const auto& [x, press, order] : clicks) {
        Click(x, 5, press);
        EXPECT_EQ(Order(), order) << x;
    }
    EXPECT_FALSE(Table->Lines()[1]->Selected);

    Table->Sortable = false;
    Click(90, 5);
    EXPECT_THAT(Order(), ElementsAre(3, 1, 2, 0));
    Table->Sortable = true;
    Click(30, TitleHeight);
    EXPECT_TRUE(Table->Lines()[0]->Selected);
    EXPECT_THAT(Order(), ElementsAre(3, 1, 2, 0));
    Table->HideColumnHeaders();
    Click(30, TitleHeight);
    EXPECT_TRUE(Table->Lines()[1]->Selected);

    // Not the first column decides between equals, but the one that was sorted by before.
    Table->ClearText();
    AddLines({"Ann&Pile 1&xx", "Bob&Pile 1&x", "Cid&Pile 1&xxx"});
    Table->ShowColumnHeaders();
    Click(150, 5);
    Click(90, 5);
    EXPECT_THAT(Order(), ElementsAre(1, 0, 2));
}

TEST_F(ColumnarTextBoxTest, LinesBetweenColumnsAreDragged)
{
    for (int i = 0; i < 3; ++i)
        Table->AddColumn("", 60);
    const auto Widths = [&] {
        return std::vector{Table->ColumnWidth(0), Table->ColumnWidth(1), Table->ColumnWidth(2)};
    };
    Drag(61, 91);
    EXPECT_THAT(Widths(), ElementsAre(90, 60, 60));
    Drag(151, 141);
    EXPECT_THAT(Widths(), ElementsAre(90, 50, 60));
    Drag(91, -50);
    EXPECT_THAT(Widths(), ElementsAre(25, 50, 60)) << "no narrower";
    Drag(26, 500);
    EXPECT_THAT(Widths(), ElementsAre(175, 50, 60)) << "no further than one can reach";
    Drag(1, 50);
    EXPECT_THAT(Widths(), ElementsAre(175, 50, 60)) << "there is none at the left edge";

    // Scrolled to the right.
    Table->AddLineAtBottom("&&" + std::string(50, 'W'));
    Send(Table, {.Code = MessageShowFromColumn, .P1 = 100});
    Drag(76, 86);
    EXPECT_THAT(Widths(), ElementsAre(185, 50, 60));
}

TEST_F(ColumnarTextBoxTest, AViewOutlivesItsLines)
{
    Table->AddColumn("Name", 150);
    Table->AddColumn("Game", 150);
    const auto Fill = [&](int first) {
        Table->ClearText();
        for (int i = 0; i < 50; ++i) {
            const int id = (i * 7 + first) % 50;
            Table->AddLineAtBottom(std::to_string(id) + "&" + std::to_string(id % 5))->Data3 =
                id + 100;
        }
    };
    Fill(0);
    Table->SortBy(1, 0);
    Table->SingleSelection(Table->Lines()[20]);
    Table->SetTopLine(Table->Lines()[15]);
    Send(Table, {.Code = MessageShowFromColumn, .P1 = 40});
    ColumnarSettings view;
    const auto View = [&] {
        return std::tuple(
            Table->Lines()[20]->Text, Table->Lines()[20]->Selected, Table->TopLine()->Text,
            Table->FirstDisplayedHorizontalElement());
    };
    const auto before = View();
    Table->SaveSettings(view, &TextLine::Data3);
    Fill(3);
    Table->RestoreSettings(view, &TextLine::Data3);
    EXPECT_EQ(View(), before);

    // In a table that has become another one.
    Table->ClearText();
    Table->SaveSettings(view, &TextLine::Data3);
    EXPECT_EQ(view.TopKey, 0);
    view.SortColumn = 7;
    Table->RestoreSettings(view, &TextLine::Data3);
    EXPECT_EQ(Table->SortColumn, -1);
}

TEST_F(ColumnarTextBoxTest, AnyTableIsShownAndSorted)
{
    std::string bytes;
    for (int i = 0; i < 1000; ++i)
        bytes += char(i * 37);
    const std::string texts[] = {
        "",
        "&",
        bytes,
        std::string(100'000, 'a'),
        std::string(100'000, '&'),
        "a&" + std::string(100'000, ' ') + "&@[",
        "\1\1&"};
    for (int columns = 0; columns <= 200; ++columns) {
        if (columns % 50 == 0) {
            for (const std::string& text : texts)
                Table->AddLineAtBottom(text);
            for (const int column : {-1, 0, columns / 2, columns - 1, columns})
                Table->SortBy(column, column % 2);
            for (const int place : {0, 500, 1'000'000}) {
                Send(Table, {.Code = MessageShowFromColumn, .P1 = place});
                GUIRedrawWindows();
                for (int x = 0; x < 200; x += 33)
                    Click(x, x / 2);
            }
            Table->ClearText();
        }
        Table->AddColumn(columns % 2 ? "Title" : "@", columns);
    }
}

TEST_F(ColumnarTextBoxTest, LinesHaveCheckBoxes)
{
    Table->AddColumn("Name", 60);
    Table->AddColumn("!Watch", 60);
    AddLines({"Ann&&x1", "Bob&&x0", "Cid"});
    GUIRedrawWindows();
    const auto Checked = [&] {
        std::vector<int> checked;
        for (const TextLine* line : Table->Lines())
            checked.push_back(line->CheckValue);
        return checked;
    };
    EXPECT_THAT(Checked(), ElementsAre(1, 0, 0));
    const int second_line = TitleHeight + Table->LineHeightPixels() + 6;
    Click(70, second_line);
    EXPECT_THAT(Checked(), ElementsAre(1, 1, 0));
    EXPECT_FALSE(Table->Lines()[1]->Selected);
    Click(100, second_line);
    EXPECT_THAT(Checked(), ElementsAre(1, 1, 0));
    EXPECT_TRUE(Table->Lines()[1]->Selected);

    // A press on a line is the table's until its release, wherever that is.
    for (const int x : {60, 70}) {
        GUIDoMouseButtonEvent(
            Table->X + 100, Table->Y + second_line, ButtonEventType::LeftPress, 0);
        GUIDoMouseButtonEvent(
            Table->X + x, Table->Y + second_line, ButtonEventType::LeftRelease, 0);
        EXPECT_FALSE(MouseOwner) << x;
    }
}

} // namespace
