#pragma once

#include "card_views/card_collection.h"

#include <set>

// What a trade partner offers. It comes in packets or, if it is what he offered the last time,
// from a file. That goes by his name, which arrives later than the first packets. Main thread only.
class PartnerCollection {
public:
    explicit PartnerCollection(uint32_t user_id) { cards_.UserID = user_id; }

    const CardCollection& Cards() const { return cards_; } // all with CopyForTrade

    void SetUserName(std::string_view name);

    void Add(std::span<const CardCopy> copies);
    void Remove(uint32_t serial);

    // Adds the file's copies as soon as the name is known, or takes them away again. What packets
    // have said stays.
    void UseLocalTradeCollection();
    void ClearLocalTradeCollection();

    void Save() const; // if the name is known

private:
    CardCollection cards_;
    std::set<uint32_t> told_; // the serials that packets have added or removed
    bool uses_file_ = false;
};
