#include "platform/os_sound.h"
#include "practice/world/sounds/wav_file.h"
#include "sound_card.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <atomic>
#include <mutex>

namespace {

constexpr auto left = &SoundCard::Frame::Left, right = &SoundCard::Frame::Right;

std::atomic<int> troubles = 0;

struct SoundTest : testing::Test {
    SoundTest()
    {
        troubles = 0;
        platform::NoteSoundTrouble = [](const std::string&) { ++troubles; };
    }

    SoundCard& card = OwnSoundCard();
};

// A file with a tone for each channel.
Bytes ToneFile(const WavFormat& format, double seconds, std::initializer_list<int> frequencies)
{
    ByteWriter samples;
    for (int i = 0; i < int(seconds * format.Rate); ++i) {
        for (const int frequency : frequencies) {
            const double sample = std::sin(2 * M_PI * frequency * i / format.Rate) / 2;
            if (format.Bits == 8)
                samples.U8(uint8_t(128 + 128 * sample));
            else
                samples.U16(uint16_t(32'768 * sample));
        }
    }
    return WavFile(format, samples.Written());
}

TEST_F(SoundTest, EveryFormatSoundsTheSame)
{
    const WavFormat formats[] = {{8, 1, 11'025}, {16, 1, 22'050}, {8, 2, 22'050}, {16, 2, 44'100}};
    for (const WavFormat& format : formats) {
        SCOPED_TRACE(testing::Message() << format.Bits << " bits " << format.Channels);
        const bool stereo = format.Channels == 2;
        const Bytes file =
            stereo ? ToneFile(format, 0.5, {440, 880}) : ToneFile(format, 0.5, {440});
        platform::StartVoice(0, file, {});
        const SoundCard::Sound sound = card.HearAll();
        EXPECT_NEAR(double(sound.size()), 0.5 * card.Rate, 0.01 * card.Rate);
        EXPECT_NEAR(Loudness(sound, 440, left), 1, 0.02);
        EXPECT_NEAR(Loudness(sound, 440, right), stereo ? 0 : 1, 0.02);
        EXPECT_NEAR(Loudness(sound, 880, right), stereo ? 1 : 0, 0.02);
    }
}

TEST_F(SoundTest, VolumeAndPanAreHeard)
{
    const Bytes file = ToneFile({}, 0.2, {440});
    const struct {
        int volume, pan;
        double left, right;
    } cases[] = {
        {127, 63, 1, 1},     {127, 64, 1, 1},    {127, 0, 1, 0},   {127, 127, 0, 1},
        {127, 32, 1, 0.508}, {64, 64, 0.5, 0.5}, {32, 0, 0.25, 0}, {0, 64, 0, 0},
    };
    for (const auto& [volume, pan, at_left, at_right] : cases) {
        SCOPED_TRACE(testing::Message() << volume << " at " << pan);
        platform::StartVoice(0, file, {.Volume = volume, .Pan = pan});
        const SoundCard::Sound sound = card.HearAll();
        EXPECT_NEAR(Loudness(sound, 440, left), at_left, 0.02);
        EXPECT_NEAR(Loudness(sound, 440, right), at_right, 0.02);
    }
}

TEST_F(SoundTest, ASoundStartsWithTheNextBuffer)
{
    const Bytes low = ToneFile({}, 0.1, {440}), high = ToneFile({}, 0.1, {2200});
    platform::StartVoice(0, low, {.Loops = true});
    card.Hear(card.Rate);
    platform::StartVoice(1, high, {});
    WaitForSoundThread();
    card.Hear(card.OnTheWay);
    EXPECT_NEAR(Loudness(card.Hear(1000), 2200, left), 1, 0.1);
    platform::EndVoice(0);
    card.HearAll();
}

TEST_F(SoundTest, AVoiceLoopsUntilItEndsOrPlaysAnotherSoundThreads)
{
    const Bytes low = ToneFile({}, 0.1, {440}), high = ToneFile({}, 0.1, {2200});
    const auto expect = [](double low_loudness, double high_loudness) {
        const SoundCard::Sound sound = HearNow();
        EXPECT_NEAR(Loudness(sound, 440, left), low_loudness, 0.02);
        EXPECT_NEAR(Loudness(sound, 2200, left), high_loudness, 0.02);
    };
    platform::StartVoice(0, low, {.Loops = true});
    expect(1, 0);
    platform::SetVoiceVolume(0, 64);
    expect(0.5, 0);
    platform::PauseVoice(0, true);
    expect(0, 0);
    platform::PauseVoice(0, false);
    expect(0.5, 0);
    platform::StartVoice(0, high, {.Loops = true});
    expect(0, 1);
    EXPECT_FALSE(platform::VoiceHasEnded(0));
    platform::EndVoice(0);
    expect(0, 0);
    EXPECT_TRUE(platform::VoiceHasEnded(0));
    card.HearAll();
}

// Otherwise SDL would look for new sound cards ten times a second.
TEST_F(SoundTest, SilenceCostsNothing)
{
    const Bytes file = ToneFile({}, 0.1, {440});
    platform::StartVoice(0, file, {});
    card.HearAll();
    for (int i = 0; SDL_WasInit(SDL_INIT_AUDIO) && i < 5000; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_FALSE(SDL_WasInit(SDL_INIT_AUDIO));

    // Without the card there are no voices to change.
    platform::SetVoiceVolume(0, 10);
    platform::PauseVoice(0, true);
    WaitForSoundThread();
}

TEST_F(SoundTest, DamagedSoundsAreSilent)
{
    Bytes file = ToneFile({}, 0.1, {440});
    file.resize(30);
    const Bytes endless = WavFile({.Rate = 1}, Bytes(2 * 24'348));
    for (const Bytes& damaged : {file, Bytes(), Bytes(1000), endless}) {
        platform::StartVoice(0, damaged, {});
        while (!platform::VoiceHasEnded(0))
            std::this_thread::yield();
    }
    EXPECT_EQ(troubles, 4);
    card.HearAll();
}

TEST_F(SoundTest, SpeechWaitsForAStalledCardAndNobodyForItThreads)
{
    std::thread receiver([] {
        const std::vector<int16_t> speech = Tone(400, 0.02, 8000);
        for (int i = 0; i < 50 * 20; ++i)
            platform::QueueSpeech(speech);
    });
    receiver.join();
    const SoundCard::Sound sound = card.HearAll();
    EXPECT_NEAR(double(sound.size()) / card.Rate, 10, 0.2);
    EXPECT_NEAR(Loudness(sound, 400, left), 1, 0.02);
    EXPECT_NEAR(Loudness(sound, 400, right), 1, 0.02);
}

TEST_F(SoundTest, SpeechStartsWithSomeInReserve)
{
    const std::vector<int16_t> speech = Tone(400, 0.1, 8000);
    platform::QueueSpeech(speech);
    EXPECT_EQ(Loudness(HearNow(), 400, left), 0);
    platform::QueueSpeech(speech);
    EXPECT_NEAR(double(card.HearAll().size()) / card.Rate, 0.2, 0.01);
}

TEST_F(SoundTest, TheMicrophoneGivesAllThatItHearsThreads)
{
    std::mutex lock;
    std::vector<int16_t> heard;
    platform::StartMicrophone([&](platform::Speech speech) {
        EXPECT_EQ(speech.size(), 1280u);
        std::lock_guard locked(lock);
        heard.insert(heard.end(), speech.begin(), speech.end());
    });
    const std::vector<int16_t> speech = Tone(400, 1.6, 8000);
    card.Speak(speech);
    for (size_t size = 0; size < speech.size(); std::this_thread::yield()) {
        std::lock_guard locked(lock);
        size = heard.size();
    }
    platform::StopMicrophone();
    card.HangUp();
    WaitForSoundThread();
    EXPECT_EQ(heard, speech);
    card.HearAll();
}

TEST_F(SoundTest, WithoutACardThereIsSilence)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(
        {
            setenv("SDL_AUDIODRIVER", "none", 1);
            platform::StartMicrophone([](platform::Speech) {});
            platform::StopMicrophone();
            platform::QueueSpeech(std::vector<int16_t>(8000));
            WaitForSoundThread();
            std::fprintf(stderr, "%d troubles", int(troubles));
            std::_Exit(platform::SoundIsOn);
        },
        testing::ExitedWithCode(0), "2 troubles");
}

} // namespace
