#pragma once

#include "base/result.h"
#include "card_views/card_lists.h"

#include <string>
#include <string_view>
#include <vector>

// A deck as plain data, and its file. Main thread only.
//
//     Valdrin deck 1
//     [deck] piles
//     4 1001 0,0 Queue Warden
//     [sideboard] list
//     2 1006 - Second Opinion
//
// A card line has the count, the card id, the pile as column,row or "-", and for people the name.
// With the id 0 the card is found by its name. Lines that begin with ";" are passed over.

constexpr int MostCardsInList = 1500;

// Deck or sideboard.
struct DeckList : ValdrinCardList {
    // Lines of the file whose cards the database lacks. They are written back as they are.
    std::vector<std::string> UnknownLines;
    int UnknownCopies = 0;

    int NCopies() const { return int(Entries.size()) + UnknownCopies; }
};

struct ValdrinDeck {
    DeckList Main, Sideboard;

    // These replace both lists, which are then sorted ByCardID and have no serials. When they give
    // a reason, for the player to read, the deck is as it was.
    Result<Done> Read(const std::string& name);
    Result<Done> ReadText(std::string_view text);

    std::string Text() const;
    Result<Done> Write(const std::string& name) const;

    void Take(ValdrinDeck& other); // its lists, in place of these
    void Clear();                  // the views stay
};

// The text of such a file, or a reason for the player to read.
Result<std::string> ReadDeckFile(const std::string& name);

constexpr char DecksFolder[] = "decks";
constexpr char ThemeDecksFolder[] = "decks/themedecks/";
constexpr char AutosaveFolder[] = "autosave/"; // its decks have no names

// The file of the deck that was last loaded, saved or chosen for a game.
extern std::string LastDeckLoaded;
