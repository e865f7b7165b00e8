#pragma once

#include "gui/text_box.h"

#include <string>
#include <vector>

class GUIVerticalSeperater;

// How a player has left a table, for when its lines are made anew.
struct ColumnarSettings {
    intptr_t SelectedKey = -1, TopKey = -1; // of the selected line and of the first one shown
    int SortColumn = -1, SortDirection = 0;
    int HorizontalPosition = 0; // pixels that are hidden at the left

    bool operator==(const ColumnarSettings&) const = default;
};

// The column that is being compared and the direction (1 ascending, 0 descending). A column's own
// comparison reads them and turns its result round.
extern int ColumnNum, ColumnSortDir;

// A table: a text box whose lines have columns, under titles. The fields of a line stand with an &
// between them. The player sorts the table by a click on a title, turns the order round by another
// one, and drags the lines between the columns.
class ColumnarTextBox : public GUITextBox {
public:
    ColumnarTextBox(int x, int y, int w, int h);

    // Columns come before lines. A title that begins with ! gives each line a check box, which is
    // on when the next field has a 1 as its second character. Without a comparison fields are
    // compared by their text, and numbers in it by their value.
    void AddColumn(std::string_view title, int width, LineOrder compare = nullptr);
    int ColumnWidth(int column) const { return columns_[column].Width; }
    void SetColumnWidth(int column, int width);

    bool Sortable = true;       // by clicks on the titles
    int SortColumn = -1;        // -1 for none
    int SortDirection = 1;      // 1 ascending, 0 descending
    std::vector<int> SortOrder; // the columns; those behind the first decide between equal lines
    void SortBy(int column, int direction);
    void Sort() override; // anew, and shows the first line

    // The key tells a line from the others, also when it is made anew: &TextLine::Data3.
    void SaveSettings(ColumnarSettings& settings, intptr_t TextLine::*key) const;
    void RestoreSettings(const ColumnarSettings& settings, intptr_t TextLine::*key);

    void HideColumnHeaders();
    void ShowColumnHeaders();

    TextLine* AddLineAtBottom(std::string_view text, intptr_t data = 0) override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void CheckNeedScrollBars() override;
    int LineHeightPixels() const override;
    int TopExclusion() const override;
    int TotalHorizontalElements() const override;

protected:
    ~ColumnarTextBox() override = default;
    bool HandleMessage(const GUIMessage& message) override;
    void DrawContent(int x, int y) override;
    void DrawLine(const TextLine& line, int x, int y) override;
    int LineWidth(const TextLine& line) const override;

private:
    struct Column {
        std::string Title;
        int Width;
        LineOrder Compare;
        GUIRef<GUIVerticalSeperater> Separator; // at its left edge; the first one has none
    };
    int ColumnLeft(size_t column) const; // as if nothing were scrolled
    int ColumnAt(int x) const;
    void DrawTitles(int x, int y) const;
    void SortByTitle(int x);

    std::vector<Column> columns_;
    int check_column_ = -1;
};

// A field of a line, counted from 0. One that the line doesn't have is empty.
std::string GetNthField(int n, std::string_view text);

// Makes one field of a text that may hold an &, such as a player's name.
std::string CellText(std::string_view text);
