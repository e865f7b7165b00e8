#pragma once

#include "practice/server/server_subject.h"

#include <map>
#include <set>

struct PlayerProfile;

namespace practice {

ByteWriter ProfilePacket(const PlayerProfile& profile);

// Each player's buddies and blocked users, and everybody's profile. A new player's buddies are
// three residents and the players who came before him.
class Buddies : public Subject {
public:
    explicit Buddies(Server& server);

    bool HasBlocked(uint32_t user_id, uint32_t other_id) const;

private:
    struct Player {
        uint32_t LogInTime = 0;
        std::set<uint32_t> Buddies, Blocked;
    };
    struct Person; // a player or a resident

    void Remember(ByteWriter& memory) const override;
    void Recall(ByteReader memory) override;
    void LoggedIn(User& user) override;
    void SendBuddies(User& user, ByteReader);
    void AddBuddy(User& user, ByteReader packet);
    void RemoveBuddy(User& user, ByteReader packet);
    void Block(User& user, ByteReader packet);
    void TakeBlocked(User& user, ByteReader packet);
    void SendBlocked(const User& user);
    void SendProfile(User& user, ByteReader packet);

    // As far as the viewer may know him.
    Person Describe(uint32_t id, const User& viewer) const;
    uint16_t DuelOf(uint32_t user_id) const;

    std::map<uint32_t, Player> players_; // all who have signed in
    const uint32_t start_time_;
};

} // namespace practice
