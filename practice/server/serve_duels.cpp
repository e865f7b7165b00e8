#include "practice/server/serve_duels.h"

#include "base/random_numbers.h"
#include "base/text.h"
#include "practice/server/practice_server.h"
#include "practice/server/residents.h"
#include "practice/server/serve_records.h"
#include "practice/server/serve_rooms.h"
#include "session/game_types.h"

#include <cstdlib>
#include <ranges>

namespace practice {

namespace {

using Player = ToyGame::Player;

constexpr struct {
    const char* Word;
    Player Role;
    uint32_t Flags;
} kinds[] = {
    // in the order of the roles
    {"play", Player::Plays, GameServerHandoffPacket::DrawOffers},
    {"replay", Player::IsReplayed, GameServerHandoffPacket::Recorded},
    {"watch", Player::Watches, GameServerHandoffPacket::Watch},
};

constexpr uint32_t match_of_several_games = 2;

constexpr uint32_t no_game = uint32_t(-1); // a test player with a partner asks for this one

// The tutorial's script counts on these.
std::vector<int> TutorialHand()
{
    return {Forest,   CustomsHouse, GoatOfCivicPride, UnscheduledFireworks, KilnApprentice,
            Mountain, Forest};
}

std::vector<int> Shuffled(std::vector<int> cards)
{
    for (int left = int(cards.size()); left > 1; --left)
        std::swap(cards[left - 1], cards[RangeRand(left)]);
    return cards;
}

constexpr const char* backgrounds[] = {"scale01.png", "planks01.png", "felt01.png"};

} // namespace

Duels::Duels(Server& server) : Subject(server)
{
    Options& options = server.Options;
    const std::string kind = options.Text(
        "--duel KIND", "begins a duel after the log-in: play, watch, replay or tutorial");
    tutorial_after_log_in_ = kind == "tutorial";
    for (const auto& known : kinds)
        if (kind == known.Word)
            after_log_in_ = known.Role;
    if (!kind.empty() && !after_log_in_ && !tutorial_after_log_in_)
        options.Refuse("--duel is play, watch, replay or tutorial");

    watched_seats_ = options.Number("--seats N", "so many play in a duel that is watched", 2);
    if (watched_seats_ < 2 || watched_seats_ > MostSeats)
        options.Refuse("--seats is from 2 to 8");

    life_ = int(options.Number("--life N", "each seat begins with so much life", ToySeat().Life));
    if (life_ < 1)
        options.Refuse("--life is at least 1");

    const std::string hand =
        options.Text("--hand ID,ID,...", "the cards of the player's first hand");
    if (!hand.empty())
        for (const std::string& card : SplitText(hand, ','))
            first_hand_.push_back(std::atoi(card.c_str()));

    On(PacketWatchGame, &Duels::Watch);
    On(PacketReplayGame, &Duels::Replay);
    On(PacketResign, &Duels::Resign);
    On(PacketDrawOffer, &Duels::TakeDrawAnswer);
    ShowInLobby();
}

void Duels::ShowInLobby()
{
    Rooms& rooms = server_.Get<Rooms>();
    const auto show = [&](uint16_t room, uint32_t type, const char* title, int seats) {
        const size_t first = 2 * first_rivals_.size();
        const uint32_t id = server_.NewGameID();
        first_rivals_[id] = first;
        rooms.ShowGame(
            room,
            {
                .ID = id,
                .Action = ActionWatch,
                .Type = type,
                .Title = title,
                .Status = "Playing",
                .Seats = seats,
                .Players =
                    {rooms.PersonOf(Residents[first].ID), rooms.PersonOf(Residents[first + 1].ID)},
            });
    };
    show(GamesRoom, GameTypeConstructed, "An old rivalry", 0);
    show(LeaguesRoom, GameTypeSealed, "Lantern League", 2);
    show(TournamentsRoom, GameTypeConstructed, "Harbour Open", 2);
    rooms.ShowGame(
        GamesRoom, {
                       .ID = last_game_id_ = server_.NewGameID(),
                       .Action = ActionReplay,
                       .Type = GameTypeConstructed,
                       .Title = "Your last game",
                       .Status = "Finished",
                   });
    rooms.ShowGame(
        GamesRoom, {
                       .ID = TutorialID,
                       .Action = ActionReplay,
                       .Type = GameTypeConstructed,
                       .Title = "Tutorial",
                       .Status = "Learn the game",
                   });
}

GameServer& Duels::Start(const User& user, Player player, uint32_t game_id, const DuelSetup& setup)
{
    const bool is_tutorial = setup.Script != 0;
    GameServerHandoffPacket table = {
        .GameID = game_id ? game_id : server_.NewGameID(),
        .TournamentID = setup.TournamentID,
        .MatchFormat = match_of_several_games,
        .GameType = setup.GameType,
        .Flags = kinds[int(player)].Flags,
        .ScriptNumber = setup.Script,
        .NSeats = uint8_t(player == Player::Watches ? watched_seats_ : 2),
    };
    for (size_t seat = 0; seat < table.NSeats; ++seat) {
        const Resident& resident =
            setup.Opponent ? *setup.Opponent
                           : Residents[(setup.FirstRival + seat) % std::size(Residents)];
        table.Seats[seat] = {
            resident.ID, std::string(resident.Name), backgrounds[seat % std::size(backgrounds)],
            resident.Avatar};
    }
    if (player != Player::Watches)
        table.Seats[0] = {user.ID, user.Name, backgrounds[0], user.Account.Avatar};
    if (is_tutorial)
        table.Seats[1].Name = "Opponent"; // as a tutorial's table calls him
    return Open(
        user, player, table,
        {
            .Deck = Shuffled(setup.Deck),
            .FirstHand = is_tutorial ? TutorialHand() : first_hand_,
            .OpponentsDeck = Shuffled(setup.Deck.empty() ? std::vector<int>() : OpponentsDeck()),
            .Life = is_tutorial ? ToySeat().Life : life_,
        });
}

GameServer& Duels::Open(
    const User& user, Player player, const GameServerHandoffPacket& table,
    const ToyGame::Setup& setup, const GameRecording* replayed)
{
    // While he is on its line, the results may still be on their way.
    std::erase_if(Games, [&](const auto& old) {
        return &old->Line->Player == &user && old->IsOver() && !old->Line->IsConnected();
    });
    return *Games.emplace_back(std::make_shared<GameServer>(
        server_, server_.Get<Handoffs>().HandOff(user, table), player, setup, replayed));
}

GameServer& Duels::StartTutorial(const User& user, uint32_t script)
{
    return Start(user, Player::IsReplayed, 0, {.Script = script});
}

void Duels::LoggedIn(User& user)
{
    if (after_log_in_)
        Start(user, *after_log_in_);
    else if (tutorial_after_log_in_)
        StartTutorial(user);
}

// Who leaves in the middle of a game has conceded it.
void Duels::SignedOut(User& user)
{
    const auto is_his = [&](const auto& game) { return &game->Line->Player == &user; };
    for (const auto& game : Games | std::views::filter(is_his))
        game->Concede();
    std::erase_if(Games, is_his);
}

// A picture, such as the tutorial's signpost, cannot ask for a replay.
void Duels::Watch(User& user, ByteReader packet)
{
    const uint32_t id = packet.U32();
    if (id == TutorialID)
        StartTutorial(user);
    else
        Start(user, Player::Watches, 0, {.FirstRival = first_rivals_[id]});
}

void Duels::Replay(User& user, ByteReader packet)
{
    const uint32_t id = packet.U32();
    const Records& records = server_.Get<Records>();
    if (id == no_game)
        return;
    if (id == TutorialID) {
        StartTutorial(user);
    } else if (auto game = id == last_game_id_ ? records.FindLast(user) : records.Find(user, id)) {
        game->Table.GameID = server_.NewGameID();
        game->Table.TournamentID = 0;
        game->Table.Seats[0].Background = game->ChosenBackground();
        game->Table.Flags = kinds[int(Player::IsReplayed)].Flags;
        Open(user, Player::IsReplayed, game->Table, game->Setup, &*game);
    } else if (server_.Remembers()) {
        server_.SendNotice(user, "You have not finished a game here yet.");
    } else {
        Start(user, Player::IsReplayed);
    }
}

bool Duels::Resign(User& user, ByteReader packet)
{
    GameServer* const game = FindGame(user, packet.U32());
    if (game)
        game->Concede();
    return game;
}

// The opponent agrees to every offer.
bool Duels::TakeDrawAnswer(User& user, ByteReader packet)
{
    GameServer* const game = FindGame(user, packet.U32());
    if (game && packet.U8() == 1)
        game->SendGameOver({GameEnd::Drawn});
    return game;
}

GameServer* Duels::FindGame(const User& user, uint32_t game_id) const
{
    for (const auto& game : Games)
        if (&game->Line->Player == &user && game->Line->Handoff.GameID == game_id &&
            !game->IsOver())
            return game.get();
    return nullptr;
}

} // namespace practice
