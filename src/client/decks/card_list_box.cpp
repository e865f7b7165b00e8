#include "client/decks/card_list_box.h"

#include "card_views/card_rows.h"
#include "client/decks/card_groups.h"
#include "client/decks/deck_editor_window.h"
#include "client/decks/drag_container.h"
#include "gfx/gfx_device.h"
#include "gui/event_routing.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace {

constexpr int name_column = 1;

// What a row keeps
constexpr auto row_key = &TextLine::Data, row_name_token = &TextLine::Data2;

} // namespace

ValdrinCardListBox::ValdrinCardListBox(ValdrinCardList& list, GUIObject* editor)
    : ColumnarTextBox(0, 0, 0, 0), list_(list), editor_(editor)
{
    Background = CurGfxDevice->LoadTexture("backgrnd/galvtile.tga");
    Flags &= ~FlagDisplayOnly;
    AddCardColumns(*this);
}

void ValdrinCardListBox::AddRow(const CardGroup& group)
{
    TextLine* const row =
        AddLineAtBottom(GetLineText(*group.First, group.Quantity, list_), group.Key);
    row->*row_name_token = group.First->NameToken;
}

void ValdrinCardListBox::SortAndShowFrom(intptr_t top_key)
{
    Sort();
    if (const TextLine* const top = FindLineByUserData(top_key))
        SetTopLine(top);
}

void ValdrinCardListBox::Refresh()
{
    const intptr_t top_key = TopLine() ? TopLine()->*row_key : 0;
    BeginUpdate();
    ClearText();
    for (const CardGroup& group : ShownGroups(list_))
        AddRow(group);
    EndUpdate();
    SortAndShowFrom(top_key);
}

void ValdrinCardListBox::SpeedyLineUpdate(const std::set<int>& names)
{
    std::vector<CardGroup> groups = ShownGroups(list_);
    std::erase_if(groups, [&](auto& group) { return !names.contains(group.First->NameToken); });

    for (TextLine* row : std::vector(Lines())) {
        if (!names.contains(int(row->*row_name_token)))
            continue;
        const auto group = std::ranges::find(groups, row->*row_key, &CardGroup::Key);
        if (group == groups.end()) {
            DeleteLine(row);
        } else {
            row->Text = GetLineText(*group->First, group->Quantity, list_);
            groups.erase(group);
        }
    }

    const intptr_t top_key = TopLine() ? TopLine()->*row_key : 0;
    for (const CardGroup& group : groups)
        AddRow(group);
    // Sorting a large pool takes time, and a rewritten row has kept its name.
    if (!groups.empty() || SortColumn != name_column)
        SortAndShowFrom(top_key);
    Redraw();
}

ValdrinCardEntry* ValdrinCardListBox::FindMostMatchingEntry(const TextLine& row) const
{
    const auto entry = std::ranges::find_if(list_.Entries, [&](const ValdrinCardEntry& candidate) {
        return candidate.Shown && GroupKey(list_, candidate) == row.*row_key;
    });
    return entry == list_.Entries.end() ? nullptr : &*entry;
}

std::vector<TextLine*> ValdrinCardListBox::SelectedRows() const
{
    std::vector<TextLine*> rows;
    std::ranges::copy_if(Lines(), std::back_inserter(rows), &TextLine::Selected);
    return rows;
}

void ValdrinCardListBox::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    TextLine* const row = LineAt(x, y);
    if (type != ButtonEventType::LeftRelease && type != ButtonEventType::RightRelease) {
        press_x_ = AbsoluteX() + x;
        press_y_ = AbsoluteY() + y;
        Send(Parent, {.Code = DeckEditorWindow::MessageViewPressed});
    }

    // A press on a selected row may begin a drag of them all; only a click selects it alone.
    if (type == ButtonEventType::LeftPress) {
        const bool keeps = row && row->Selected && !(modifiers & MouseShift);
        Flags = keeps ? Flags | FlagKeepSelection : Flags & ~FlagKeepSelection;
    } else if (type == ButtonEventType::LeftRelease && Flags & FlagKeepSelection) {
        if (row && MouseOwner == this)
            SingleSelection(row);
    }
    ColumnarTextBox::DoButtonEvent(type, x, y, modifiers);
}

bool ValdrinCardListBox::HandleKey(unsigned key, unsigned modifiers)
{
    if (KeyOwner != this || IsHidden())
        return false;
    return key & GUIKey ? ColumnarTextBox::HandleKey(key, modifiers)
                        : editor_->HandleKey(key, modifiers);
}

// What a text box sends itself at each move and release is no drag yet, and never a drop.
bool ValdrinCardListBox::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case MessagePointerMovedInBox:
        if (std::max(std::abs(message.P1 - press_x_), std::abs(message.P2 - press_y_)) >=
            DragDistance)
            Send(
                Parent, {.Code = DeckEditorWindow::MessageCardDragged,
                         .P1 = press_x_,
                         .P2 = press_y_,
                         .P3 = message.P3});
        return true;
    case MessagePointerReleasedInBox:
        return true;
    }
    return ColumnarTextBox::HandleMessage(message);
}
