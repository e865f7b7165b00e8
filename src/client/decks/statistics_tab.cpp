#include "client/decks/statistics_tab.h"

#include "gfx/gfx_device.h"

StatisticsTab::StatisticsTab(const Area& place, const char* icon)
    : GUIBackdropWindow(CurGfxDevice->LoadTexture("backgrnd/statback.tga"), 0, 0)
{
    PlaceAt(place);
    Icon = CurGfxDevice->LoadTexture(icon);
    Flags |= FlagDisabled;
}

void chart::Fill(const Colour& colour, int x1, int y1, int x2, int y2)
{
    CurGfxDevice->ClearRegion(colour.Red, colour.Green, colour.Blue, x1, y1, x2, y2);
}

void chart::DrawFrameRound(const GUIObject& list, int top)
{
    const int x = list.AbsoluteX(), y = list.AbsoluteY();
    const int left = x - FrameThickness, right = x + list.Width + FrameThickness - 1;
    const int below = y + list.Height;
    Fill(Frame, left, y - top, right, y - 1);
    Fill(Frame, left, y, x - 1, below);
    Fill(Frame, x + list.Width, y, right, below);
    Fill(Frame, left, below, right, below + FrameThickness - 1);
}
