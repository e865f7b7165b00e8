#include "client/collection/collection_packets.h"

#include "base/log.h"
#include "net/packet_types.h"

#include <algorithm>

namespace {

constexpr size_t closed_partner_offset = 44;

template <class Value>
std::optional<Value> IfWhole(Value value, const ByteReader& packet, PacketKind type)
{
    if (packet.Ok())
        return value;
    Log("Packet %d is too short for its cards", type);
    return {};
}

} // namespace

std::vector<CardCopy> ReadCopies(ByteReader& packet, size_t count)
{
    std::vector<CardCopy> copies(count);
    for (CardCopy& copy : copies)
        copy = {packet.U32(), packet.I32()};
    return copies;
}

ByteWriter& WriteCopies(ByteWriter& packet, std::span<const CardCopy> copies)
{
    for (const CardCopy& copy : copies)
        packet.U32(copy.Serial).U32(copy.CardID);
    return packet;
}

std::vector<std::span<const CardCopy>> InPortions(std::span<const CardCopy> copies)
{
    std::vector<std::span<const CardCopy>> portions;
    for (size_t first = 0; first < copies.size(); first += MostCopiesInPacket)
        portions.push_back(
            copies.subspan(first, std::min(copies.size() - first, MostCopiesInPacket)));
    return portions;
}

std::optional<AddedCards> ReadAddedCards(ByteReader packet)
{
    const size_t count = packet.At(12).U8();
    AddedCards added = {
        .Flags = packet.U8(),
        .OwnerID = packet.At(16).U32(),
        .GameID = packet.U32(),
        .Copies = ReadCopies(packet, count),
    };
    return IfWhole(std::move(added), packet, PacketCardsAdded);
}

std::optional<std::vector<uint32_t>> ReadRemovedCards(ByteReader packet)
{
    std::vector<uint32_t> serials(packet.At(12).U8());
    packet.At(16);
    for (uint32_t& serial : serials)
        serial = packet.U32();
    return IfWhole(std::move(serials), packet, PacketCardsRemoved);
}

std::optional<TradeMarks> ReadTradeMarks(ByteReader packet)
{
    const size_t count = packet.At(12).U8();
    TradeMarks marks = {.UserID = packet.At(16).U32(), .Copies = std::vector<CardCopy>(count)};
    for (CardCopy& copy : marks.Copies)
        copy = {packet.U32(), packet.I32(), uint8_t(packet.U32() ? CopyForTrade : 0)};
    return IfWhole(std::move(marks), packet, PacketTradeMarks);
}

std::vector<ByteWriter> TradeMarksPackets(const TradeMarks& marks)
{
    std::vector<ByteWriter> packets;
    for (const std::span<const CardCopy> portion : InPortions(marks.Copies)) {
        ByteWriter& packet = packets.emplace_back(Packet(PacketTradeMarks));
        packet.U8(uint8_t(portion.size())).At(16).U32(marks.UserID);
        for (const CardCopy& copy : portion)
            packet.U32(copy.Serial).U32(copy.CardID).U32(copy.IsForTrade());
    }
    return packets;
}

std::optional<TradeState> ReadTradeState(ByteReader packet)
{
    const uint8_t confirmed = packet.At(12).U8();
    const size_t n_get = packet.U8(), n_give = packet.U8();
    TradeState state = {
        .PartnerID = packet.At(16).U32(),
        .Revision = packet.U32(),
        .IHaveConfirmed = bool(confirmed & 1),
        .PartnerHasConfirmed = bool(confirmed & 2),
        .Get = ReadCopies(packet, n_get),
        .Give = ReadCopies(packet, n_give),
    };
    return IfWhole(std::move(state), packet, PacketTradeState);
}

ByteWriter TradeWishPacket(const TradeWish& wish)
{
    ByteWriter packet = Packet(PacketTradeState);
    packet.U8(wish.Confirms).U8(uint8_t(wish.Wanted.size()));
    packet.At(16).U32(wish.PartnerID).U32(wish.Revision);
    return WriteCopies(packet, wish.Wanted);
}

ByteWriter TradeClosedPacket(uint32_t partner_id)
{
    return Packet(PacketTradeClosed).At(closed_partner_offset).U32(partner_id);
}

uint32_t ReadTradeClosed(ByteReader packet)
{
    return packet.At(closed_partner_offset).U32();
}
