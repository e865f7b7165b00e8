#pragma once

#include "base/ticks.h"

#include <optional>

// Lets what is costly follow a stream of changes at most once a second.
class DelayedUpdate {
public:
    bool Dirty = false; // something has changed since the last time

    bool IsDue() const { return Dirty && (!last_ || GetTimerCount() - *last_ > pause); }
    void Done()
    {
        Dirty = false;
        last_ = GetTimerCount();
    }

private:
    static constexpr uint32_t pause = 64; // ticks
    std::optional<uint32_t> last_;
};
