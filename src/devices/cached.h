#pragma once

// The value that a board was given last, so that it is told only of changes:
//     if (fog_colour_.Changes(colour))
//         TellTheBoard(colour);
// Several values that go together are an array or a struct with ==.
template <class T>
class Cached {
public:
    Cached(T initial = {}) : value_(initial) {}

    // Takes the value. True when it differs from the one before.
    bool Changes(const T& value)
    {
        const bool differs = !(value == value_);
        value_ = value;
        return differs;
    }

    const T& operator*() const { return value_; }

private:
    T value_;
};
