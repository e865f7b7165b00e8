#pragma once

#include "client/settings/settings_page.h"

class GUIHorizontalSlideBar;

// The page of the settings that says how cards and the table look. Its controls write GlobalPrefs,
// and the main window hears of each change.
class PreferencesWindow : public SettingsPageWindow {
public:
    PreferencesWindow();

    void RestoreSettings() override;

protected:
    ~PreferencesWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    GUIObject* const options_; // the upper panel
    GUIRef<GUIHorizontalSlideBar> delay_slider_;
};
