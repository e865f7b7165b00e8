#include "client/decks/card_list_panel.h"

#include "base/localised_text.h"
#include "client/decks/card_list_box.h"
#include "client/decks/deck_editor_window.h"
#include "client/decks/drag_container.h"
#include "client/decks/visual_deck_window.h"
#include "gfx/gfx_device.h"
#include "gui/buttons.h"

using enum DeckEditorWindow::Message;

namespace {

constexpr struct {
    const char *Title, *Backdrop;
} looks[] = {
    {}, // by Role
    {"Deck", "deckedit/deckback.tga"},
    {"Sideboard", "deckedit/sideback.tga"},
    {"Card Pool", "backgrnd/menublue.tga"},
};

GUIToggleButton* NewViewButton(int* shows_pictures)
{
    TextureMap* const rows = CurGfxDevice->LoadTexture("deckedit/viewsprd.tga");
    TextureMap* const pictures = CurGfxDevice->LoadTexture("deckedit/viewgrap.tga");
    auto* const button =
        new GUIToggleButton(0, 0, -1, -1, MessageViewChanged, rows, rows, pictures, shows_pictures);
    button->Flags |= FlagFramed | FlagOverFrame | FlagFrameShowsPress;
    button->HelpString = GetString("Pictures or rows");
    return button;
}

} // namespace

FramedValdrinCardListBox::FramedValdrinCardListBox(
    ValdrinCardList& list, Role role, GUIObject* editor)
    : GUIFramedWindow(0, 0, 0, 0, GetString(looks[role].Title), TitleBar::Minimise), List(list),
      Is(role), Rows(new ValdrinCardListBox(list, editor)),
      Pictures(new VisualDeckWindow(this, list, CurGfxDevice->LoadTexture(looks[role].Backdrop))),
      editor_(editor), view_button_(NewViewButton(&shows_pictures_))
{
    Background = CurGfxDevice->LoadTexture("backgrnd/menupop.tga");
    ShadowDepth = 0;
    ResizableEdges = 0;
    DragBar->Draggable = false;
    if (role != Pool)
        Pictures->OtherTeamPlace = role == Deck ? Sideboard : Deck;
    AddChild(Rows);
    AddChildToHead(view_button_);
}

void FramedValdrinCardListBox::Refresh()
{
    shows_pictures_ = ShowsPictures();
    view_button_->Redraw();
    if (ShowsPictures()) {
        Rows->Disable();
        Rows->ClearText();
        Pictures->Enable();
        Pictures->Refresh();
    } else {
        Pictures->Disable();
        Rows->Enable();
        Rows->Refresh();
    }
}

void FramedValdrinCardListBox::Refresh(const std::set<int>& names)
{
    ShowsPictures() ? Pictures->Refresh() : Rows->SpeedyLineUpdate(names);
}

void FramedValdrinCardListBox::ScrollToTop()
{
    Pictures->ScrollToTop();
    Rows->ScrollToTop();
}

std::vector<GUIObject*> FramedValdrinCardListBox::Selection() const
{
    const auto objects = [](const auto& all) {
        return std::vector<GUIObject*>(all.begin(), all.end());
    };
    return ShowsPictures() ? objects(Pictures->SelectedCards()) : objects(Rows->SelectedRows());
}

void FramedValdrinCardListBox::ClearSelection()
{
    Pictures->ClearSelections();
    Rows->ResetAllSelections();
}

ValdrinCardEntry* FramedValdrinCardListBox::EntryOf(const GUIObject* card_or_row) const
{
    if (const auto* const row = dynamic_cast<const TextLine*>(card_or_row))
        return Rows->FindMostMatchingEntry(*row);
    return List.FindCardEntry(dynamic_cast<const CardWindow*>(card_or_row));
}

void FramedValdrinCardListBox::LayoutChildren()
{
    constexpr int between_buttons = 3;
    Rows->PlaceAt(Inside());
    Pictures->SetRoom(Inside());
    GUIFramedWindow::LayoutChildren();
    view_button_->X = DragBar->MinimiseGadget->X - between_buttons - view_button_->Width;
    view_button_->Y = DragBar->MinimiseGadget->Y;
}

void FramedValdrinCardListBox::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (type == ButtonEventType::LeftDoubleClick && y < TopBorder && x < view_button_->X)
        Minimize();
    else
        GUIFramedWindow::DoButtonEvent(type, x, y, modifiers);
}

bool FramedValdrinCardListBox::TellEditor(GUIMessage message)
{
    message.P4 = this;
    return Send(editor_, message);
}

// Says what the table says as a card would.
bool FramedValdrinCardListBox::HandleRowMessage(const GUIMessage& message)
{
    const intptr_t x = Rows->AbsoluteX() + message.P1, y = Rows->AbsoluteY() + message.P2;
    switch (message.Code) {
    case MessageLinePressed:
        return TellEditor({.Code = MessageCardPointedAt, .P3 = message.P4});
    case MessageLineDoubleClicked:
        return TellEditor({.Code = MessageCardDoubleClicked, .P3 = message.P4});
    case MessageLineRightPressed:
        return TellEditor({.Code = MessageCardRightPressed, .P1 = x, .P2 = y, .P3 = message.P4});
    }
    return false;
}

bool FramedValdrinCardListBox::HandleMessage(const GUIMessage& message)
{
    if (message.P3 == Rows)
        return HandleRowMessage(message);
    switch (message.Code) {
    case MessageLineSelectedByKey: {
        // After Page Down the current line is not the one that is selected.
        const std::vector<GUIObject*> rows = Selection();
        return TellEditor(
            {.Code = MessageCardPointedAt, .P3 = rows.size() == 1 ? rows[0] : message.P3});
    }
    case MessageViewChanged:
        List.ViewMode = shows_pictures_ ? ValdrinCardList::Piles : ValdrinCardList::TextList;
        Refresh();
        return TellEditor(message);
    case DeckEditDragContainer::MessageCardsDropped:
        return Send(
            editor_, {.Code = message.Code,
                      .P1 = message.P1,
                      .P2 = message.P2,
                      .P3 = this,
                      .P4 = message.P4});
    case MessageCardDoubleClicked:
    case MessageCardDragged:
    case MessageCardRightPressed:
    case MessageCardPointedAt:
    case MessageViewPressed:
    case MessageOpenDisplayPreferences:
        return TellEditor(message);
    }
    return GUIFramedWindow::HandleMessage(message);
}
