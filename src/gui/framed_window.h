#pragma once

#include "gui/drag_bars.h"

#include <string_view>
#include <vector>

// The edges of a window. The pointer's shape counts them in the same way (GUISetCursor).
enum WindowEdge : unsigned {
    RightEdge = 1,
    LeftEdge = 2,
    BottomEdge = 4,
    TopEdge = 8,
    AllEdges = 15,
};

// A window with a frame and a title bar, which a player can move, resize and minimise to the task
// bar. What stands on its inside is laid out between its borders. Derived classes answer
// MessageCloseWindow, usually with Destroy(this).
class GUIFramedWindow : public GUIObject {
public:
    GUIFramedWindow(
        int x, int y, int w, int h, std::string_view title, TitleBar title_bar = TitleBar::Plain);

    GUIDragBar* const DragBar;                 // a child, or null without a title bar
    TextureMap* Background = nullptr;          // tiled under the children
    unsigned ResizableEdges = AllEdges;        // those that a player can drag
    int MinExtraWidth = 0, MinExtraHeight = 0; // the least that he leaves between the borders
    GUIRef<GUIObject> MainField; // gets the keyboard by a click anywhere in the window

    // For the field where he last was in this window, or else the main one.
    void TakeKeyboard();

    virtual void Minimize();
    virtual void UnMinimize();
    bool IsMinimized() const { return minimized_; }

    // Something new is in the window: if it is minimised, its button blinks.
    virtual void ContentsChanged();
    bool HasChangedWhileMinimized() const { return changed_; }

    void Draw(int x, int y) override;
    void ComeIntoSight() override;
    void LayoutChildren() override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;
    int CursorType(int x, int y) override;

protected:
    ~GUIFramedWindow() override = default;
    void Leaving() override;
    bool HandleMessage(const GUIMessage& message) override;

private:
    int LeastWidth() const { return LeftBorder + RightBorder + 1 + MinExtraWidth; }
    int LeastHeight() const { return TopBorder + BottomBorder + 1 + MinExtraHeight; }
    unsigned ResizableEdgesAt(int x, int y) const;
    void DrawTitle(int x, int y) const;
    void DrawBorders(int x, int y) const;

    unsigned dragged_edges_ = 0;    // while it is resized
    int press_x_ = 0, press_y_ = 0; // where on the screen that began
    Area at_press_;

    bool minimized_ = false, changed_ = false;
    Area normal_;            // while it is minimised
    Area wanted_, in_sight_; // before and after it last came into sight
};

// The framed window that an object is in, or null.
GUIFramedWindow* WindowAround(GUIObject* object);

// In the order in which they were minimised.
extern std::vector<GUIFramedWindow*> IconifiedFramedWindowArray;
