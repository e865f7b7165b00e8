#pragma once

#include "card_views/card_lists.h"

#include <compare>
#include <map>
#include <vector>

// The piles in which the cards of a deck lie: functions of a card list, without windows.

constexpr int MostPilesInARow = 50; // and in a column, where a card is placed by hand

struct Pile {
    int Column = -1, Row = -1;

    bool Exists() const { return Column >= 0 && Row >= 0; }
    Pile Clamped() const; // to where cards may be placed
    auto operator<=>(const Pile&) const = default;
};

enum class PileRule { Colour, Name, Rarity, Cost };

Pile PileOf(const ValdrinCardEntry& entry);
void PutOnPile(ValdrinCardEntry& entry, Pile pile); // its ZOrder stays

// The cards that are shown, for each pile that has any.
std::map<Pile, int> CountPiles(const ValdrinCardList& list);

std::vector<ValdrinCardEntry*> EntriesFromTheBottomUp(ValdrinCardList& list);

// Along the first row, then down the columns. No pile when all are taken.
Pile FindFirstEmptyVisiblePile(const ValdrinCardList& list);

// Where one more copy belongs: with most of its name, else with most of its kind under the rule,
// else on an empty pile.
Pile FindClosestPileMatch(const ValdrinCardList& list, const AttrList& card, PileRule rule);

// Gives the closest pile to each copy that has none, or one beyond the limit.
void PlaceStrayCopies(ValdrinCardList& list, PileRule rule);

// By spell type, creatures last, and then by name.
void SortPile(ValdrinCardList& list, Pile pile);

// Lays all cards out anew.
void SortIntoPiles(ValdrinCardList& list, PileRule rule);
