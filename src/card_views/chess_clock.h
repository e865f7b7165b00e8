#pragma once

#include "gui/backdrop_window.h"
#include "sound/continuous_sounds.h"

// The small clock that shows how much time a player has left, in figures and with a hand that goes
// round once an hour. What it shows only ever falls. It is hidden until it is given a time.
class ChessClock : public GUIBackdropWindow {
public:
    ChessClock();

    bool TickEnabled = false; // it is heard while it runs and warns
    int WarningMinutes = 2;   // below so many it blinks

    void SetTime(int seconds_left, bool running);
    void Stop();

    void Draw(int x, int y) override;
    void HandleTimerTick() override;

protected:
    ~ChessClock() override = default;
    void Leaving() override;

private:
    void DrawHand(int centre_x, int centre_y) const;

    bool running_ = false;
    int seconds_left_ = 0;
    int base_seconds_ = 0; // left at the start time
    uint32_t start_time_ = 0;
    int last_shown_ = 0; // 0 takes any time
    ContinuousSound tick_sound_;
};
