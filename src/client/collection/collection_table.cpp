#include "client/collection/collection_table.h"

#include "base/text_format.h"
#include "card_views/card_rows.h"
#include "client/collection/collection_window.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/default_textures.h"
#include "gui/event_routing.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

using enum CollectionWindow::Message;

namespace {

constexpr int name_column = 1, name_width = 215;
constexpr int rules_column = 9, least_rules_width = 200;
constexpr int for_trade_width = 76, paper_width = 56;

} // namespace

CollectionTable::CollectionTable(bool with_paper)
    : ColumnarTextBox(0, 0, 0, 0), HasPaperColumn(with_paper)
{
    Flags |= FlagMouseMoves;
    Background = CurGfxDevice->LoadTexture("backgrnd/ledger.tga");
    AddCardColumns(*this);
    SetColumnWidth(name_column, name_width);
    AddColumn("For Trade", for_trade_width);
    if (with_paper)
        AddColumn("Paper", paper_width);
}

void CollectionTable::Leaving()
{
    for (TextLine* line : all_lines_)
        Destroy(line);
    ColumnarTextBox::Leaving();
}

std::string CollectionTable::TextOf(const CollectionRow& row) const
{
    const auto field = [](uint32_t count) { return count ? "&" + std::to_string(count) : "&"; };
    std::string text = GetLineText(row.CardID, std::to_string(row.Count));
    StrAppend(text, field(row.ForTrade));
    if (HasPaperColumn)
        StrAppend(text, field(row.Paper));
    return text;
}

void CollectionTable::SetRows(
    std::span<const CollectionRow> all, std::span<const CollectionRow> shown)
{
    std::unordered_map<intptr_t, std::string> texts;
    for (const CollectionRow& row : all)
        texts[row.CardID] = TextOf(row);

    bool order_stays = true;
    for (TextLine* line : std::exchange(all_lines_, {})) {
        auto text = texts.extract(line->Data);
        if (!text) {
            Destroy(line);
            continue;
        }
        order_stays &= line->Text == text.mapped();
        line->Text = std::move(text.mapped());
        all_lines_.push_back(line);
    }
    for (const CollectionRow& row : all)
        if (const auto text = texts.find(row.CardID); text != texts.end())
            all_lines_.push_back(new TextLine(text->second, row.CardID));

    const int top_place = FirstDisplayedVerticalElement();
    NoteShown(shown);
    if (order_stays && texts.empty())
        ChooseLines();
    else
        Sort();
    if (!Lines().empty())
        SetTopLine(Lines()[std::min(top_place, int(Lines().size()) - 1)]);
}

void CollectionTable::ShowOnly(std::span<const CollectionRow> shown)
{
    NoteShown(shown);
    ChooseLines();
}

void CollectionTable::NoteShown(std::span<const CollectionRow> shown)
{
    shown_.clear();
    for (const CollectionRow& row : shown)
        shown_.insert(row.CardID);
}

void CollectionTable::Sort()
{
    Reorder(all_lines_);
    ColumnarTextBox::Sort();
    all_lines_ = Lines();
    ChooseLines();
}

void CollectionTable::ChooseLines()
{
    std::vector<TextLine*> lines;
    AnchorLine = CurrentLine = nullptr;
    for (TextLine* line : all_lines_) {
        line->Selected = line->Data == selected_;
        if (shown_.contains(int(line->Data)))
            lines.push_back(line);
    }
    Reorder(std::move(lines));
}

void CollectionTable::Select(int card_id)
{
    selected_ = card_id;
    TextLine* const line = FindLineByUserData(card_id);
    if (!line)
        return ResetAllSelections();
    SingleSelection(line);
    MakeLineVisible(line);
}

// The rules take what the other columns leave, whenever the table gets another width.
void CollectionTable::LayoutChildren()
{
    if (std::exchange(fitted_width_, Width) != Width) {
        const int others = TotalHorizontalElements() - ColumnWidth(rules_column);
        const int room = Width - DefaultDnArrowTexture->Width - others;
        SetColumnWidth(rules_column, std::max(room, least_rules_width));
    }
    ColumnarTextBox::LayoutChildren();
}

// One card is selected at a time: Shift belongs to the buttons that act on it.
void CollectionTable::DoButtonEvent(ButtonEventType type, int x, int y, unsigned)
{
    ColumnarTextBox::DoButtonEvent(type, x, y, 0);
    TellOfSelection();
    if (type == ButtonEventType::LeftDoubleClick && LineAt(x, y) && selected_)
        Send(Parent, {.Code = MessageCardDoubleClicked, .P1 = selected_});
}

void CollectionTable::DoMouseMovement(int x, int y, unsigned)
{
    ColumnarTextBox::DoMouseMovement(x, y, 0);
    if (const TextLine* const line = LineAt(x, y))
        Send(Parent, {.Code = MessageCardPointedAt, .P1 = line->Data});
}

bool CollectionTable::HandleKey(unsigned key, unsigned modifiers)
{
    if (!(modifiers & GUIKey))
        return Send(Parent, {.Code = MessageKeyTyped, .P1 = key});
    KeyOwner = this; // without it the page keys do nothing
    ColumnarTextBox::HandleKey(key & ~GUIKeyShift, modifiers & ~GUIKeyShift);
    TellOfSelection();
    return true;
}

void CollectionTable::TellOfSelection()
{
    const auto line = std::ranges::find(Lines(), true, &TextLine::Selected);
    const intptr_t card_id = line == Lines().end() ? 0 : (*line)->Data;
    if (card_id != selected_ && (card_id || FindLineByUserData(selected_)))
        Send(Parent, {.Code = MessageCardSelected, .P1 = card_id});
}
