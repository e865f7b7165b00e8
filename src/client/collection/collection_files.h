#pragma once

#include "card_views/card_collection.h"

// Where collections are kept from one run to the next. A file that is missing or damaged is an
// empty collection, for which the server sends the cards again. What goes wrong is logged. Main
// thread only.

std::string OwnCollectionFile(std::string_view user_name);
std::string TradeCollectionFile(std::string_view partner_name); // what he last had for trade

std::vector<CardCopy> ReadCollection(const std::string& file);
void WriteCollection(const std::string& file, const CardCollection& collection);

std::map<int, uint32_t> ReadPaperCounts(); // phys.dat

// The digest of what is kept of a partner's cards.
MD5Digest CalcTradeCollectionSums(std::string_view partner_name);
