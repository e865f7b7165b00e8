#include "client/duel/life_counter.h"

#include "base/ticks.h"

#include <algorithm>
#include <array>
#include <utility>

namespace {

// In ticks
constexpr uint32_t step_time = 32, flash_time = 8;
constexpr uint32_t gain_frame_time = 16, gain_round = 6 * gain_frame_time;
constexpr uint32_t gain_end = 5; // of a round: the glow ends there when the number has arrived

int MoodAt(int life)
{
    constexpr std::array worse_from = {10, 5, 2, 0};
    return int(std::ranges::count_if(worse_from, [&](int limit) { return life <= limit; }));
}

} // namespace

LifeCounter::LifeCounter(int volume)
{
    for (ContinuousSound* sound : {&gain_sound_, &loss_sound_}) {
        sound->KeepsPlaying = true;
        sound->SetVolume(volume);
    }
}

void LifeCounter::SetLives(int life, bool with_sound)
{
    if (!life_)
        life_ = shown_life_ = life;
    if (std::exchange(life_, life) == life)
        return;
    const bool gains = life > shown_life_;
    (gains ? gain_showing_ : loss_showing_) = true;
    last_life_step_ = gain_start_ = GetTimerCount();
    gain_frame_counter_ = 0;
    if (with_sound) {
        ContinuousSound& sound = gains ? gain_sound_ : loss_sound_;
        sound.SetSample(gains ? "sounds/lifegain.wav" : "sounds/lifeloss.wav");
        sound.SetImportance(1);
    }
}

void LifeCounter::Update()
{
    if (!Moves())
        return;
    const uint32_t now = GetTimerCount();
    const uint32_t before = std::exchange(gain_frame_counter_, (now - gain_start_) % gain_round);
    const bool glow_ends = before < gain_end && gain_frame_counter_ >= gain_end;
    if (gain_showing_ && glow_ends && shown_life_ == life_) {
        gain_showing_ = false;
        gain_sound_.Stop();
        loss_sound_.Stop();
    }

    if (now - last_life_step_ <= step_time)
        return;
    if (shown_life_ == life_)
        return Stop();
    *shown_life_ += shown_life_ < life_ ? 1 : -1;
    last_life_step_ = now;
}

void LifeCounter::Stop()
{
    loss_showing_ = gain_showing_ = false;
    gain_sound_.Stop();
    loss_sound_.Stop();
}

LifeCounter::Look LifeCounter::Now() const
{
    const uint32_t now = GetTimerCount();
    Look look = {
        .ShownLife = shown_life_,
        .Mood = life_ ? MoodAt(*life_) : 0,
        .Flashes = loss_showing_ && now - last_life_step_ < step_time && now & flash_time,
    };
    if (gain_showing_)
        look.GainFrame = int(gain_frame_counter_ / gain_frame_time);
    return look;
}
