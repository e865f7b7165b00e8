#pragma once

#include "gui/backdrop_window.h"

#include <string>

// What the gallery's pages of controls have in common.

// A raised panel to put controls on.
GUIBackdropWindow* AddPanel(GUIObject& page, const char* texture, int x, int y, int w, int h);

// A text beside a control.
class Caption : public GUIObject {
public:
    Caption(int x, int y, std::string text);
    void Draw(int x, int y) override;

protected:
    ~Caption() override = default;
};
