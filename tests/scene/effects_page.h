#pragma once

#include "devices/font/gfx_font.h"

// A tile with a label for each mode, polygon and effect of the devices for boards. It draws on the
// device that is current when it is made.
class EffectsPage {
public:
    void Draw();

private:
    GFXFont font_{"scene/letters.tga", "scene/letters.fnt"};
};
