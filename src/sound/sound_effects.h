#pragma once

#include "base/bytes.h"

#include <string>

// Short sounds. Main thread only.

// Start step: reads the player's sound settings, game.cfg.
void InitializeSound();

// The loudness of all sounds, out of 128.
constexpr int GlobalSoundEffectVolume = 100;

// Effects have these of the platform's voices, ten for each of their two classes. The others belong
// to continuous sounds.
constexpr int EffectVoices = 20;

// A sound that is played once: SoundEffect("sounds/click.wav").Play(). It is heard to its end, also
// when its SoundEffect is gone.
class SoundEffect {
public:
    explicit SoundEffect(const std::string& name);

    // False when it won't be heard, because there is no such sound or all voices of the class, 0 or
    // 1, are taken.
    bool Play(int voice_class = 0) const;

    int Volume = 100; // 0 to 100
    int Pan = 64;     // from 0, left, to 127, right

private:
    const Bytes* sample_;
};
