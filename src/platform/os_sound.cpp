#include "platform/os_sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

namespace platform {

std::atomic<bool> SoundIsOn = true;
void (*NoteSoundTrouble)(const std::string& what) = [](const std::string&) {};

namespace {

constexpr int card_rate = 22'050, speech_rate = 8'000;
constexpr int buffer_size = 512;                            // 23 ms
constexpr int silent_buffers = 3 * card_rate / buffer_size; // before the card is given back
constexpr size_t first_speech = 1'200; // 150 ms, so that a late packet leaves no gap
constexpr size_t most_speech = 10 * speech_rate;
constexpr uint64_t largest_sound = 256 << 20; // bytes
constexpr int microphone_buffer_size = 1'280;

// Does one task after the other on a thread that runs until the process ends.
class SoundThread {
public:
    SoundThread()
    {
        std::thread([this] { Run(); }).detach();
    }

    void Do(std::function<void()> task)
    {
        {
            std::lock_guard lock(lock_);
            tasks_.push_back(std::move(task));
        }
        has_task_.notify_one();
    }

private:
    void Run()
    {
        for (;;) {
            std::unique_lock lock(lock_);
            has_task_.wait(lock, [this] { return !tasks_.empty(); });
            const std::function<void()> task = std::move(tasks_.front());
            tasks_.pop_front();
            lock.unlock();
            task();
        }
    }

    std::mutex lock_;
    std::condition_variable has_task_;
    std::deque<std::function<void()>> tasks_; // guarded by lock_
};

void OnSoundThread(std::function<void()> task)
{
    static SoundThread* const thread = new SoundThread;
    thread->Do(std::move(task));
}

// What belongs to the sound thread.
bool card_is_open = false, card_was_ever_open = false;
std::array<Mix_Chunk*, SoundVoices> sounds{};
SDL_AudioDeviceID microphone = 0;

// By voice: the sounds that were started and have not ended, waiting ones included.
std::array<std::atomic<int>, SoundVoices> sounding{};

// Speech on its way to the card. The threads outlive the program's other objects.
std::mutex speech_lock;
std::deque<int16_t>& speech_queue = *new std::deque<int16_t>; // guarded by speech_lock
bool speaking = false;                                        // guarded by speech_lock

std::mutex listener_lock;
std::function<void(Speech)>& microphone_listener = // guarded by listener_lock
    *new std::function<void(Speech)>;

// Opens the card or the microphone with SDL's sound, which ends with the last of them: while it
// runs, SDL keeps the processor busy looking for new devices. False after a failure.
template <class Open>
bool OpenDevice(Open open, const std::string& trouble)
{
    const bool is_running = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    if (is_running && open())
        return true;
    NoteSoundTrouble(trouble + SDL_GetError());
    if (is_running)
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    return false;
}

bool IsSilent()
{
    std::lock_guard lock(speech_lock);
    return !speaking && std::ranges::all_of(sounding, [](int count) { return count == 0; });
}

void CloseCard()
{
    if (!card_is_open || !IsSilent())
        return;
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    card_is_open = false;
}

// The curve through four samples in a row, at a place between the middle two. Straight lines would
// hiss.
float Interpolate(const std::deque<int16_t>& samples, float place)
{
    const float a = samples[0], b = samples[1], c = samples[2], d = samples[3];
    return b + place / 2 *
                   (c - a + place * (2 * a - 5 * b + 4 * c - d + place * (3 * (b - c) + d - a)));
}

void MixSpeech(std::span<int16_t> stereo)
{
    static float place = 0;
    std::lock_guard lock(speech_lock);
    speaking |= speech_queue.size() >= first_speech;
    for (size_t i = 0; speaking && i < stereo.size(); i += 2) {
        const float sample = std::clamp(Interpolate(speech_queue, place), -32'768.f, 32'767.f);
        stereo[i] = stereo[i + 1] = int16_t(sample);
        place += float(speech_rate) / card_rate;
        if (place < 1)
            continue;
        place -= 1;
        speech_queue.pop_front();
        if (speech_queue.size() < 4) {
            speech_queue.clear();
            speaking = false;
        }
    }
}

// The card asks for its next buffer, before the voices are mixed in.
void FillBuffer(void*, Uint8* buffer, int size)
{
    static int silence = 0;
    MixSpeech({reinterpret_cast<int16_t*>(buffer), size_t(size) / 2});
    silence = IsSilent() ? silence + 1 : 0;
    if (silence < silent_buffers)
        return;
    silence = 0;
    OnSoundThread(CloseCard);
}

void OpenCard()
{
    if (card_is_open || !SoundIsOn)
        return;
    const auto open = [] {
        return Mix_OpenAudioDevice(card_rate, AUDIO_S16SYS, 2, buffer_size, nullptr, 0) == 0;
    };
    if (!OpenDevice(open, "Cant load sound driver ret=")) {
        SoundIsOn = card_was_ever_open; // then it may only be busy
        return;
    }
    Mix_AllocateChannels(SoundVoices);
    Mix_ChannelFinished([](int voice) { --sounding[size_t(voice)]; });
    Mix_HookMusic(FillBuffer, nullptr);
    card_is_open = card_was_ever_open = true;
}

// Null for a file that is damaged, or that would be huge in the card's format.
Mix_Chunk* LoadSound(std::span<const uint8_t> wav)
{
    const auto open = [wav] { return SDL_RWFromConstMem(wav.data(), int(wav.size())); };
    SDL_AudioSpec format;
    Uint8* samples;
    Uint32 size;
    if (!SDL_LoadWAV_RW(open(), true, &format, &samples, &size))
        return nullptr;
    SDL_FreeWAV(samples);
    const uint64_t count = size / (SDL_AUDIO_BITSIZE(format.format) / 8);
    if (format.freq <= 0 || count * card_rate / format.freq * 2 * sizeof(int16_t) > largest_sound) {
        SDL_SetError("it is too long");
        return nullptr;
    }
    return Mix_LoadWAV_RW(open(), true);
}

// The mixer's voices exist only while the card is open.
void ChangeVoice(std::function<void()> change)
{
    OnSoundThread([change = std::move(change)] {
        if (card_is_open)
            change();
    });
}

bool Start(int voice, std::span<const uint8_t> wav, const VoiceSettings& settings)
{
    OpenCard();
    if (!card_is_open)
        return false;
    Mix_HaltChannel(voice);
    Mix_Chunk*& sound = sounds[size_t(voice)];
    Mix_FreeChunk(sound);
    sound = LoadSound(wav);
    Mix_Volume(voice, settings.Volume);
    // Both sides are full in the middle, between 63 and 64.
    const auto side = [](int pan) { return Uint8(std::min(pan * 255 / 63, 255)); };
    Mix_SetPanning(voice, side(127 - settings.Pan), side(settings.Pan));
    if (sound && Mix_PlayChannel(voice, sound, settings.Loops ? -1 : 0) == voice)
        return true;
    NoteSoundTrouble(
        "a sound of " + std::to_string(wav.size()) + " bytes cannot be played: " + SDL_GetError());
    return false;
}

void OpenMicrophone()
{
    if (microphone)
        return;
    SDL_AudioSpec speech{};
    speech.freq = speech_rate;
    speech.format = AUDIO_S16SYS;
    speech.channels = 1;
    speech.samples = microphone_buffer_size;
    speech.callback = [](void*, Uint8* buffer, int size) {
        std::lock_guard lock(listener_lock);
        if (microphone_listener)
            microphone_listener({reinterpret_cast<const int16_t*>(buffer), size_t(size) / 2});
    };
    const auto open = [&] {
        return microphone = SDL_OpenAudioDevice(nullptr, true, &speech, nullptr, 0);
    };
    if (OpenDevice(open, "Error: could not open input: "))
        SDL_PauseAudioDevice(microphone, false);
}

void CloseMicrophone()
{
    if (!microphone)
        return;
    SDL_CloseAudioDevice(std::exchange(microphone, 0));
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

} // namespace

void StartVoice(int voice, std::span<const uint8_t> wav, const VoiceSettings& settings)
{
    if (!SoundIsOn)
        return;
    ++sounding[size_t(voice)];
    OnSoundThread([=] {
        if (!Start(voice, wav, settings))
            --sounding[size_t(voice)];
    });
}

void SetVoiceVolume(int voice, int volume)
{
    ChangeVoice([=] { Mix_Volume(voice, volume); });
}

void PauseVoice(int voice, bool paused)
{
    ChangeVoice([=] { paused ? Mix_Pause(voice) : Mix_Resume(voice); });
}

void EndVoice(int voice)
{
    if (!VoiceHasEnded(voice))
        ChangeVoice([=] { Mix_HaltChannel(voice); });
}

bool VoiceHasEnded(int voice)
{
    return sounding[size_t(voice)] == 0;
}

void QueueSpeech(Speech speech)
{
    if (!SoundIsOn)
        return;
    {
        std::lock_guard lock(speech_lock);
        if (speech_queue.size() + speech.size() > most_speech)
            return;
        speech_queue.insert(speech_queue.end(), speech.begin(), speech.end());
    }
    OnSoundThread(OpenCard);
}

void StartMicrophone(std::function<void(Speech)> listener)
{
    {
        std::lock_guard lock(listener_lock);
        microphone_listener = std::move(listener);
    }
    OnSoundThread(OpenMicrophone);
}

void StopMicrophone()
{
    {
        std::lock_guard lock(listener_lock);
        microphone_listener = nullptr;
    }
    OnSoundThread(CloseMicrophone);
}

} // namespace platform
