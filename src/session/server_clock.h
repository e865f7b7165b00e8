#pragma once

#include "gui/backdrop_window.h"

#include <cstdint>
#include <string>

// The server's time, by which tournaments run.

// In seconds since 1970.
int64_t KestTime();

// By how many seconds the computer's clock is ahead of the server's.
extern int TimeDiff;

// By how many hours it is behind because the server is in another time zone. A smaller difference
// than 45 minutes is only a wrong clock and changes nothing.
extern int TimeZoneDiff;

// A server's time as the player's clock has it.
std::string MakeTimeString(int64_t time); // "at 1:05pm" or "tomorrow at 12:07am"
std::string
MakeTimeDateString(int64_t time); // "Friday, May 3 1:05pm", with another year "May 3 2030"

// The clock at the right end of the task bar's line. It blinks while the connection is lost.
class KestTimeClock : public GUIBackdropWindow {
public:
    KestTimeClock();

    void Draw(int x, int y) override;
    void HandleTimerTick() override;

protected:
    ~KestTimeClock() override = default;

private:
    char colour_ = 'W';
    int last_minute_ = 0;
};
