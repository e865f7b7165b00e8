#include "client/main_window.h"
#include "client/settings/avatar_panel.h"
#include "client/settings/settings_window.h"
#include "gui/buttons.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "tour/tour.h"

#include <filesystem>

namespace {

template <SettingsPage page>
void ShowPage(Player& player)
{
    player.SignIn();
    OpenSettings(page);
    player.Settle();
}

void ShowAccount(Player& player)
{
    player.SignIn();
    player.Click(player.WithHelp("Settings"));
    player.Wait(platform::seconds(1));
    TakePicture(player);
    Session.MyAvatarOverlayFlags = 3;
    player.Click(player.All<GUIButton>(player.The<AvatarSelectionWindow>()).back());
    TakePicture(player, "next_with_overlays");
}

void ShowPassword(Player& player)
{
    ShowPage<SettingsPage::Account>(player);
    player.Click("Change Password");
    player.Type("secret\tshort\tshort");
    TakePicture(player);
    player.Type("\n");
    TakePicture(player, "refused");
}

void ShowBlockedUsers(Player& player)
{
    ShowPage<SettingsPage::BlockedUsers>(player);
    player.Click("Slowpoke");
}

void ShowOtherSkin(Player& player)
{
    ShowPage<SettingsPage::Skins>(player);
    player.Click(player.All<GUIButton>(player.The<GlobalPreferencesWindow>()).back());
    TakePicture(player, "preview");
    player.Click("OK");
    OpenSettings(SettingsPage::Display);
    player.Settle();
    TakePicture(player);
}

void ShowFailedSave(Player& player)
{
    ShowPage<SettingsPage::Sound>(player);
    std::filesystem::remove(PreferencesFile);
    std::filesystem::create_directory(PreferencesFile);
    player.Click("OK");
    player.UntilShown("could not be saved");
}

void ShowBeforeLogIn(Player& player)
{
    using enum SettingsPage;
    const std::pair<SettingsPage, const char*> pages[] = {
        {Sound, "sound"},        {Display, "display"},      {Skins, "skins"},
        {GamePlay, "game_play"}, {BlockedUsers, "blocked"},
    };
    for (const auto& [page, name] : pages) {
        OpenSettings(page);
        player.Settle();
        TakePicture(player, name);
        player.Click(MainWindow->PrefsWindow->DragBar->CloseGadget);
    }
}

const Station stations[] = {
    {"settings_account", ShowAccount},
    {"settings_password", ShowPassword},
    {"settings_privacy", ShowPage<SettingsPage::Privacy>},
    {"settings_profile", ShowPage<SettingsPage::Profile>},
    {"settings_sound", ShowPage<SettingsPage::Sound>},
    {"settings_display", ShowPage<SettingsPage::Display>},
    {"settings_skins", ShowPage<SettingsPage::Skins>},
    {"settings_game_play", ShowPage<SettingsPage::GamePlay>},
    {"settings_blocked", ShowBlockedUsers},
    {"settings_other_skin", ShowOtherSkin},
    {"settings_not_saved", ShowFailedSave},
    {"settings_before_log_in", ShowBeforeLogIn},
};

} // namespace
