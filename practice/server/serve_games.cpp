#include "practice/server/serve_games.h"

#include "cards/play_formats.h"
#include "client/games/game_requests.h"
#include "gfx/text_markup.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_buddies.h"
#include "practice/server/serve_channels.h"
#include "practice/server/serve_collections.h"
#include "practice/server/serve_drafts.h"
#include "practice/server/serve_duels.h"
#include "practice/server/serve_rooms.h"

#include <algorithm>
#include <ranges>

namespace practice {

namespace {

// In seconds.
constexpr int before_residents_come = 2, between_residents = 1, before_resident_starts = 2;

Channel ChatOf(const Game& game)
{
    return {CHAT_GAME_TABLE, game.ID};
}

bool SitsAt(const Game& game, uint32_t user_id)
{
    return std::ranges::count(game.Seats, user_id) > 0;
}

bool HasSeatFor(const Game& game, uint32_t user_id)
{
    const bool is_invited = !game.Challenged || user_id == game.Challenged || user_id == game.Host;
    return is_invited && SitsAt(game, 0);
}

void TakeFreeSeat(Game& game, uint32_t user_id)
{
    *std::ranges::find(game.Seats, 0) = user_id;
}

// A free one, or at an event that of a resident, who makes room. Or null.
uint32_t* SeatForPlayer(Game& game, uint32_t user_id)
{
    if (HasSeatFor(game, user_id))
        return &*std::ranges::find(game.Seats, 0);
    if (IsTournamentID(game.ID))
        for (uint32_t& seat : game.Seats | std::views::reverse)
            if (seat != game.Host && FindResident(seat))
                return &seat;
    return nullptr;
}

std::string NewsOfLeaving(const User& user)
{
    return MarkupOf(user.Name) + " has left, so this is called off.";
}

void LeaveToRegulars(Game& game)
{
    game.Seats = game.Regulars;
    game.Seats.resize(size_t(MostPlayers(game.PlayFormat)));
}

} // namespace

Games::Games(Server& server)
    : Subject(server), channels_(server.Get<Channels>()), rooms_(server.Get<Rooms>())
{
    On(PacketCreateGame, &Games::Create);
    On(PacketJoinGame, &Games::Join);
    On(PacketSwapSeats, &Games::SwapSeats);
    On(PacketCancelGame, &Games::Cancel);
    On(PacketStartGame, &Games::StartForHost);

    // So that no room is empty.
    const auto wait = [&](uint32_t type, uint8_t play_format, const char* title,
                          std::initializer_list<int> residents) {
        constexpr int minutes_apart = 7;
        const bool is_event = type & GameTypeDrafted;
        Game game = {
            .ID = is_event ? server.NewTournamentID() : server.NewGameID(),
            .Type = type,
            .PlayFormat = play_format,
            .Room = is_event ? EventsRoom : GamesRoom,
            .Title = title,
            .Time = uint32_t(platform::WallTime() - 60 * minutes_apart * (games_.size() + 1)),
        };
        for (const int resident : residents)
            game.Regulars.push_back(Residents[resident].ID);
        game.Host = game.Regulars.front();
        Open(game);
    };
    wait(GameTypeConstructed, PlayFormatTwoPlayers, "Bring your best", {1});
    wait(GameTypeSealed, PlayFormatTwoPlayers, "Fresh packs", {3});
    wait(GameTypeBoosterDraft, TwoToEightPlayers, "Draft night", {6, 2, 0});
    wait(GameTypeRochesterDraft, FourPlayers, "Cards up", {4, 5});
}

Game* Games::Find(uint32_t id)
{
    const auto game = games_.find(id);
    return game == games_.end() ? nullptr : &game->second;
}

Game& Games::Open(Game game)
{
    if (!game.Time)
        game.Time = uint32_t(platform::WallTime());
    LeaveToRegulars(game);
    ShowInRoom(game);
    return games_[game.ID] = game;
}

void Games::Create(User& user, ByteReader packet)
{
    constexpr size_t comment_size = 50;
    const uint32_t type = packet.U32(), play_format = packet.U32(), match_format = packet.U32();
    const uint32_t deck_size = packet.U32(), challenged = packet.At(60).U32();
    const std::string comment = PlainText(packet.At(65).Text(comment_size));
    Game& game = Open({
        .ID = server_.NewGameID(),
        .Type = type,
        .PlayFormat = uint8_t(play_format),
        .MatchFormat = match_format,
        .Host = user.ID,
        .Title = comment.empty() ? user.Name + "'s game" : comment,
        .Challenged = challenged,
    });
    if (AcceptDeck(user, game, packet.At(116), deck_size, 0))
        Seat(game, user);
}

void Games::Join(User& user, ByteReader packet)
{
    Game* const game = Find(packet.U32());
    const uint32_t deck_size = packet.At(20).U32();
    const uint8_t join_flag = packet.At(56).U8();
    if (game && SitsAt(*game, user.ID))
        ShowTable(*game);
    else if (!game || !SeatForPlayer(*game, user.ID))
        server_.SendNotice(user, "There is no free seat at that game any longer.");
    else if (AcceptDeck(user, *game, packet.At(60), deck_size, join_flag))
        Seat(*game, user);
}

bool Games::AcceptDeck(
    const User& user, Game& game, ByteReader numbers, uint32_t size, uint8_t join_flag)
{
    constexpr uint8_t not_owned = 4, wrong_size = 8;
    if (game.Type & GameTypeLimited)
        return true;
    std::vector<int>& deck = game.Decks[user.ID] = {};
    const auto refuse = [&](uint8_t reason) {
        ByteWriter refusal = Packet(PacketDeckNotLegal);
        server_.Send(user, refusal.U32(game.ID).U32(game.Type).U32(0).U8(reason).U8(join_flag));
        return false;
    };
    if (!ValidDeckSize(int(game.Type), int(size)))
        return refuse(wrong_size);
    const CardCollection& owned = server_.Get<Collections>().Of(user.ID);
    const bool are_card_ids = DeckRulesOf(game.Type).SendsCardIDs;
    for (int left = numbers.Count(size, 4); left > 0; --left) {
        if (are_card_ids)
            deck.push_back(numbers.I32());
        else if (const CardCopy* const copy = owned.Find(numbers.U32()))
            deck.push_back(copy->CardID);
        else
            return refuse(not_owned);
    }
    return true;
}

void Games::Seat(Game& game, const User& user)
{
    uint32_t& seat = *SeatForPlayer(game, user.ID);
    if (seat)
        channels_.Leave(ChatOf(game), seat);
    seat = user.ID;
    ++game.Round;
    if (game.Challenged && user.ID == game.Host) {
        if (server_.Get<Buddies>().HasBlocked(game.Challenged, user.ID))
            return CallOff(Close(game.ID), ""); // as if he had said no
        if (const User* const challenged = server_.FindUser(game.Challenged))
            SendChallenge(game, *challenged);
        else if (FindResident(game.Challenged) && SitsAt(game, 0))
            TakeFreeSeat(game, game.Challenged);
        else
            return CallOff(Close(game.ID), "That player is not here.");
    }
    ShowTable(game);
    LetResidentsActIn(SitsAt(game, 0) ? before_residents_come : before_resident_starts, game);
}

void Games::Challenge(const User& user, const Resident& challenger)
{
    Game& game = Open({
        .ID = server_.NewGameID(),
        .Type = GameTypeConstructed,
        .Host = challenger.ID,
        .Challenged = user.ID,
    });
    TakeFreeSeat(game, challenger.ID);
    SendChallenge(game, user);
}

void Games::SendChallenge(const Game& game, const User& user)
{
    constexpr size_t name_size = 30;
    ByteWriter packet = Packet(PacketChallenge);
    packet.U32(game.Type).U32(game.MatchFormat).U32(game.ID);
    server_.Send(user, packet.At(28).Text(rooms_.PersonOf(game.Host).Name, name_size).U8(0));
}

void Games::SwapSeats(User& user, ByteReader packet)
{
    Game* const game = Find(packet.U32());
    const size_t from = packet.U8(), to = packet.U8();
    if (!game || game->Host != user.ID || std::max(from, to) >= game->Seats.size())
        return;
    std::swap(game->Seats[from], game->Seats[to]);
    ShowTable(*game);
}

bool Games::Cancel(User& user, ByteReader packet)
{
    Game* const game = Find(packet.U32());
    if (!game)
        return false;
    server_.Send(user, CancelGamePacket(game->ID));
    const bool sits = SitsAt(*game, user.ID);
    if (!sits && game->Decks.contains(user.ID)) { // it was refused, and he may still choose another
        if (user.ID == game->Challenged)
            channels_.SendLine(
                ChatOf(*game), 0, "@B" + user.Name + "@K has no deck for this game at the moment.");
        return true;
    }
    const std::string excuse = packet.Text();
    Leave(*game, user, sits && excuse.empty() ? NewsOfLeaving(user) : excuse);
    return true;
}

void Games::SignedOut(User& user)
{
    for (const auto& [id, game] : std::map(games_))
        Leave(*Find(id), user, NewsOfLeaving(user));
}

void Games::Leave(Game& game, const User& user, const std::string& reason)
{
    const bool sat = SitsAt(game, user.ID);
    std::ranges::replace(game.Seats, user.ID, 0);
    if (user.ID == game.Host || user.ID == game.Challenged)
        return CallOff(Close(game.ID), reason);
    if (!sat)
        return;
    channels_.Leave(ChatOf(game), user.ID);
    ++game.Round;
    if (PlayersOf(game).empty()) {
        LeaveToRegulars(game);
        channels_.Close(ChatOf(game));
    } else {
        LetResidentsActIn(before_residents_come, game);
    }
    ShowTable(game);
}

// Unless a player comes or goes before.
void Games::LetResidentsActIn(int seconds, const Game& game)
{
    server_.After(platform::seconds(seconds), [this, id = game.ID, round = game.Round] {
        if (Game* const still = Find(id); still && still->Round == round)
            LetResidentsAct(*still);
    });
}

void Games::LetResidentsAct(Game& game)
{
    if (!SitsAt(game, 0) && FindResident(game.Host))
        return Start(game.ID);
    // The first resident comes last: a new player has her figure.
    for (const Resident& resident : Residents | std::views::reverse) {
        if (resident.IsPresent && !SitsAt(game, resident.ID) && HasSeatFor(game, resident.ID)) {
            TakeFreeSeat(game, resident.ID);
            ShowTable(game);
            return LetResidentsActIn(
                SitsAt(game, 0) ? between_residents : before_resident_starts, game);
        }
    }
}

// Those at its table who are no residents.
std::vector<const User*> Games::PlayersOf(const Game& game)
{
    std::vector<const User*> players;
    for (const uint32_t id : game.Seats)
        if (const User* const user = server_.FindUser(id))
            players.push_back(user);
    return players;
}

// To all who sit there, and to the room.
void Games::ShowTable(const Game& game)
{
    const auto taken = std::ranges::count_if(game.Seats, std::identity());
    ByteWriter status = Packet(PacketGameTableStatus);
    status.U32(game.ID).U32(game.Host).U32(game.Type).U16(uint16_t(taken)).U8(game.PlayFormat);
    status.At(29);
    for (size_t seat = 0; seat < game.Seats.size(); ++seat) {
        const RoomPerson person = rooms_.PersonOf(game.Seats[seat]);
        if (!person.ID)
            continue;
        status.Text(person.Name).U8(uint8_t(seat)).U16(uint16_t(person.Avatar));
        const Resident* const resident = FindResident(person.ID);
        channels_.Join(
            ChatOf(game), resident ? EntryOf(*resident) : EntryOf(*server_.FindUser(person.ID)));
    }
    for (const User* player : PlayersOf(game))
        server_.Send(*player, status);
    channels_.SendUsers(ChatOf(game));
    ShowInRoom(game);
}

void Games::ShowInRoom(const Game& game)
{
    if (game.Challenged || !SitsAt(game, game.Host))
        return;
    RoomGame shown = {
        .ID = game.ID,
        .Type = game.Type,
        .Title = game.Title,
        .Time = game.Time,
        .Seats = int(game.Seats.size()),
    };
    for (const uint32_t id : game.Seats)
        shown.Players.push_back(rooms_.PersonOf(id));
    rooms_.ShowGame(game.Room, shown);
}

void Games::StartForHost(User& user, ByteReader packet)
{
    if (const Game* const game = Find(packet.U32()); game && game->Host == user.ID)
        Start(game->ID);
}

void Games::Start(uint32_t id)
{
    Game game = Close(id);
    std::vector<const Resident*> opponents;
    for (const uint32_t seat : game.Seats)
        if (const Resident* const resident = FindResident(seat))
            opponents.push_back(resident);
    const std::vector<const User*> players = PlayersOf(game);
    const bool is_event = IsTournamentID(id); // each player has one round, against a resident
    if (!is_event && (players.size() != 1 || opponents.size() != 1))
        return CallOff(
            game, "The practice server only plays duels of one player against one resident.");

    const Resident* const opponent = opponents.empty() ? &Residents[0] : opponents[0];
    const DeckBuilding::StartGame start_duel = [=, this](const User& player, const auto& deck) {
        server_.Get<Duels>().Start(
            player, ToyGame::Player::Plays, is_event ? 0 : id,
            {
                .Opponent = opponent,
                .Deck = deck,
                .TournamentID = is_event ? id : 0,
                .GameType = game.Type,
            });
    };
    DeckBuilding& building = server_.Get<DeckBuilding>();
    for (const User* player : players) {
        if (!(game.Type & GameTypeLimited))
            start_duel(*player, game.Decks[player->ID]);
        else if (!(game.Type & GameTypeDrafted))
            building.Begin(
                *player, id, int(game.Type), building.SealedCards(), start_duel, game.DeckTime);
        else if (
            DraftServer* const draft = server_.Get<Drafts>().Start(
                *player, id, game.Type, game.Seats, start_duel, game.DeckTime))
            draft->PicksAreTimed = game.PicksAreTimed;
        else
            return CallOff(game, "The practice server has no packs for this draft.");
    }
}

void Games::Remove(uint32_t id)
{
    if (Find(id))
        CallOff(Close(id), "");
}

// Takes a game off the room, without a word to its players.
Game Games::Close(uint32_t id)
{
    const Game game = games_.extract(id).mapped();
    rooms_.RemoveGame(id);
    channels_.Close(ChatOf(game));
    if (!game.Regulars.empty()) {
        Game next = game;
        next.ID = IsTournamentID(id) ? server_.NewTournamentID() : server_.NewGameID();
        next.Time = 0;
        Open(next);
    }
    return game;
}

void Games::CallOff(const Game& closed, const std::string& reason)
{
    for (const User* player : PlayersOf(closed))
        server_.Send(*player, CancelGamePacket(closed.ID, reason));
}

} // namespace practice
