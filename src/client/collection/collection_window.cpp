#include "client/collection/collection_window.h"

#include "base/localised_text.h"
#include "card_views/card_filter.h"
#include "card_views/card_rows.h"
#include "card_views/large_card.h"
#include "cards/card_database.h"
#include "client/collection/card_pages.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/event_routing.h"
#include "gui/fonts.h"
#include "gui/painting.h"

#include <algorithm>

namespace {

constexpr int least_side_width = 176; // for the buttons

class ActionButton : public GUIButton {
public:
    ActionButton(std::string_view label, int message) : GUIButton(0, 0, 0, label, 0), code_(message)
    {
    }

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override
    {
        with_shift_ = modifiers & MouseShift;
        GUIButton::DoButtonEvent(type, x, y, modifiers);
    }

protected:
    void Click() override
    {
        GUIButton::Click();
        Send(Parent, {.Code = code_, .P2 = with_shift_});
    }

private:
    const int code_;
    bool with_shift_ = false;
};

} // namespace

// Names the selected card, since the large one follows the pointer, and holds its buttons.
class CollectionWindow::Plate : public TitledPanel {
public:
    Plate() { Font = SmallFont; }

    std::string Note;

    void LayoutChildren() override
    {
        const int width = (Width - 2 * padding - Margin) / 2;
        int i = 0;
        for (GUIObject* button : Children()) {
            button->Width = width;
            button->X = i % 2 ? Width - padding - width : padding;
            button->Y = TopBorder + note_height + i++ / 2 * (button->Height + Margin);
            Height = button->Y + button->Height + padding;
        }
    }

    void Draw(int x, int y) override
    {
        const int left = x + X, top = y + Y, right = left + Width - 1, bottom = top + Height - 1;
        const NarrowClip clip(left, top, right, bottom);
        TileTexture(CurGfxDevice->LoadTexture("backgrnd/menupop.tga"), left, top, right, bottom);
        SmallFont->Print(left + padding + 2, top + TopBorder + 2, "@W@Z" + Note);
        TitledPanel::Draw(x, y);
    }

private:
    static constexpr int padding = 5, note_height = 18;
};

CollectionWindow::CollectionWindow(
    GUIObject* parent, const CardCollection& cards, const char* icon, bool shows_marks)
    : GUIObject(0, 0, 0, 0), LargeCard(new LargeCardWindow), cards_(cards),
      filter_bar_(new CardFilterBar), pages_(new CardPages(filter_bar_->Filter(), shows_marks)),
      plate_(new Plate)
{
    Flags |= FlagDisabled;
    Icon = CurGfxDevice->LoadTexture(icon);
    for (GUIObject* part :
         std::initializer_list<GUIObject*>{filter_bar_, LargeCard, plate_, pages_})
        AddChild(part);
    parent->AddChild(this);
}

GUIButton* CollectionWindow::AddAction(std::string_view label, int message, std::string_view help)
{
    auto* const button = new ActionButton(label, message);
    button->HelpString = GetString(help);
    AddAction(button);
    return button;
}

void CollectionWindow::AddAction(GUIButton* button)
{
    plate_->AddChild(button);
}

void CollectionWindow::Allow(GUIButton* button, bool allowed)
{
    button->Flags |= FlagShowDisabled;
    allowed ? button->Enable() : button->Disable();
}

void CollectionWindow::BuildFilterList()
{
    pages_->SetRows(ListCollection(cards_), EmptyText());
    UpdateTitle();
    UpdateActions();
}

void CollectionWindow::UpdateTitle()
{
    SetDatabaseWindowTitle(cards_.UserName, cards_.UserName.empty() ? -1 : pages_->NShownCopies());
}

void CollectionWindow::SetDatabaseWindowTitle(std::string_view name, int count)
{
    pages_->SetTitle(
        count == -1 ? GetString("Collection")
                    : SPrintF(GetFormat("%s: %d cards"), MarkupOf(name), count));
}

// What the filter hides is no longer selected: no button acts on a card that isn't seen.
void CollectionWindow::FilterHasChanged()
{
    pages_->FilterHasChanged();
    UpdateTitle();
    if (const CollectionRow row = Selected(); row.CardID && !IsSeen(row))
        Select(0);
}

bool CollectionWindow::IsSeen(const CollectionRow& row) const
{
    return filter_bar_->Filter().Passes(*row.Record);
}

CollectionRow CollectionWindow::Selected() const
{
    return pages_->RowOf(selected_);
}

void CollectionWindow::Select(int card_id)
{
    selected_ = card_id;
    pages_->Select(card_id);
    LargeCard->ShowCard(card_id);
    UpdateActions();
}

void CollectionWindow::UpdateActions()
{
    const CollectionRow row = Selected();
    const char* const foil = row.CardID & FOIL_CARD ? " {q}" : "";
    plate_->Title = row.CardID ? SPrintF("@Y%s%s", ShownCardName(row.CardID), foil)
                               : GetString("No card is selected");
    plate_->Note = ReviewSelection(row);
    plate_->Redraw();
}

void CollectionWindow::LayoutChildren()
{
    filter_bar_->Width = Width;
    filter_bar_->LayoutChildren();
    const int top = filter_bar_->Height + Margin;

    LargeCard->FollowScale();
    const int side_width = std::max(LargeCard->Width, least_side_width);
    LargeCard->X = Margin + (side_width - LargeCard->Width) / 2;
    LargeCard->Y = top;
    plate_->PlaceAt({Margin, top + LargeCard->Height + Margin, side_width, 0});
    plate_->LayoutChildren();
    plate_->Y = std::min(plate_->Y, Height - plate_->Height);

    const int left = side_width + 2 * Margin;
    const int bottom = LayOutFoot(left, plate_->Y + plate_->Height + Margin);
    pages_->PlaceAt({left, top, Width - left - Margin, bottom - top - Margin});
    GUIObject::LayoutChildren();
}

void CollectionWindow::Draw(int x, int y)
{
    const int left = x + X, top = y + Y, right = left + Width - 1, bottom = top + Height - 1;
    const NarrowClip clip(left, top, right, bottom);
    TileTexture(CurGfxDevice->LoadTexture("backgrnd/menudkgr.tga"), left, top, right, bottom);
    GUIObject::Draw(x, y);
}

// Nothing in it has the keyboard.
bool CollectionWindow::HandleKey(unsigned key, unsigned modifiers)
{
    return pages_->HandleKey(key, modifiers) || filter_bar_->TakeKey(key, modifiers);
}

bool CollectionWindow::HandleMessage(const GUIMessage& message)
{
    switch (message.Code) {
    case CardFilterBar::MessageFilterChanged:
        FilterHasChanged();
        return true;
    case CardFilterBar::MessagePageKey:
        return pages_->HandleKey(unsigned(message.P1), GUIKey);
    case MessageKeyTyped:
        return filter_bar_->TakeKey(unsigned(message.P1), 0);
    case MessageCardPointedAt:
        LargeCard->ShowCard(int(message.P1));
        return true;
    case MessageCardSelected:
        Select(int(message.P1));
        return true;
    case MessageCardDoubleClicked:
        ActOnDoubleClick();
        return true;
    }
    return false;
}
