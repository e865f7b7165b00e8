#pragma once

#include "client/settings/settings_page.h"
#include "session/my_profile.h"

#include <array>

// The page of the settings that asks who may see each piece of the player's profile.
class PrivacyPrefsWindow : public SettingsPageWindow {
public:
    PrivacyPrefsWindow();

    void Apply() override;
    void RestoreSettings() override;

protected:
    ~PrivacyPrefsWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;
    void DrawTexts(int x, int y) const override;

private:
    std::array<Audience, 3> answers_{}; // by questions
};
