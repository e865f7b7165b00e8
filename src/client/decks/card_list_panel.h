#pragma once

#include "card_views/card_lists.h"
#include "gui/framed_window.h"

#include <set>
#include <vector>

class GUIToggleButton;
class ValdrinCardListBox;
class VisualDeckWindow;

// The window of one card list in a deck editor, with a button that switches between rows and
// pictures. Which it shows is the list's ViewMode. What the player does with the cards, and drops
// on it, it passes on to the editor (DeckEditorWindow::Message).
class FramedValdrinCardListBox : public GUIFramedWindow {
public:
    enum Role { Deck = 1, Sideboard = 2, Pool = 3 }; // also what a TeamPlace is

    // The list must outlive it.
    FramedValdrinCardListBox(ValdrinCardList& list, Role role, GUIObject* editor);

    ValdrinCardList& List;
    const Role Is;
    ValdrinCardListBox* const Rows;
    VisualDeckWindow* const Pictures;

    bool ShowsPictures() const { return List.ViewMode == ValdrinCardList::Piles; }
    bool ShowsPiles() const { return ShowsPictures() && Is != Pool; }

    // One of these follows each change of the list; the second when only copies with these name
    // tokens have changed.
    void Refresh();
    void Refresh(const std::set<int>& names);
    void ScrollToTop();

    // Of cards or rows, whichever it shows.
    std::vector<GUIObject*> Selection() const; // the top one first
    void ClearSelection();
    ValdrinCardEntry* EntryOf(const GUIObject* card_or_row) const; // or null

    static constexpr int ObjectType = 704;
    int GUIObjectType(int, int) override { return ObjectType; }

    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~FramedValdrinCardListBox() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    bool TellEditor(GUIMessage message);
    bool HandleRowMessage(const GUIMessage& message);

    const GUIRef<GUIObject> editor_;
    int shows_pictures_ = 0; // as the button wants it
    GUIToggleButton* const view_button_;
};
