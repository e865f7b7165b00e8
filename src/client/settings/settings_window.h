#pragma once

#include "gui/framed_window.h"

#include <array>

class SettingsPageWindow;
class TabList;

// In the order in which OK applies them. Account, profile and privacy are there from the log-in on,
// skins only when there is a choice.
enum class SettingsPage {
    GamePlay,
    Display,
    Account,
    Sound,
    BlockedUsers,
    Profile,
    Privacy,
    Skins
};

// Shows the settings on a page, or on the display page if that one is not there. Nothing happens
// while they are shown.
void OpenSettings(SettingsPage page);

// The window with all of the player's choices. They count at once; OK keeps them, and Cancel brings
// back what they were when it opened. Either only hides it. It is the main window's PrefsWindow.
class GlobalPreferencesWindow : public GUIFramedWindow {
public:
    GlobalPreferencesWindow(int x, int y);

    TabList* const Tabs;

    SettingsPageWindow* Page(SettingsPage page) const { return pages_[size_t(page)]; } // or null

    void SaveAndOpenPreferences(SettingsPage page);

    // The player has signed in while there is this window.
    void ShowAccount();

    void LayoutChildren() override;

protected:
    ~GlobalPreferencesWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    void AddPage(SettingsPage page, SettingsPageWindow* window);
    void CreateRealPrefsIfAppropriate();
    void DisableAllWindows();
    void ShowStored(SettingsPage page);

    void Keep();
    void Cancel();
    void Close();

    std::array<SettingsPageWindow*, size_t(SettingsPage::Skins) + 1> pages_{};
};
