#pragma once

#include "card_views/card_lists.h"

#include <vector>

// The copies that share a row, or a picture in the pool: those of one name, or of one printing
// where the list counts printings apart.
struct CardGroup {
    int Key;
    ValdrinCardEntry* First; // until the list changes
    int Quantity;
};

int GroupKey(const ValdrinCardList& list, const ValdrinCardEntry& entry);

// Of the entries that are shown, in the order ByCardID, into which it puts the list.
std::vector<CardGroup> ShownGroups(ValdrinCardList& list);
