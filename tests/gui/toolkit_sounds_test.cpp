#include "gui/buttons.h"
#include "gui/toolkit_fixture.h"
#include "gui/toolkit_sounds.h"
#include "practice/world/sounds/wav_file.h"
#include "sound/sound_effects.h"
#include "sound_card.h"

namespace {

struct ToolkitSoundsTest : ToolkitTest {
    SoundCard& card = OwnSoundCard();

    // The frequency of the click that a button gives, or 0.
    int Click(ButtonStyle style)
    {
        auto* const button = new GUIButton(0, 0, 50, "", 0, style);
        Root->AddChild(button);
        GUIDoMouseButtonEvent(5, 5, ButtonEventType::LeftPress, 0);
        GUIDoMouseButtonEvent(5, 5, ButtonEventType::LeftRelease, 0);
        Destroy(button);
        SoundEffect("sounds/end.wav").Play(); // so that there is something to hear
        const SoundCard::Sound sound = card.HearAll();
        for (const int frequency : {500, 600})
            if (Loudness(sound, frequency, &SoundCard::Frame::Left) > 0.01)
                return frequency;
        return 0;
    }

    void WriteTone(const std::string& name, int frequency) const
    {
        const std::vector<int16_t> tone = Tone(frequency, 0.1);
        const Bytes file =
            WavFile({}, {reinterpret_cast<const uint8_t*>(tone.data()), 2 * tone.size()});
        folder.Write("sounds/" + name, {file.begin(), file.end()});
    }
};

TEST_F(ToolkitSoundsTest, ClicksAreHeardWhileThePlayerWantsThem)
{
    WriteTone("click.wav", 500);
    WriteTone("cancel.wav", 600);
    WriteTone("end.wav", 1000);
    InitializeSound();
    EXPECT_EQ(Click(ButtonStyle::Plain), 500);
    EXPECT_EQ(Click(ButtonStyle::Cancel), 600);
    GUIDisableSoundEffects();
    EXPECT_EQ(Click(ButtonStyle::Plain), 0);
    GUIEnableSoundEffects();
    EXPECT_EQ(Click(ButtonStyle::Plain), 500);
}

} // namespace
