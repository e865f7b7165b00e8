#include "sound/sound_steps.h"

#include "sound/continuous_sounds.h"
#include "sound/sound_effects.h"

namespace {

constexpr ProgramStep start[] = {{"InitializeSound", InitializeSound}};
constexpr ProgramStep exit_steps[] = {
    {"EndAllSounds", EndAllSounds},
    {"KillContinuousSounds", KillContinuousSounds},
};

} // namespace

const LibrarySteps SoundSteps = {start, exit_steps};
