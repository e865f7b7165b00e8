#pragma once

#include "client/decks/deck_panels.h"
#include "client/decks/piles.h"
#include "gui/toolkit_messages.h"

#include <optional>
#include <set>
#include <string>
#include <vector>

class DeckEditDragContainer;
class LargeCardWindow;
class StatisticsWindow;

// What both deck editors are: a tab of the main window with buttons and the status on top, the
// large card at the left, and the player's deck and sideboard, whose cards he moves with the mouse.
// ConstructedEditorWindow and GameEditorWindow say where cards come from and where the deck goes.
// Main thread only.
class DeckEditorWindow : public GUIBackdropWindow {
public:
    using Panel = FramedValdrinCardListBox;

    // What its parts tell it.
    enum Message {
        // From a card or a row. P1, P2 the pointer on the screen, P3 the DeckEditCardWindow or the
        // TextLine. A panel that passes one on puts itself in as P4; a land's has none.
        MessageCardDoubleClicked = MessageLineDoubleClicked,
        MessageCardDragged = MessagePointerMovedInBox, // P1, P2 where it was pressed
        MessageCardRightPressed = 0x4000C35B,
        MessageCardPointedAt = 0x4000C35C, // or its row is selected

        // From a view, likewise with its panel.
        MessageViewPressed = 0x40000C3A,
        MessageViewChanged = 0x400026B3, // its mode or its piles
        MessageOpenDisplayPreferences = 0x4000C374,
    };

    DeckPanels* const Own;
    LargeCardWindow* const LargeCard;

    // After the preferred size of the cards or their texts have changed.
    void RefreshPanels();

    // What a double click and the menu do: moves one copy to its closest pile, and shows it.
    void MoveOneCopy(Panel& from, ValdrinCardEntry& entry, Panel& to);

    void DrawChildren(int x, int y) override;
    void LayoutChildren() override;
    bool HandleKey(unsigned key, unsigned modifiers) override;

protected:
    DeckEditorWindow(const char* icon, DeckPanels::Arrangement arrangement);
    ~DeckEditorWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

    struct Status {
        std::string Heading; // markup
        std::string Counts;  // behind those of deck, lands and sideboard
        bool IsSafe = true;  // the deck outlives the program
    };
    static std::string CountText(std::string_view english_label, int count, char colour = 'Y');

    // These stand before the status, from left to right.
    void AddOnTop(GUIObject* control);
    void AddStatisticsButton(bool with_formats);
    void AddHelpButton();

    // Follows every change: shows the status, and keeps the deck safe.
    void GetDeckStatus();

    // The one way by which a copy gets from list to list, or to another pile. Without a pile it
    // takes the closest. The result is the copy in a deck or sideboard, or null when it was refused
    // or is gone. FinishMoves follows.
    ValdrinCardEntry*
    MoveCopy(Panel& from, ValdrinCardEntry& entry, Panel& to, std::optional<Pile> pile = {});
    ValdrinCardEntry* AddCopy(const ValdrinCardEntry& copy, Panel& to, std::optional<Pile> pile);
    void FinishMoves();

    // The panels that the player may change: deck, sideboard, and the pool if there is one.
    std::vector<Panel*> own_panels_;

    // What the two editors do in their own ways.

    // The area below the large card and that to the right of it.
    virtual void LayOutParts(const Area& side, const Area& rest) = 0;
    virtual int SideWidth() const { return 0; } // at least
    virtual Status KeepDeck() = 0;
    virtual bool TakeKey(unsigned key, unsigned modifiers) = 0;

    virtual bool AttemptAddCardToList(const ValdrinCardEntry& entry, Panel& from, Panel& to) const;
    // The copy has left its list. True when the other one doesn't keep it.
    virtual bool EndsIn(Panel& to, ValdrinCardEntry& copy) = 0;
    // Copies with these name tokens have moved, and the panels are about to show it.
    virtual void FollowMoves(const std::set<int>&) {}
    // A land from outside the panels, to the deck. Null when it is refused.
    virtual ValdrinCardEntry* AddLand(int, std::optional<Pile>) { return nullptr; }

private:
    // deck_editor_window.cpp
    std::vector<Panel*> AllPanels() const;
    int LayOutTop();
    void DrawStatus(int x, int y) const;
    void OpenStatistics();

    // deck_editor_moves.cpp
    bool MayChange(const Panel* panel) const;
    bool HandleCardMessage(const GUIMessage& message);
    void MoveOn(Panel& from, const GUIObject* card_or_row);
    void MoveSelectedCardOn();
    void OpenMoveMenu(Panel& from, GUIObject* card_or_row, int x, int y);
    void DoMoveMenuChoice(size_t panel);
    bool Drop(const DeckEditDragContainer& drag, Panel& to, int x, int y);

    std::vector<GUIObject*> on_top_;
    Status status_;
    Area status_place_{};

    GUIRef<StatisticsWindow> statistics_; // null until it is first opened
    bool statistics_have_formats_ = false;

    std::set<int> moved_names_; // since the last FinishMoves

    // What the open menu is about
    GUIRef<Panel> menu_panel_;
    GUIRef<GUIObject> menu_card_;
};
