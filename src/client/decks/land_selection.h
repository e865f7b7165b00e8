#pragma once

#include "gui/framed_window.h"

// The basic lands, of which a player may add any to a game's deck. What he does with them goes to
// the parent (DeckEditorWindow::Message).
class LandSelectionWindow : public GUIFramedWindow {
public:
    LandSelectionWindow();

    void DrawChildren(int x, int y) override;

protected:
    ~LandSelectionWindow() override = default;
    bool HandleMessage(const GUIMessage& message) override;
};
