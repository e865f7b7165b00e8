#pragma once

#include "gui/backdrop_window.h"

class GUIButton;

// What stands on a window's title bar.
enum class TitleBar {
    Plain = 1,
    Close = 2,
    Minimise = 4,
    Both = 8,
    None = 0x10, // a plain border in its place
};

// The handle by which the mouse moves a window, its parent: usually a title bar, and with
// FlagWholeDragHandle all of the window. It brings the window to the front and tells the window's
// parent of each move.
class GUIDragBar : public GUIObject {
public:
    GUIDragBar(int x, int y, int w, int h, TitleBar gadgets);

    // Its children, or null. The window hears of them with MessageCloseWindow and
    // MessageMinimiseWindow.
    GUIButton *CloseGadget = nullptr, *MinimiseGadget = nullptr;
    bool Draggable = true;

    void LayoutChildren() override;
    bool HitTest(int x, int y) const override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;

protected:
    ~GUIDragBar() override = default;
    bool HandleMessage(const GUIMessage& message) override;

private:
    GUIButton* AddGadget(TextureMap* picture, int message);

    // From the pointer to the window's place, at the press: a window that has stopped at the edge
    // of its parent waits there for the pointer.
    int window_x_ = 0, window_y_ = 0;
};

// A panel that is moved by a drag bar across its top.
class GUIDraggableBackdropWindow : public GUIBackdropWindow {
public:
    GUIDraggableBackdropWindow(
        TextureMap* texture, int x, int y, TitleBar gadgets = TitleBar::Plain);

    GUIDragBar* const DragBar;

    void LayoutChildren() override;

protected:
    ~GUIDraggableBackdropWindow() override = default;
};
