#pragma once

#include "platform/os_sound.h"
#include "sound/sound_effects.h"

// How many effects are playing, or of more voices. On a SoundCard to which nobody listens none
// ends.
inline int SoundingVoices(int among_first = EffectVoices)
{
    int count = 0;
    for (int voice = 0; voice < among_first; ++voice)
        count += !platform::VoiceHasEnded(voice);
    return count;
}
