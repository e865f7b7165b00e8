#pragma once

#include "practice/server/residents.h"
#include "practice/server/room_plans.h"
#include "practice/server/serve_deck_building.h"
#include "practice/server/server_subject.h"
#include "session/game_types.h"

#include <map>

namespace practice {

class Channels;
class Rooms;

constexpr uint8_t FourPlayers = 27, TwoToEightPlayers = 57; // play formats

// A game or an event whose players are gathering at its table.
struct Game {
    uint32_t ID = 0;
    uint32_t Type = 0; // its game-type code
    uint8_t PlayFormat = PlayFormatTwoPlayers;
    uint32_t MatchFormat = MatchFormatDuel;
    uint32_t Host = 0; // a player's or a resident's id, as are all below
    uint16_t Room = GamesRoom;
    std::string Title;
    platform::seconds DeckTime = UsualDeckTime; // for building from dealt cards
    bool PicksAreTimed = true;                  // in a draft

    uint32_t Challenged = 0;        // the seat is kept for him, and no room shows the game
    std::vector<uint32_t> Regulars; // residents who wait here, and open it anew when it is gone

    // These are kept by Games.
    std::vector<uint32_t> Seats;                // 0 for a free one
    uint32_t Time = 0;                          // when it was opened
    int Round = 0;                              // counts the comings and goings of players
    std::map<uint32_t, std::vector<int>> Decks; // card ids, by the players who have tried to join
};

// Games from their creation to their start. Residents take the seats that players leave free, and
// at events make room for those who come late.
class Games : public Subject {
public:
    explicit Games(Server& server);

    // Only its regulars sit at a new game.
    Game& Open(Game game);

    // Whether he may sit down with it. If not, he is told why.
    bool
    AcceptDeck(const User& user, Game& game, ByteReader numbers, uint32_t size, uint8_t join_flag);

    // Opens his waiting room. The game may be gone afterwards.
    void Seat(Game& game, const User& user);

    void Challenge(const User& user, const Resident& challenger);

    // If it is there. The waiting rooms of its players close.
    void Remove(uint32_t id);

private:
    void SignedOut(User& user) override;
    void Create(User& user, ByteReader packet);
    void Join(User& user, ByteReader packet);
    void SwapSeats(User& user, ByteReader packet);
    bool Cancel(User& user, ByteReader packet);
    void StartForHost(User& user, ByteReader packet);

    Game* Find(uint32_t id); // or null
    void SendChallenge(const Game& game, const User& user);
    void Leave(Game& game, const User& user, const std::string& reason);

    void LetResidentsActIn(int seconds, const Game& game);
    void LetResidentsAct(Game& game);

    std::vector<const User*> PlayersOf(const Game& game);
    void ShowTable(const Game& game);
    void ShowInRoom(const Game& game);

    void Start(uint32_t id);
    Game Close(uint32_t id);
    void CallOff(const Game& closed, const std::string& reason);

    Channels& channels_;
    Rooms& rooms_;
    std::map<uint32_t, Game> games_;
};

} // namespace practice
