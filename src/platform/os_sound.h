#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <span>
#include <string>

// The sound card and the microphone. Nobody waits for them: what is asked of them is done on a
// thread of their own. The card is in use only while there is something to hear, so that a silent
// program sleeps. Main thread only, but for QueueSpeech.
namespace platform {

// Cleared by a player who wants no sound, and when there is no sound card. Then nothing is heard,
// and nothing is an error.
extern std::atomic<bool> SoundIsOn;

// Told what goes wrong with a device or a sound, on another thread.
extern void (*NoteSoundTrouble)(const std::string& what);

// Voices play side by side, one sound each.
constexpr int SoundVoices = 24;

struct VoiceSettings {
    int Volume = 127; // 0 to 127
    int Pan = 64;     // from 0, left, to 127, right
    bool Loops = false;
};

// Plays the bytes of a WAV file, which must stay until they have ended, in place of what the voice
// plays.
void StartVoice(int voice, std::span<const uint8_t> wav, const VoiceSettings& settings);
void SetVoiceVolume(int voice, int volume);
void PauseVoice(int voice, bool paused);
void EndVoice(int voice);
bool VoiceHasEnded(int voice);

// Speech has 8,000 samples a second.
using Speech = std::span<const int16_t>;

// Adds to the speech that is played. What comes while ten seconds wait is lost. Any thread may
// call.
void QueueSpeech(Speech speech);

// Hands over what the microphone hears, 1,280 samples at a time, on another thread. No more comes
// when StopMicrophone has returned.
void StartMicrophone(std::function<void(Speech)> listener);
void StopMicrophone();

} // namespace platform
