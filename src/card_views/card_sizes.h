#pragma once

#include <array>

// How large cards are, and how their layout follows their size.

constexpr int NCardSizes = 8;
inline constexpr std::array<int, NCardSizes> CardWidths = {35, 58, 74, 98, 148, 196, 230, 300};
inline constexpr std::array<int, NCardSizes> CardHeights = {50, 78, 103, 140, 211, 280, 328, 428};

// The large view of a single card: its size, and the scales that a right click on it steps through
// (GlobalPrefs.LargeCardSizeIndex).
constexpr int LargeCardSize = 5;
inline constexpr std::array<float, 3> LargeCardCycleSizePercentages = {1.0f, 1.25f, 0.75f};

// Both corners are part of it.
struct CardBox {
    int Left, Top, Right, Bottom;

    // From edge to edge
    int Width() const { return Right - Left; }
    int Height() const { return Bottom - Top; }
};

// An upright card on the page. It turns layout units, the pixels of a card of size 5, into its own.
struct CardPlace {
    static constexpr int UnitsAcross = 196, UnitsDown = 280;

    int X, Y, Width, Height;

    // Lengths
    int Across(int units) const { return units * Width / UnitsAcross; }
    int Down(int units) const { return units * Height / UnitsDown; }

    // On the page
    CardBox Box(const CardBox& units) const
    {
        return {
            X + Across(units.Left), Y + Down(units.Top), X + Across(units.Right),
            Y + Down(units.Bottom)};
    }
    CardBox Whole() const { return {X, Y, X + Width - 1, Y + Height - 1}; }
};
