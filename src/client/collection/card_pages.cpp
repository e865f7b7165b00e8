#include "client/collection/card_pages.h"

#include "base/localised_text.h"
#include "card_views/card_filter.h"
#include "client/collection/binder.h"
#include "client/collection/collection_table.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/fonts.h"

#include <algorithm>

namespace {

enum : int { message_back = 1, message_forth, message_change_view };

constexpr int button_top = 3, button_gap = 5, page_text_width = 92;

constexpr struct {
    const char *Picture, *Help;
} to_table = {"deckedit/viewsprd.tga", "Show as a table"},
  to_binder = {"deckedit/viewgrap.tga", "Show as a binder"};

} // namespace

CardPages::CardPages(const CardFilter& filter, bool shows_marks)
    : filter_(filter), binder_(new Binder(shows_marks)),
      back_(AddButton("deckedit/arrowlft.tga", message_back, "Previous page")),
      forth_(AddButton("deckedit/arrowrt.tga", message_forth, "Next page")),
      view_(AddButton(to_table.Picture, message_change_view, to_table.Help))
{
    AddChild(binder_);
}

GUIButton* CardPages::AddButton(const char* picture, int message, std::string_view help)
{
    auto* const button = new GUIButton(
        0, button_top, -1, -1, "", ButtonDrawMode::Texture, message,
        CurGfxDevice->LoadTexture(picture));
    button->HelpString = GetString(help);
    AddChild(button);
    return button;
}

void CardPages::SetRows(std::vector<CollectionRow> rows, std::string empty_text)
{
    rows_ = std::move(rows);
    empty_text_ = std::move(empty_text);
    ApplyFilter();
    if (shows_table_)
        FillTable();
}

void CardPages::FilterHasChanged()
{
    ApplyFilter();
    binder_->TurnTo(0);
    if (shows_table_)
        table_->ShowOnly(shown_);
}

void CardPages::ApplyFilter()
{
    shown_ = rows_;
    std::erase_if(shown_, [&](const CollectionRow& row) { return !filter_.Passes(*row.Record); });
    const bool all_pass = shown_.size() == rows_.size();
    binder_->EmptyText = all_pass ? empty_text_ : GetString("No card passes the filter.");
    binder_->SetRows(shown_);
    Redraw();
}

void CardPages::FillTable()
{
    const bool has_paper = std::ranges::any_of(rows_, &CollectionRow::Paper);
    if (!table_ || table_->HasPaperColumn != has_paper) {
        Destroy(table_);
        table_ = new CollectionTable(has_paper);
        AddChild(table_);
        table_->Select(selected_);
        LayoutChildren();
    }
    table_->SetRows(rows_, shown_);
}

int CardPages::NShownCopies() const
{
    int copies = 0;
    for (const CollectionRow& row : shown_)
        copies += row.Count;
    return copies;
}

CollectionRow CardPages::RowOf(int card_id) const
{
    const auto row = std::ranges::find(rows_, card_id, &CollectionRow::CardID);
    return row == rows_.end() ? CollectionRow() : *row;
}

void CardPages::Select(int card_id)
{
    selected_ = card_id;
    binder_->Select(card_id);
    if (table_)
        table_->Select(card_id);
}

void CardPages::ChangeView()
{
    shows_table_ = !shows_table_;
    const auto& other = shows_table_ ? to_binder : to_table;
    view_->Textures[0] = CurGfxDevice->LoadTexture(other.Picture);
    view_->HelpString = GetString(other.Help);
    for (GUIObject* part : std::initializer_list<GUIObject*>{binder_, back_, forth_})
        shows_table_ ? part->Disable() : part->Enable();
    if (shows_table_) {
        FillTable();
        table_->Enable();
    } else {
        table_->Disable();
    }
    LayoutChildren();
    if (shows_table_)
        table_->Select(selected_);
    else
        binder_->TurnToSelection();
    Redraw();
}

void CardPages::TurnPages(int pages)
{
    binder_->TurnTo(binder_->Page() + pages);
    Redraw();
}

void CardPages::LayoutChildren()
{
    view_->X = Width - button_gap - view_->Width;
    forth_->X = view_->X - 2 * button_gap - forth_->Width;
    back_->X = forth_->X - page_text_width - back_->Width;
    TitleRoom = Width - (shows_table_ ? view_->X : back_->X);
    FillWith(*binder_);
    if (table_)
        FillWith(*table_);
    TitledPanel::LayoutChildren();
}

void CardPages::Draw(int x, int y)
{
    TitledPanel::Draw(x, y);
    if (shows_table_)
        return;
    x += X;
    y += Y;
    const int page = binder_->Page() + 1, pages = binder_->NPages();
    const std::string text = SPrintF(GetFormat("Page %d of %d"), page, pages);
    const int text_x = x + forth_->X - (page_text_width + SmallFont->TextWidth(text)) / 2;
    SmallFont->Print(text_x, y + button_top + 1, "@W@Z" + text);
    for (const GUIButton* arrow : {back_, forth_})
        if (page == (arrow == back_ ? 1 : pages))
            CurGfxDevice->DarkenRect(x + arrow->X, y + arrow->Y, arrow->Width, arrow->Height);
}

bool CardPages::HandleKey(unsigned key, unsigned modifiers)
{
    const bool back = key == GUIKeyPageUp || key == GUIKeyLeft;
    const bool forth = key == GUIKeyPageDown || key == GUIKeyRight;
    const bool moves_in_table = key == GUIKeyUp || key == GUIKeyDown || back || forth;
    if (shows_table_)
        return moves_in_table && table_->HandleKey(key, modifiers);
    if (back || forth)
        TurnPages(forth ? 1 : -1);
    return back || forth;
}

bool CardPages::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case message_back:
        TurnPages(-1);
        return true;
    case message_forth:
        TurnPages(1);
        return true;
    case message_change_view:
        ChangeView();
        return true;
    }
    return TitledPanel::HandleMessage(message);
}
