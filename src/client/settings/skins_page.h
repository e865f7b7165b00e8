#pragma once

#include "client/settings/settings_page.h"

#include <string>

// The page of the settings that shows the previews of skins (skins.h). OK takes the one that is
// shown; Cancel leaves the page on it.
class SkinsPreferencesWindow : public SettingsPageWindow {
public:
    explicit SkinsPreferencesWindow(std::vector<std::string> previews); // there may be none

    void Apply() override;
    void DrawChildren(int x, int y) override;

protected:
    ~SkinsPreferencesWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    TextureMap* Preview() const; // of the selected one; null when there is none to show

    const std::vector<std::string> previews_;
    size_t selected_;
};
