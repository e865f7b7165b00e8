#include "client/decks/drag_container.h"

#include "client/decks/card_list_panel.h"
#include "client/decks/deck_card_window.h"
#include "gui/event_routing.h"

#include <algorithm>

DeckEditDragContainer::DeckEditDragContainer(
    GUIObject* editor, FramedValdrinCardListBox* source, GUIObject* lead, int x, int y)
    : GUIDragObjectContainer(0, 0, 0, 0), BringsLand(!source), Source(source),
      from_piles_(source && source->ShowsPiles())
{
    Flags = FlagTransparent | FlagMouseTransparent;
    editor->AddChildToHead(this);
    Take(lead, lead);
    for (GUIObject* other : source ? source->Selection() : std::vector<GUIObject*>())
        if (other != lead)
            Take(other, lead);

    // A card is held where it was pressed, and that of a row by its middle.
    const DeckCardLook look = PreferredDeckCardLook();
    const bool is_card = dynamic_cast<CardWindow*>(lead);
    Width = look.Width;
    Height = look.Height;
    grip_x_ = is_card ? (x - lead->AbsoluteX()) * Width / lead->Width : Width / 2;
    grip_y_ = is_card ? (y - lead->AbsoluteY()) * Height / lead->Height : Height / 2;
    MouseOwner = this;
    DoMouseMovement(CurMouseX - AbsoluteX(), CurMouseY - AbsoluteY(), 0);
}

void DeckEditDragContainer::Take(GUIObject* card_or_row, const GUIObject* lead)
{
    auto* const window = dynamic_cast<DeckEditCardWindow*>(card_or_row);
    const ValdrinCardEntry* const entry = Source ? Source->EntryOf(card_or_row) : nullptr;
    if (!window && !entry)
        return;
    Card card = {.CardID = window ? window->CardID : entry->CardID};
    if (from_piles_ && entry) {
        card.Original = window;
        card.From = PileOf(*entry);
        window->RedrawRegion();
        window->Disable();
    }

    // Cards keep their places, and those of rows make a pile behind the lead.
    auto* const picture = new DeckEditCardWindow(card.CardID);
    const int in_pile = -int(cards_.size()) * PreferredDeckCardLook().PileOffset;
    picture->X = window ? window->X - lead->X : 0;
    picture->Y = window ? window->Y - lead->Y : in_pile;
    picture->SetCardFlag(CWF_TRANSLUCENT, true);
    picture->CardFlags |= CWF_NO_HELP;
    AddChild(picture);
    cards_.push_back(card);
}

ValdrinCardEntry* DeckEditDragContainer::EntryOf(const Card& card) const
{
    if (!Source)
        return nullptr;
    return from_piles_ ? Source->List.FindCardEntry(card.Original)
                       : Source->List.FindCardEntry(card.CardID);
}

int DeckEditDragContainer::DeepestStack() const
{
    std::map<Pile, int> stacks;
    int deepest = 1;
    for (const Card& card : cards_)
        if (card.From.Exists())
            deepest = std::max(deepest, ++stacks[card.From]);
    return deepest;
}

// As one area, so that no card is drawn more than once.
void DeckEditDragContainer::RedrawCards()
{
    CardBox all = {0, 0, 0, 0};
    for (const GUIObject* card : Children()) {
        all.Left = std::min(all.Left, card->X);
        all.Top = std::min(all.Top, card->Y);
        all.Right = std::max(all.Right, card->X + card->Width + card->ShadowDepth);
        all.Bottom = std::max(all.Bottom, card->Y + card->Height + card->ShadowDepth);
    }
    RedrawRegion(all.Left, all.Top, all.Right, all.Bottom);
}

void DeckEditDragContainer::DoMouseMovement(int x, int y, unsigned)
{
    RedrawCards();
    X += x - grip_x_;
    Y += y - grip_y_;
    RedrawCards();
}

GUIObject* DeckEditDragContainer::FindDropTarget() const
{
    const int x = AbsoluteX() + Width / 2, y = AbsoluteY() + Height / 2;
    GUIObject* target = nullptr;
    for (GUIObject* at = GUIObjectUnderCursor(x, y, GUIObjList[0], this); at; at = at->Parent) {
        const int type = at->GUIObjectType(x, y);
        if (!target && (type == FramedValdrinCardListBox::ObjectType || type == DropTargetType))
            target = at;
        if (at == Parent)
            return target;
    }
    return nullptr; // outside the editor
}

void DeckEditDragContainer::DoButtonEvent(ButtonEventType type, int, int, unsigned)
{
    if (type != ButtonEventType::LeftRelease)
        return;
    if (!cards_.empty())
        Send(
            FindDropTarget(), {.Code = MessageCardsDropped,
                               .P1 = AbsoluteX(),
                               .P2 = AbsoluteY(),
                               .P3 = Children().front(),
                               .P4 = this});
    Destroy(this);
}

// Somebody else may have taken the mouse.
void DeckEditDragContainer::HandleTimerTick()
{
    if (MouseOwner != this)
        Destroy(this);
}

void DeckEditDragContainer::Leaving()
{
    RedrawCards();
    for (const Card& card : cards_) {
        if (card.Original) {
            card.Original->Enable();
            card.Original->RedrawRegion();
        }
    }
    GUIDragObjectContainer::Leaving();
}
