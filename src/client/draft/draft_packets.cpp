#include "client/draft/draft_packets.h"

#include <algorithm>

namespace {

// A booster and an open table begin alike.
DraftPackPacket ReadPack(ByteView packet, size_t first_card)
{
    constexpr size_t card_size = 8;

    ByteReader reader(packet);
    DraftPackPacket pack;
    pack.Token = reader.At(12).U32();
    pack.TimeLeft = std::max(reader.I32(), 0);
    const int count = std::min<int>(reader.U8(), CardsInAPack);
    pack.PacksLeft = reader.U8();
    pack.PicksMade = reader.U8();
    pack.Cards.resize(reader.At(first_card).Count(count, card_size));
    for (DraftCard& card : pack.Cards)
        card = {reader.I32(), reader.U32()};
    return pack;
}

std::vector<int> ReadCardIDs(ByteReader& reader, int count)
{
    std::vector<int> ids(reader.Count(count, sizeof(int32_t)));
    for (int& id : ids)
        id = reader.I32();
    return ids;
}

} // namespace

DraftPackPacket ReadDraftPack(ByteView packet)
{
    return ReadPack(packet, 24);
}

RochesterTablePacket ReadRochesterTable(ByteView packet)
{
    ByteReader reader(packet);
    RochesterTablePacket table = {ReadPack(packet, 60)};
    table.CurrentPicker = reader.At(23).I8();
    table.NextPicker = reader.I8();
    table.LastPicker = reader.I8();
    table.MyTurn = reader.U8();
    reader.At(28);
    for (int& card_id : table.LastPicks)
        card_id = reader.I32();
    return table;
}

DraftTableStatusPacket ReadDraftTableStatus(ByteView packet)
{
    ByteReader reader(packet);
    DraftTableStatusPacket status = {.PassesUp = reader.At(12).U8() != 0};
    for (bool& busy : status.Busy)
        busy = reader.U8();
    return status;
}

DraftPickResultPacket ReadDraftPickResult(ByteView packet)
{
    constexpr int most_picks = 48;

    ByteReader reader(packet);
    const int count = std::min<int>(reader.At(204).U8(), most_picks);
    return {.Picks = ReadCardIDs(reader.At(12), count), .OwnPick = reader.At(208).I32()};
}

std::vector<int> ReadDraftPicksList(ByteView packet)
{
    ByteReader reader(packet);
    const int count = reader.At(12).U8();
    return ReadCardIDs(reader.At(16), count);
}
