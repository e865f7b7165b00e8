#pragma once

#include "base/bytes.h"

#include <random>

// Calls `decode` with damaged copies of good input: cut at every place up to a limit, and with bits
// flipped, always the same ones.
template <class Decode>
void ForEachDamaged(const Bytes& good, int flips, Decode decode)
{
    const size_t step = good.size() / 1000 + 1;
    for (size_t size = 0; size < good.size(); size += step)
        decode(Bytes(good.begin(), good.begin() + size));
    std::mt19937 random(1);
    for (int i = 0; i < flips; ++i) {
        Bytes damaged = good;
        for (int bits = 1 + random() % 4; bits > 0; --bits)
            damaged[random() % damaged.size()] ^= 1 << random() % 8;
        decode(damaged);
    }
}
