#pragma once

#include "client/lobby/room_text_code.h"
#include "practice/server/room_plans.h"
#include "practice/server/server_subject.h"

#include <map>
#include <set>

namespace practice {

class Channels;

// The rooms of the lobby: who is in which, and the games and events that other subjects have put
// there. Whoever is in a room that has changed gets its whole state anew, once in a pass.
class Rooms : public Subject {
public:
    explicit Rooms(Server& server);

    uint16_t RoomOf(const User& user) const { return visitors_.at(user.ID).Room; }

    // After a change of his figure, to all who are in his room.
    void ShowAnew(const User& user) { changed_.insert(RoomOf(user)); }

    // In place of the one with its id, if that is there.
    void ShowGame(uint16_t room, const RoomGame& game);
    void RemoveGame(uint32_t id);

    // For the seats of a game. Takes a player's or a resident's id.
    RoomPerson PersonOf(uint32_t user_id);

    // In the chat of the room that he is in.
    void Tell(const User& user, const Resident& speaker, std::string_view line);

private:
    struct Visitor {
        uint16_t Room = 0;
        uint8_t UpdateID = 0;
        std::set<uint16_t> Advised = {}; // the rooms whose line he has heard
    };

    void LoggedIn(User& user) override;
    void CameBack(User& user) override { ShowAnew(user); } // the client's clock follows the room
    void SignedOut(User& user) override;
    void Work() override;
    void ChangeRoom(User& user, ByteReader packet);

    void Enter(const User& user, uint16_t room);
    void SendState(uint16_t room);

    Channels& channels_;
    const RoomTextCode code_;
    std::map<uint32_t, Visitor> visitors_; // by user
    std::map<uint16_t, std::vector<RoomGame>> games_;
    std::set<uint16_t> changed_;
};

} // namespace practice
