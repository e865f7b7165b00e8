#include "client/draft/draft_motion.h"

#include "base/text_format.h"
#include "base/ticks.h"
#include "client/main_window.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/animation.h"
#include "gui/balloon_help.h"

#include <algorithm>

namespace {

constexpr int flight_ticks = 32;

// A frame of the coin shows for two steps, the last one for seven.
constexpr int step_ticks = 2, frame_ticks = 2 * step_ticks, last_frame = 30;
constexpr int toss_ticks = last_frame * frame_ticks + 7 * step_ticks;

constexpr uint32_t while_it_rests = FlagDisabled | FlagMouseTransparent | FlagTransparent;

} // namespace

FlyingCardWindow::FlyingCardWindow()
{
    Flags |= while_it_rests;
}

void FlyingCardWindow::Fly(int card_id, const Area& from, const Area& to)
{
    KillBalloonHelp();
    from_ = from;
    to_ = to;
    start_.reset();
    PlaceAt(from);
    ShowCard(card_id);
    LayoutChildren();
    Enable();
    BringToFront();
    RedrawRegion();
}

void FlyingCardWindow::Animate()
{
    RedrawRegion();
    start_ = start_.value_or(GetTimerCount());
    const uint32_t ticks = GetTimerCount() - *start_;
    if (ticks >= flight_ticks) {
        Disable();
        ActivateWindowAndOrBeep(Parent, "sounds/chirp.wav");
        return;
    }
    const auto now = [&](int Area::*side) {
        return int(from_.*side + double(to_.*side - from_.*side) * ticks / flight_ticks);
    };
    PlaceAt({now(&Area::X), now(&Area::Y), now(&Area::Width), now(&Area::Height)});
    LayoutChildren();
    RedrawRegion();
    CallAnimateAgainIn(1);
}

CoinTossWindow::CoinTossWindow() : GUIObject(0, 0, 0, 0)
{
    Flags |= while_it_rests;
}

void CoinTossWindow::Toss(bool heads)
{
    heads_ = heads;
    start_ = GetTimerCount();
    Enable();
    ShowFrame(0);
}

void CoinTossWindow::ShowFrame(int frame)
{
    picture_ = CurGfxDevice->LoadTexture(
        StringPrintF("ctossani/%s%05d.tga", heads_ ? "hto" : "tto", frame));
    Width = picture_->Width;
    Height = picture_->Height;
    Redraw();
}

void CoinTossWindow::Draw(int x, int y)
{
    CurGfxDevice->CopyTMap(x + X, y + Y, picture_);
}

void CoinTossWindow::Animate()
{
    const uint32_t ticks = GetTimerCount() - start_;
    if (ticks >= toss_ticks) {
        Redraw();
        Disable();
        return;
    }
    ShowFrame(std::min(int(ticks) / frame_ticks, last_frame));
    CallAnimateAgainIn(step_ticks);
}
