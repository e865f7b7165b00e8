#pragma once

#include "gui/gui_object.h"

// The base of containers out of which objects are dragged.
class GUIDragObjectContainer : public GUIObject {
public:
    using GUIObject::GUIObject;

    // What the mouse does with a dragged object; the types are the subclass's own.
    virtual void DoDragEvent(int, int, int, unsigned) {}

protected:
    ~GUIDragObjectContainer() override = default;
};
