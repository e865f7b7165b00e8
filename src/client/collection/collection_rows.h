#pragma once

#include "card_views/card_collection.h"
#include "cards/attribute_lists.h"

// A collection as it is listed: a row for each card id. Main thread only.

// The places in CardData, by the names that the player reads. To be made anew with the cards.
extern std::vector<int> AlphaIndex;
void InitAlphabetizedIndex();

struct CollectionRow {
    int CardID = 0;
    const AttrList* Record = nullptr; // in CardData
    int Count = 0, ForTrade = 0;
    uint32_t Paper = 0;
};

// In the order of AlphaIndex, and without the cards that the database lacks. A card that is owned
// only on paper has a row too.
std::vector<CollectionRow> ListCollection(const CardCollection& collection);
