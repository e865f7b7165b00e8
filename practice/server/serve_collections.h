#pragma once

#include "client/collection/collection_packets.h"
#include "practice/server/card_stock.h"
#include "practice/server/server_subject.h"

#include <map>

namespace practice {

// Who owns which copies, and which of them are for trade. It answers the digest that a client
// sends, opens packs, and gives and takes cards for the other subjects.
class Collections : public Subject {
public:
    explicit Collections(Server& server);

    const CardStock Stock;

    // Of a user or a resident. Whoever is new gets his first cards, and so does a resident who has
    // none left. All that a resident has is for trade.
    const CardCollection& Of(uint32_t user_id) { return OwnerOf(user_id).Cards; }

    // These tell the owner if he is signed in.

    // Makes new copies, which he is shown; with a game's id in its deck editor.
    std::vector<CardCopy>
    Give(uint32_t user_id, std::span<const int> card_ids, uint32_t game_id = 0);

    // Copies that were somebody else's. A player gets them unmarked.
    void HandOver(uint32_t user_id, std::vector<CardCopy> copies, uint32_t game_id = 0);

    // The result is those of them that he had.
    std::vector<CardCopy> Take(uint32_t user_id, std::span<const uint32_t> serials);

    void SendCards(const User& user, const AddedCards& cards); // in at least one packet

    // Whether what a user has kept is true, so that it need not be sent. The log says so too.
    bool IsStored(
        const User& user, std::string_view what, const CardCollection& truth,
        const MD5Digest& stored);

    // Hears of copies that have come on offer or, without CopyForTrade, are no longer on it.
    std::function<void(const TradeMarks& change)> OfferHasChanged = [](auto&) {};

private:
    struct Owner {
        CardCollection Cards;
        uint32_t LastSerial;

        std::vector<CardCopy> NewCopies(std::span<const int> card_ids, uint8_t flags = 0);
    };
    Owner& OwnerOf(uint32_t user_id);

    void Remember(ByteWriter& memory) const override;
    void Recall(ByteReader memory) override;
    void CheckSums(User& user, ByteReader packet);
    void Open(User& user, ByteReader packet);
    void SetMarks(User& user, ByteReader packet);

    std::map<uint32_t, Owner> owners_;
};

// Those that are for trade.
std::vector<CardCopy> OfferOf(const CardCollection& collection);

} // namespace practice
