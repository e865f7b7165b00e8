#include "client/decks/card_groups.h"

int GroupKey(const ValdrinCardList& list, const ValdrinCardEntry& entry)
{
    return list.CountsPrintingsApart() ? entry.CardID : entry.NameToken;
}

std::vector<CardGroup> ShownGroups(ValdrinCardList& list)
{
    // In a pool of all cards each printing stands for the same copies of its name.
    const bool first_printing_only = list.IsCardPool && !list.ShowsOnlyOwned();

    list.Sort(ValdrinCardList::ByCardID);
    std::vector<CardGroup> groups;
    for (ValdrinCardEntry& entry : list.Entries) {
        if (!entry.Shown)
            continue;
        const int key = GroupKey(list, entry);
        if (groups.empty() || groups.back().Key != key)
            groups.push_back({key, &entry, 0});
        CardGroup& group = groups.back();
        group.Quantity += !first_printing_only || entry.CardID == group.First->CardID;
    }
    return groups;
}
