#include "client/shell/server_clock.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "client/session/login_session.h"
#include "client/shell/fonts.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>

int TimeDiff = 0;
int TimeZoneDiff = 0;

namespace {

constexpr int hour = 60; // in minutes

// The player's own hour and minute, whatever the server's time zone.
std::tm ShownTime()
{
    const std::time_t time = KestTime();
    std::tm local = *std::localtime(&time);
    local.tm_hour = ((local.tm_hour - TimeZoneDiff) % 24 + 24) % 24;
    return local;
}

void FindTimeZoneDiff()
{
    const int minutes = int(KestTime() / 60 - platform::WallTime() / 60);
    const int distance = std::abs(minutes);
    if (distance <= 45)
        return;
    const int hours = std::max(distance / hour + (distance % hour > 30), 1);
    TimeZoneDiff = minutes > 0 ? hours : -hours;
}

} // namespace

int64_t KestTime()
{
    return platform::WallTime() - TimeDiff;
}

KestTimeClock::KestTimeClock()
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/menupurp.tga"), 0, 0)
{
    Flags |= FlagHelpAbove;
}

void KestTimeClock::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    const std::tm time = ShownTime();
    const int on_dial = (time.tm_hour + 11) % 12 + 1;
    const char* const half = time.tm_hour < 12 ? "am" : "pm";
    CardTextRenderingFonts[4]->Print(
        x + X + 1, y + Y, StringPrintF("@%c%2d:%02d %s", colour_, on_dial, time.tm_min, half));
}

void KestTimeClock::HandleTimerTick()
{
    FindTimeZoneDiff();
    const auto seconds_left = Session.SecondsToReconnect();
    HelpString = GetString("Valdrin Dorure Time. \nConnected.");
    char colour = 'W';
    if (seconds_left) {
        HelpString = SPrintF(
            GetFormat("Valdrin Dorure Time. \nAttempting to re-connect.\n%d seconds remaining"),
            *seconds_left);
        colour = colour_ == 'R' ? 'Y' : 'R';
    }
    const int minute = ShownTime().tm_min;
    if (std::exchange(last_minute_, minute) != minute || std::exchange(colour_, colour) != colour)
        RedrawRegion();
}
