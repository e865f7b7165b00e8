#pragma once

#include <cstdint>

// How one zone of a duel shows its cards. The areas of cards in play take theirs from the player's
// preferences. Main thread only.
struct PrefVars {
    enum Arrangement : uint8_t { NoPiles, Diagonal, Vertical };

    uint8_t TappedCards = 0; // 0: they lie sideways; else they stay upright
    uint8_t LandArrangement = NoPiles;
    uint8_t CardSize = 0;
    bool AutoResize = true; // cards shrink until all fit
    bool CreaturesAboveLands = true;
};

// The preferences for the player's own cards in play, and for everybody else's.
PrefVars MyDuelsPrefs();
PrefVars OpponantDuelsPrefs();
