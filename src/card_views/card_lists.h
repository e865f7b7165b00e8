#pragma once

#include "cards/attribute_lists.h"
#include "gui/lifetime.h"

#include <cstdint>
#include <list>

class CardWindow;

// Decks, sideboards and pools of cards: an entry for each copy. Main thread only.

// The next place in the order in which cards lie on each other. Whoever takes it counts it up.
extern uint32_t ZCounter;

struct ValdrinCardEntry {
    // Looks the card up; an unknown one has an empty record.
    explicit ValdrinCardEntry(int card_id, uint32_t serial = 0);

    int CardID;
    uint32_t SerialID;         // of the copy in the collection; 0 for one that isn't owned
    const AttrList* Record;    // in CardData, never null
    const AttrList* Localized; // likewise its translation
    int NameToken;

    bool Shown = true;                 // it passes the filter
    int PileColumn = -1, PileRow = -1; // -1 for no pile
    uint32_t ZOrder = 0;
    bool Unlimited = false; // stands for as many copies as one likes

    int TeamPlace = 0; // the deck editor's

    GUIRef<CardWindow> CardPtr; // its window, if it has one; the list destroys it with the entry
};

// The two switches of the card filter that lists follow. Numbers, as check boxes want them.
struct CardListSwitches {
    int MultipleSets = 0; // "Display cards from multiple sets": printings are counted apart
    int OnlyOwned = 0;    // "Only display cards I own."
};

class ValdrinCardList {
public:
    enum Order { Unsorted = -1, ByCardID = 1, ByZOrder = 2 };
    enum View { TextList = 0, Piles = 1 };
    static constexpr int AllChanged = 3;

    ValdrinCardList() = default;
    ValdrinCardList(ValdrinCardList&&) = default;
    ~ValdrinCardList(); // destroys the entries' windows

    // The copies of one name stand together. An entry keeps its address while it is in the list.
    std::list<ValdrinCardEntry> Entries;

    Order SortState = ByCardID;
    int ChangeFlags = 0; // a bit for each who has to hear of a change, and who then clears it
    bool AllowsUnlimited = false;
    bool IsCardPool = false;
    View ViewMode = TextList;
    const CardListSwitches* Switches = nullptr; // without any both are off

    bool CountsPrintingsApart() const { return Switches && Switches->MultipleSets; }
    bool ShowsOnlyOwned() const { return Switches && Switches->OnlyOwned; }

    // Adds a copy to its kind, on top of a pile. The result stands for it: in a list with an
    // unlimited supply of the card, that entry. Null when the pool takes only owned cards.
    ValdrinCardEntry*
    AddCardToList(int card_id, uint32_t serial, bool unlimited, int column, int row);

    // The same for a copy that comes from another list. It keeps its serial number.
    ValdrinCardEntry* AddCardToList(ValdrinCardEntry entry, int column, int row);

    // Without a search, for those who keep the names together themselves.
    ValdrinCardEntry& AddEntryAtHead(ValdrinCardEntry entry);

    // These destroy the entries' windows. The entries can still be read until the event that is
    // being handled has ended.
    ValdrinCardEntry TakeOut(const ValdrinCardEntry& entry);
    void Clear();

    // The first one, or null.
    ValdrinCardEntry* FindCardEntry(int card_id);
    ValdrinCardEntry* FindCardEntry(const CardWindow* window);

    // All copies, or else the runs of equal card ids.
    int NumCardsInList(bool all) const;
    int PileQuantity(int column, int row) const;

    // The key is a card id where printings are counted apart, else a name token. A pool of all
    // cards counts the first printing only.
    int GetQuantity(int key, bool shown_only) const;

    // Equal ones keep their order. ByCardID goes by name token, then plain printings before foils,
    // each from the highest id down.
    void Sort(Order order);
};
