#pragma once

#include "base/bytes.h"
#include "cards/attribute_lists.h"

#include <string>
#include <vector>

// Writes the card files that the client reads.

// Makes string constants of the records' texts. Records packed later name them by their numbers.
void ShareTexts(std::vector<AttrList>& records);

Bytes PackStringConstants();                                // strconst.dat
Bytes PackCards(const std::vector<AttrList>& records);      // cards.dat
Bytes PackExtraCards(const std::vector<AttrList>& records); // newcards.dat
Bytes PackCTypes(const std::vector<std::string>& types);    // ctypes.dat, numbered from 0
