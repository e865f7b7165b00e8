#pragma once

#include "base/bytes.h"
#include "base/result.h"
#include "cards/attribute_lists.h"

#include <memory>
#include <string>
#include <vector>

// Every card that the client knows, each an attribute list, and their translations into the
// player's language. Main thread only.

// In the order of their card ids. A record keeps its place in memory.
using CardRecords = std::vector<std::unique_ptr<const AttrList>>;

extern CardRecords CardData;
extern CardRecords LocalizedCardData; // by base numbers; empty when no language is set

// Reads the string constants and the cards. Whoever derived something from the cards does so anew.
// The result is the old records. Windows may still show them, so they must outlive the event that
// is being handled.
[[nodiscard]] CardRecords LoadCardData();

// Adds the cards of the supplement, newcards.dat.
void AddExtraCardData();

// Reads the translations when language.txt names a language that has some.
void LoadLocalizationInformation();

// A card id says more than which card it is: this bit marks a foil printing.
constexpr int FOIL_CARD = 0x40000;

// What foil and other printings of a card have in common: its picture and its translation go by
// this number.
int BaseCardNumber(int card_id);

// Where a card stands in its array, or -1.
int FindAttributeFromCardID(int card_id);
int FindLocalizedDBIndexByCardID(int card_id);

// The card's record and its translation, empty lists when there are none.
const AttrList& FindCardByTextureNumber(int card_id);
const AttrList& FindLocalizedCard(int card_id);

// The card's English name, or "Token" when no card has this id.
std::string CardnameFromId(int card_id);

// The lowest id of a card with this name, in English or translated and in whatever case; else 0.
int FindCardByName(std::string_view name);

// The records of outside bytes, which must not end the program. `name` is for the messages.
Result<CardRecords> ReadCards(const std::string& name, ByteView file);
Result<CardRecords> ReadExtraCards(const std::string& name, ByteView file);
