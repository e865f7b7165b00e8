#pragma once

#include "gfx/draw_target.h"
#include "gui/backdrop_window.h"

// What the three tabs of the statistics window have in common: their ground, their colours and
// their frames. Places are those of the screen, with both corners included.
class StatisticsTab : public GUIBackdropWindow {
protected:
    StatisticsTab(const Area& place, const char* icon);
    ~StatisticsTab() override = default;
};

namespace chart {

constexpr Colour Frame = {10, 10, 10}, Ground = {25, 75, 100}, Axis = {75, 125, 150},
                 Bar = {200, 200, 200};

void Fill(const Colour& colour, int x1, int y1, int x2, int y2);

// A frame close round a list, whose upper edge is so many pixels thick.
constexpr int FrameThickness = 2;
void DrawFrameRound(const GUIObject& list, int top = FrameThickness);

} // namespace chart
