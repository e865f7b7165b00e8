#pragma once

#include "client/decks/card_list_panel.h"
#include "client/decks/deck_file.h"
#include "gfx/draw_target.h"
#include "gui/backdrop_window.h"

// A deck with the two panels that show it. Both begin as piles.
class DeckPanels : public GUIGroupWindow {
public:
    enum Arrangement { SideBySide, SideboardAbove };
    DeckPanels(GUIObject* editor, Arrangement arrangement);

    ValdrinDeck Deck;
    FramedValdrinCardListBox *const Main, *const Sideboard;

    void Refresh();

    // After both lists have been replaced: gives stray copies piles and shows the lists from the
    // top.
    void ShowNewDeck();

    bool AreMinimized() const { return Main->IsMinimized() && Sideboard->IsMinimized(); }

    void LayoutChildren() override;

protected:
    ~DeckPanels() override = default;

private:
    const Arrangement arrangement_;
};

constexpr int EditorGap = 4; // pixels between the parts of an editor

// Cuts an area in two, of which the first gets so many percent. A part that is not wanted leaves
// its room to the other.
struct Share {
    bool IsWanted;
    GUIObject& Window;
};
enum class Cut { Across, Down };
void ShareRoom(const Area& room, Cut cut, int percent, const Share& first, const Share& second);
