#pragma once

#include "platform/os_sound.h"
#include "temp_folder.h"

#include <fcntl.h>
#include <sys/ioctl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <complex>
#include <csignal>
#include <cstdint>
#include <cstdlib>
#include <span>
#include <string>
#include <thread>
#include <utility>
#include <vector>

// Stands in for the computer's sound card and microphone: a test hears what a program plays, sample
// by sample, and says what it hears. Time passes for the card only while the test listens; until
// then it is a card that has stalled.
class SoundCard {
public:
    struct Frame {
        int16_t Left, Right;
    };
    using Sound = std::vector<Frame>;
    static constexpr int Rate = 22'050;

    // What can have been mixed before the test listens: a full pipe, and the buffer in front of it.
    static constexpr size_t OnTheWay = 2 * 4096 / sizeof(Frame);

    SoundCard()
    {
        std::signal(SIGPIPE, SIG_IGN); // the program may still play when the card goes
        fcntl(output_, F_SETPIPE_SZ, 4096);
    }
    ~SoundCard()
    {
        close(output_);
        HangUp();
    }
    SoundCard(const SoundCard&) = delete;
    SoundCard& operator=(const SoundCard&) = delete;

    // What makes a program use this card.
    std::vector<std::pair<const char*, std::string>> Environment() const
    {
        return {
            {"SDL_AUDIODRIVER", "disk"},
            {"SDL_DISKAUDIODELAY", "0"},
            {"SDL_DISKAUDIOFILE", folder_.Path("output")},
            {"SDL_DISKAUDIOFILEIN", folder_.Path("microphone")},
        };
    }

    // Makes this process use it.
    void PlugIn() const
    {
        for (const auto& [name, value] : Environment())
            setenv(name, value.c_str(), 1);
    }

    // Waits for so much sound. Less comes when the program gives the card back.
    Sound Hear(size_t frames)
    {
        Sound sound(frames);
        const std::span bytes(reinterpret_cast<char*>(sound.data()), frames * sizeof(Frame));
        size_t size = 0;
        while (size < bytes.size()) {
            const ssize_t count = read(output_, &bytes[size], bytes.size() - size);
            if (count == 0 && size > 0)
                break;
            if (count > 0)
                size += size_t(count);
            else
                std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
        sound.resize(size / sizeof(Frame));
        return sound;
    }

    // All until the program gives the card back, without the silence before and after.
    Sound HearAll()
    {
        Sound sound = Hear(100 * Rate);
        const auto is_heard = [](Frame frame) { return frame.Left || frame.Right; };
        sound.erase(std::find_if(sound.rbegin(), sound.rend(), is_heard).base(), sound.end());
        sound.erase(sound.begin(), std::ranges::find_if(sound, is_heard));
        return sound;
    }

    // Returns when the program has taken nearly all of it.
    void Speak(std::span<const int16_t> speech) const
    {
        const ssize_t size = ssize_t(speech.size_bytes());
        int left = write(microphone_, speech.data(), speech.size_bytes()) == size;
        while (left) {
            std::this_thread::yield();
            ioctl(microphone_, FIONREAD, &left);
        }
    }

    // Lets the program's microphone go when it waits for more.
    void HangUp() { close(std::exchange(microphone_, -1)); }

private:
    int MakePipe(const char* name, int mode) const
    {
        mkfifo(folder_.Path(name).c_str(), 0600);
        return open(folder_.Path(name).c_str(), mode | O_CLOEXEC);
    }

    TempFolder folder_;
    int output_ = MakePipe("output", O_RDONLY | O_NONBLOCK);
    int microphone_ = MakePipe("microphone", O_RDWR);
};

// A tone of half the greatest amplitude.
inline std::vector<int16_t> Tone(double frequency, double seconds, int rate = SoundCard::Rate)
{
    std::vector<int16_t> samples(size_t(seconds * rate));
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = int16_t(16'384 * std::sin(2 * M_PI * frequency * double(i) / rate));
    return samples;
}

// How loud a tone is in what is heard at one side, where 1 is the loudness of Tone.
inline double
Loudness(const SoundCard::Sound& sound, double frequency, int16_t SoundCard::Frame::*side)
{
    std::complex<double> sum;
    for (size_t i = 0; i < sound.size(); ++i)
        sum += double(sound[i].*side) *
               std::polar(1.0, 2 * M_PI * frequency * double(i) / SoundCard::Rate);
    return sound.empty() ? 0 : 2 * std::abs(sum) / double(sound.size()) / 16'384;
}

// The card of this process.
inline SoundCard& OwnSoundCard()
{
    static SoundCard card;
    static const bool used = [] {
        card.PlugIn();
        return true;
    }();
    (void)used;
    return card;
}

// Returns when all that this process has asked of its sound card has been done.
inline void WaitForSoundThread()
{
    platform::StartVoice(19, {}, {}); // which is no sound
    while (!platform::VoiceHasEnded(19))
        std::this_thread::yield();
}

// Half a second of what this process plays now.
inline SoundCard::Sound HearNow()
{
    WaitForSoundThread();
    OwnSoundCard().Hear(SoundCard::OnTheWay + 512);
    return OwnSoundCard().Hear(SoundCard::Rate / 2);
}
