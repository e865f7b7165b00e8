#include "gfx/gfx_device.h"
#include "gui/default_fonts.h"
#include "gui/gui_object.h"
#include "gui/redraw.h"

void GUIObject::Draw(int x, int y)
{
    if (!(Flags & (FlagDisabled | FlagHideChildren)))
        DrawChildren(x + X - ScrollX, y + Y - ScrollY);
}

void GUIObject::DrawChildren(int x, int y)
{
    // The front-most is drawn last.
    for (GUIObject* const each : EachChildFromBack()) {
        GUIObject& child = *each;
        const bool fixed = child.Flags & FlagFixed;
        const bool shown_disabled = child.Flags & FlagDisabled && child.Flags & FlagShowDisabled &&
                                    !(child.Flags & FlagDrawWhenDisabled);
        if (child.Flags & FlagDisabled &&
            !(child.Flags & (FlagShowDisabled | FlagDrawWhenDisabled)))
            continue;
        child.Draw(x + (fixed ? ScrollX : 0), y + (fixed ? ScrollY : 0));
        if (shown_disabled && !(child.Flags & FlagNoDisabledShade))
            CurGfxDevice->DarkenRect(
                child.AbsoluteX(), child.AbsoluteY(), child.Width, child.Height);
    }
}

void GUIObject::RedrawRegion(int x1, int y1, int x2, int y2)
{
    if (IsHidden())
        return;
    const int x = AbsoluteX(), y = AbsoluteY();
    RedrawRegionAbs(x + x1, y + y1, x + x2, y + y2);
}

void GUIObject::RedrawRegion()
{
    RedrawRegion(0, 0, Width - 1 + ShadowDepth, Height - 1 + ShadowDepth);
}

void GUIObject::Redraw()
{
    RedrawRegion(0, 0, Width - 1, Height - 1);
}

void GUIObject::DrawEdges(int t, EdgeRule upper_left, EdgeRule lower_right) const
{
    const int x = AbsoluteX(), y = AbsoluteY();
    (CurGfxDevice->*upper_left)(x, y, Width, t);
    (CurGfxDevice->*lower_right)(x, y + Height - t, Width - t, t);
    (CurGfxDevice->*upper_left)(x, y, t, Height);
    (CurGfxDevice->*lower_right)(x + Width - t, y, t, Height);
}

void GUIObject::DrawRecessedBox(int thickness) const
{
    DrawEdges(thickness, &GfxDevice::DarkenRect25Percent, &GfxDevice::LightenRect);
}

void GUIObject::DrawRaisedBox(int thickness) const
{
    DrawEdges(thickness, &GfxDevice::LightenRect, &GfxDevice::DarkenRect25Percent);
}

void GUIObject::DrawOutline(
    const Colour& upper_left, const Colour& lower_right, int thickness) const
{
    const int x1 = AbsoluteX(), y1 = AbsoluteY(), x2 = x1 + Width - 1, y2 = y1 + Height - 1;
    const auto Fill = [](const Colour& colour, int left, int top, int right, int bottom) {
        CurGfxDevice->ClearRegion(colour.Red, colour.Green, colour.Blue, left, top, right, bottom);
    };
    Fill(upper_left, x1, y1, x2, y1 + thickness - 1);
    Fill(lower_right, x1, y2 - thickness, x2, y2);
    Fill(upper_left, x1, y1, x1 + thickness - 1, y2);
    Fill(lower_right, x2 - thickness, y1, x2, y2);
}

Font2& GUIObject::TextFont() const
{
    return Font ? *Font : *DefaultGUIObjFont;
}
