#include "client/decks/limited_deck.h"

#include "base/log.h"
#include "cards/card_database.h"

#include <algorithm>
#include <map>

std::vector<int> LandsToAdd()
{
    std::vector<int> lands;
    for (const int name : {TOKEN_PLAINS, TOKEN_ISLAND, TOKEN_SWAMP, TOKEN_MOUNTAIN, TOKEN_FOREST}) {
        const auto lowest = std::ranges::find_if(CardData, [&](const auto& card) {
            return GetAttrValue(ATTR_NAME_TOKEN, 0, *card) == name &&
                   GetAttrValue(ATTR_AVAILABLE, 0, *card);
        });
        if (lowest != CardData.end())
            lands.push_back(GetAttrValue(ATTR_CARD_ID, 0, **lowest));
    }
    return lands;
}

void FillList(ValdrinCardList& list, const DealtCopies& copies)
{
    list.Clear();
    for (const DealtCopy& copy : copies) {
        if (FindAttributeFromCardID(copy.CardID) < 0)
            Log("The dealt card %d is unknown", copy.CardID);
        else
            list.AddCardToList(copy.CardID, copy.Serial, false, -1, -1);
    }
}

DealtCopies CopiesOf(const ValdrinCardList& list)
{
    DealtCopies copies;
    for (const ValdrinCardEntry& entry : list.Entries)
        copies.push_back({entry.SerialID, entry.CardID});
    std::ranges::sort(copies);
    return copies;
}

DealtCopies DealtCopiesOf(const ValdrinCardList& list)
{
    DealtCopies copies = CopiesOf(list);
    std::erase_if(copies, [](const DealtCopy& copy) { return copy.Serial == 0; });
    return copies;
}

std::vector<int> AddedLandsOf(const ValdrinCardList& list)
{
    std::vector<int> lands;
    for (const DealtCopy& copy : CopiesOf(list))
        if (copy.Serial == 0)
            lands.push_back(copy.CardID);
    return lands;
}

bool TieToDealtCopies(ValdrinDeck& saved, const ValdrinDeck& dealt)
{
    std::multimap<int, uint32_t> left; // serials by card id
    for (const DeckList* list : {&dealt.Sideboard, &dealt.Main})
        for (const DealtCopy& copy : DealtCopiesOf(*list))
            left.emplace(copy.CardID, copy.Serial);

    for (DeckList* list : {&saved.Sideboard, &saved.Main}) {
        for (ValdrinCardEntry& entry : list->Entries) {
            const auto copy = left.lower_bound(entry.CardID);
            if (copy != left.end() && copy->first == entry.CardID)
                entry.SerialID = left.extract(copy).mapped();
        }
    }

    const std::vector<int> added = AddedLandsOf(saved.Main), lands = LandsToAdd();
    const auto is_land = [&](int card_id) { return std::ranges::count(lands, card_id) > 0; };
    return left.empty() && saved.Main.UnknownCopies + saved.Sideboard.UnknownCopies == 0 &&
           AddedLandsOf(saved.Sideboard).empty() && added.size() <= MostAddedLands &&
           std::ranges::all_of(added, is_land);
}
