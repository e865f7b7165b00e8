#pragma once

#include <optional>

// What a number field on a card or a face shows: a share of a divided amount, or of combat damage.
struct NumberField {
    int Thing; // or a seat
    int Value, Minimum, Maximum;
    std::optional<int> PlayerStop = {}; // one more value, above the maximum
    bool Locked = false;                // neither arrow works

    bool operator==(const NumberField&) const = default;
};
