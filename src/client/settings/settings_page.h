#pragma once

#include "gui/backdrop_window.h"

#include <string_view>
#include <vector>

class GUIButton;
struct RestorablePrefs;

// What the pages of the settings window have in common: a backdrop, the picture on the tab and a
// row of buttons. OK and Cancel are for all pages, so they go on to the window.
class SettingsPageWindow : public GUIBackdropWindow {
public:
    static constexpr int MessageOkay = 0x400F4244;

    // At OK. Pages that write straight into GlobalPrefs have nothing left to do.
    virtual void Apply() {}

    // Shows what is stored, in place of what the player may have left there.
    virtual void RestoreSettings() {}

    void LayoutChildren() override;

protected:
    static constexpr int ButtonWidth = 90;
    static constexpr const char* Tile = "backgrnd/menublue.tga";

    SettingsPageWindow(
        std::string_view icon, std::string_view help_page, GUIButton* in_place_of_cancel = nullptr);
    ~SettingsPageWindow() override = default;

    bool HandleMessage(const GUIMessage& message) override;

    // Draws the page's texts, over its controls. The place is that of the page on the screen.
    virtual void DrawTexts(int, int) const {}
    void DrawChildren(int x, int y) override;

    void AddButton(GUIButton* button); // at the left of the row

    GUIButton* const okay_;

private:
    std::vector<GUIButton*> buttons_; // from right to left
};

// A check box of a page: it writes a field of GlobalPrefs, and then sends its message, if any.
struct PreferenceSwitch {
    const char* Label;
    int32_t RestorablePrefs::*Field;
    int Message = 0;
};

// An arrow or another button that is no more than its picture.
GUIButton* NewPictureButton(int x, int y, std::string_view picture, int message);
