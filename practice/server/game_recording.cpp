#include "practice/server/game_recording.h"

#include "practice/server/serve_handoffs.h"

namespace practice {

namespace {

// Follows the table. Recordings of old games lack it, and so are told by the table's length.
constexpr uint8_t new_game = 1;

ByteWriter& WriteBytes(ByteWriter& writer, ByteView bytes)
{
    return writer.U32(uint32_t(bytes.size())).Raw(bytes);
}

void WriteCards(ByteWriter& writer, const std::vector<int>& cards)
{
    writer.U32(uint32_t(cards.size()));
    for (const int card : cards)
        writer.U32(uint32_t(card));
}

std::vector<int> ReadCards(ByteReader& reader)
{
    std::vector<int> cards(size_t(reader.Count(reader.U32(), 4)));
    for (int& card : cards)
        card = reader.I32();
    return cards;
}

} // namespace

std::array<uint8_t, MostSeats> GameEnd::Results() const
{
    constexpr uint8_t won = 2;
    std::array<uint8_t, MostSeats> results{};
    if (How == Drawn)
        results.fill(won);
    else if (How == Won)
        results.at(Winner) = won;
    return results;
}

std::string GameRecording::ChosenBackground() const
{
    return !Moves.empty() && PacketType(Moves[0].Packet) == PacketGamePreferences
               ? ByteReader(Moves[0].Packet).At(PacketHeaderSize).Text(16)
               : Table.Seats[0].Background;
}

Bytes WriteRecording(const GameRecording& recording)
{
    GameServerHandoffPacket table = recording.Table;
    table.Key = {};
    const ToyGame::Setup& setup = recording.Setup;
    ByteWriter writer;
    WriteBytes(writer, HandoffPacket(table).U8(new_game).Written());
    WriteCards(writer, setup.Deck);
    WriteCards(writer, setup.FirstHand);
    WriteCards(writer, setup.OpponentsDeck);
    writer.U32(uint32_t(setup.Life)).U32(recording.Steps);
    writer.U8(recording.End.How).U8(recording.End.Winner);
    for (const auto& [step, packet] : recording.Moves)
        WriteBytes(writer.U32(step), packet);
    return writer.Written();
}

std::optional<GameRecording> ReadRecording(ByteView bytes)
{
    ByteReader reader(bytes);
    const ByteView table_bytes = reader.Raw(reader.U32());
    const auto table = ReadHandoff(table_bytes);
    if (!table)
        return std::nullopt;
    GameRecording recording = {.Table = *table};
    ToyGame::Setup& setup = recording.Setup;
    setup.Deck = ReadCards(reader);
    setup.FirstHand = ReadCards(reader);
    setup.OpponentsDeck = ReadCards(reader);
    setup.Life = reader.I32();
    setup.IsOld = table_bytes.size() == HandoffPacket(*table).Written().size();
    recording.Steps = reader.U32();
    recording.End.How = GameEnd::Kind(reader.U8());
    recording.End.Winner = reader.U8();
    while (reader.Ok() && reader.Left() > 0) {
        const uint32_t step = reader.U32();
        const ByteView packet = reader.Raw(reader.U32());
        recording.Moves.push_back({step, {packet.begin(), packet.end()}});
    }
    return reader.Ok() ? std::optional(recording) : std::nullopt;
}

} // namespace practice
