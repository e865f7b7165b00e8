#pragma once

#include "base/result.h"
#include "gui/gui_object.h"

#include <optional>
#include <source_location>
#include <string>

// The line of a test that is named when something cannot be done.
using Caller = std::source_location;

struct ScreenPoint {
    int X, Y;
};

// Where a Player points: "Yes" (also the button with its sign), a_button, {a_card, 5, 5},
// Spot("Forest").In(hand).Nth(1).
struct Spot {
    // What shows this text; or, if nothing does, a longer one with it. There must be only one, but
    // what a dialog box or a menu blocks doesn't count.
    Spot(std::string text, Caller caller = Caller::current());
    Spot(const char* text, Caller caller = Caller::current()) : Spot(std::string(text), caller) {}

    // The middle of an object or, if that is covered, what can be seen of it.
    Spot(const GUIObject* object, Caller caller = Caller::current());
    template <class Object>
    Spot(const GUIRef<Object>& object, Caller caller = Caller::current())
        : Spot(object.Get(), caller)
    {
    }

    // A point of an object, from its upper left corner.
    Spot(const GUIObject* object, int x, int y, Caller caller = Caller::current());

    // Whatever is there.
    static Spot OnScreen(int x, int y, Caller caller = Caller::current());

    // Choose among equal texts. They count from 0, from top to bottom and from left to right.
    Spot In(const GUIObject* object) const;
    Spot Nth(size_t number) const;

    // Refuses what is hidden or covered. `dragged` covers nothing.
    Result<ScreenPoint> Find(const GUIObject* dragged) const;

    enum { OfText, OfObject, OfScreen } Kind;
    std::string Text;
    const GUIObject* Object = nullptr; // that it is, or is in
    std::optional<ScreenPoint> Point;
    std::optional<size_t> Number;
    Caller From;
};

// The object under a point is this one, or something in it.
bool LiesOn(ScreenPoint point, const GUIObject* object, const GUIObject* dragged = nullptr);

// A press there would not arrive, because a dialog box or a menu waits for its answer.
bool IsBlocked(ScreenPoint point);
