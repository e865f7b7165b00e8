#include "gui/balloon_help.h"

#include "gfx/font2.h"
#include "gfx/gfx_device.h"
#include "gui/default_fonts.h"
#include "gui/redraw.h"
#include "gui/region.h"

#include <algorithm>

GUIRef<GUIObject> BalloonHelpObject;

namespace {

constexpr int notice_ticks = 50; // every 25 seconds of a resting pointer

int idle_ticks = 0; // since the pointer last moved
int pointer_x = 0, pointer_y = 0;

// The balloon as it stands on the screen. It is kept, so that it can be erased when its object has
// moved or lost its text.
struct Balloon {
    std::string HelpText, Text; // as its object said it, and wrapped
    ScreenRectangle Inside;     // without its dark edge
} balloon;

Balloon MakeBalloon(const GUIObject& object)
{
    Balloon made{object.HelpText()};
    made.Text = made.HelpText;
    const int x = object.AbsoluteX(), y = object.AbsoluteY();
    const int screen_width = GUIObjList[0]->Width, screen_height = GUIObjList[0]->Height;

    // A long text gets a wider balloon.
    constexpr int narrowest = 125, margins = 6;
    const int text_width = BalloonHelpFont->TextWidth(made.Text);
    const int steps = text_width * 8 / 1000;
    const int wrap_width =
        std::min(narrowest + (steps >= 2 ? 25 * steps : 0), screen_width - margins);
    const TextExtent text = BalloonHelpFont->TextSizeAndWrap(made.Text, wrap_width);

    const bool centred = object.Flags & FlagHelpCentred;
    int left =
        centred ? std::max(x, x + (object.Width - narrowest) / 2) : x + object.Width * 7 / 10;
    int right = left + std::min({wrap_width, text_width + 2, text.Width + 2}) + 2;
    if (right > screen_width) {
        const int shift = right - screen_width + 2;
        left -= shift;
        right -= shift;
    }

    int top = y + object.Height + 1;
    if (centred)
        top = std::max(y, y + (object.Height - text.Height - 1) / 2);
    else if (object.Flags & FlagHelpAbove && y > text.Height)
        top = y - text.Height - 1;
    int bottom = top + text.Height + 1;
    if (bottom > screen_height) {
        const int shift = bottom - screen_height + 2;
        top -= shift;
        bottom -= shift;
    }
    made.Inside = {left, top, right, bottom};
    return made;
}

void RedrawBalloonHelp()
{
    const ScreenRectangle& inside = balloon.Inside;
    RedrawRegionAbs(inside.x1 - 1, inside.y1 - 1, inside.x2 + 1, inside.y2 + 1);
}

void ShowBalloon(GUIObject* object)
{
    BalloonHelpObject = object;
    balloon = MakeBalloon(*object);
    RedrawBalloonHelp();
}

GUIObject* GUIHelpObjectUnderCursor(int x, int y, GUIObject* start)
{
    if (!start || start == MouseOwner || !start->HelpHitTest(x, y))
        return nullptr;
    for (GUIObject* child : start->Children()) {
        const bool fixed = child->Flags & FlagFixed;
        GUIObject* found = GUIHelpObjectUnderCursor(
            x - start->X + (fixed ? 0 : start->ScrollX),
            y - start->Y + (fixed ? 0 : start->ScrollY), child);
        if (found)
            return found;
    }
    return start;
}

GUIObject* HelpObjectUnderPointer()
{
    return GUIObjList.empty() ? nullptr
                              : GUIHelpObjectUnderCursor(pointer_x, pointer_y, GUIObjList[0]);
}

void GUIInformObjectOfIdleUser(GUIObject* object)
{
    if (object->Flags & FlagMouseTransparent)
        return;
    object->UserHasBeenIdle();
    for (GUIObject* child : object->EachChild())
        GUIInformObjectOfIdleUser(child);
}

} // namespace

void DrawBalloonHelp()
{
    if (!BalloonHelpObject)
        return;
    const auto& [x1, y1, x2, y2] = balloon.Inside;
    CurGfxDevice->ClearRegion(1, 1, 1, x1 - 1, y1 - 1, x2 + 1, y2 + 1);
    CurGfxDevice->ClearRegion(250, 250, 150, x1, y1, x2, y2);
    BalloonHelpFont->Print(x1 + 1, y1 + 1, "@K" + balloon.Text);
}

void KillBalloonHelp()
{
    if (BalloonHelpObject)
        RedrawBalloonHelp();
    BalloonHelpObject = nullptr;
    idle_ticks = 0;
}

void MoveBalloonHelp(int x, int y)
{
    pointer_x = x;
    pointer_y = y;
    // From one object with a help text to the next the balloon moves at once.
    GUIObject* const object = BalloonHelpObject ? HelpObjectUnderPointer() : nullptr;
    if (object && object == BalloonHelpObject)
        return;
    KillBalloonHelp();
    if (object && !object->HelpText().empty())
        ShowBalloon(object);
}

void GUIMouseHasBeenIdleForAWhile()
{
    // A window may have opened over its object.
    if (BalloonHelpObject && BalloonHelpObject != HelpObjectUnderPointer())
        KillBalloonHelp();
    ++idle_ticks;
    if (!BalloonHelpObject) {
        GUIObject* const object = HelpObjectUnderPointer();
        if (object && !object->HelpText().empty() && object->GetHelpDelay() <= idle_ticks)
            ShowBalloon(object);
    } else if (const std::string text = BalloonHelpObject->HelpText(); text != balloon.HelpText) {
        RedrawBalloonHelp();
        if (text.empty())
            BalloonHelpObject = nullptr;
        else
            ShowBalloon(BalloonHelpObject);
    }
    if (idle_ticks % notice_ticks == 0 && !GUIObjList.empty())
        GUIInformObjectOfIdleUser(GUIObjList[0]);
}
