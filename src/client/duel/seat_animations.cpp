#include "client/duel/seat_animations.h"

#include "base/ticks.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"
#include "gui/animation.h"
#include "gui/gui_object.h"

#include <algorithm>

namespace {

constexpr int texture_clock = 1; // the one of AnimTextureClocks that their textures follow

} // namespace

void SeatAnimations::Take(const std::vector<SeatAnimation>& animations, int seat)
{
    std::erase_if(running_, [&](const Running& old) {
        return std::ranges::none_of(animations, [&](const SeatAnimation& named) {
            return named.Seat == seat && named.ID == old.Asked.ID;
        });
    });
    for (const SeatAnimation& named : animations) {
        const auto is_it = [&](const Running& old) { return old.Asked.ID == named.ID; };
        if (named.Seat != seat || std::ranges::any_of(running_, is_it))
            continue;
        TextureMap* const texture = CurGfxDevice->LoadTextureIfThere(named.Texture);
        const bool holds = named.AnimFlags & SeatAnimation::Holds && named.LastFrame > 0;
        if (texture)
            running_.insert(running_.begin(), {named, texture, holds, {}, {}});
    }
}

bool SeatAnimations::Holds() const
{
    return std::ranges::any_of(running_, &Running::Holds);
}

void SeatAnimations::EndHolds()
{
    for (Running& animation : running_)
        animation.Holds = false;
}

void SeatAnimations::Animate(int panel_width)
{
    for (Running& animation : running_) {
        const SeatAnimation& asked = animation.Asked;
        const uint32_t now = GetTimerCount();
        animation.StartTime = animation.StartTime.value_or(now);
        const uint32_t age = now - *animation.StartTime;
        if (const std::optional<int> frame = asked.FrameAfter(age); frame != animation.Frame) {
            animation.Frame = frame;
            const Area place = PlaceOf(animation, panel_width);
            area_.RedrawRegion(place.X, place.Y, place.Right(), place.Bottom());
        }

        const uint32_t delay = uint32_t(asked.FrameDelay), period = uint32_t(asked.TicksPerFrame);
        const bool is_through =
            age >= delay + uint32_t(asked.LastFrame - asked.FirstFrame) * period;
        animation.Holds &= !is_through;
        if (!is_through || asked.AnimFlags & SeatAnimation::Loops)
            CallAnimateAgainIn(int(age < delay ? delay - age : period - (age - delay) % period));
    }
}

void SeatAnimations::Draw(int x, int y, int panel_width) const
{
    for (const Running& animation : running_) {
        if (!animation.Frame)
            continue;
        const Area place = PlaceOf(animation, panel_width);
        AnimTextureClocks[texture_clock] = *animation.Frame;
        CurGfxDevice->CopyTMap(x + place.X, y + place.Y, animation.Texture);
    }
}

Area SeatAnimations::PlaceOf(const Running& animation, int panel_width) const
{
    const int width = animation.Texture->Width, height = animation.Texture->Height;
    const int x = std::min(int(animation.Asked.PosX * float(area_.Width)), area_.Width - width);
    const int y = std::min(int(animation.Asked.PosY * float(area_.Height)), area_.Height - height);
    return {x + panel_width / 2, y, width, height};
}
