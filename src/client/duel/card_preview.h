#pragma once

#include "card_views/card_window.h"
#include "client/duel/game_state.h"
#include "client/duel/table_layout.h"

// The large card at the upper left of a duel's table: the one that was last pointed at.
class CardPreviewWindow : public CardWindow {
public:
    CardPreviewWindow();

    void Show(const CardWindow& card);
    void ShowPrinted(int card_id); // unless there is no such card

    // Keeps up with what a new state says of its card.
    void Follow(const std::vector<ValdrinThing>& things);

    void Place(const TableLayout& layout);

protected:
    ~CardPreviewWindow() override = default;
};
