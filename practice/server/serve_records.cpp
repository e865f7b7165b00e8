#include "practice/server/serve_records.h"

#include "base/text_format.h"
#include "client/games/game_types.h"
#include "client/tournaments/game_info.h"
#include "gfx/text_markup.h"
#include "gui/columnar_text_box.h"
#include "practice/server/practice_server.h"
#include "practice/server/residents.h"
#include "practice/server/serve_games.h"

#include <algorithm>

namespace practice {

namespace {

constexpr size_t game_count = 40, games_in_packet = 20;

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
std::vector<GameInfo> GamesOf(const User& user)
{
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

void Records::SendList(User& user, ByteReader packet)
{
    const std::vector<GameInfo> games = GamesOf(user);
    const bool has_them = packet.Array<sizeof(MD5Digest)>() == CalcLocalGamesMD5(games);
    for (size_t first = 0; !has_them && first < game_count; first += games_in_packet) {
        ByteWriter part = Packet(PacketGameListPart).U16(games_in_packet).At(16);
        for (const GameInfo& game : std::span(games).subspan(first, games_in_packet))
            WriteGameRecord(part, game);
        server_.Send(user, part);
    }
    SendRatings(user, packet);
}

// No game is ever added, so the list is complete as it stands.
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
    server_.SendNotice(user, "The practice server keeps no unfinished games.");
}

} // namespace practice
