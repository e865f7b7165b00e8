#pragma once

#include "gui/gui_object.h"

// The yellow box with a help text that appears when the pointer rests on something, and the idle
// time that it stands on.

extern GUIRef<GUIObject> BalloonHelpObject; // whose help is shown

void DrawBalloonHelp();
void KillBalloonHelp();

// The pointer has moved to a place on the screen.
void MoveBalloonHelp(int x, int y);

// At each tick of the toolkit.
void GUIMouseHasBeenIdleForAWhile();

// An invisible rectangle that only carries a help text.
class GUITransparentHelpObject : public GUIObject {
public:
    GUITransparentHelpObject(int x, int y, int w, int h, const std::string& help)
        : GUIObject(x, y, w, h)
    {
        Flags = FlagDisabled | FlagTransparent | FlagHelpWhenDisabled;
        HelpString = help;
    }

    int HelpDelay = 3;
    int GetHelpDelay() const override { return HelpDelay; }

protected:
    ~GUITransparentHelpObject() override = default;
};
