#pragma once

#include "client/decks/card_groups.h"
#include "client/decks/deck_card_window.h"
#include "client/decks/piles.h"
#include "gfx/draw_target.h"

#include <vector>

class GUIScrollBar;

// A card list as pictures: a deck in piles on a grid, a pool with a cell for each CardGroup. The
// player selects cards by presses and with a rubber band, and sorts the piles from a menu. The
// parent hears what he does (DeckEditorWindow::Message).
//
// The card windows belong to the list's entries. A pool has windows only for the cells that can be
// seen or are selected.
class VisualDeckWindow : public GUIObject {
public:
    // It joins the panel, and so do its scroll bars. The list must outlive it.
    VisualDeckWindow(GUIObject* panel, ValdrinCardList& list, TextureMap* backdrop);

    PileRule Rule = PileRule::Colour; // the last one chosen
    bool MarksUnowned = true;         // copies without a serial have blue names
    int OtherTeamPlace = -1;          // copies with this TeamPlace are translucent
    std::string EmptyText;            // markup, for a pool that shows no card

    // The place in the panel that it shares with its scroll bars.
    void SetRoom(const Area& room);

    // After each change of the list, before anything else is called.
    void Refresh();
    void SortIntoPiles(PileRule rule);

    void ScrollToTop();
    void ScrollTo(const ValdrinCardEntry& entry);
    void ScrollBackTo(Pile pile); // if it lies above what is seen, or left of it

    void Select(const ValdrinCardEntry& entry); // beside the others
    void ClearSelections();
    std::vector<DeckEditCardWindow*> SelectedCards() const; // the top one first

    // The pile for a card that is let go with its upper left corner at a place on the screen. It
    // comes with a stack of so many cards.
    Pile PileAt(int x, int y, int stack) const;

    void Draw(int x, int y) override;
    void LayoutChildren() override {}
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    void Disable() override;

    int TotalVerticalElements() const override { return total_height_; }
    int NDisplayedVerticalElements() const override { return Height; }
    int FirstDisplayedVerticalElement() const override { return ScrollY; }
    int TotalHorizontalElements() const override { return total_width_; }
    int NDisplayedHorizontalElements() const override { return Width; }
    int FirstDisplayedHorizontalElement() const override { return ScrollX; }
    float GetScrollYSpeed() const override;
    float GetScrollXSpeed() const override;

protected:
    ~VisualDeckWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    // visual_deck_window.cpp: where the cards lie
    GUIScrollBar* AddBar(GUIObject* panel, bool vertical);
    int CellWidth() const;
    int RowPitch(int deepest_pile) const;
    Area PlaceOf(Pile pile, int cards_below = 0) const;
    Pile CellOf(size_t group) const;
    std::vector<CardGroup>::const_iterator GroupOf(const ValdrinCardEntry& entry) const;
    DeckEditCardWindow* ShowCard(ValdrinCardEntry& entry, const Area& place);
    DeckEditCardWindow* ShowGroup(size_t group);
    void LayOutPiles();
    void LayOutPool();
    void ShowVisibleGroups();
    void DrawEmptyText(int left, int top) const;
    void CheckNeedScrollBars() override;
    void Scroll(int x, int y);

    // visual_deck_input.cpp: the mouse
    std::vector<DeckEditCardWindow*> Cards() const; // the top one first
    DeckEditCardWindow* CardAt(int x, int y) const;
    void Press(DeckEditCardWindow* card, int x, int y, bool shift);
    CardBox Band() const;
    void DrawBand(int x, int y) const;
    void OpenMenu(int x, int y);
    void DoMenuChoice(int choice);

    ValdrinCardList& list_;
    TextureMap* const backdrop_;
    GUIScrollBar *const vertical_bar_, *const horizontal_bar_;

    Area room_{};
    DeckCardLook look_ = PreferredDeckCardLook();
    int deepest_pile_ = 1;
    int total_width_ = 0, total_height_ = 0;

    std::vector<CardGroup> groups_; // of a pool, in rows of so many:
    int pool_columns_ = 1;

    int press_x_ = 0, press_y_ = 0, drag_x_ = 0, drag_y_ = 0; // the rubber band's corners
};
