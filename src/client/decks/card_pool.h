#pragma once

#include "card_views/card_lists.h"

#include <list>
#include <set>
#include <span>
#include <vector>

struct CardFilter;
struct ValdrinDeck;

constexpr int MostCopiesOfAName = 4; // in deck and sideboard together

// What a player can still add to a constructed deck: the copies that he owns and doesn't use, or
// four of each printing less those in the deck. Nothing is ever moved in or out. The pool follows
// from collection, deck and switches, and so no copy can be made or lost. Main thread only.
class CardPool {
public:
    // It keeps all three. The deck's entries are tied to copies of MyCollection.
    CardPool(ValdrinDeck& deck, const CardFilter& filter, const CardListSwitches& switches);

    ValdrinCardList List; // always sorted ByCardID

    // Ties the whole deck and builds the whole pool anew.
    void Synchronise();

    // The same for some names, by their tokens, of which copies have joined the deck or left it.
    void Restock(const std::set<int>& names);

    // The copy has been taken out of deck or sideboard.
    static void Release(ValdrinCardEntry& copy);

    bool AllowsAnother(const ValdrinCardEntry& entry) const;

private:
    std::list<ValdrinCardEntry> Stock(std::span<const ValdrinCardEntry> printings) const;
    std::vector<ValdrinCardEntry*> DeckEntries() const;
    void TieDeck(); // the entries without a serial

    ValdrinDeck& deck_;
    const CardFilter& filter_;
    std::vector<ValdrinCardEntry> printings_; // one of each that a deck may hold, ByCardID
};
