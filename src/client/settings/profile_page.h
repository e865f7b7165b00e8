#pragma once

#include "client/settings/settings_page.h"

#include <array>

class GUIStringGadget;

// The page of the settings with the texts of MyProfile.
class ProfilePrefsWindow : public SettingsPageWindow {
public:
    ProfilePrefsWindow();

    void Apply() override;
    void RestoreSettings() override;

protected:
    ~ProfilePrefsWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;
    void DrawTexts(int x, int y) const override;

private:
    std::array<GUIStringGadget*, 3> fields_; // real name, address, comment
};
