#include "sound/continuous_sounds.h"

#include "platform/os_sound.h"
#include "sound/samples.h"
#include "sound/sound_effects.h"

#include <algorithm>
#include <array>
#include <vector>

namespace {

// The sounds that are heard, each on the voice behind those of effects.
std::array<ContinuousSound*, platform::SoundVoices - EffectVoices> channels{};

// Those that would like to be, the highest priority first.
std::vector<ContinuousSound*> waiting;

int VoiceOf(ContinuousSound* const* channel)
{
    return EffectVoices + int(channel - channels.begin());
}

} // namespace

void ContinuousSound::SetSample(const std::string& name)
{
    Leave();
    sample_ = FindSample(name);
    Rethink();
}

void ContinuousSound::SetVolume(int volume)
{
    if (volume == given_volume_)
        return;
    given_volume_ = volume;
    volume_ = volume * GlobalSoundEffectVolume / 128;
    Rethink();
}

void ContinuousSound::SetImportance(int level)
{
    level_ = level;
    Rethink();
}

bool ContinuousSound::Play()
{
    Rethink();
    return std::ranges::count(channels, this) > 0;
}

// Finds the sound's new place, and who is heard now.
void ContinuousSound::Rethink()
{
    const int priority = sample_ && volume_ >= 4 ? volume_ * level_ : 0;
    const auto channel = std::ranges::find(channels, this);
    if (channel != channels.end() && priority > 0) {
        priority_ = priority;
        platform::SetVoiceVolume(VoiceOf(channel), volume_);
    } else if (priority != priority_) {
        Leave();
        priority_ = priority;
        if (priority > 0)
            Wait();
    }
    FillChannels();
}

void ContinuousSound::Leave()
{
    priority_ = 0;
    std::erase(waiting, this);
    const auto channel = std::ranges::find(channels, this);
    if (channel == channels.end())
        return;
    platform::EndVoice(VoiceOf(channel));
    *channel = nullptr;
}

// The last to come is the first among equals.
void ContinuousSound::Wait()
{
    const auto place = std::ranges::find_if(
        waiting, [this](const ContinuousSound* other) { return other->priority_ <= priority_; });
    waiting.insert(place, this);
}

void ContinuousSound::FillChannels()
{
    while (!waiting.empty()) {
        ContinuousSound* const best = waiting.front();
        const auto lowest = std::ranges::min_element(channels, {}, PriorityOf);
        if (best->priority_ <= PriorityOf(*lowest))
            return;
        waiting.erase(waiting.begin());
        if (*lowest)
            (*lowest)->Wait();
        *lowest = best;
        platform::StartVoice(
            VoiceOf(lowest), *best->sample_, {.Volume = best->volume_, .Loops = true});
    }
}

void PauseAllContSounds(bool paused)
{
    for (ContinuousSound*& channel : channels)
        if (channel && !channel->KeepsPlaying)
            platform::PauseVoice(VoiceOf(&channel), paused);
}

void EndAllSounds()
{
    for (int voice = 0; voice < EffectVoices; ++voice)
        platform::EndVoice(voice);
    std::vector<ContinuousSound*> sounds = waiting; // first, so that none takes a free voice
    sounds.insert(sounds.end(), channels.begin(), channels.end());
    for (ContinuousSound* sound : sounds)
        if (sound && !sound->KeepsPlaying)
            sound->Stop();
}

void KillContinuousSounds()
{
    for (int voice = EffectVoices; voice < platform::SoundVoices; ++voice)
        platform::EndVoice(voice);
}
