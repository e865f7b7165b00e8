#include "gallery/control_pages.h"

#include "gallery/panels.h"
#include "gui/buttons.h"
#include "gui/default_textures.h"

#include <array>

void FillWithButtons(GUIObject& page)
{
    GUIObject* const panel = AddPanel(page, "backgrnd/menupop.tga", 20, 20, 600, 360);

    constexpr std::array labels = {"Plain", "", "", "", "Green", "Red", "", ""};
    for (int i = 0; i < 8; ++i)
        panel->AddChild(
            new GUIButton(16 + i % 4 * 110, 16 + i / 4 * 40, 100, labels[i], 1, ButtonStyle(i)));
    static std::array<int, 3> checked = {0, 1, 0};
    for (int i = 0; i < 3; ++i)
        panel->AddChild(new GUIToggleButton(16, 110 + 24 * i, 1, &checked[i]));
    panel->AddChild(NewArrowButton(DefaultUpArrowTexture, 1));
    panel->AddChild(new GUIButton(16, 200, 100, 24, "Colour", 1, {128, 128, 128}));
}
