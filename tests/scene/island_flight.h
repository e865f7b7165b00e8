#pragma once

#include "devices/font/gfx_font.h"
#include "scene/island.h"

// Draws the island from a camera that circles it, on the device that is current when it is made.
class IslandFlight {
public:
    static constexpr uint32_t FramesARound = 2560;

    void Draw(uint32_t frame);

private:
    void DrawGround() const;
    void DrawRoad() const;
    void DrawRiver() const;
    void DrawTitle();

    const Island island_;
    GFXFont font_{"scene/letters.tga", "scene/letters.fnt"};
};
