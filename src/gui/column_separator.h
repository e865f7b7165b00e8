#pragma once

#include "gui/gui_object.h"

// The line at the left edge of a table's column, by which the player makes the column before it
// wider. It is a child of the table, which places it: a drag tells the table where to.
class GUIVerticalSeperater : public GUIObject {
public:
    GUIVerticalSeperater() : GUIObject(0, 0, 0, 0) { Flags = FlagMouseTransparent; }

    void Draw(int x, int y) override;
    bool HitTest(int x, int y) const override;
    void DoButtonEvent(ButtonEventType type, int x, int y, unsigned modifiers) override;
    void DoMouseMovement(int x, int y, unsigned modifiers) override;

protected:
    ~GUIVerticalSeperater() override = default;

private:
    int grip_ = 0; // where the pointer holds it
    bool moved_ = false;
};
