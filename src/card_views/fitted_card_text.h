#pragma once

#include "card_views/card_sizes.h"
#include "card_views/shown_card.h"

#include <optional>
#include <span>
#include <string>

class Font2;

// What stands in a card's text box: gained abilities, rules and flavor text, in the largest font
// and the longest wording that fit. Main thread only.

// The fonts that the player allows on cards, the largest first.
std::span<Font2* const> CardFonts();

// Those of them from the first one on whose lines are no higher than this; at least the smallest.
std::span<Font2* const> CardFontsUpTo(int line_height);

// All that a fitted text depends on, beside the card.
struct CardTextOptions {
    int BoxWidth, BoxHeight;
    int TallestLine;
    bool ShowFlavorText, ShowOracleText, UseAbbreviations, AllowTinyCardFont;
    bool MarkKeywords;
    bool IsBasicLand; // its rules go without saying

    // For a box on a card of this height, with the player's preferences.
    static CardTextOptions For(const CardBox& box, int card_height);

    bool operator==(const CardTextOptions&) const = default;
};

struct FittedCardText {
    std::string Text; // wrapped; may be empty
    Font2* Font = nullptr;
    int X = 0, Y = 0;       // where it starts in its box
    bool Overflows = false; // then it has only the lines that fit

    // In black. A word that is wider than the box is cut.
    void Print(const CardBox& box) const;

    // The marked keyword at this place of the box, or an empty text.
    std::string KeywordAt(int x, int y) const;
};

FittedCardText FitCardText(const ShownCard& card, const CardTextOptions& options);

// A text as it stands.
FittedCardText FitToCardBox(std::string_view text, const CardTextOptions& options);

// Fitting is the costly part of drawing a card, so a window keeps the last result.
struct WrappedTextCache {
    std::optional<CardTextOptions> Key; // none when there is no text yet
    FittedCardText Fitted;
    int BoxX = 0, BoxY = 0; // on the card
};
