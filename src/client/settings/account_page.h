#pragma once

#include "client/settings/settings_page.h"

class AvatarSelectionWindow;
class ChangePasswordWindow;

// The page of the settings with the player's avatar, and the way to a new password.
class UserPreferencesWindow : public SettingsPageWindow {
public:
    UserPreferencesWindow();

    void Apply() override; // sends the avatar, also the same one
    void RestoreSettings() override;
    void LayoutChildren() override;
    void Enable() override;

protected:
    ~UserPreferencesWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    AvatarSelectionWindow* const avatar_chooser_;
    GUIButton* const change_password_;
    GUIRef<ChangePasswordWindow> password_window_; // while it is open
};
