#include "client/purchase/prize_offer.h"

#include "base/log.h"
#include "cards/card_database.h"
#include "net/packet_types.h"

#include <algorithm>
#include <span>

namespace {

constexpr size_t prize_size = 12;
constexpr size_t most_choices_in_packet = 64, choice_packet_size = 528;

ByteWriter ChoicePacket(std::span<const Prize> chosen)
{
    ByteWriter packet = Packet(PacketPrizeChoice).U32(uint32_t(chosen.size()));
    for (const Prize& prize : chosen)
        packet.U32(prize.CardID).U32(prize.Lots);
    return packet.At(choice_packet_size);
}

} // namespace

uint32_t PrizeOffer::PointsSpent() const
{
    uint32_t spent = 0;
    for (const Prize& prize : Prizes)
        spent += prize.Price * uint32_t(prize.Lots);
    return spent;
}

std::vector<ByteWriter> PrizeOffer::Redeem()
{
    Points = PointsLeft();
    std::vector<Prize> chosen;
    for (Prize& prize : Prizes) {
        if (prize.Lots)
            chosen.push_back(prize);
        prize.Lots = 0;
    }

    std::vector<ByteWriter> packets;
    for (std::span rest(chosen); !rest.empty();) {
        const size_t count = std::min(rest.size(), most_choices_in_packet);
        packets.push_back(ChoicePacket(rest.first(count)));
        rest = rest.subspan(count);
    }
    return packets;
}

PrizeOffer ReadPrizeOffer(ByteReader packet)
{
    PrizeOffer offer = {.Points = packet.At(12).U32()};
    const uint32_t count = packet.U32();
    for (int left = packet.Count(count, prize_size); left > 0; --left) {
        const Prize prize = {packet.I32(), packet.U32(), packet.I32()};
        if (prize.LotSize < 1)
            Log("The prize %d comes in lots of %d and is left out", prize.CardID, prize.LotSize);
        else if (prize.Price <= offer.Points && FindAttributeFromCardID(prize.CardID) >= 0)
            offer.Prizes.push_back(prize);
    }
    return offer;
}
