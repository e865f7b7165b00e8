#pragma once

#include "sound/continuous_sounds.h"

#include <cstdint>
#include <optional>

// A player's life as his panel shows it: the number walks to each new total point by point, to a
// sound. Main thread only.
class LifeCounter {
public:
    explicit LifeCounter(int volume);

    // The first total shows at once.
    void SetLives(int life, bool with_sound);

    // Takes the next step when it is due.
    void Update();
    void Stop();

    // What the panel is to draw now.
    struct Look {
        std::optional<int> ShownLife; // nothing before the first total
        int Mood = 0;                 // of the face: from 0, hale, to 4, beaten
        bool Flashes = false;         // the face shows the wound
        std::optional<int> GainFrame; // from 0 to 5, over the face

        bool operator==(const Look&) const = default;
    };
    Look Now() const;
    bool Moves() const { return loss_showing_ || gain_showing_ || shown_life_ != life_; }

private:
    std::optional<int> life_, shown_life_;
    uint32_t last_life_step_ = 0; // or when the total came
    bool loss_showing_ = false, gain_showing_ = false;
    uint32_t gain_start_ = 0;
    uint32_t gain_frame_counter_ = 0; // ticks since then, counted round
    ContinuousSound gain_sound_, loss_sound_;
};
