#pragma once

#include "client/decks/piles.h"
#include "gui/drag_object_container.h"
#include "gui/toolkit_messages.h"

#include <vector>

class FramedValdrinCardListBox;

// Pixels by which the pointer moves with the button held before a drag begins.
constexpr int DragDistance = 4;

// Cards under way: translucent copies that follow the pointer. It holds the mouse. When the button
// is let go, the panel under the middle of the lead card gets MessageCardsDropped, and the
// container ends.
class DeckEditDragContainer : public GUIDragObjectContainer {
public:
    // To what it is let go over: P1, P2 the lead card's upper left corner on the screen, P3 that
    // card, P4 the container. Handled when the cards are taken. A panel that passes it on puts
    // itself in as P3.
    static constexpr int MessageCardsDropped = MessagePointerReleasedInBox;

    struct Card {
        int CardID;
        GUIRef<CardWindow> Original; // in a pile, where it is hidden meanwhile; else null
        Pile From;
    };

    // Takes what is selected in the panel, led by the card or row that was pressed at a place on
    // the screen. Without a panel the lead is a land to be added.
    DeckEditDragContainer(
        GUIObject* editor, FramedValdrinCardListBox* source, GUIObject* lead, int x, int y);

    const bool BringsLand;
    const GUIRef<FramedValdrinCardListBox> Source;
    const std::vector<Card>& Cards() const { return cards_; } // the lead first, like its children

    // The copy that a card stands for in the source, or null when that is gone.
    ValdrinCardEntry* EntryOf(const Card& card) const;
    int DeepestStack() const;

    // Besides panels, windows with this GUIObjectType take drops.
    static constexpr int DropTargetType = 706;

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    void HandleTimerTick() override;

protected:
    ~DeckEditDragContainer() override = default;
    void Leaving() override;

private:
    void Take(GUIObject* card_or_row, const GUIObject* lead);
    void RedrawCards();
    GUIObject* FindDropTarget() const;

    std::vector<Card> cards_;
    bool from_piles_ = false;
    int grip_x_ = 0, grip_y_ = 0; // the pointer's place in the lead card
};
