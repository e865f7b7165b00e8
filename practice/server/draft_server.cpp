#include "practice/server/draft_server.h"

#include "base/text_format.h"
#include "cards/attributes.h"
#include "cards/play_formats.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_drafts.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace practice {

namespace {

using Ticks = std::chrono::duration<int, std::ratio<1, 64>>;

int SeatOfPlayer(const GameLine& line)
{
    const auto& seats = line.Handoff.Seats;
    return int(
        std::ranges::find(seats, line.Player.ID, &GameServerHandoffPacket::Seat::UserID) -
        seats.begin());
}

// A booster and an open table begin alike.
ByteWriter WritePack(PacketKind type, const DraftPackPacket& pack, size_t first_card)
{
    constexpr uint32_t no_countdown = 0xFFFFFFFF;

    ByteWriter packet = Packet(type);
    packet.U32(pack.Token).U32(pack.TimeLeft > 0 ? pack.TimeLeft : no_countdown);
    packet.U8(uint8_t(pack.Cards.size())).U8(uint8_t(pack.PacksLeft)).U8(uint8_t(pack.PicksMade));
    packet.At(first_card);
    for (const DraftCard& card : pack.Cards)
        packet.U32(card.CardID).U32(card.Serial);
    return packet;
}

} // namespace

DraftServer::DraftServer(Server& server, std::shared_ptr<GameLine> line)
    : Line(std::move(line)), NSeats(Line->Handoff.NSeats), OwnSeat(SeatOfPlayer(*Line)),
      server_(server)
{
    Line->Joined = [this] { Joined(); };
    Line->Received = [this](ByteView packet) { Received(packet); };
}

void DraftServer::Joined()
{
    if (is_over_)
        return Close();
    Line->Send(UsersAtTable(*Line, CHAT_DRAFT));
    Line->Send(WriteDraftPicksList(Picks));
    if (!std::exchange(has_begun_, true))
        return Begin();
    if (offer_)
        StartClock();
    ShowPresent();
}

void DraftServer::Received(ByteView packet)
{
    ByteReader reader(packet);
    const uint32_t first = reader.At(PacketHeaderSize).U32();
    switch (PacketType(packet)) {
    case PacketDraftPick:
        if (const auto place = PlaceOf(first); place && reader.U32() == token_)
            TakeForPlayer(*place);
        return;
    case PacketKeepAlive:
        if (offer_ && is_missed_) { // his time was up meanwhile: it begins anew, and his cards stay
            StartClock();
            Line->Send(WriteDraftPack(PackNow({})));
        }
        return;
    case PacketDraftReservePick:
        reserve_ = first;
        return;
    case PacketCoinFlipCall:
    case PacketPickFirstAnswer:
        if (!is_over_)
            Answer(PacketKind(PacketType(packet)), uint8_t(first) != 0);
        return;
    case PacketChat:
        return server_.Get<Drafts>().SendLine(
            Line->Handoff.TournamentID, Line->Player.ID,
            SpokenLine(Line->Player.Name, reader.At(24).Text()));
    }
}

std::vector<DraftCard> DraftServer::OpenPack(int round)
{
    const auto& sets = FindLegalityFmt(int(Line->Handoff.GameType))->LIMITED_DESC.Children;
    const int booster = GetPackIDByName(sets[round % sets.size()].Text, ATTR_BOOSTER_PACK);
    std::vector<DraftCard> pack;
    for (const int card_id : stock_.OpenPack(booster))
        pack.push_back({card_id, ++last_serial_});
    return pack;
}

// Not every card of a booster is of its set, but the last, a common one, is.
void DraftServer::AnnouncePack(int number, const std::vector<DraftCard>& pack)
{
    Line->Send(Packet(PacketDraftStartPack).U32(pack.back().CardID).U8(uint8_t(number)));
}

void DraftServer::NextStep()
{
    ++token_;
    offer_ = nullptr;
}

void DraftServer::Later(platform::nanoseconds time, std::function<void()> action)
{
    server_.After(time, [self = weak_from_this(), token = token_, action = std::move(action)] {
        if (const auto draft = self.lock(); draft && draft->token_ == token)
            action();
    });
}

void DraftServer::Offer(const std::vector<DraftCard>& cards, platform::seconds time)
{
    if (Picks.empty()) {
        std::string advice = "Click a card to take it for the deck that you build afterwards.";
        if (PicksAreTimed)
            advice += SPrintF(
                " You have %d seconds for each, and a minute more for this first one. Then a card "
                "is taken for you.",
                time.count());
        Line->Send(AdvicePacket({CHAT_DRAFT, Line->Handoff.GameID}, advice));
        time += 1min;
    }
    offer_ = &cards;
    time_ = PicksAreTimed ? time : 0s;
    StartClock();
}

void DraftServer::StartClock()
{
    is_missed_ = false;
    deadline_ = platform::MonotonicTime() + time_;
    if (time_ == 0s)
        return;
    Later(time_, [this] {
        if (!Line->IsConnected() || platform::MonotonicTime() < deadline_)
            return;
        is_missed_ = Line->IsSilent(); // he may have vanished without an error
        if (!is_missed_)
            TakeForPlayer(PlaceOf(reserve_).value_or(FirstCardOf(*offer_)));
    });
}

std::optional<size_t> DraftServer::PlaceOf(uint32_t serial) const
{
    for (size_t place = 0; offer_ && serial != 0 && place < offer_->size(); ++place)
        if ((*offer_)[place].Serial == serial)
            return place;
    return {};
}

DraftPackPacket DraftServer::PackNow(const std::vector<DraftCard>& cards) const
{
    const auto left = std::chrono::ceil<Ticks>(deadline_ - platform::MonotonicTime());
    return {token_, offer_ ? left.count() : 0, PacksLeft(), int(Picks.size()), cards};
}

void DraftServer::Finish()
{
    Close();
    Finished();
}

void DraftServer::Close()
{
    NextStep();
    if (!std::exchange(is_over_, true))
        server_.Get<Drafts>().SendLine(
            Line->Handoff.TournamentID, 0, "@B" + Line->Player.Name + "@K has left the table.");
    Line->Send(Packet(PacketDraftClose));
}

size_t FirstCardOf(const std::vector<DraftCard>& cards)
{
    return std::ranges::find_if(cards, &DraftCard::IsThere) - cards.begin();
}

ByteWriter WriteDraftPack(const DraftPackPacket& pack)
{
    return WritePack(PacketDraftPack, pack, 24);
}

ByteWriter WriteRochesterTable(const RochesterTablePacket& table)
{
    ByteWriter packet = WritePack(PacketRochesterTable, table.Pack, 60);
    packet.At(23).U8(uint8_t(table.CurrentPicker)).U8(uint8_t(table.NextPicker));
    packet.U8(uint8_t(table.LastPicker)).U8(table.MyTurn).At(28);
    for (const int card_id : table.LastPicks)
        packet.U32(card_id);
    return packet;
}

ByteWriter WriteDraftTableStatus(const DraftTableStatusPacket& status)
{
    ByteWriter packet = Packet(PacketDraftTableStatus).U8(status.PassesUp);
    for (const bool busy : status.Busy)
        packet.U8(busy);
    return packet;
}

ByteWriter WriteDraftPickResult(const DraftPickResultPacket& result)
{
    ByteWriter packet = Packet(PacketDraftPickResult);
    for (const int card_id : result.Picks)
        packet.U32(card_id);
    return packet.At(204).U8(uint8_t(result.Picks.size())).At(208).U32(result.OwnPick);
}

ByteWriter WriteDraftPicksList(const std::vector<int>& picks)
{
    ByteWriter packet = Packet(PacketDraftPicksList).U8(uint8_t(picks.size())).At(16);
    for (const int card_id : picks)
        packet.U32(card_id);
    return packet;
}

} // namespace practice
