#pragma once

#include "gui/gui_object.h"

#include <functional>
#include <optional>

class GUIButton;
class GUIStringGadget;

// A small field for a number that two arrows change. Each change goes to the callback, to
// ContentsChanged and as MessageNumberChanged to the parent, in this order.
class GUINumberGadget : public GUIObject {
public:
    // A value below the minimum is raised to it.
    GUINumberGadget(int x, int y, int value, int maximum, int minimum);

    // After changing these call UpdateStringGadget and LayoutChildren.
    int Value, Maximum, Minimum;
    int Step = 1;                 // the last one may lead past the maximum or minimum
    std::optional<int> WrapValue; // one more value, above the maximum
    bool Locked = false;          // neither arrow works
    int* Bound = nullptr;         // gets the value, or null
    std::function<void(GUINumberGadget* gadget, int old_value, int value)> Callback;

    GUIStringGadget* const Field;
    GUIButton *const Up, *const Down; // enabled as far as the value can still go

    void UpdateStringGadget(); // shows the value
    void LayoutChildren() override;

protected:
    ~GUINumberGadget() override = default;
    bool HandleMessage(const GUIMessage& message) override;

    // An arrow was clicked.
    virtual void ContentsChanged();
};
