#pragma once

#include "client/decks/deck_file.h"
#include "client/decks/deck_packets.h"

// A deck that is built from dealt cards: what is not in it lies in its sideboard, and an entry
// without a serial is a land that the player has added.

// The card ids of Plains, Island, Swamp, Mountain and Forest, of those that the database has.
std::vector<int> LandsToAdd();

// Replaces a list by copies without piles. A card that the database lacks is logged and left out.
void FillList(ValdrinCardList& list, const DealtCopies& copies);

// In ascending order.
DealtCopies CopiesOf(const ValdrinCardList& list);
DealtCopies DealtCopiesOf(const ValdrinCardList& list);
std::vector<int> AddedLandsOf(const ValdrinCardList& list);

// Gives the entries of a deck from a file the serials of the copies in another deck. False unless
// it holds exactly those cards, and beside them no more than lands that may be added.
bool TieToDealtCopies(ValdrinDeck& saved, const ValdrinDeck& dealt);
