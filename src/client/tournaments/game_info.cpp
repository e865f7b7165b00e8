#include "client/tournaments/game_info.h"

#include "base/text_format.h"
#include "gfx/text_markup.h"
#include "gui/columnar_text_box.h"
#include "session/game_types.h"

#include <algorithm>
#include <ctime>

namespace {

constexpr uint32_t MY_GAMES_VERSION = 1;

// In a record.
constexpr size_t ids_at = 12, names_at = 44, results_at = 284;
constexpr size_t name_size = GameInfo::LongestName + 1;

// In the file everything takes 32 bits, also each letter.
std::optional<GameInfo> ReadFromFile(ByteReader& file)
{
    GameInfo game;
    game.ID = file.U32();
    game.Date = file.U32();
    const uint8_t players = uint8_t(file.U32());
    if (players > GameInfo::MostPlayers)
        return std::nullopt;
    game.Type = uint8_t(file.U32());
    game.PlayFormat = uint8_t(file.U32());
    game.Completed = uint8_t(file.U32());
    game.Players.resize(players);
    for (GameInfo::Player& player : game.Players)
        player.ID = file.U32();
    for (GameInfo::Player& player : game.Players)
        while (const char letter = char(file.U32()))
            if (player.Name.size() < GameInfo::LongestName)
                player.Name += letter;
    for (size_t seat = 0; seat < players; ++seat)
        game.Results[seat] = uint8_t(file.U32());
    return file.Ok() ? std::optional(game) : std::nullopt;
}

void WriteToFile(ByteWriter& file, const GameInfo& game)
{
    file.U32(game.ID).U32(game.Date).U32(uint32_t(game.Players.size()));
    file.U32(game.Type).U32(game.PlayFormat).U32(game.Completed);
    for (const GameInfo::Player& player : game.Players)
        file.U32(player.ID);
    for (const GameInfo::Player& player : game.Players) {
        for (const char letter : player.Name)
            file.U32(uint8_t(letter));
        file.U32(0);
    }
    for (size_t seat = 0; seat < game.Players.size(); ++seat)
        file.U32(game.Results[seat]);
}

// What a record and the digest begin with.
void WriteHead(ByteWriter& bytes, const GameInfo& game)
{
    bytes.U32(game.ID).U32(game.Date).U8(uint8_t(game.Players.size()));
    bytes.U8(game.Type).U8(game.PlayFormat).U8(game.Completed);
}

// The later games of a match stand a little to the right.
std::string DateCell(const GameInfo& game)
{
    constexpr size_t date_size = 24;
    const uint32_t in_match = game.ID & 7;
    const std::time_t date = game.Date;
    return (in_match >= 1 && in_match <= 6 ? "  " : "") + std::string(std::ctime(&date), date_size);
}

} // namespace

std::optional<GameInfo> ReadGameRecord(ByteReader& packet)
{
    ByteReader record = packet.Part(GameInfo::RecordSize);
    GameInfo game;
    game.ID = record.U32();
    game.Date = record.U32();
    const size_t players = record.U8();
    game.Type = record.U8();
    game.PlayFormat = record.U8();
    game.Completed = record.U8();
    if (!record.Ok() || players > GameInfo::MostPlayers)
        return std::nullopt;
    for (size_t seat = 0; seat < players; ++seat) {
        const uint32_t id = record.At(ids_at + 4 * seat).U32();
        const ByteView name = record.At(names_at + name_size * seat).Raw(GameInfo::LongestName);
        game.Players.push_back({id, std::string(name.begin(), std::ranges::find(name, 0))});
    }
    game.Results = record.At(results_at).Array<GameInfo::MostPlayers>();
    return game;
}

void WriteGameRecord(ByteWriter& packet, const GameInfo& game)
{
    ByteWriter record;
    WriteHead(record, game);
    for (size_t seat = 0; seat < game.Players.size(); ++seat) {
        record.At(ids_at + 4 * seat).U32(game.Players[seat].ID);
        record.At(names_at + name_size * seat).Text(game.Players[seat].Name, name_size);
    }
    packet.Raw(record.At(results_at).Raw(game.Results).Written());
}

std::vector<GameInfo> ReadGamesFile(ByteView bytes)
{
    ByteReader file(bytes);
    std::vector<GameInfo> games;
    if (file.U32() != MY_GAMES_VERSION)
        return games;
    for (int32_t left = file.I32(); left > 0; --left) {
        std::optional<GameInfo> game = ReadFromFile(file);
        if (!game)
            break;
        games.push_back(std::move(*game));
    }
    return games;
}

Bytes WriteGamesFile(std::span<const GameInfo> games)
{
    ByteWriter file;
    file.U32(MY_GAMES_VERSION).U32(uint32_t(games.size()));
    for (const GameInfo& game : games)
        WriteToFile(file, game);
    return file.Written();
}

MD5Digest CalcLocalGamesMD5(std::span<const GameInfo> games)
{
    ByteWriter bytes;
    for (const GameInfo& game : games) {
        WriteHead(bytes, game);
        for (const GameInfo::Player& player : game.Players)
            bytes.U8(uint8_t(player.Name.size()));
        bytes.Raw(ByteView(game.Results).first(game.Players.size()));
    }
    return MD5().Update(bytes.Written()).Final();
}

std::string GameLineText(const GameInfo& game)
{
    constexpr int two_players_at_most = 8; // of a play format
    std::string winners, players;
    for (size_t seat = 0; seat < game.Players.size(); ++seat) {
        const std::string name = CellText(MarkupOf(game.Players[seat].Name));
        players += (seat ? "," : "") + name;
        if (game.Results[seat] == GameInfo::Won)
            winners += (winners.empty() ? "@R" : ",@R") + name;
    }
    return SPrintF(
        "%d&%s&%d&%s@K&%s&%s&%s&%s&", game.ID, DateCell(game), game.Players.size(), winners,
        players, game.Type & GameTypeDrafted ? "Draft" : WhichGameType(game.Type),
        WhichPlayFormat(game.PlayFormat | two_players_at_most),
        game.Completed ? "Completed" : "Incomplete");
}
