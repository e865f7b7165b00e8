#pragma once

#include "practice/server/room_plans.h"
#include "practice/server/server_subject.h"

#include <map>

namespace practice {

// The events that players set up. A draft or a sealed one is a game for eight (serve_games.h). Any
// other only has a queue, in which players wait for rounds that never come.
class Tournaments : public Subject {
public:
    explicit Tournaments(Server& server);

private:
    struct Queue {
        uint16_t Room;
        RoomGame Row; // with those who wait as its players
    };

    void SignedOut(User& user) override;
    void Create(User& user, ByteReader packet);
    bool Join(User& user, ByteReader packet);
    bool Drop(User& user, ByteReader packet);
    void Remove(User& user, ByteReader packet);

    Queue* Find(uint32_t id); // or null
    void Enter(Queue& queue, const User& user);
    void Leave(Queue& queue, const User& user);
    void Dismiss(const Queue& queue, const User& user);
    void Show(const Queue& queue);

    std::map<uint32_t, Queue> queues_;
};

// The state and the time of a tournament, for a player's task bar. Without a time it goes.
enum TournamentState : uint32_t { NotStarted = 1, InRound = 4 };
ByteWriter TournamentStatusPacket(uint32_t id, uint32_t room, TournamentState state, uint32_t time);

} // namespace practice
