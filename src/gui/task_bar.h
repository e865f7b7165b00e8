#pragma once

#include "gui/backdrop_window.h"

#include <vector>

class GUITaskBarButton;

// A strip with a button for each minimised window whose place is on the screen. A click brings the
// window back. The buttons stand from right to left.
class GUIIconifiedTaskbar : public GUIBackdropWindow {
public:
    GUIIconifiedTaskbar(int x, int y);

    void LayoutChildren() override;

protected:
    ~GUIIconifiedTaskbar() override = default;

private:
    std::vector<GUITaskBarButton*> buttons_;
};

// What the program keeps free at the right end of its task bar.
extern int TaskBarMessageWidth;
