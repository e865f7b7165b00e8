#include "client/duel/game_notices.h"

#include "base/files.h"
#include "base/localised_text.h"
#include "base/log.h"
#include "base/text_format.h"
#include "card_views/card_popup.h"
#include "client/duel/game_boxes.h"
#include "client/duel/in_play_window.h"
#include "client/duel/play_window.h"
#include "client/duel/prompt_bar.h"
#include "client/duel/zone_frames.h"
#include "gfx/text_markup.h"
#include "preferences/preferences.h"
#include "sound/sound_effects.h"

#include <algorithm>

namespace {

constexpr int at_once = -1, sound_slots = 100;
constexpr size_t sound_name_size = 128;
constexpr int tick_volume = 90;

// A seat's revealed cards lie like a short flight of stairs.
constexpr int reveal_width = 120, reveal_height = 160, reveal_step = 20, reveal_places = 4;

} // namespace

GameNotices::GameNotices(ValdrinPlayWindow& duel, PromptingWindow& bar, CardWindow& preview)
    : duel_(duel), bar_(bar), preview_(preview)
{
    tick_sound_.KeepsPlaying = true;
}

void GameNotices::TakeSound(ByteView packet)
{
    ByteReader reader(packet);
    const int slot = reader.At(16).I32();
    const std::string name = reader.Text().substr(0, sound_name_size);
    const bool sounds = GlobalPrefs.GamePlaySounds && !duel_.Seats().SoundsOff;
    if (slot < at_once || slot >= sound_slots)
        Log("game sound: there is no slot %d", slot);
    else if (!IsSafeRelativePath(name))
        Log("game sound: \"%s\" may not be played", name.c_str());
    else if (sounds && slot == at_once)
        SoundEffect(name).Play();
    else if (sounds)
        waiting_sounds_[slot] = name;
}

void GameNotices::PlayWaitingSounds()
{
    for (const auto& [slot, name] : std::exchange(waiting_sounds_, {}))
        SoundEffect(name).Play();
}

void GameNotices::TakeAdjournQuestion(ByteView)
{
    AskWhetherToAdjourn(duel_, duel_.Handoff.GameID);
}

void GameNotices::TakeInactionWarning(ByteView)
{
    if (!GlobalPrefs.InterfaceSounds)
        return;
    Log("Warning Mode Being Set");
    bar_.SetWarning(true);
    tick_sound_.SetSample("sounds/tick.wav");
    tick_sound_.SetVolume(tick_volume);
    tick_sound_.SetImportance(1);
}

void GameNotices::EndWarning()
{
    bar_.SetWarning(false);
    tick_sound_.Stop();
}

void GameNotices::TakeRevealedCard(ByteView packet)
{
    ByteReader reader(packet);
    const int seat = reader.At(12).I32(), card_id = reader.I32();
    const Seating& seats = duel_.Seats();
    if (!seats.IsSeat(seat)) {
        Log("card reveal: there is no seat %d", seat);
        return;
    }

    const GUIObject& area = *duel_.ZoneWindows().InPlayAreas()[seat];
    const int offset = reveal_step * reveal_counts_[seat];
    reveal_counts_[seat] = (reveal_counts_[seat] + 1) % reveal_places;
    const std::string title = SPrintF(GetFormat("%s reveals"), MarkupOf(seats.Names[seat]));
    const int width = std::max(reveal_width, WidthForTitle(title, 1));
    auto* const window = new CardPopupWindow(
        area.X + std::max(0, (area.Width - width) / 2) + offset,
        area.Y + std::max(0, (area.Height - reveal_height) / 2) + offset, width, reveal_height,
        title, &preview_);
    window->AddCard(card_id);
    duel_.AddChildToHead(window);
    const int from_y = seats.IsInTopRow(seat) ? area.Y + 12 : area.Y + area.Height - 12;
    window->GrowFrom({area.X + 20, from_y, 34, 46});
}
