#include "session/server_clock.h"

#include "base/localised_text.h"
#include "base/text_format.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/fonts.h"
#include "session/login_session.h"

#include <algorithm>
#include <cstdlib>
#include <ctime>

int TimeDiff = 0;
int TimeZoneDiff = 0;

namespace {

constexpr int hour = 60; // in minutes

constexpr const char* days_of_the_week[] = {
    "Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday",
};
constexpr const char* months_of_the_year[] = {
    "January", "February", "March",     "April",   "May",      "June",
    "July",    "August",   "September", "October", "November", "December",
};

// The player's own day and hour, whatever the server's time zone.
std::tm PlayersTime(int64_t server_time)
{
    const std::time_t time = server_time - int64_t(TimeZoneDiff) * hour * 60;
    return *std::localtime(&time);
}

int HourOnDial(const std::tm& time)
{
    return (time.tm_hour + 11) % 12 + 1;
}

const char* HalfOfDay(const std::tm& time)
{
    return time.tm_hour < 12 ? "am" : "pm";
}

std::string ClockText(const std::tm& time)
{
    return StringPrintF("%d:%02d%s", HourOnDial(time), time.tm_min, HalfOfDay(time));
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

std::string MakeTimeString(int64_t time)
{
    const std::tm now = PlayersTime(platform::WallTime()), then = PlayersTime(time);
    const bool tomorrow =
        then.tm_year == now.tm_year && then.tm_mon == now.tm_mon && then.tm_mday == now.tm_mday + 1;
    return (tomorrow ? "tomorrow at " : "at ") + ClockText(then);
}

std::string MakeTimeDateString(int64_t time)
{
    const std::tm now = PlayersTime(platform::WallTime()), then = PlayersTime(time);
    const std::string year = then.tm_year == now.tm_year ? "" : SPrintF(" %d", then.tm_year + 1900);
    return SPrintF(
        "%s, %s %d%s %s", days_of_the_week[then.tm_wday], months_of_the_year[then.tm_mon],
        then.tm_mday, year, ClockText(then));
}

KestTimeClock::KestTimeClock()
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/menupurp.tga"), 0, 0)
{
    Flags |= FlagHelpAbove;
}

void KestTimeClock::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    const std::tm time = PlayersTime(KestTime());
    CardTextRenderingFonts[4]->Print(
        x + X + 1, y + Y,
        StringPrintF("@%c%2d:%02d %s", colour_, HourOnDial(time), time.tm_min, HalfOfDay(time)));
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
    const int minute = PlayersTime(KestTime()).tm_min;
    if (std::exchange(last_minute_, minute) != minute || std::exchange(colour_, colour) != colour)
        RedrawRegion();
}
