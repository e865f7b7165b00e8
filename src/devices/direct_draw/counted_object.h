#pragma once

#include "devices/board/graphics_board.h"
#include "devices/direct_draw/direct_draw_records.h"

// What all objects of DirectDraw and Direct3D have in common. Each starts with one reference, for
// whoever asked for it, and ends with its last. Main thread only.

// Puts a call into the board's record. Gives the failure that is planned for it, or DD_OK.
HRESULT NoteCall(std::string_view name, auto... numbers)
{
    return HRESULT(TheBoard.Call(name, numbers...));
}

class CountedObject {
public:
    // Both give the number of references that there are now, or a failure.
    HRESULT AddRef();
    HRESULT Release();

    // The rest is for the objects themselves, and stands in no record.
    void Hold() { ++references_; }
    int Drop();

    uint32_t Handle(); // above 0; another object may get it when this one has gone
    static CountedObject* OfHandle(uint32_t handle); // or null

protected:
    explicit CountedObject(const char* kind); // as the record names it
    virtual ~CountedObject();
    CountedObject(const CountedObject&) = delete;
    CountedObject& operator=(const CountedObject&) = delete;

private:
    const std::string kind_;
    int references_ = 1;
};

// A reference that one object has to another.
template <class Object>
class HeldObject {
public:
    HeldObject() = default;
    HeldObject(const HeldObject&) = delete;
    HeldObject& operator=(const HeldObject&) = delete;
    ~HeldObject() { *this = nullptr; }

    HeldObject& operator=(Object* object)
    {
        if (object)
            object->Hold();
        if (object_)
            object_->Drop();
        object_ = object;
        return *this;
    }

    operator Object*() const { return object_; }
    Object* operator->() const { return object_; }

private:
    Object* object_ = nullptr;
};

// The end of a call that makes an object, unless it has failed so far.
template <class Object, class... Arguments>
HRESULT MakeObject(HRESULT so_far, Object** made, Arguments... arguments)
{
    *made = so_far < 0 ? nullptr : new Object(arguments...);
    return so_far;
}
