#include "gui/toolkit_sounds.h"

#include "sound/sound_effects.h"

namespace {

bool enabled = true;

} // namespace

void GUIPlaySound(const std::string& name)
{
    if (enabled)
        SoundEffect(name).Play();
}

void GUIEnableSoundEffects()
{
    enabled = true;
}

void GUIDisableSoundEffects()
{
    enabled = false;
}
