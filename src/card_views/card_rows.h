#pragma once

#include <string>
#include <string_view>

class ColumnarTextBox;
class ValdrinCardList;
struct ValdrinCardEntry;

// Cards as the lines of a table.

// Gives a table the ten columns: quantity, name, type, cost, power, toughness, creature types, set,
// rarity and rules. It is sorted by name, and equal lines by the other columns from left to right,
// the quantity last.
void AddCardColumns(ColumnarTextBox& table);

// The line of a card with these columns. Its name is red when the card is not to be had, and else
// blue when the player lacks a copy.
std::string GetLineText(int card_id, std::string_view quantity, bool lacks_a_copy = false);

// That of an entry, which stands for itself and the like ones behind it in its list.
std::string GetLineText(const ValdrinCardEntry& entry, int quantity, const ValdrinCardList& list);

// The name as the player reads it: translated, and of a split card those of both halves.
std::string ShownCardName(int card_id);
