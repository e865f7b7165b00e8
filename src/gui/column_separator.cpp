#include "gui/column_separator.h"

#include "gfx/gfx_device.h"
#include "gui/toolkit_messages.h"

#include <utility>

void GUIVerticalSeperater::Draw(int x, int y)
{
    if (X < 0 || X + 2 >= Parent->Width - Parent->RightBorder)
        return;
    const int red = MouseOwner == this ? 255 : 0;
    CurGfxDevice->ClearRegion(red, 0, 0, x + X + 1, y, x + X + 2, y + Parent->Height - 1);
}

bool GUIVerticalSeperater::HitTest(int x, int y) const
{
    return x >= X - 2 && x < X + 6 && x < Parent->Width - Parent->RightBorder && y >= 0 &&
           y < Parent->Height - Parent->BottomBorder;
}

void GUIVerticalSeperater::DoButtonEvent(ButtonEventType type, int x, int, unsigned)
{
    if (IsAnyLeftPress(type)) {
        MouseOwner = this;
        grip_ = x;
        moved_ = false;
        Parent->RedrawRegion();
    } else if (type == ButtonEventType::LeftRelease && MouseOwner == this) {
        MouseOwner = nullptr;
        Parent->RedrawRegion();
        if (moved_)
            Send(Parent, {.Code = MessageSeparatorReleased, .P3 = this});
    }
}

void GUIVerticalSeperater::DoMouseMovement(int x, int, unsigned)
{
    moved_ = true;
    Send(Parent, {.Code = MessageSeparatorDragged, .P1 = X + x - grip_, .P3 = this});
}
