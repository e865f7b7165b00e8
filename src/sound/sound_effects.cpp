#include "sound/sound_effects.h"

#include "base/log.h"
#include "base/settings_file.h"
#include "platform/os_sound.h"
#include "sound/samples.h"

#include <algorithm>

namespace {

constexpr int voices_in_class = 10;

bool stereo = true;
bool swap_channels = true;

} // namespace

void InitializeSound()
{
    platform::NoteSoundTrouble = [](const std::string& what) { Log("%s", what.c_str()); };
    ConfigRecord records[] = {
        {.Keyword = "Music=", .Type = ConfigRecord::Choice, .Choices = "on|off"},
        {.Keyword = "Stereo=", .Type = ConfigRecord::Choice, .Choices = "on|off"},
        {.Keyword = "SwapChannels=", .Type = ConfigRecord::Choice, .Choices = "off|on"},
    };
    ParseConfigFile("game.cfg", records);
    platform::SoundIsOn = records[0].Value == 0;
    stereo = records[1].Value == 0;
    swap_channels = records[2].Value == 0;
}

SoundEffect::SoundEffect(const std::string& name) : sample_(FindSample(name)) {}

bool SoundEffect::Play(int voice_class) const
{
    if (!sample_ || voice_class < 0 || voice_class >= EffectVoices / voices_in_class)
        return false;
    int voice = voice_class * voices_in_class;
    const int end = voice + voices_in_class;
    while (voice < end && !platform::VoiceHasEnded(voice))
        ++voice;
    if (voice == end)
        return false;
    const int volume = std::min(Volume, 100) * GlobalSoundEffectVolume / 128;
    const int pan = !stereo ? 64 : swap_channels ? 127 - Pan : Pan;
    platform::StartVoice(voice, *sample_, {.Volume = volume, .Pan = pan});
    return true;
}
