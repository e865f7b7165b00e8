#pragma once

#include "base/bytes.h"

#include <array>

// Arithmetic with the 256 colours of a palette, all looked up. The tables are made for one palette
// and come from the file ltables.dat.

using IndexTable = std::array<uint8_t, 256>; // a colour for each colour
using PairTable = std::array<IndexTable, 256>;

struct ColourTables {
    static constexpr int LightLevels = 16, Tints = 7;
    static constexpr int HalfAndHalf = 2; // the one of the blends that is drawn with
    static constexpr size_t FileSize = 399'104;

    std::array<uint8_t, 65536> Map565ToByte{};
    std::array<IndexTable, LightLevels> LightingTables{}; // the darkest first
    std::array<IndexTable, Tints> TintingTables{};
    std::array<PairTable, 3> BlendTable{};
    PairTable AddTable{}; // by the page's colour, then the one that is added

    // False, and nothing changes, when the file is too short.
    [[nodiscard]] bool Read(ByteView file);

    // Only the low 8 bits of a channel count.
    uint8_t IndexOf(int red, int green, int blue) const;

    // A tint has each channel or lacks it. Null for white, which changes nothing.
    const IndexTable* TintFor(int red, int green, int blue) const;
};

// The index of the palette's nearest colour, the lowest of equally near ones. Never 0, which stands
// for "nothing here".
uint8_t FindColor1(int red, int green, int blue, const uint8_t* palette);
