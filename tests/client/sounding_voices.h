#pragma once

#include "platform/os_sound.h"
#include "sound/sound_effects.h"

// How many effects are playing. On a SoundCard to which nobody listens none ends.
inline int SoundingVoices()
{
    int count = 0;
    for (int voice = 0; voice < EffectVoices; ++voice)
        count += !platform::VoiceHasEnded(voice);
    return count;
}
