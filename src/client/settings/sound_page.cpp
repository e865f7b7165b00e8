#include "client/settings/sound_page.h"

#include "client/settings/preference_effects.h"
#include "gfx/font2.h"
#include "gfx/textures.h"
#include "gui/buttons.h"
#include "gui/default_fonts.h"
#include "gui/default_textures.h"
#include "preferences/preferences.h"

namespace {

constexpr int message_interface_sounds = 0x400F427C;

constexpr PreferenceSwitch switches[] = {
    {"Use sound effects during game play", &RestorablePrefs::GamePlaySounds},
    {"Use interface sound effects", &RestorablePrefs::InterfaceSounds, message_interface_sounds},
    {"Use room sound effects", &RestorablePrefs::RoomSounds},
};

constexpr int left = 25, top = 4, row_height = 20;

} // namespace

SoundPreferencesWindow::SoundPreferencesWindow()
    : SettingsPageWindow("icons/isound.tga", "file:webhelp/sound_prefs.htm")
{
    for (int y = top; const PreferenceSwitch& row : switches) {
        AddChild(new GUIToggleButton(left, y, row.Message, &(GlobalPrefs.*row.Field)));
        y += row_height;
    }
}

void SoundPreferencesWindow::DrawTexts(int x, int y) const
{
    for (const PreferenceSwitch& row : switches) {
        MedFont->PrintF(x + left + checkbtn0->Width + 3, y + top, "@z@W%s", row.Label);
        y += row_height;
    }
}

bool SoundPreferencesWindow::HandleMessage(const GUIMessage& message)
{
    if (message.Code == message_interface_sounds)
        UseInterfaceSoundPreference();
    return SettingsPageWindow::HandleMessage(message);
}
