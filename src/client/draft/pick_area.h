#pragma once

#include "client/draft/draft_card.h"
#include "client/draft/draft_state.h"
#include "gui/backdrop_window.h"
#include "platform/os_clock.h"

// The cards on offer, with the frames of turn, time and reserves. It tells its parent of clicks.
// Main thread only.
class CardSelectionWindow : public GUIBackdropWindow {
public:
    CardSelectionWindow(const DraftState& state, DraftCardWindow* large_view);

    void FollowState();
    void RedrawWithFrame();

    // For what comes under the pointer by itself, as each new pack does: a click in its first
    // second was meant for something else.
    void PassClicksOver();

    const std::vector<DraftCardWindow*>& Cards() const { return cards_; } // by their places
    Area PlaceInRoom(int place) const;

    void Draw(int x, int y) override;
    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;

protected:
    ~CardSelectionWindow() override = default;

private:
    const Colour* FrameColour() const; // or null

    const DraftState& state_;
    DraftCardWindow* const large_view_;
    std::vector<DraftCard> shown_;
    std::vector<DraftCardWindow*> cards_;
    platform::nanoseconds takes_clicks_from_{};
};
