#pragma once

#include "gui/gui_object.h"

#include <initializer_list>
#include <string_view>

// What the small windows with fields and buttons have in common.

// Puts a window into its parent, if it is not there yet, and shows it in front of the others.
void ShowInFront(GUIObject* parent, GUIObject* window);

// Hides it again, if there is one. A field in it loses the keyboard.
void HideWindow(GUIObject* window);

// Whether it is shown whenever its parent is.
inline bool IsEnabled(const GUIObject* window)
{
    return !(window->Flags & FlagDisabled);
}

// Where it would be in the middle of the area, if that were its parent.
void CentreIn(const GUIObject& area, GUIObject& window);

// Buttons in the lower right corner of a window, from right to left.
struct ButtonSpacing {
    int Right, Bottom; // from the window's borders
    int Between;
};
void PlaceButtons(
    const GUIObject& window, std::initializer_list<GUIObject*> buttons, ButtonSpacing spacing);

// A field from so far within the left border to near the right one, just above another control.
void PlaceFieldAbove(const GUIObject& window, GUIObject& field, int indent, const GUIObject& below);

// Draws the English label of a field, ending so far left of it. The place is that of the window's
// content on the screen.
void DrawLabel(int x, int y, const GUIObject& field, std::string_view label, int distance = 2);
