#pragma once

#include <optional>

// How the player has left a part of the room, such as its view, for the next state to take up. A
// state that is still coming may have no room for it: what that makes of it doesn't count, unless
// the player changes it meanwhile.
template <class Place>
struct KeptPlace {
    Place Last{};
    std::optional<Place> InPartialState; // what it has become there

    // Before the next state.
    void Keep(const Place& now)
    {
        if (now != InPartialState)
            Last = now;
        InPartialState.reset();
    }
};
