#pragma once

#include <cstdint>
#include <string>
#include <vector>

class CardCollection;
struct ValdrinDeck;

// A deck as the server is told it. Plain data.

// What a play format asks of the numbers.
struct DeckRules {
    bool SendsCardIDs = false; // in place of serial numbers: nobody needs to own the cards
    bool IsTheme = false;      // no other printing stands in for a card
};
DeckRules DeckRulesOf(uint32_t game_type);

struct DeckNumbers {
    static constexpr size_t MostNumbers = 1500; // of both lists together

    DeckNumbers() = default; // of a game without a deck

    // The copies that it takes are the reserved ones of the collection from now on.
    DeckNumbers(ValdrinDeck deck, DeckRules rules, CardCollection& collection);

    std::vector<uint32_t> Main, Sideboard;

    // The cards for which there is no copy, or which the database lacks: " A, B". Many of them end
    // in "...". They stand as 0 in the lists, which only a new tournament may send.
    std::string Unowned;
};
