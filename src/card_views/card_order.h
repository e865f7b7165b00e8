#pragma once

#include "cards/attribute_lists.h"

struct ValdrinCardEntry;

// What cards are sorted by.

// A cost in mana letters as a number: the thousands count its mana, an X as 20, and the rest puts
// equal amounts in the order of their colours.
int GetCostValue(std::string_view cost);

// From 0 to 10, which also stands for more and for X. Of a split card, that of the cheaper half.
int GetTotalConvertedCost(const AttrList& card);

// The word for a rarity, empty for none; and from the word 0 for common to 2 for rare, else -1.
std::string_view RarityName(const AttrList& card);
int GetRarityValue(std::string_view name);

// -1, 0 or 1, whatever the case.
int CompareCardNames(std::string_view a, std::string_view b);

// The order in a pile, -1, 0 or 1: spell types from the highest down and creatures last; English
// names.
int PileSortTypeCompare(const ValdrinCardEntry& a, const ValdrinCardEntry& b);
int PileSortNameCompare(const ValdrinCardEntry& a, const ValdrinCardEntry& b);

// -1, 0 or 1
constexpr int CompareNumbers(int a, int b)
{
    return (a > b) - (a < b);
}
