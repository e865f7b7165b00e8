#pragma once

#include "client/settings/settings_page.h"

#include <string>

// The page of the settings that says at which steps a duel stops, and which of its questions it
// answers by itself. The running duels hear of each change.
class GamePlayPreferencesWindow : public SettingsPageWindow {
public:
    GamePlayPreferencesWindow();

    // With the bit of a step or the place of a yield added, these switch it on or off. The page
    // takes them also while it is hidden.
    static constexpr int MessageMyStop = 1'100'000, MessageOthersStop = 1'100'011;
    static constexpr int MessageYield = 1'110'000;

    // Clears the bits that no step and no yield has.
    void Apply() override;

protected:
    ~GamePlayPreferencesWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;
    void DrawTexts(int x, int y) const override;

private:
    struct YieldLabel {
        std::string Text; // wrapped
        int Y;
    };

    void AddStops();
    void AddYields();

    std::vector<YieldLabel> yield_labels_;
};
