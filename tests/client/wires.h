#pragma once

#include <vector>

// The TCP connections of this process. Both ends of each are its own, so it can tell when all has
// been said, without waiting by the clock.

struct WireEnd {
    int Socket;
    int Events; // as poll gives them
    int UnreadBytes, UndeliveredBytes;

    bool operator==(const WireEnd&) const = default;
};

// Sends the small packets that the system holds back, and tells how all ends stand then.
std::vector<WireEnd> FlushWires();
