#include "gui/columnar_text_box.h"

#include "base/localised_text.h"
#include "base/text.h"
#include "base/text_edit.h"
#include "base/text_match.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/column_separator.h"
#include "gui/default_fonts.h"
#include "gui/default_textures.h"
#include "gui/painting.h"
#include "gui/toolkit_messages.h"

#include <algorithm>

int ColumnNum = 0, ColumnSortDir = 1;

namespace {

constexpr int narrowest_column = 25;
constexpr char stored_ampersand = '\x1F';

Font2& FieldFont()
{
    return DefaultSpreadsheetFont ? *DefaultSpreadsheetFont : *DefaultGUIObjFont;
}

std::vector<std::string> Fields(std::string_view text)
{
    std::vector<std::string> fields = SplitText(text, '&');
    for (std::string& field : fields)
        StrReplC(field, stored_ampersand, '&');
    return fields;
}

std::string_view WithoutCodes(std::string_view field)
{
    while (field.size() > 2 && field[0] == '@')
        field.remove_prefix(2);
    return field;
}

} // namespace

std::string GetNthField(int n, std::string_view text)
{
    // Sorting asks often, and mostly for an early field of a long line.
    size_t end = 0;
    bool wide = false;
    for (int i = 0; i <= n && end < text.size(); ++i) {
        const size_t separator = StrChr(text.substr(end), '&', wide);
        end = separator == text.npos ? text.size() : end + separator + (wide ? 2 : 1);
    }
    std::vector<std::string> fields = Fields(text.substr(0, end));
    return size_t(n) < fields.size() ? std::move(fields[n]) : std::string();
}

std::string CellText(std::string_view text)
{
    std::string cell(text);
    return StrReplC(cell, '&', stored_ampersand);
}

ColumnarTextBox::ColumnarTextBox(int x, int y, int w, int h)
    : GUITextBox(x, y, w, h, SelectionOnParchment)
{
    Flags |= FlagColumnHeaders;
}

void ColumnarTextBox::AddColumn(std::string_view title, int width, LineOrder compare)
{
    const int number = int(columns_.size());
    if (title.starts_with('!')) {
        title.remove_prefix(1);
        if (check_column_ < 0)
            check_column_ = number;
    }
    columns_.push_back({std::string(title), width, compare});
    if (number > 0) {
        columns_.back().Separator = new GUIVerticalSeperater;
        AddChild(columns_.back().Separator);
    }
    SortOrder.push_back(number);
    FinishUpdate();
}

void ColumnarTextBox::SetColumnWidth(int column, int width)
{
    columns_[column].Width = width;
    FinishUpdate();
}

int ColumnarTextBox::ColumnLeft(size_t column) const
{
    int left = 0;
    for (size_t i = 0; i < column; ++i)
        left += columns_[i].Width;
    return left;
}

// The last one reaches as far as one likes.
int ColumnarTextBox::ColumnAt(int x) const
{
    int column = 0;
    while (column + 1 < int(columns_.size()) && x > ColumnLeft(column + 1))
        ++column;
    return columns_.empty() ? -1 : column;
}

TextLine* ColumnarTextBox::AddLineAtBottom(std::string_view text, intptr_t data)
{
    TextLine* const line = GUITextBox::AddLineAtBottom(text, data);
    if (check_column_ >= 0) {
        const std::string state = GetNthField(check_column_ + 1, text);
        line->CheckValue = state.size() > 1 && state[1] == '1';
        line->CheckBox = new GUIToggleButton(0, 0, 0, &line->CheckValue);
        line->AddChild(line->CheckBox);
    }
    return line;
}

void ColumnarTextBox::Sort()
{
    if (SortColumn < 0)
        return;
    struct Row {
        TextLine* Line;
        std::vector<std::string> Fields;
    };
    std::vector<Row> rows;
    for (TextLine* line : Lines()) {
        rows.push_back({line, Fields(line->Text)});
        rows.back().Fields.resize(columns_.size());
    }
    ColumnSortDir = SortDirection;
    const auto Compare = [&](const Row& a, const Row& b) {
        if (const LineOrder compare = columns_[ColumnNum].Compare)
            return compare(*a.Line, *b.Line);
        const int order = stricmp_numerically(
            WithoutCodes(a.Fields[ColumnNum]), WithoutCodes(b.Fields[ColumnNum]));
        return SortDirection ? order : -order;
    };
    std::ranges::stable_sort(rows, [&](const Row& a, const Row& b) {
        for (const int column : SortOrder) {
            ColumnNum = column;
            if (const int order = Compare(a, b))
                return order < 0;
        }
        return false;
    });
    std::vector<TextLine*> lines;
    for (const Row& row : rows)
        lines.push_back(row.Line);
    Reorder(std::move(lines));
}

void ColumnarTextBox::SortBy(int column, int direction)
{
    SortColumn = column;
    SortDirection = direction;
    // The others stay in their order behind it.
    const auto place = std::ranges::find(SortOrder, column);
    if (place == SortOrder.end())
        SortColumn = -1;
    else
        std::rotate(SortOrder.begin(), place, place + 1);
    Sort();
}

void ColumnarTextBox::SaveSettings(ColumnarSettings& settings, intptr_t TextLine::*key) const
{
    const auto selected = std::ranges::find(Lines(), true, &TextLine::Selected);
    if (selected != Lines().end())
        settings.SelectedKey = (*selected)->*key;
    settings.TopKey = RightBorder > 0 && TopLine() ? TopLine()->*key : 0;
    settings.SortColumn = SortColumn;
    settings.SortDirection = SortDirection;
    settings.HorizontalPosition = FirstDisplayedHorizontalElement();
}

void ColumnarTextBox::RestoreSettings(const ColumnarSettings& settings, intptr_t TextLine::*key)
{
    const auto selected = std::ranges::find(Lines(), settings.SelectedKey, key);
    if (selected != Lines().end())
        (*selected)->Selected = true;
    SortBy(settings.SortColumn, settings.SortDirection);
    LayoutChildren();
    const auto top = std::ranges::find(Lines(), settings.TopKey, key);
    if (top != Lines().end())
        SetTopLine(*top);
    Send(this, {.Code = MessageShowFromColumn, .P1 = settings.HorizontalPosition});
}

void ColumnarTextBox::HideColumnHeaders()
{
    Flags &= ~FlagColumnHeaders;
    FinishUpdate();
}

void ColumnarTextBox::ShowColumnHeaders()
{
    Flags |= FlagColumnHeaders;
    FinishUpdate();
}

int ColumnarTextBox::LineHeightPixels() const
{
    return FieldFont().LineHeight;
}

int ColumnarTextBox::TopExclusion() const
{
    return TopBorder + (Flags & FlagColumnHeaders ? TextFont().LineHeight : 0);
}

// The last column is as wide as what is in it.
int ColumnarTextBox::TotalHorizontalElements() const
{
    if (columns_.empty())
        return 0;
    const int title = TextFont().TextWidth(GetString(columns_.back().Title)) + 18;
    return ColumnLeft(columns_.size() - 1) + std::max(title, GUITextBox::TotalHorizontalElements());
}

int ColumnarTextBox::LineWidth(const TextLine& line) const
{
    const std::string field = GetNthField(int(columns_.size()) - 1, line.Text);
    return FieldFont().TextWidth(GetString(field)) + 2 * TextMargin;
}

void ColumnarTextBox::CheckNeedScrollBars()
{
    GUITextBox::CheckNeedScrollBars();
    int left = -FirstDisplayedHorizontalElement();
    for (const Column& column : columns_) {
        if (column.Separator)
            column.Separator->X = left;
        left += column.Width;
    }
}

bool ColumnarTextBox::HandleMessage(const GUIMessage& message)
{
    if (message.Code == MessageSeparatorDragged && !(Flags & FlagDisabled)) {
        const auto next = std::ranges::find_if(
            columns_, [&](const Column& column) { return column.Separator == message.P3; });
        const int column = int(next - columns_.begin()) - 1;
        const int left = ColumnLeft(column) - FirstDisplayedHorizontalElement();
        const int edge = std::min(int(message.P1), Width - narrowest_column);
        SetColumnWidth(column, std::max(edge - left, narrowest_column));
    }
    return GUITextBox::HandleMessage(message);
}

void ColumnarTextBox::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (Flags & FlagDisabled)
        return;
    if (type == ButtonEventType::LeftRelease && MouseOwner == this)
        return GUITextBox::DoButtonEvent(type, x, y, modifiers);
    if (type == ButtonEventType::LeftPress && !(Flags & FlagDisplayOnly))
        KeyOwner = this;
    const bool on_title =
        Flags & FlagColumnHeaders && y < TopExclusion() && x < Width - RightBorder;
    if (on_title && Sortable && IsAnyLeftPress(type))
        SortByTitle(x);
    for (const Column& column : columns_) {
        if (column.Separator && column.Separator->HitTest(x, y)) {
            column.Separator->DoButtonEvent(type, x - column.Separator->X, y, modifiers);
            return;
        }
    }
    if (const TextLine* const line = LineAt(x, y); line && line->CheckBox) {
        GUIObject& box = *line->CheckBox; // its place is that on the screen
        const int screen_x = x + AbsoluteX(), screen_y = y + AbsoluteY();
        if (box.HitTest(screen_x, screen_y)) {
            box.DoButtonEvent(type, screen_x - box.X, screen_y - box.Y, modifiers);
            return;
        }
    }
    GUITextBox::DoButtonEvent(type, x, y, modifiers);
}

void ColumnarTextBox::SortByTitle(int x)
{
    const int column = ColumnAt(x + FirstDisplayedHorizontalElement());
    SortBy(column, column == SortColumn ? !SortDirection : 1);
}

void ColumnarTextBox::DrawContent(int x, int y)
{
    const NarrowClip clip(x, y, x + Width - 1 - RightBorder, y + Height - 1 - BottomBorder);
    GUITextBox::DrawContent(x, y);
    if (Flags & FlagColumnHeaders)
        DrawTitles(x, y);
}

void ColumnarTextBox::DrawTitles(int x, int y) const
{
    Font2& font = TextFont();
    int left = x - FirstDisplayedHorizontalElement() + 1;
    for (int i = 0; i < int(columns_.size()); ++i) {
        const int width = columns_[i].Width;
        const std::string title = GetString(columns_[i].Title);
        const NarrowClip clip(left, y, left + width, y + font.LineHeight);
        TextureMap* const mark =
            SortDirection ? ColumnSortDnArrowTexture : ColumnSortUpArrowTexture;
        if (i == SortColumn && mark) {
            // Behind the title, or at the right end over a long one
            const int behind = left + font.TextWidth(title) + 8;
            CurGfxDevice->CopyTMap(std::min(behind, left + width - 2 - mark->Width), y + 3, mark);
        }
        font.PrintF(left + TextMargin, y, "@R@Z%s", title);
        left += width;
    }
    const int bottom = y + font.LineHeight;
    CurGfxDevice->ClearRegion(0, 0, 0, x, bottom, x + Width - 1, bottom);
}

void ColumnarTextBox::DrawLine(const TextLine& line, int x, int y)
{
    const std::vector<std::string> fields = Fields(line.Text);
    const int count = int(std::min(fields.size(), columns_.size()));
    int left = x + 1;
    for (int i = 0; i < count && left <= GfxDevice::clip_maxx; ++i) {
        const bool last = i + 1 == int(columns_.size());
        const int right = last ? GfxDevice::clip_maxx : left + columns_[i].Width;
        // A tight font reaches into the next line.
        const NarrowClip clip(left, y + 2, right, y + LineHeightPixels() + 3);
        if (i == check_column_ && line.CheckBox) {
            line.CheckBox->X = left + 2;
            line.CheckBox->Y = y + 2;
            line.CheckBox->Draw(0, 0);
        } else if (!clip.IsEmpty()) {
            FieldFont().Print(left + TextMargin, y, "@K" + GetString(fields[i]));
        }
        left += columns_[i].Width;
    }
}
