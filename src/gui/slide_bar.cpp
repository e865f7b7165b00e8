#include "gui/slide_bar.h"

#include "gfx/gfx_device.h"
#include "gui/toolkit_messages.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int frame = 2, knob_width = 6;

GUIBackdropWindow* NewPanel(const char* texture, int x, int y, int w, int h)
{
    auto* const panel = new GUIBackdropWindow(CurGfxDevice->LoadTexture(texture), x, y);
    panel->Width = w;
    panel->Height = h;
    panel->Flags |= FlagMouseTransparent; // the bar has the help text
    return panel;
}

} // namespace

GUIHorizontalSlideBar::GUIHorizontalSlideBar(
    GUIObject* target, int x, int y, int w, int h, int minimum, int maximum, int value)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/dropdown.tga"), x, y), target_(target),
      minimum_(minimum), range_(std::max(1, maximum - minimum))
{
    Width = w;
    Height = h;
    track_ = NewPanel("backgrnd/menublue.tga", frame, frame, w - 2 * frame, h - 2 * frame);
    knob_ = NewPanel("backgrnd/menugold.tga", 0, 0, knob_width, track_->Height);
    knob_->Flags |= FlagRaisedBevel | FlagStretchTexture;
    AddChild(track_);
    track_->AddChild(knob_);
    const double steps = std::clamp(value - minimum, 0, range_);
    knob_->X = int(std::lround(steps * Room() / range_));
}

int GUIHorizontalSlideBar::Room() const
{
    return std::max(1, track_->Width - knob_width);
}

void GUIHorizontalSlideBar::MoveKnob(int x)
{
    knob_->X = std::clamp(x, 0, Room());
    RedrawRegion();
    const int steps = int(std::lround(double(knob_->X) * range_ / Room()));
    Send(target_, {.Code = MessageSlideMoved, .P1 = minimum_ + steps});
}

void GUIHorizontalSlideBar::DoButtonEvent(ButtonEventType type, int x, int, unsigned)
{
    if (type == ButtonEventType::LeftRelease && MouseOwner == this)
        MouseOwner = nullptr;
    if (!IsAnyLeftPress(type))
        return;
    const auto Grip = [&] { return x - frame - knob_->X; };
    const auto OnKnob = [&] { return Grip() >= 0 && Grip() < knob_width; };
    if (!OnKnob()) {
        // It comes to the pointer, or a part of the way.
        const int farthest = track_->Width / 6;
        MoveKnob(knob_->X + std::clamp(Grip(), -farthest, farthest));
    }
    if (OnKnob())
        MouseOwner = this;
    grip_ = Grip();
}

void GUIHorizontalSlideBar::DoMouseMovement(int x, int, unsigned)
{
    if (MouseOwner == this)
        MoveKnob(x - frame - grip_);
}
