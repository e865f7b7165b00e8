#pragma once

#include "card_views/shown_card.h"

#include <string>

// What a card says, and how a duel changes that. All texts are markup (gfx/text_markup.h).

// In today's wording if the player prefers it and there is one, else as printed.
std::string_view PreferredRulesText(const ShownCard& card);

// What an object has gained or chosen beyond its printed card: lines in blue, after which the text
// is black again. Empty when there is nothing.
std::string GetBlueText(const AttrList& base, const AttrList& card, bool with_chosen_colour);

// Whether colour words or land types on the object have been changed, and a text with those
// changes, each in blue.
bool HasWordChanges(const AttrList& card);
std::string HandleColorWordReplacement(std::string_view text, const AttrList& card);

// The text with a mark on either side of each keyword that has a definition.
constexpr std::string_view KeywordMark = "@s";
std::string AddDefHelpSymbols(std::string text);

// With blanks for its line breaks.
std::string OnOneLine(std::string_view text);
