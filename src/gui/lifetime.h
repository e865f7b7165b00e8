#pragma once

#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

// How long windows live. Main thread only.
//
// A handler may destroy its own window, its parent, its neighbours or everything, and still goes on
// running. So Destroy takes a window out of the tree at once, but its memory stays until the
// outermost handler has returned. Nobody writes `delete` for a window: its parent owns it from
// AddChild on, and Destroy ends it.

class GUIObject;

// Ends a window and its children. For each, in this order: its class does what others notice
// (Leaving), every GUIRef to it becomes null, its listener hears of it, and a living parent is
// told. Null, or a window that is already being destroyed, is fine.
void Destroy(GUIObject* object);

// Refers to a window that somebody else owns: null from its Destroy on. Everything that one doesn't
// own and keeps longer than a call is a GUIRef.
template <class T>
class GUIRef {
public:
    GUIRef() = default;
    GUIRef(std::nullptr_t) {}
    GUIRef(T* object) : object_(object), life_(object ? object->Life() : nullptr) {}

    T* Get() const { return life_.expired() ? nullptr : object_; }
    operator T*() const { return Get(); }
    T* operator->() const { return Get(); }

private:
    T* object_ = nullptr;
    std::weak_ptr<void> life_;
};

// While one of these lives, nothing that was destroyed or handed to FreeLater loses its memory.
// Whoever calls handlers for an event, a tick or a packet holds one.
class KeepDestroyed {
public:
    KeepDestroyed();
    ~KeepDestroyed();
    KeepDestroyed(const KeepDestroyed&) = delete;
    KeepDestroyed& operator=(const KeepDestroyed&) = delete;
};

// For data that a handler up the stack may still read: lists of attributes, lines of text.
void FreeLater(std::shared_ptr<void> data);

template <class T>
requires(!std::is_lvalue_reference_v<T>) void FreeLater(T&& data)
{
    FreeLater(std::shared_ptr<void>(std::make_shared<T>(std::move(data))));
}
