#include "client/decks/card_pool.h"

#include "card_views/card_collection.h"
#include "card_views/card_filter.h"
#include "card_views/card_window.h"
#include "cards/card_database.h"
#include "client/decks/deck_file.h"

#include <algorithm>
#include <unordered_map>

namespace {

using Entry = ValdrinCardEntry;

bool AllowsAnyNumber(const Entry& entry)
{
    return GetAttrValue(ATTR_NO_NAME_TOKEN, 0, *entry.Record);
}

std::vector<Entry> AllPrintings()
{
    ValdrinCardList printings;
    for (const auto& card : CardData) {
        const auto number = [&](uint32_t id) { return GetAttrValue(id, 0, *card); };
        if (!number(ATTR_TOKEN) && !number(ATTR_SPLIT_CARD) && !number(ATTR_DIGITAL_OBJECT))
            printings.AddEntryAtHead(Entry(number(ATTR_CARD_ID)));
    }
    printings.Sort(ValdrinCardList::ByCardID);
    return {printings.Entries.begin(), printings.Entries.end()};
}

// The serials of the copies that no deck entry is tied to, by card id.
std::unordered_map<int, std::vector<uint32_t>> FreeCopies(std::span<const Entry> printings)
{
    std::unordered_map<int, std::vector<uint32_t>> serials;
    for (const Entry& printing : printings)
        serials.try_emplace(printing.CardID);
    for (const CardCopy& copy : MyCollection.Copies()) {
        const auto wanted = serials.find(copy.CardID);
        if (wanted != serials.end() && !(copy.Flags & CopyInDeck))
            wanted->second.push_back(copy.Serial);
    }
    return serials;
}

} // namespace

CardPool::CardPool(ValdrinDeck& deck, const CardFilter& filter, const CardListSwitches& switches)
    : deck_(deck), filter_(filter)
{
    List.IsCardPool = List.AllowsUnlimited = true;
    List.Switches = deck.Main.Switches = deck.Sideboard.Switches = &switches;
}

std::vector<Entry*> CardPool::DeckEntries() const
{
    std::vector<Entry*> entries;
    for (DeckList* list : {&deck_.Main, &deck_.Sideboard})
        for (Entry& entry : list->Entries)
            entries.push_back(&entry);
    return entries;
}

std::list<Entry> CardPool::Stock(std::span<const Entry> printings) const
{
    auto free_copies = FreeCopies(printings);
    std::unordered_map<int, int> used; // by name token
    for (const Entry* entry : DeckEntries())
        ++used[entry->NameToken];

    std::list<Entry> stock;
    for (Entry entry : printings) {
        entry.Shown = filter_.Passes(*entry.Record);
        if (List.ShowsOnlyOwned()) {
            for (const uint32_t serial : free_copies[entry.CardID])
                stock.emplace_back(entry).SerialID = serial;
        } else if (AllowsAnyNumber(entry)) {
            stock.emplace_back(entry).Unlimited = true;
        } else {
            const int left = std::max(MostCopiesOfAName - used[entry.NameToken], 0);
            stock.insert(stock.end(), left, entry);
        }
    }
    return stock;
}

void CardPool::TieDeck()
{
    for (DeckList* list : {&deck_.Main, &deck_.Sideboard})
        MyCollection.TieToCopies(*list, CopyInDeck);
}

void CardPool::Synchronise()
{
    MyCollection.ClearFlag(CopyInDeck);
    for (Entry* entry : DeckEntries()) {
        entry->Unlimited = false;
        entry->SerialID = 0;
    }
    TieDeck();
    printings_ = AllPrintings();
    List.Clear();
    List.Entries = Stock(printings_);
}

void CardPool::Restock(const std::set<int>& names)
{
    for (Entry* entry : DeckEntries())
        if (names.contains(entry->NameToken))
            Release(*entry); // a copy of its own printing may be free now
    TieDeck();

    for (const int name : names) {
        const auto old = std::ranges::equal_range(List.Entries, name, {}, &Entry::NameToken);
        ValdrinCardList gone; // and with it the windows
        gone.Entries.splice(gone.Entries.end(), List.Entries, old.begin(), old.end());
        List.Entries.splice(
            old.end(), Stock(std::ranges::equal_range(printings_, name, {}, &Entry::NameToken)));
    }
}

void CardPool::Release(Entry& copy)
{
    MyCollection.ClearMySerialNumberFlag(copy);
}

bool CardPool::AllowsAnother(const Entry& entry) const
{
    return AllowsAnyNumber(entry) ||
           std::ranges::count(DeckEntries(), entry.NameToken, &Entry::NameToken) <
               MostCopiesOfAName;
}
