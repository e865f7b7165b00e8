#include "client/lobby/room_tables.h"

#include "base/localised_text.h"
#include "base/text.h"
#include "base/text_edit.h"
#include "client/chat/embedded_commands.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "session/login_session.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int room_beside_title = 6, room_beside_cell = 15;
constexpr uint32_t no_time = 0x7FFFFFFF;

using SortValues = decltype(ExpandedText::Values);

struct FittedColumn {
    std::string Title;
    int Width;
    bool HasTimes = false;
};

// Blanks at the end of a title widen its column without showing.
std::vector<FittedColumn> MakeColumns(std::string_view titles, Font2& font)
{
    std::vector<FittedColumn> columns;
    for (std::string& title : SplitText(titles, '&')) {
        const int width = font.TextWidth(GetString(title)) + room_beside_title;
        title.erase(title.find_last_not_of(' ') + 1);
        columns.push_back({GetString(title), width});
    }
    return columns;
}

// The last cell of a row may be as long as it likes.
void FitColumns(std::vector<FittedColumn>& columns, const ExpandedText& row, Font2& font)
{
    const std::vector<std::string> cells = SplitText(row.Text, '&');
    for (size_t i = 0; i + 1 < cells.size() && i < columns.size(); ++i)
        columns[i].Width = std::max(columns[i].Width, font.TextWidth(cells[i]) + room_beside_cell);
    for (const auto& [column, value] : row.Values)
        if (size_t(column) < columns.size())
            columns[column].HasTimes = true;
}

ColumnarSettings SettingsOf(const RoomSpreadSheet& table)
{
    ColumnarSettings settings;
    table.SaveSettings(settings, &TextLine::Data3);
    return settings;
}

uint32_t SortValue(const TextLine& row)
{
    const auto* const values = static_cast<const SortValues*>(row.OwnedBlock.get());
    if (!values)
        return no_time;
    const auto value = values->find(ColumnNum);
    return value == values->end() ? no_time : value->second;
}

} // namespace

RoomSpreadSheet::RoomSpreadSheet(const SpreadSheetHeaderItem& table)
    : ColumnarTextBox(0, 0, 0, 0), Item(table.Item)
{
    if (table.LiesOnPicture())
        Flags |= FlagTransparent;
    else
        Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");

    std::vector<FittedColumn> columns = MakeColumns(table.Titles, TextFont());
    std::vector<ExpandedText> texts;
    for (const SpreadSheetEntryItem& row : table.Rows) {
        texts.push_back(ParseEmbeddedStringCommands(row.Cells, std::string::npos));
        FitColumns(columns, texts.back(), TextFont());
    }

    BeginUpdate();
    for (const FittedColumn& column : columns)
        AddColumn(column.Title, column.Width, column.HasTimes ? TimeCompareSortData : nullptr);
    for (size_t i = 0; i < texts.size(); ++i) {
        const RoomItem& item = table.Rows[i].Item;
        TextLine* const line = AddLineAtBottom(texts[i].Text, item.Action);
        line->Data2 = item.First;
        line->Data3 = item.LowID();
        if (!texts[i].Values.empty())
            line->OwnedBlock = std::make_shared<SortValues>(std::move(texts[i].Values));
    }
    EndUpdate();
}

TextLine* RoomSpreadSheet::SelectedRow() const
{
    const auto row = std::ranges::find(Lines(), true, &TextLine::Selected);
    return row == Lines().end() ? nullptr : *row;
}

void RoomSpreadSheet::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    ColumnarTextBox::DoButtonEvent(type, x, y, modifiers);
    Send(Parent, {.Code = MessageClicked});
}

std::span<RoomSpreadSheet* const> RoomTableList::AfterFirst() const
{
    return All().subspan(tables_.empty() ? 0 : 1);
}

void RoomTableList::Clear(bool save_views)
{
    if (!save_views)
        views_.clear();
    else
        for (size_t i = 0; i < tables_.size(); ++i)
            views_[i].Keep(SettingsOf(*tables_[i]));
    for (RoomSpreadSheet* table : std::exchange(tables_, {}))
        Destroy(table);
}

void RoomTableList::Add(GUIObject& parent, const SpreadSheetHeaderItem& table)
{
    parent.AddChild(tables_.emplace_back(new RoomSpreadSheet(table)));
}

void RoomTableList::RestoreViews(bool partial)
{
    for (size_t i = 0; i < tables_.size() && i < views_.size(); ++i)
        tables_[i]->RestoreSettings(views_[i].Last, &TextLine::Data3);
    if (!partial || tables_.size() > views_.size())
        views_.resize(tables_.size());
    for (size_t i = 0; partial && i < tables_.size(); ++i)
        views_[i].InPartialState = SettingsOf(*tables_[i]);
}

int TimeCompareSortData(const TextLine& a, const TextLine& b)
{
    const uint32_t first = SortValue(ColumnSortDir ? b : a);
    const uint32_t second = SortValue(ColumnSortDir ? a : b);
    return (first > second) - (first < second);
}

uint32_t IAmPresentInTeamLine(const TextLine& row, bool captain_only)
{
    const size_t black = row.Text.find("@K");
    const size_t members = black + 3;
    if (!row.Text.starts_with("@B") || black == row.Text.npos || members > row.Text.size())
        return 0;
    std::string_view rest = std::string_view(row.Text).substr(members);
    for (std::string name; StrTok(rest, ",&", name);) {
        name.erase(name.find_last_not_of(' ') + 1);
        name.erase(0, name.find_first_not_of(' '));
        if (name.empty())
            continue;
        if (name == Session.MyName)
            return std::max(RoomRow(row).Type, 1u);
        if (captain_only)
            break;
    }
    return 0;
}

uint32_t IAmCaptainInTeamLine(const TextLine& row)
{
    return IAmPresentInTeamLine(row, true);
}
