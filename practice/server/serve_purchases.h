#pragma once

#include "client/purchase/prize_offer.h"
#include "practice/server/server_subject.h"

#include <map>

namespace practice {

constexpr int TicketID = 9008, BoosterID = 9001;

// So many objects of a kind. A side of a demand has up to four of these.
struct Objects {
    uint32_t Count;
    int CardID;
};
using Side = std::vector<Objects>;

// Prizes, payments, and a store in which everything is free. With --prizes and --payment an offer
// and a demand follow each log-in.
class Purchases : public Subject {
public:
    explicit Purchases(Server& server);

    void OfferPrizes(const User& user, uint32_t points); // eight packs and cards
    void Offer(const User& user, PrizeOffer offer);      // in place of his last one

    // Whatever he pays with is taken.
    void DemandTickets(const User& user, uint32_t tickets); // or else a booster pack
    void Demand(const User& user, const Side& first, const Side& alternate = {});

private:
    bool FollowCollection(User& user, ByteReader packet);
    void GivePrizes(User& user, ByteReader packet);
    void Sell(User& user, ByteReader packet);
    void TakePayment(User& user, ByteReader packet);

    const uint32_t points_after_log_in_, tickets_after_log_in_;
    std::map<uint32_t, PrizeOffer> offers_; // by user
    uint32_t last_request_id_ = 0;
};

} // namespace practice
