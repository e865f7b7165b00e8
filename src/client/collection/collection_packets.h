#pragma once

#include "card_views/card_collection.h"

#include <optional>

// The packets that carry copies, as plain values. Reading one that is shorter than its counts say
// gives nothing and is logged: a part of a trade must not pass for the trade.

constexpr size_t MostCopiesInPacket = 255;

// PacketCardsAdded
struct AddedCards {
    enum Flag : uint8_t {
        AreNew = 2,      // they are shown to the player
        AreAsStored = 4, // a partner offers what he did last time, so none are sent
    };
    uint8_t Flags = 0;
    uint32_t OwnerID = 0; // a trade partner, or 0 for the player
    uint32_t GameID = 0;  // whose pool they join, or 0
    std::vector<CardCopy> Copies;
};
std::optional<AddedCards> ReadAddedCards(ByteReader packet);

// PacketCardsRemoved: the serials
std::optional<std::vector<uint32_t>> ReadRemovedCards(ByteReader packet);

// PacketTradeMarks
struct TradeMarks {
    uint32_t UserID = 0;          // a trade partner, or 0 for the player
    std::vector<CardCopy> Copies; // with CopyForTrade or without
};
std::optional<TradeMarks> ReadTradeMarks(ByteReader packet);
std::vector<ByteWriter> TradeMarksPackets(const TradeMarks& marks); // none without copies

// PacketTradeState from the server
struct TradeState {
    uint32_t PartnerID = 0;
    uint32_t Revision = 0; // rises with each change
    bool IHaveConfirmed = false, PartnerHasConfirmed = false;
    std::vector<CardCopy> Get, Give;
};
std::optional<TradeState> ReadTradeState(ByteReader packet);

// PacketTradeState from the client
struct TradeWish {
    uint32_t PartnerID = 0;
    uint32_t Revision = 0; // the last one received
    bool Confirms = false;
    std::vector<CardCopy> Wanted;
};
ByteWriter TradeWishPacket(const TradeWish& wish);

// Declines a request, withdraws from a trade, or ends it.
ByteWriter TradeClosedPacket(uint32_t partner_id);
uint32_t ReadTradeClosed(ByteReader packet);

// A serial and a card id for each.
std::vector<CardCopy> ReadCopies(ByteReader& packet, size_t count);
ByteWriter& WriteCopies(ByteWriter& packet, std::span<const CardCopy> copies);

// The copies in as many portions as they need packets.
std::vector<std::span<const CardCopy>> InPortions(std::span<const CardCopy> copies);
