#pragma once

#include "practice/server/game_server.h"
#include "practice/server/residents.h"
#include "practice/server/server_subject.h"
#include "session/game_types.h"

#include <map>

namespace practice {

// What a game may have beyond the usual.
struct DuelSetup {
    const Resident* Opponent = nullptr;
    std::vector<int> Deck = {}; // the player's own, by card ids
    uint32_t TournamentID = 0;
    uint32_t Script = 0;
    uint32_t GameType = GameTypeConstructed;
    size_t FirstRival = 0; // without an opponent, the residents sit down from this one on
};

// Starts toy games: to play, to watch, as a replay or as the tutorial. With --duel one begins after
// each log-in.
class Duels : public Subject {
public:
    explicit Duels(Server& server);

    // Hands the user off to a new game. It gets a new id unless it has one.
    GameServer& Start(
        const User& user, ToyGame::Player player, uint32_t game_id = 0,
        const DuelSetup& setup = {});
    GameServer& StartTutorial(const User& user, uint32_t script = 1);

    // The oldest first. A game goes when its player signs out or, once it is over and he has left
    // it, starts another.
    std::vector<std::shared_ptr<GameServer>> Games;

private:
    void ShowInLobby(); // a game to watch, one to replay, and the tutorial
    void LoggedIn(User& user) override;
    void SignedOut(User& user) override;
    void Watch(User& user, ByteReader packet);
    void Replay(User& user, ByteReader packet);
    GameServer& Open(
        const User& user, ToyGame::Player player, const GameServerHandoffPacket& table,
        const ToyGame::Setup& setup, const GameRecording* replayed = nullptr);
    bool Resign(User& user, ByteReader packet);
    bool TakeDrawAnswer(User& user, ByteReader packet);
    GameServer* FindGame(const User& user, uint32_t game_id) const; // or null

    std::optional<ToyGame::Player> after_log_in_;
    bool tutorial_after_log_in_ = false;
    uint32_t watched_seats_;
    std::map<uint32_t, size_t> first_rivals_; // in the games that the lobby shows, by their ids
    uint32_t last_game_id_;                   // of the row that replays his last game
    int life_;
    std::vector<int> first_hand_;
};

} // namespace practice
