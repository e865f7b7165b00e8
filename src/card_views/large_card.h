#pragma once

#include "card_views/card_window.h"

// The large view beside lists of cards. It shows the back of a card until it is given one. Main
// thread only.
class LargeCardWindow : public CardWindow {
public:
    LargeCardWindow();

    void ShowCard(int card_id); // one that the database lacks is passed over

    // Takes the scale that the player has chosen. Its owner calls this at each layout.
    void FollowScale();

protected:
    ~LargeCardWindow() override = default;
};
