#include "client/collection/partner_collection.h"

#include "client/collection/collection_files.h"

#include <utility>

void PartnerCollection::SetUserName(std::string_view name)
{
    const bool is_first = cards_.UserName.empty();
    cards_.UserName = name;
    if (is_first && uses_file_)
        UseLocalTradeCollection();
}

void PartnerCollection::Add(std::span<const CardCopy> copies)
{
    std::vector<CardCopy> offered;
    for (const CardCopy& copy : copies) {
        offered.push_back({copy.Serial, copy.CardID, CopyForTrade});
        told_.insert(copy.Serial);
    }
    cards_.AddNewCardsToCollection(offered);
}

void PartnerCollection::Remove(uint32_t serial)
{
    cards_.RemoveCardFromCollection(serial);
    told_.insert(serial);
}

void PartnerCollection::UseLocalTradeCollection()
{
    uses_file_ = true;
    if (cards_.UserName.empty())
        return;
    std::vector<CardCopy> stored;
    for (const CardCopy& copy : ReadCollection(TradeCollectionFile(cards_.UserName)))
        if (!told_.contains(copy.Serial))
            stored.push_back({copy.Serial, copy.CardID, CopyForTrade});
    cards_.AddNewCardsToCollection(stored);
}

void PartnerCollection::ClearLocalTradeCollection()
{
    if (!std::exchange(uses_file_, false))
        return;
    std::vector<CardCopy> kept = cards_.Copies();
    std::erase_if(kept, [&](const CardCopy& copy) { return !told_.contains(copy.Serial); });
    cards_.ClearCollection();
    cards_.AddNewCardsToCollection(kept);
}

void PartnerCollection::Save() const
{
    if (!cards_.UserName.empty())
        WriteCollection(TradeCollectionFile(cards_.UserName), cards_);
}
