#pragma once

#include "client/duel/seat_animations.h"
#include "client/duel/zone_window.h"

class ChessClock;
class PlayerStatusWindow;
struct SeatLayout;

// One seat's part of the table: its cards in play on its own background, with its status panel and
// its clock.
class InPlayWindow : public PlayAreaWindow {
public:
    InPlayWindow(const Zone& content, const Seating& seats, CardListener& listener);

    // Children
    PlayerStatusWindow* const StatusPanel;
    ChessClock* const Clock;

    SeatAnimations Animations;
    std::string Label; // beside the clock

    // As LoadBackground finds it.
    void SetBackground(std::string_view name, size_t otherwise = 0);

    void TakeDisplayPreferences();
    void TakeStatus(const PlayerStatus& status);
    void TakeClocks(const GameClocks& clocks);
    void Place(const SeatLayout& layout);

    void Draw(int x, int y) override;
    void Animate() override;

protected:
    ~InPlayWindow() override = default;
    int PanelWidth() const override;

private:
    void DrawLabel(int right, int bottom) const;
};
