#include "practice/server/serve_trades.h"

#include "practice/server/practice_server.h"
#include "practice/server/serve_buddies.h"
#include "practice/server/serve_channels.h"

#include <algorithm>
#include <utility>

namespace practice {

namespace {

constexpr const Resident& collector = *FindResident(904);

bool AreTheSame(std::span<const CardCopy> a, std::span<const CardCopy> b)
{
    return std::ranges::equal(a, b, {}, &CardCopy::Serial, &CardCopy::Serial);
}

ByteWriter TradeStatePacket(const TradeState& state)
{
    ByteWriter packet = Packet(PacketTradeState);
    packet.U8(uint8_t(state.IHaveConfirmed | state.PartnerHasConfirmed << 1));
    packet.U8(uint8_t(state.Get.size())).U8(uint8_t(state.Give.size()));
    packet.At(16).U32(state.PartnerID).U32(state.Revision);
    return WriteCopies(WriteCopies(packet, state.Get), state.Give);
}

} // namespace

Trades::Trades(Server& server) : Subject(server), collections_(server.Get<Collections>())
{
    On(PacketTradeRequest, &Trades::Ask);
    On(PacketTradeAccept, &Trades::Accept);
    On(PacketTradeClosed, &Trades::Withdraw);
    On(PacketTradeState, &Trades::TakeWish);
    collections_.OfferHasChanged = std::bind_front(&Trades::FollowOffer, this);
}

Trades::Trade* Trades::TradeOf(uint32_t user_id)
{
    const auto trade = std::ranges::find_if(trades_, [&](Trade& any) { return any.Has(user_id); });
    return trade == trades_.end() ? nullptr : &*trade;
}

Trades::Trade* Trades::TradeBetween(uint32_t user_id, uint32_t partner_id)
{
    Trade* const trade = TradeOf(user_id);
    return trade && trade->OtherThan(user_id).ID == partner_id ? trade : nullptr;
}

Trades::Trade Trades::Remove(Trade& trade)
{
    const Trade removed = trade;
    trades_.remove_if([&](const Trade& any) { return &any == &trade; });
    return removed;
}

// Empty when he may ask. What he has asked somebody else gives way, and the collector trades with
// any number of players at once.
std::string Trades::RefusalOf(const User& user, uint32_t partner_id)
{
    const User* const partner = server_.FindUser(partner_id);
    const Trade* const own = TradeOf(user.ID);
    if (own && (own->IsAccepted || own->Asked.ID == user.ID || own->Asked.ID == partner_id))
        return "You have a trade or a request already.";
    if (partner_id == collector.ID)
        return {};
    if (const Resident* const resident = FindResident(partner_id))
        return std::string(resident->Name) + " has nothing to trade. Try " +
               std::string(collector.Name) + ".";
    if (!partner || partner == &user)
        return "That player is not here to trade with.";
    return TradeOf(partner_id) ? partner->Name + " is busy with another trade." : "";
}

void Trades::Ask(User& user, ByteReader packet)
{
    const MD5Digest stored = packet.At(42).Array<16>();
    const uint32_t partner_id = packet.At(60).U32();
    if (const std::string refusal = RefusalOf(user, partner_id); !refusal.empty())
        return server_.SendNotice(user, refusal);
    SignedOut(user); // withdraws what he has asked somebody else
    if (server_.Get<Buddies>().HasBlocked(partner_id, user.ID))
        return server_.Send(user, TradeClosedPacket(partner_id)); // as if he had said no
    Trade& trade = trades_.emplace_back(Trade{{user.ID, stored}, {partner_id}});
    if (partner_id != collector.ID)
        return server_.Send(
            partner_id, Packet(PacketTradeRequest).Text(user.Name, 48).At(60).U32(user.ID));

    Begin(trade);
    const std::string greeting = SpokenLine(
        collector.Name,
        "Take what you like. For each card I pick one that you have marked for trade.");
    server_.Send(user, ChatPacket({CHAT_TRADE, collector.ID}, collector.ID, greeting));
}

void Trades::Accept(User& user, ByteReader packet)
{
    Trade* const trade = TradeBetween(user.ID, packet.U32());
    if (!trade || trade->IsAccepted || trade->Asked.ID != user.ID)
        return;
    trade->Asked.Stored = packet.Array<16>();
    Begin(*trade);
}

void Trades::Begin(Trade& trade)
{
    trade.IsAccepted = true;
    for (const Trader* side : {&trade.Asker, &trade.Asked}) {
        const User* const user = server_.FindUser(side->ID);
        if (!user)
            continue;
        const uint32_t partner_id = trade.OtherThan(side->ID).ID;
        CardCollection offer;
        offer.AddNewCardsToCollection(OfferOf(collections_.Of(partner_id)));
        if (collections_.IsStored(*user, "offer", offer, side->Stored))
            collections_.SendCards(
                *user, {.Flags = AddedCards::AreAsStored, .OwnerID = partner_id});
        else
            collections_.SendCards(*user, {.OwnerID = partner_id, .Copies = offer.Copies()});

        const User* const partner = server_.FindUser(partner_id);
        const UserListRecord both = {
            {EntryOf(*user), partner ? EntryOf(*partner) : EntryOf(collector)}};
        server_.Send(*user, ChannelUsersPacket({CHAT_TRADE, partner_id}, both));
    }
}

void Trades::Withdraw(User& user, ByteReader packet)
{
    if (TradeBetween(user.ID, ReadTradeClosed(packet)))
        SignedOut(user);
}

void Trades::SignedOut(User& user)
{
    if (Trade* const trade = TradeOf(user.ID))
        server_.Send(Remove(*trade).OtherThan(user.ID).ID, TradeClosedPacket(user.ID));
}

// Those of the copies that are the owner's and for trade, once each.
std::vector<CardCopy> Trades::OnOffer(uint32_t owner_id, std::span<const CardCopy> copies)
{
    std::vector<CardCopy> kept;
    for (const CardCopy& wanted : copies) {
        const CardCopy* const copy = collections_.Of(owner_id).Find(wanted.Serial);
        if (copy && copy->IsForTrade() && !std::ranges::count(kept, *copy))
            kept.push_back(*copy);
    }
    return kept;
}

void Trades::TakeWish(User& user, ByteReader packet)
{
    const bool confirms = packet.U8() == 1;
    const size_t count = packet.U8();
    const uint32_t partner_id = packet.At(16).U32(), revision = packet.U32();
    const std::vector<CardCopy> wanted = ReadCopies(packet, count);
    Trade* const trade = TradeBetween(user.ID, partner_id);
    if (!packet.Ok() || !trade || !trade->IsAccepted)
        return;

    Trader &side = trade->SideOf(user.ID), &other = trade->OtherThan(user.ID);
    if (!confirms) {
        const auto before = std::exchange(side.Wants, OnOffer(partner_id, wanted));
        Revise(*trade, !AreTheSame(before, side.Wants));
        SendState(*trade);
    } else if (revision == trade->Revision && AreTheSame(wanted, side.Wants)) {
        side.HasConfirmed = true;
        other.HasConfirmed |= other.ID == collector.ID;
        SendState(*trade);
        if (other.HasConfirmed)
            Complete(*trade);
    }
}

// Drops what is no longer on offer and lets the collector choose.
void Trades::Revise(Trade& trade, bool has_changed)
{
    const Trade before = trade;
    trade.Asker.Wants = OnOffer(trade.Asked.ID, trade.Asker.Wants);
    trade.Asked.Wants = OnOffer(trade.Asker.ID, trade.Asked.Wants);
    if (trade.Asked.ID == collector.ID) {
        std::vector<CardCopy>& wants = trade.Asked.Wants;
        std::ranges::copy(OfferOf(collections_.Of(trade.Asker.ID)), std::back_inserter(wants));
        wants = OnOffer(trade.Asker.ID, wants);
        wants.resize(std::min(wants.size(), trade.Asker.Wants.size()));
    }
    if (has_changed || !AreTheSame(before.Asker.Wants, trade.Asker.Wants) ||
        !AreTheSame(before.Asked.Wants, trade.Asked.Wants)) {
        ++trade.Revision;
        trade.Asker.HasConfirmed = trade.Asked.HasConfirmed = false;
    }
}

void Trades::FollowOffer(const TradeMarks& change)
{
    for (Trade& trade : trades_) {
        if (!trade.IsAccepted || !trade.Has(change.UserID))
            continue;
        for (const ByteWriter& packet : TradeMarksPackets(change))
            server_.Send(trade.OtherThan(change.UserID).ID, packet);
        const uint32_t revision = trade.Revision;
        Revise(trade, false);
        if (trade.Revision != revision)
            SendState(trade);
    }
}

void Trades::SendState(Trade& trade)
{
    for (const Trader* side : {&trade.Asker, &trade.Asked}) {
        const Trader& other = trade.OtherThan(side->ID);
        const TradeState state = {other.ID,           trade.Revision, side->HasConfirmed,
                                  other.HasConfirmed, side->Wants,    other.Wants};
        server_.Send(side->ID, TradeStatePacket(state));
    }
}

void Trades::Complete(Trade& confirmed)
{
    Trade trade = Remove(confirmed);
    const auto sides = {&trade.Asker, &trade.Asked};
    for (Trader* side : sides) {
        for (CardCopy& copy : side->Wants)
            copy.Flags = 0;
        for (const ByteWriter& packet :
             TradeMarksPackets({trade.OtherThan(side->ID).ID, side->Wants}))
            server_.Send(side->ID, packet);
    }
    for (const Trader* side : sides) {
        std::vector<uint32_t> serials;
        for (const CardCopy& copy : side->Wants)
            serials.push_back(copy.Serial);
        collections_.Take(trade.OtherThan(side->ID).ID, serials);
    }
    for (const Trader* side : sides) {
        collections_.HandOver(side->ID, side->Wants);
        server_.Send(side->ID, TradeClosedPacket(trade.OtherThan(side->ID).ID));
    }
}

} // namespace practice
