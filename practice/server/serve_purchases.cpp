#include "practice/server/serve_purchases.h"

#include "cards/card_database.h"
#include "client/purchase/payment_demand.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_collections.h"

#include <algorithm>

namespace practice {

namespace {

constexpr Prize prizes[] = {
    {BoosterID, 10, 1}, {9002, 10, 1}, {9003, 25, 3}, {9004, 30, 1},
    {TicketID, 5, 2},   {1015, 8, 1},  {1019, 8, 1},  {1029, 1, 5},
};

void WriteSide(ByteWriter& packet, Side side)
{
    side.resize(4);
    for (const Objects& objects : side)
        packet.U32(objects.Count).U32(objects.CardID);
}

} // namespace

Purchases::Purchases(Server& server)
    : Subject(server), points_after_log_in_(server.Options.Number(
                           "--prizes POINTS", "offers prizes after a log-in")),
      tickets_after_log_in_(
          server.Options.Number("--payment N", "asks for N tickets or a booster after a log-in"))
{
    On(PacketCollectionSums, &Purchases::FollowCollection);
    On(PacketPrizeChoice, &Purchases::GivePrizes);
    On(PacketPurchaseObject, &Purchases::Sell);
    On(PacketPayment, &Purchases::TakePayment);
}

// The collections answer this packet first, so that the player has his cards.
bool Purchases::FollowCollection(User& user, ByteReader)
{
    if (points_after_log_in_)
        server_.After({}, user, [this, &user] { OfferPrizes(user, points_after_log_in_); });
    if (tickets_after_log_in_)
        server_.After({}, user, [this, &user] { DemandTickets(user, tickets_after_log_in_); });
    return false;
}

void Purchases::OfferPrizes(const User& user, uint32_t points)
{
    Offer(user, {points, {std::begin(prizes), std::end(prizes)}});
}

void Purchases::Offer(const User& user, PrizeOffer offer)
{
    ByteWriter packet =
        Packet(PacketPrizeOffer).U32(offer.Points).U32(uint32_t(offer.Prizes.size()));
    for (const Prize& prize : offer.Prizes)
        packet.U32(prize.CardID).U32(prize.Price).U32(prize.LotSize);
    server_.Send(user, packet);
    offers_[user.ID] = std::move(offer);
}

void Purchases::GivePrizes(User& user, ByteReader packet)
{
    PrizeOffer& offer = offers_[user.ID];
    std::vector<int> card_ids;
    const uint32_t count = packet.U32();
    for (int left = packet.Count(count, 8); left > 0; --left) {
        const auto prize = std::ranges::find(offer.Prizes, packet.I32(), &Prize::CardID);
        uint32_t lots = packet.U32();
        for (; prize != offer.Prizes.end() && lots > 0 && prize->Price <= offer.Points; --lots) {
            offer.Points -= prize->Price;
            card_ids.insert(card_ids.end(), prize->LotSize, prize->CardID);
        }
    }
    if (!card_ids.empty())
        server_.Get<Collections>().Give(user.ID, card_ids);
}

void Purchases::DemandTickets(const User& user, uint32_t tickets)
{
    Demand(user, {{tickets, TicketID}}, {{1, BoosterID}});
}

void Purchases::Demand(const User& user, const Side& first, const Side& alternate)
{
    ByteWriter packet = Packet(PacketPaymentRequest).U32(++last_request_id_);
    WriteSide(packet, first);
    WriteSide(packet, alternate);
    server_.Send(user, packet.U8(1).Text("Entry to the Lanternmouth Open"));
}

void Purchases::Sell(User& user, ByteReader packet)
{
    const int card_id = packet.I32();
    if (FindAttributeFromCardID(card_id) >= 0)
        server_.Get<Collections>().Give(user.ID, {&card_id, 1});
}

void Purchases::TakePayment(User& user, ByteReader packet)
{
    std::vector<uint32_t> serials(std::min<size_t>(packet.At(144).U8(), MostObjectsOnSide));
    packet.At(16);
    for (uint32_t& serial : serials)
        serial = packet.U32();
    if (!server_.Get<Collections>().Take(user.ID, serials).empty())
        server_.SendNotice(
            user, "Thank you, you have paid. There is no such event here, though: the practice "
                  "server only shows how one pays.");
}

} // namespace practice
