#pragma once

#include "gui/backdrop_window.h"

// A setting between a minimum at the left and a maximum at the right, with a knob that is dragged,
// or moved by presses beside it. The target gets MessageSlideMoved after each move.
class GUIHorizontalSlideBar : public GUIBackdropWindow {
public:
    GUIHorizontalSlideBar(
        GUIObject* target, int x, int y, int w, int h, int minimum, int maximum, int value);

    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;

protected:
    ~GUIHorizontalSlideBar() override = default;

private:
    int Room() const; // for the knob's left edge
    void MoveKnob(int x);

    GUIRef<GUIObject> target_;
    int minimum_, range_;
    GUIBackdropWindow *track_, *knob_;
    int grip_ = 0; // where the pointer holds the knob
};
