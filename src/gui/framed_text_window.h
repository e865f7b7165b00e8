#pragma once

#include "gui/framed_window.h"

#include <string>
#include <string_view>

// A notice that goes when its OK button or close gadget is clicked. Nobody hears of that.
class GUIFramedTextWindow : public GUIFramedWindow {
public:
    // With a picture it is as large as that. A help page adds a button for it.
    GUIFramedTextWindow(
        int x, int y, std::string_view text, TextureMap* picture = nullptr,
        std::string_view help_page = {});

    void DrawChildren(int x, int y) override;

protected:
    ~GUIFramedTextWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    std::string text_; // as it is shown
    int text_x_, text_y_;
    TextureMap* const picture_;
};
