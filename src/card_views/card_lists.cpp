#include "card_views/card_lists.h"

#include "card_views/card_window.h"
#include "cards/card_database.h"

#include <algorithm>

uint32_t ZCounter = 0;

using Entry = ValdrinCardEntry;

ValdrinCardEntry::ValdrinCardEntry(int card_id, uint32_t serial)
    : CardID(card_id), SerialID(serial), Record(&FindCardByTextureNumber(card_id)),
      Localized(&FindLocalizedCard(card_id)), NameToken(GetAttrValue(ATTR_NAME_TOKEN, 0, *Record))
{
}

Entry*
ValdrinCardList::AddCardToList(int card_id, uint32_t serial, bool unlimited, int column, int row)
{
    Entry entry(card_id, IsCardPool && !ShowsOnlyOwned() ? 0 : serial);
    entry.Unlimited = unlimited;
    return AddCardToList(entry, column, row);
}

ValdrinCardList::~ValdrinCardList()
{
    for (const Entry& entry : Entries)
        Destroy(entry.CardPtr);
}

Entry* ValdrinCardList::AddCardToList(Entry entry, int column, int row)
{
    ChangeFlags = AllChanged;
    SortState = Unsorted;
    if (IsCardPool && ShowsOnlyOwned() && entry.SerialID == 0)
        return nullptr;
    Destroy(entry.CardPtr);
    entry.PileColumn = column;
    entry.PileRow = row;
    entry.ZOrder = ZCounter++;

    const auto same_name = std::ranges::find(Entries, entry.NameToken, &Entry::NameToken);
    if (same_name == Entries.end())
        return &AddEntryAtHead(entry);
    const auto same_card =
        std::ranges::find(same_name, Entries.end(), entry.CardID, &Entry::CardID);
    if (same_card == Entries.end())
        return &*Entries.insert(same_name, entry);
    if (AllowsUnlimited && same_name->Unlimited)
        return &*same_card;
    return &*Entries.insert(same_card, entry);
}

Entry& ValdrinCardList::AddEntryAtHead(Entry entry)
{
    SortState = Unsorted;
    return Entries.emplace_front(std::move(entry));
}

Entry ValdrinCardList::TakeOut(const Entry& entry)
{
    const auto place =
        std::ranges::find_if(Entries, [&](const Entry& own) { return &own == &entry; });
    if (place != Entries.end()) {
        std::list<Entry> taken;
        taken.splice(taken.end(), Entries, place);
        FreeLater(std::move(taken));
    }
    Destroy(entry.CardPtr);
    return entry;
}

void ValdrinCardList::Clear()
{
    if (Entries.empty())
        return;
    std::list<Entry> taken;
    taken.swap(Entries);
    for (const Entry& entry : taken)
        Destroy(entry.CardPtr);
    FreeLater(std::move(taken));
}

Entry* ValdrinCardList::FindCardEntry(int card_id)
{
    const auto found = std::ranges::find(Entries, card_id, &Entry::CardID);
    return card_id > 0 && found != Entries.end() ? &*found : nullptr;
}

Entry* ValdrinCardList::FindCardEntry(const CardWindow* window)
{
    const auto found =
        std::ranges::find_if(Entries, [&](const Entry& entry) { return entry.CardPtr == window; });
    return window && found != Entries.end() ? &*found : nullptr;
}

int ValdrinCardList::NumCardsInList(bool all) const
{
    if (all)
        return int(Entries.size());
    int runs = 0, previous = 0;
    for (const Entry& entry : Entries) {
        runs += entry.CardID != previous;
        previous = entry.CardID;
    }
    return runs;
}

int ValdrinCardList::PileQuantity(int column, int row) const
{
    return int(std::ranges::count_if(Entries, [&](const Entry& entry) {
        return entry.PileColumn == column && entry.PileRow == row;
    }));
}

int ValdrinCardList::GetQuantity(int key, bool shown_only) const
{
    const bool by_id = CountsPrintingsApart();
    const auto match = std::ranges::find(Entries, key, by_id ? &Entry::CardID : &Entry::NameToken);
    if (match == Entries.end())
        return 0;
    const auto first = std::ranges::find(Entries, match->NameToken, &Entry::NameToken);
    const auto counts = [&](const Entry& entry) {
        if (IsCardPool && !ShowsOnlyOwned())
            return entry.CardID == first->CardID;
        return !by_id || entry.CardID == key;
    };
    int count = 0;
    for (auto at = first; at != Entries.end() && at->NameToken == first->NameToken; ++at)
        count += counts(*at) && (at->Shown || !shown_only);
    return count;
}

void ValdrinCardList::Sort(Order order)
{
    if (Entries.empty() || SortState == order)
        return;
    SortState = order;
    if (order == ByZOrder) {
        Entries.sort([](const Entry& a, const Entry& b) { return a.ZOrder < b.ZOrder; });
    } else if (order == ByCardID) {
        Entries.sort([](const Entry& a, const Entry& b) {
            if (a.NameToken != b.NameToken)
                return a.NameToken < b.NameToken;
            return (a.CardID ^ FOIL_CARD) > (b.CardID ^ FOIL_CARD);
        });
    }
}
