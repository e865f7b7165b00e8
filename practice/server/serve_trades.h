#pragma once

#include "practice/server/serve_collections.h"

#include <list>

namespace practice {

// Requests and trades between two players, or between a player and the resident who collects. Each
// change raises a trade's revision and takes both confirmations back, and a confirmation counts
// only for the revision and the copies that it repeats.
class Trades : public Subject {
public:
    explicit Trades(Server& server);

private:
    struct Trader {
        uint32_t ID;
        MD5Digest Stored{}; // of what he has kept of the other's offer
        std::vector<CardCopy> Wants{};
        bool HasConfirmed = false;
    };
    struct Trade {
        Trader Asker, Asked;
        bool IsAccepted = false;
        uint32_t Revision = 0;

        bool Has(uint32_t user_id) const { return Asker.ID == user_id || Asked.ID == user_id; }
        Trader& SideOf(uint32_t user_id) { return Asker.ID == user_id ? Asker : Asked; }
        Trader& OtherThan(uint32_t user_id) { return Asker.ID == user_id ? Asked : Asker; }
    };

    void Ask(User& user, ByteReader packet);
    void Accept(User& user, ByteReader packet);
    void Withdraw(User& user, ByteReader packet);
    void TakeWish(User& user, ByteReader packet);
    void SignedOut(User& user) override;
    void FollowOffer(const TradeMarks& change);

    Trade* TradeOf(uint32_t user_id);                           // or null
    Trade* TradeBetween(uint32_t user_id, uint32_t partner_id); // likewise
    std::string RefusalOf(const User& user, uint32_t partner_id);

    void Begin(Trade& trade);
    std::vector<CardCopy> OnOffer(uint32_t owner_id, std::span<const CardCopy> copies);
    void Revise(Trade& trade, bool has_changed);
    void SendState(Trade& trade);
    void Complete(Trade& trade);
    Trade Remove(Trade& trade);

    Collections& collections_;
    std::list<Trade> trades_;
};

} // namespace practice
