#pragma once

#include "platform/os_clock.h"

#include <functional>

// Within this library: lets a wait with a limit look at its clock again when a test sets it.
namespace platform {

// While it lives, `look_again` is called by whoever sets a clock, on that thread.
class ClockListener {
public:
    explicit ClockListener(std::function<void()> look_again);
    ~ClockListener();
    ClockListener(const ClockListener&) = delete;
    ClockListener& operator=(const ClockListener&) = delete;

private:
    std::function<void()> look_again_;
};

// True while the clocks stand still, so that no limit comes by waiting.
bool ClocksStopped();

} // namespace platform
