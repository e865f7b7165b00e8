#include "gui/drag_bars.h"

#include "gui/buttons.h"
#include "gui/default_textures.h"
#include "gui/focus.h"
#include "gui/toolkit_messages.h"

GUIDragBar::GUIDragBar(int x, int y, int w, int h, TitleBar gadgets) : GUIObject(x, y, w, h)
{
    Flags = FlagTransparent | FlagNotFitted | FlagOverFrame;
    if (gadgets == TitleBar::Close || gadgets == TitleBar::Both) {
        CloseGadget = AddGadget(DefaultCloseGadgetTexture, MessageCloseWindow);
        CloseGadget->Sound = "sounds/cancel.wav";
    }
    if (gadgets == TitleBar::Minimise || gadgets == TitleBar::Both)
        MinimiseGadget = AddGadget(DefaultMinGadgetTexture, MessageMinimiseWindow);
    GUIDragBar::LayoutChildren();
}

GUIButton* GUIDragBar::AddGadget(TextureMap* picture, int message)
{
    auto* const gadget = new GUIButton(0, 0, 16, 16, "", ButtonDrawMode::Texture, message, picture);
    gadget->Flags |= FlagFramed;
    AddChild(gadget);
    return gadget;
}

void GUIDragBar::LayoutChildren()
{
    int right = Width - RightBorder - 8;
    for (GUIButton* gadget : {CloseGadget, MinimiseGadget}) {
        if (!gadget)
            continue;
        gadget->X = right - gadget->Width;
        gadget->Y = Y + 3;
        right = gadget->X - 2;
    }
    GUIObject::LayoutChildren();
}

bool GUIDragBar::HitTest(int x, int y) const
{
    if (Flags & FlagDisabled || !(Parent->Flags & FlagWholeDragHandle))
        return GUIObject::HitTest(x, y);
    return x >= X && y >= Y && x < X + Parent->Width && y < Y + Parent->Height;
}

void GUIDragBar::DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers)
{
    if (Draggable && IsAnyLeftPress(type)) {
        MouseOwner = this;
        window_x_ = Parent->X - (AbsoluteX() + x);
        window_y_ = Parent->Y - (AbsoluteY() + y);
        Parent->BringToFront();
        Parent->RedrawRegion();
    } else if (Draggable && type == ButtonEventType::LeftRelease && MouseOwner == this) {
        MouseOwner = nullptr;
        ReturnKeyboard(); // it may only have been in the way
        Parent->LayoutChildren();
        if (Parent->Parent)
            Send(Parent->Parent->Parent, {.Code = MessageDragEnded});
    }
    GUIObject::DoButtonEvent(type, x, y, modifiers); // to the gadgets
}

void GUIDragBar::DoMouseMovement(int x, int y, unsigned)
{
    if (MouseOwner != this || Parent->Flags & FlagNotMovable || !Parent->Parent)
        return;
    const int pointer_x = AbsoluteX() + x, pointer_y = AbsoluteY() + y;
    Parent->RedrawRegion();
    Parent->X = window_x_ + pointer_x;
    Parent->Y = window_y_ + pointer_y;
    Parent->ClampToBorders();
    Parent->RedrawRegion();
    Send(Parent->Parent, {.Code = MessageWindowMoved, .P3 = Parent});
}

bool GUIDragBar::HandleMessage(const GUIMessage& message)
{
    return (message.Code == MessageCloseWindow || message.Code == MessageMinimiseWindow) &&
           Send(Parent, {.Code = message.Code, .P3 = Parent});
}

GUIDraggableBackdropWindow::GUIDraggableBackdropWindow(
    TextureMap* texture, int x, int y, TitleBar gadgets)
    : GUIBackdropWindow(texture, x, y), DragBar(new GUIDragBar(0, 0, Width, 30, gadgets))
{
    AddChild(DragBar);
}

void GUIDraggableBackdropWindow::LayoutChildren()
{
    DragBar->Width = Width;
    GUIBackdropWindow::LayoutChildren();
}
