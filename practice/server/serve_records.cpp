#include "practice/server/serve_records.h"

#include "base/text_format.h"
#include "client/tournaments/game_info.h"
#include "gfx/text_markup.h"
#include "gui/columnar_text_box.h"
#include "practice/server/game_recording.h"
#include "practice/server/practice_server.h"
#include "practice/server/residents.h"
#include "practice/server/serve_games.h"
#include "session/game_types.h"

#include <algorithm>

namespace practice {

namespace {

constexpr size_t games_in_packet = 20;

// What he plays on one evening, and again on the next.
constexpr struct {
    uint8_t IDBits, Type, PlayFormat, Opponents;
} evening[] = {
    {0, GameTypeConstructed, PlayFormatTwoPlayers, 1},
    {1, GameTypeConstructed, PlayFormatTwoPlayers, 1}, // the second game of that match
    {0, GameTypeSealed, PlayFormatTwoPlayers, 1},
    {0, GameTypeConstructed, FourPlayers, 3},
    {7, GameTypeBoosterDraft, TwoToEightPlayers, 7},
};

// The oldest first.
std::vector<GameInfo> InventedGamesOf(const User& user)
{
    constexpr size_t game_count = 40;
    constexpr uint32_t first_id = 40'000, first_date = 1'750'010'000;
    constexpr uint32_t between_evenings = 3 * 24 * 3600, between_games = 1579;
    constexpr uint8_t lost = 1;

    std::vector<GameInfo> games(game_count);
    for (uint32_t number = 0; number < game_count; ++number) {
        const uint32_t day = number / std::size(evening), turn = number % std::size(evening);
        const auto& [id_bits, type, play_format, opponents] = evening[turn];
        const uint32_t match = id_bits == 1 ? number - 1 : number;
        GameInfo& game = games[number];
        game.ID = first_id + 8 * match + id_bits;
        game.Date = first_date + day * (between_evenings + 431) + turn * between_games;
        game.Type = type;
        game.PlayFormat = play_format;
        game.Completed = number % 7 != 2;
        game.Players = {{user.ID, user.Name}};
        for (size_t seat = 0; seat < opponents; ++seat) {
            const Resident& resident = Residents[(match + seat) % std::size(Residents)];
            game.Players.push_back({resident.ID, std::string(resident.Name)});
        }
        if (game.Completed) {
            std::fill_n(game.Results.begin(), game.Players.size(), lost);
            game.Results[number % 3 % game.Players.size()] = GameInfo::Won;
        }
    }
    return games;
}

GameInfo Describe(const GameRecording& game)
{
    const GameServerHandoffPacket& table = game.Table;
    GameInfo info = {
        .ID = table.GameID,
        .Date = uint32_t(platform::WallTime()),
        .Type = uint8_t(table.GameType & GameTypeIDMask),
        .PlayFormat = PlayFormatTwoPlayers,
        .Completed = true,
        .Results = game.End.Results(),
    };
    for (size_t seat = 0; seat < table.NSeats; ++seat)
        info.Players.push_back({table.Seats[seat].UserID, table.Seats[seat].Name});
    return info;
}

// The residents, an old hand and the player himself.
std::string RatingList(const User& user, uint16_t Resident::*kind)
{
    std::vector<std::pair<int, std::string>> ranking = {{1600, user.Name}, {1487, "Old Hobb"}};
    for (const Resident& resident : Residents)
        ranking.emplace_back(resident.*kind, resident.Name);
    std::ranges::sort(ranking, std::greater());

    std::string list;
    int rank = 0;
    for (const auto& [rating, name] : ranking) {
        const int matches = 12 + rating % 97;
        list += SPrintF(
            "%d&%s&%d&%d&%d\n", ++rank, CellText(MarkupOf(name)), rating, matches, matches / 5);
    }
    return list;
}

} // namespace

Records::Records(Server& server) : Subject(server)
{
    On(PacketGameListRequest, &Records::SendList);
    On(PacketGameListRefresh, &Records::SendRatings);
    On(PacketResumeGame, &Records::Resume);
}

void Records::Remember(ByteWriter& memory) const
{
    for (const auto& [user_id, games] : played_) {
        for (const auto& [info, recording] : games) {
            WriteGameRecord(memory.U32(user_id), info);
            memory.U32(uint32_t(recording.size())).Raw(recording);
        }
    }
}

void Records::Recall(ByteReader memory)
{
    while (memory.Ok() && memory.Left() > 0) {
        std::vector<PlayedGame>& games = played_[memory.U32()];
        const std::optional<GameInfo> info = ReadGameRecord(memory);
        const ByteView recording = memory.Raw(memory.U32());
        if (info)
            games.push_back({*info, {recording.begin(), recording.end()}});
    }
}

// Who has missed the result and comes back to the table gets it again.
void Records::Add(const User& user, const GameRecording& game)
{
    if (!server_.Remembers())
        return;
    const GameInfo info = Describe(game);
    std::vector<PlayedGame>& games = played_[user.ID];
    std::erase_if(games, [&](const PlayedGame& known) { return known.Info.ID == info.ID; });
    games.push_back({info, WriteRecording(game)});
    ByteWriter change = Packet(PacketGameListChange);
    WriteGameRecord(change, info);
    server_.Send(user, change);
}

std::optional<GameRecording> Records::Find(const User& user, uint32_t game_id) const
{
    if (const auto games = played_.find(user.ID); games != played_.end())
        for (const auto& [info, recording] : games->second)
            if (info.ID == game_id)
                return ReadRecording(recording);
    return std::nullopt;
}

std::optional<GameRecording> Records::FindLast(const User& user) const
{
    const std::vector<GameInfo> games = GamesOf(user);
    return games.empty() ? std::nullopt : Find(user, games.back().ID);
}

std::vector<GameInfo> Records::GamesOf(const User& user) const
{
    if (!server_.Remembers())
        return InventedGamesOf(user);
    std::vector<GameInfo> games;
    if (const auto played = played_.find(user.ID); played != played_.end())
        std::ranges::transform(played->second, std::back_inserter(games), &PlayedGame::Info);
    return games;
}

// A client replaces its list only when a part comes, so an empty list is a part, too.
void Records::SendList(User& user, ByteReader packet)
{
    const std::vector<GameInfo> games = GamesOf(user);
    if (packet.Array<sizeof(MD5Digest)>() != CalcLocalGamesMD5(games)) {
        size_t sent = 0;
        do {
            const auto some =
                std::span(games).subspan(sent, std::min(games_in_packet, games.size() - sent));
            ByteWriter part = Packet(PacketGameListPart).U16(uint16_t(some.size())).At(16);
            for (const GameInfo& game : some)
                WriteGameRecord(part, game);
            server_.Send(user, part);
            sent += some.size();
        } while (sent < games.size());
    }
    SendRatings(user, packet);
}

// Each change has been sent at once, so the list is complete as it stands.
void Records::SendRatings(User& user, ByteReader)
{
    server_.Send(user, Packet(PacketGameListComplete));
    const std::string lists = RatingList(user, &Resident::Constructed) + '$' +
                              RatingList(user, &Resident::Limited) + '$' +
                              RatingList(user, &Resident::Composite);
    server_.Send(user, Packet(PacketRatings).Text(lists));
}

void Records::Resume(User& user, ByteReader)
{
    server_.SendNotice(user, NoUnfinishedGames);
}

} // namespace practice
