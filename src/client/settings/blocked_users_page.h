#pragma once

#include "client/settings/settings_page.h"

class GUITextBox;

// The page of the settings that lists the blocked users. Unblocking goes to the server at once, so
// there is nothing to cancel.
class IgnoreUsersWindow : public SettingsPageWindow {
public:
    IgnoreUsersWindow();

    void RestoreSettings() override;
    void LayoutChildren() override;

protected:
    ~IgnoreUsersWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;
    void DrawTexts(int x, int y) const override;

private:
    explicit IgnoreUsersWindow(GUIButton* unblock);

    std::vector<uint32_t> SelectedUsers() const;
    void CheckRemoveButtonStatus();

    GUIButton* const unblock_; // hidden while nobody is selected
    GUITextBox* const list_;
};

// Fills the page anew, if there is one.
void DisplayIgnoreList();
