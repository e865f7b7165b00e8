#include "client/decks/deck_packets.h"

#include "base/log.h"
#include "net/packet_frames.h"
#include "net/packet_types.h"

#include <algorithm>

namespace {

constexpr size_t least_members = 2, most_members = 4;

std::nullopt_t Dropped(ByteView packet)
{
    Log("Packet %d is dropped: its counts don't fit", PacketType(packet));
    return std::nullopt;
}

} // namespace

DealtCopies ReadDealtCopies(ByteReader& packet, size_t count)
{
    DealtCopies copies;
    while (copies.size() < count && packet.Ok())
        copies.push_back({packet.U32(), packet.I32()});
    return copies;
}

void WriteDealtCopies(ByteWriter& packet, const DealtCopies& copies)
{
    for (const DealtCopy& copy : copies)
        packet.U32(copy.Serial).U32(copy.CardID);
}

std::optional<CardsForLimitedGamePacket> ReadLimitedCards(ByteView packet)
{
    ByteReader reader(packet);
    CardsForLimitedGamePacket cards;
    cards.GameID = reader.At(12).U32();
    const size_t all = reader.U16(), in_deck = reader.U16();
    cards.Round = reader.At(33).U8();
    cards.GameType = reader.At(36).I32();
    cards.Deadline = reader.At(44).U32();
    cards.Flags = reader.At(3120).U8();
    if (!reader.Ok() || all > MostDealtCards || in_deck > all)
        return Dropped(packet);
    cards.Deck = ReadDealtCopies(reader.At(48), in_deck);
    cards.Sideboard = ReadDealtCopies(reader, all - in_deck);
    if (size_t(std::ranges::count(cards.Deck, 0u, &DealtCopy::Serial)) > MostAddedLands)
        return Dropped(packet);
    return cards;
}

ByteWriter SubmitDeckPacket(uint32_t game_id, DealtCopies deck)
{
    std::ranges::sort(deck);
    ByteWriter packet = Packet(PacketSubmitDeck).U32(game_id).U32(uint32_t(deck.size()));
    WriteDealtCopies(packet, deck);
    return packet;
}

std::optional<TeamDeckEditorInformationPacket> ReadTeamInformation(ByteView packet)
{
    ByteReader reader(packet);
    TeamDeckEditorInformationPacket team;
    team.GameID = reader.At(12).U32();
    const size_t members = reader.U8();
    team.OwnSeat = reader.U8();
    reader.At(20);
    while (team.Names.size() < members)
        team.Names.push_back(reader.Part(team.NameSize).Text());
    if (!reader.Ok() || members < least_members || members > most_members ||
        team.OwnSeat >= members)
        return Dropped(packet);
    return team;
}

std::optional<TeamDeckEditorStatePacket> ReadTeamState(ByteView packet)
{
    ByteReader reader(packet);
    TeamDeckEditorStatePacket state;
    state.Seat = reader.At(12).U32();
    state.GameID = reader.U32();
    const size_t in_deck = reader.U16(), in_sideboard = reader.U16();
    state.Deck = ReadDealtCopies(reader, in_deck);
    state.Sideboard = ReadDealtCopies(reader, in_sideboard);
    if (!reader.Ok() || in_deck + in_sideboard > MostDealtCards)
        return Dropped(packet);
    return state;
}

ByteWriter TeamStatePacket(const TeamDeckEditorStatePacket& state)
{
    ByteWriter packet = Packet(PacketTeamDeckState).U32(state.Seat).U32(state.GameID);
    packet.U16(uint16_t(state.Deck.size())).U16(uint16_t(state.Sideboard.size()));
    WriteDealtCopies(packet, state.Deck);
    WriteDealtCopies(packet, state.Sideboard);
    return packet;
}

std::optional<TeamDeckEditorLandswapStatePacket> ReadTeamLands(ByteView packet)
{
    ByteReader reader(packet);
    TeamDeckEditorLandswapStatePacket state;
    state.GameID = reader.At(12).U32();
    state.Seat = reader.U32();
    const size_t count = reader.U32();
    while (state.Lands.size() < count && reader.Ok())
        state.Lands.push_back(reader.I32());
    if (!reader.Ok() || count > MostAddedLands)
        return Dropped(packet);
    return state;
}

ByteWriter TeamLandsPacket(const TeamDeckEditorLandswapStatePacket& state)
{
    ByteWriter packet = Packet(PacketTeamLandSwap).U32(state.GameID).U32(state.Seat);
    packet.U32(uint32_t(state.Lands.size()));
    for (const int land : state.Lands)
        packet.U32(land);
    return packet;
}
