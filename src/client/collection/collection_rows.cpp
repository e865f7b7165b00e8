#include "client/collection/collection_rows.h"

#include "base/text_edit.h"
#include "card_views/card_rows.h"
#include "cards/card_database.h"

#include <algorithm>
#include <unordered_map>

std::vector<int> AlphaIndex;

void InitAlphabetizedIndex()
{
    AlphaIndex.clear();
    std::vector<std::string> names;
    for (const auto& record : CardData) {
        AlphaIndex.push_back(int(names.size()));
        names.push_back(LowerCase(ShownCardName(GetAttrValue(ATTR_CARD_ID, 0, *record))));
    }
    std::ranges::stable_sort(
        AlphaIndex, {}, [&](int index) -> auto& { return names[index]; });
}

std::vector<CollectionRow> ListCollection(const CardCollection& collection)
{
    std::unordered_map<int, CollectionRow> owned;
    for (const CardCopy& copy : collection.Copies()) {
        CollectionRow& row = owned[copy.CardID];
        ++row.Count;
        row.ForTrade += copy.IsForTrade();
    }
    for (const auto& [card_id, count] : collection.PaperCounts)
        owned[card_id].Paper = count;

    std::vector<CollectionRow> rows;
    for (const int index : AlphaIndex) {
        const AttrList& record = *CardData[index];
        const auto found = owned.find(GetAttrValue(ATTR_CARD_ID, 0, record));
        if (found == owned.end())
            continue;
        CollectionRow& row = rows.emplace_back(found->second);
        row.CardID = found->first;
        row.Record = &record;
    }
    return rows;
}
