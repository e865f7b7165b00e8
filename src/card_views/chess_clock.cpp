#include "card_views/chess_clock.h"

#include "base/ticks.h"
#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/fonts.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr int ticks_a_second = 64, minute = 60, hour = 3600;
constexpr int tick_volume = 77;

// With much time left the figures move in quarters of a minute.
int RoundedForShowing(int seconds)
{
    return seconds >= 2 * minute ? seconds - seconds % (minute / 4) : std::max(seconds, 0);
}

} // namespace

ChessClock::ChessClock() : GUIBackdropWindow(CurGfxDevice->LoadTexture("playarea/tclock.tga"), 0, 0)
{
    Width = 61;
    Height = 25;
    Flags |= FlagDisabled;
    tick_sound_.KeepsPlaying = true;
    tick_sound_.SetSample("sounds/tick.wav");
    tick_sound_.SetVolume(tick_volume);
}

void ChessClock::SetTime(int seconds_left, bool running)
{
    seconds_left_ = base_seconds_ = seconds_left;
    start_time_ = GetTimerCount();
    running_ = running;
    Enable();
    HandleTimerTick();
}

void ChessClock::Stop()
{
    running_ = false;
    tick_sound_.Stop();
}

void ChessClock::HandleTimerTick()
{
    if (running_)
        seconds_left_ = base_seconds_ - int((GetTimerCount() - start_time_) / ticks_a_second);
    const int seconds = RoundedForShowing(seconds_left_);
    const bool warns = seconds > 0 && seconds < WarningMinutes * minute;
    tick_sound_.SetImportance(running_ && TickEnabled && warns);
    if (seconds < last_shown_ || (last_shown_ == 0 && seconds > 0)) {
        last_shown_ = seconds;
        RedrawRegion();
    }
}

void ChessClock::Draw(int x, int y)
{
    GUIBackdropWindow::Draw(x, y);
    x += X;
    y += Y;
    CurGfxDevice->DarkenRect25Percent(x, y, Width, Height);
    DrawHand(x + 48, y + 12);
    const bool blinks = last_shown_ < WarningMinutes * minute && last_shown_ % 2 == 1;
    CardTextRenderingFonts[4]->Print(
        x + 6, y + 5,
        StringPrintF(
            "@%c@Z%02d:%02d", blinks ? 'R' : 'G', last_shown_ / minute, last_shown_ % minute));
}

void ChessClock::DrawHand(int centre_x, int centre_y) const
{
    TextureMap* const texture = CurGfxDevice->LoadTexture("icons/white.tga");
    float u, v;
    texture->GetTextureMapScales(u, v);
    VertexT corners[] = {{-1, 0, 1, 0, 0}, {1, 0, 1, u, 0}, {1, -10, 1, u, v}, {-1, -10, 1, 0, v}};
    const float angle = float(last_shown_ % hour) * 2 * std::numbers::pi_v<float> / hour;
    for (VertexT& corner : corners) {
        const float dx = corner.X, dy = corner.Y;
        corner.X = float(centre_x) + dx * std::cos(angle) - dy * std::sin(angle);
        corner.Y = float(centre_y) + dx * std::sin(angle) + dy * std::cos(angle);
    }
    CurGfxDevice->SetTextureMode(texture, 0x80, nullptr);
    CurGfxDevice->SetConstColorVal(0, 0, 0);
    CurGfxDevice->TmapLEPoly(corners, int(std::size(corners)));
}

void ChessClock::Leaving()
{
    Stop();
    GUIBackdropWindow::Leaving();
}
