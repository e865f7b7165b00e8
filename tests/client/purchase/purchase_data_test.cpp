#include "card_views/card_collection.h"
#include "card_views/card_fixture.h"
#include "cards/card_database.h"
#include "client/purchase/payment_demand.h"
#include "client/purchase/prize_offer.h"
#include "net/packet_types.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr int warden = 1001, island = 1026, booster = 9001, ticket = 9008, unknown = 77777;

using PurchaseDataTest = CardsTest;

PaymentDemand Read(const std::vector<uint32_t>& pairs, const std::string& description = "")
{
    ByteWriter packet = Packet(PacketPaymentRequest).U32(7);
    for (const uint32_t number : pairs)
        packet.U32(number);
    return ReadPaymentDemand(ByteReader(packet.At(80).U8(9).Text(description).Written()));
}

std::vector<uint32_t> Serials(const PaymentSide& side)
{
    std::vector<uint32_t> serials;
    for (const DemandedObject& object : side)
        serials.push_back(object.Serial);
    return serials;
}

TEST_F(PurchaseDataTest, ASideEndsAtACountOf0AndHoldsNoMoreThan32)
{
    const PaymentDemand demand = Read(
        {2, ticket, 0, island, 5, warden, 0, 0, 1, 11, 1, 12, 1, 13, 29, 14},
        std::string(600, 'x'));
    EXPECT_EQ(demand.Sides[0], PaymentSide(2, {ticket}));
    EXPECT_THAT(demand.Sides[1], SizeIs(32));
    EXPECT_EQ(demand.Sides[1][2].CardID, 13);
    EXPECT_THAT(demand.Description, SizeIs(511));
    EXPECT_FALSE(demand.IsTooLarge);

    const std::vector<uint32_t> too_large[] = {
        {33, ticket},
        {30, ticket, 3, island},
        {1, ticket, 0xFFFFFFFF, island},
        {1, ticket, 0, 0, 0, 0, 0, 0, 256, island},
    };
    for (const auto& pairs : too_large)
        EXPECT_TRUE(Read(pairs).IsTooLarge);
}

TEST_F(PurchaseDataTest, TheLowestSerialsThatFitPayOnceOnEachSide)
{
    int other_warden = 0;
    for (const auto& card : CardData)
        if (GetAttrValue(ATTR_NAME_TOKEN, 0, *card) == warden)
            other_warden = GetAttrValue(ATTR_CARD_ID, 0, *card);
    ASSERT_NE(other_warden, warden);

    CardCollection cards;
    cards.AddNewCardsToCollection(
        {{{1, booster}, {2, unknown}, {3, other_warden}, {4, ticket}, {5, warden}, {6, warden}}});
    PaymentDemand demand =
        Read({1, warden, 2, ticket, 1, uint32_t(other_warden), 1, unknown, 1, ticket, 1, warden});
    CheckPayment(demand, cards);
    EXPECT_THAT(Serials(demand.Sides[0]), ElementsAre(3, 4, 0, 5, 0));
    EXPECT_THAT(MissingObjects(demand.Sides[0]), ElementsAre(ticket, unknown));
    EXPECT_THAT(Serials(demand.Sides[1]), ElementsAre(4, 3));

    const auto answer = [](uint8_t count, uint32_t first, uint32_t second) {
        ByteWriter packet = Packet(PacketPayment).U32(7).U32(first).U32(second);
        return packet.At(144).U8(count).U8(9).U16(0).Written();
    };
    EXPECT_EQ(PaymentPacket(demand, demand.Sides[1]).Written(), answer(2, 4, 3));
    EXPECT_EQ(PaymentPacket(demand, demand.Sides[0]).Written(), answer(0, 0, 0));

    cards.RemoveCardFromCollection(4);
    CheckPayment(demand, cards);
    EXPECT_THAT(Serials(demand.Sides[1]), ElementsAre(0, 3));
}

TEST_F(PurchaseDataTest, AnOfferKeepsWhatCanBeHad)
{
    constexpr uint32_t points = 0x80000001;
    const uint32_t rows[][3] = {
        {warden, points, 1}, {island, points + 1, 1}, {unknown, 1, 1},
        {ticket, 1, 0},      {ticket, 1, 0xFFFFFFFF}, {booster, 2, 3},
    };
    ByteWriter packet = Packet(PacketPrizeOffer).U32(points).U32(0xFFFFFFFF);
    for (const auto& [card_id, price, lot_size] : rows)
        packet.U32(card_id).U32(price).U32(lot_size);
    const PrizeOffer offer = ReadPrizeOffer(ByteReader(packet.U32(island).U32(1).Written()));
    EXPECT_THAT(offer.Prizes, ElementsAre(Prize{warden, points, 1}, Prize{booster, 2, 3}));
}

TEST_F(PurchaseDataTest, AChoiceGoesOutInLotsAndInAsManyPacketsAsItNeeds)
{
    PrizeOffer offer = {1000, {{island, 5, 1, 0}}};
    for (int card_id = 1; card_id <= 65; ++card_id)
        offer.Prizes.push_back({.CardID = card_id, .Price = 4, .LotSize = 3, .Lots = 2});
    const std::vector<ByteWriter> packets = offer.Redeem();
    ASSERT_THAT(packets, SizeIs(2));
    EXPECT_THAT(packets[0].Written(), SizeIs(528));
    EXPECT_EQ(ByteReader(packets[0].Written()).At(12).U32(), 64u);
    EXPECT_EQ(
        packets[1].Written(), Packet(PacketPrizeChoice).U32(1).U32(65).U32(2).At(528).Written());
    EXPECT_EQ(offer.Points, 1000u - 65 * 8);
    EXPECT_THAT(offer.Redeem(), IsEmpty());
}

} // namespace
