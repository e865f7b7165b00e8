#pragma once

#include "client/draft/draft_card.h"
#include "client/draft/draft_state.h"
#include "gui/backdrop_window.h"

class GUIButton;

// The packs that are still to come, the stack of the player's picks, and the buttons Picks and
// Resign, whose messages go on to its parent. Main thread only.
class DraftOrderWindow : public GUIBackdropWindow {
public:
    DraftOrderWindow(
        const DraftState& state, std::array<int, 2> later_packs, DraftCardWindow* large_view);

    DraftCardWindow *const SecondPack, *const ThirdPack;
    GUIObject* const Stack;

    void Draw(int x, int y) override;
    void LayoutChildren() override; // also follows the state

protected:
    ~DraftOrderWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    int PacksToShow() const;

    const DraftState& state_;
    GUIButton *const resign_, *const picks_;
};
