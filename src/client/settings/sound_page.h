#pragma once

#include "client/settings/settings_page.h"

// The page of the settings that says which sounds are heard.
class SoundPreferencesWindow : public SettingsPageWindow {
public:
    SoundPreferencesWindow();

protected:
    ~SoundPreferencesWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;
    void DrawTexts(int x, int y) const override;
};
