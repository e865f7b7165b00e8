#include "gui/toolkit_sounds.h"
#include "practice/pack/packer.h"
#include "practice/world/sounds/wav_file.h"
#include "sound/continuous_sounds.h"
#include "sound/sound_effects.h"
#include "sound_card.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

namespace {

// A file with a tone of a tenth of a second.
Bytes ToneFile(int frequency)
{
    const std::vector<int16_t> tone = Tone(frequency, 0.1);
    return WavFile({}, {reinterpret_cast<const uint8_t*>(tone.data()), 2 * tone.size()});
}

std::string Text(const Bytes& bytes)
{
    return {bytes.begin(), bytes.end()};
}

// The folder that all tests run in, since what has been read stays.
const TempFolder& Folder()
{
    static const TempFolder folder;
    static const bool filled = [] {
        std::filesystem::current_path(folder.Path());
        folder.Write(
            "waves.pig", Text(PackArchive({{"click", ToneFile(500)}, {"bell", ToneFile(600)}})));
        for (const int frequency : {1000, 2000, 3000, 4000, 5000})
            folder.Write(
                "sounds/tone" + std::to_string(frequency) + ".wav", Text(ToneFile(frequency)));
        folder.Write("sounds/a name of more than fifteen letters.wav", Text(ToneFile(700)));
        return true;
    }();
    (void)filled;
    return folder;
}

struct SoundTest : testing::Test {
    SoundTest()
    {
        folder.Write("game.cfg", "SwapChannels=on");
        InitializeSound();
    }

    const TempFolder& folder = Folder();
    SoundCard& card = OwnSoundCard();
};

constexpr int tones[] = {500, 600, 700, 1000, 2000, 3000, 4000, 5000};

// Which of the tones are in a sound.
std::vector<int>
TonesIn(const SoundCard::Sound& sound, int16_t SoundCard::Frame::*side = &SoundCard::Frame::Left)
{
    std::vector<int> heard;
    for (const int tone : tones)
        if (Loudness(sound, tone, side) > 0.01)
            heard.push_back(tone);
    return heard;
}

TEST_F(SoundTest, ASoundIsFoundByItsName)
{
    const struct {
        const char* name;
        std::vector<int> tones;
    } cases[] = {
        {"sounds/Click.wav", {500}}, // from the archive
        {"CLICK.WAV", {500}},
        {"click", {500}},
        {"sounds/a name of more than fifteen letters.wav", {700}},
        {"a name of more than fifteen letters", {700}}, // once it has been read
        {"sounds/missing.wav", {}},
        {"sounds/../sounds/tone1000.wav", {}}, // such a name could lead outside
    };
    for (const auto& [name, expected] : cases) {
        SCOPED_TRACE(name);
        const bool played = SoundEffect(name).Play();
        EXPECT_EQ(TonesIn(played ? card.HearAll() : SoundCard::Sound()), expected);
    }
}

TEST_F(SoundTest, TheFirstSoundReadsTheWholeArchive)
{
    SoundEffect("click");
    std::filesystem::remove("waves.pig");
    EXPECT_TRUE(SoundEffect("sounds/bell.wav").Play());
    EXPECT_EQ(TonesIn(card.HearAll()), std::vector{600});
}

TEST_F(SoundTest, TenEffectsOfAClassPlayAtATime)
{
    for (const int voice_class : {0, 1}) {
        for (int i = 0; i < 10; ++i)
            EXPECT_TRUE(SoundEffect("click").Play(voice_class));
        EXPECT_FALSE(SoundEffect("click").Play(voice_class));
    }
    EXPECT_FALSE(SoundEffect("click").Play(2));
    card.HearAll();
    EXPECT_TRUE(SoundEffect("click").Play());
    card.HearAll();
}

TEST_F(SoundTest, ThePlayersSettingsAreHeard)
{
    constexpr double full = 78 / 128.;
    const struct {
        const char* settings;
        double left, right;
    } cases[] = {
        {"", 0, full},
        {"SwapChannels=off", 0, full},
        {"SwapChannels=on", full, 0},
        {"SwapChannels=on\nStereo=off", full, full},
        {"Music=off", 0, 0},
    };
    for (const auto& [settings, left, right] : cases) {
        SCOPED_TRACE(settings);
        folder.Write("game.cfg", settings);
        InitializeSound();
        SoundEffect effect("click");
        effect.Pan = 0;
        const SoundCard::Sound sound = effect.Play() ? card.HearAll() : SoundCard::Sound();
        EXPECT_NEAR(Loudness(sound, 500, &SoundCard::Frame::Left), left, 0.01);
        EXPECT_NEAR(Loudness(sound, 500, &SoundCard::Frame::Right), right, 0.01);
    }
}

TEST_F(SoundTest, TheToolkitFollowsThePreferenceWhileSoundsPlay)
{
    GUIPlaySound("sounds/tone1000.wav");
    GUIDisableSoundEffects();
    GUIPlaySound("sounds/tone2000.wav");
    GUIEnableSoundEffects();
    GUIPlaySound("sounds/tone3000.wav");
    EXPECT_EQ(TonesIn(card.HearAll()), (std::vector{1000, 3000}));
}

TEST_F(SoundTest, TheFourMostImportantLoopsAreHeard)
{
    std::unique_ptr<ContinuousSound> sounds[6];
    for (int i = 0; i < 6; ++i) {
        sounds[i] = std::make_unique<ContinuousSound>();
        if (i < 5)
            sounds[i]->SetSample("sounds/tone" + std::to_string(i + 1) + "000.wav");
        sounds[i]->SetVolume(60); // so that four together stay clear
    }
    const struct {
        const char* what;
        std::function<void()> change;
        std::vector<int> heard;
    } steps[] = {
        {"five start",
         [&] {
             for (int i = 0; i < 5; ++i)
                 sounds[i]->SetImportance(5 - i);
         },
         {1000, 2000, 3000, 4000}},
        {"the last becomes the first",
         [&] { sounds[4]->SetImportance(6); },
         {1000, 2000, 3000, 5000}},
        {"an equal one waits", [&] { sounds[3]->SetImportance(3); }, {1000, 2000, 3000, 5000}},
        {"one stops", [&] { sounds[0]->Stop(); }, {2000, 3000, 4000, 5000}},
        {"one goes", [&] { sounds[1].reset(); }, {3000, 4000, 5000}},
        {"one has no sample", [&] { sounds[5]->SetImportance(9); }, {3000, 4000, 5000}},
        {"one becomes too quiet", [&] { sounds[2]->SetVolume(5); }, {4000, 5000}},
        {"another sample", [&] { sounds[3]->SetSample("tone1000"); }, {1000, 5000}},
        {"a pause",
         [&] {
             sounds[4]->KeepsPlaying = true;
             PauseAllContSounds(true);
         },
         {5000}},
        {"its end", [&] { PauseAllContSounds(false); }, {1000, 5000}},
        {"the end", [&] { EndAllSounds(); }, {5000}},
        {"the very end", [&] { KillContinuousSounds(); }, {}},
    };
    for (const auto& [what, change, heard] : steps) {
        SCOPED_TRACE(what);
        change();
        EXPECT_EQ(TonesIn(HearNow()), heard);
    }

    // A loop that is playing follows its volume.
    const auto left = &SoundCard::Frame::Left;
    sounds[0]->SetImportance(1);
    const double quiet = Loudness(HearNow(), 1000, left);
    sounds[0]->SetVolume(120);
    EXPECT_NEAR(Loudness(HearNow(), 1000, left), 2 * quiet, quiet / 5);
    sounds[0]->Stop();
    card.HearAll();
}

} // namespace
