#pragma once

#include "base/bytes.h"
#include "base/result.h"
#include "base/s_expression.h"
#include "cards/attribute_lists.h"

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Play formats: which cards and how many of them a deck may have in a kind of game.
//
// Games, tournaments and decks name a format by a game-type code, which holds its GAMETYPE and,
// from bit 6 on, its ENUMERATION. Of formats with the same code the first one counts. Main thread
// only.

struct LegalityFormat {
    std::string NAME;
    int GAMETYPE = 0;
    int ENUMERATION = 0;    // its number among the formats of its game type
    int LEGALITY_FLAGS = 0; // of the enumeration below
    int MIN_CARDS = 0;      // of the main deck
    int MAX_CARDS = 0;
    int SIDEBOARD_SIZE = 0; // the most cards; 15 means exactly 15 or none
    SExpr LIMITED_DESC{};   // the set codes of the packs to play with
    SExpr PRIZELIST{};      // and to win

    // The cards of up to five theme decks, each a list of card ids; or else rules, each a text:
    // "**" allows all cards, "*GT" a set, "Name" or "+Name" a card, "~Name" one copy of it, and
    // "-Name" takes a card out of its set.
    SExpr TOKENLIST{};

    // What the rules come to with the present cards, each list in ascending order. Only theme decks
    // use more than the first of the card lists.
    std::array<std::vector<int>, 5> CardLists{}; // card ids
    std::vector<int> BannedTokens{};             // name tokens
    std::vector<int> RestrictedTokens{};

    enum { ThemeDecks = 1, Restricted = 2, SendsCardIDs = 8 };
};

extern std::vector<LegalityFormat> legalformats; // in the order of the file

// Reads legality.cfg. Must run again when the cards have changed.
void LoadPlayFormats();

const LegalityFormat* FindLegalityFmt(int code); // null when there is none
std::string FormatNameFromType(int code);        // "Unknown" when there is none
std::vector<const LegalityFormat*> FormatsMatchingType(int game_type);

bool ValidDeckSize(int code, int size);
bool ValidSideboardSize(int code, int size);

// The cards that each player of a limited format gets.
int TotalNumberOfCardsInThisFormat(int code);

// Judging a deck. Decks are card ids, one for each copy.

// `list` is 0 or, in a theme-deck format, the number of the deck.
bool IsThisCardLegalInThisGameType(int code, int card_id, int list);

// The number of the theme deck to which the deck belongs; 0 also when it is none.
int FindThemeDeck(int code, std::span<const int> deck);

// The first card of which deck and sideboard together hold too many copies.
struct TooManyCopies {
    enum { None = 0, OfRestrictedCard = 1, OfAnyCard = 2, OfBannedCard = 0x40 };
    int Kind = None;
    int CardID = 0;
};
TooManyCopies CheckThisDeckForMaxmiumAllowedCards(
    int code, std::span<const int> deck, std::span<const int> sideboard);

// The card id of a set's pack of the kind ATTR_BOOSTER_PACK or ATTR_TOURNAMENT_PACK, or 0.
int GetPackIDByName(std::string_view set_code, uint32_t kind);

// The formats of outside bytes, which must not end the program. `name` is for the messages.
Result<std::vector<LegalityFormat>> ReadPlayFormats(const std::string& name, ByteView file);
