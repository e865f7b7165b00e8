#pragma once

#include "practice/server/serve_channels.h"

namespace practice {

class Rooms;

// The clans that players and residents found, with all residents in each. Their members talk on a
// channel with the clan's id. Whoever asks for a new one decides on his own request.
class Clans : public Subject {
public:
    explicit Clans(Server& server);

    // To the clan that the resident has founded.
    void Invite(const User& user, const Resident& resident);

    std::string ClanOf(uint32_t user_id); // its name, or nothing

private:
    struct Clan {
        std::string Name; // as markup, which a player's field sends
        uint32_t Founder = 0;
        uint32_t Captain = 0;          // who was made it last
        std::vector<uint32_t> Members; // also those who are away

        // The captain. When he has left, the oldest player, or else the oldest resident.
        uint32_t Leader() const;
    };
    using Entry = std::pair<const uint32_t, Clan>; // with its id

    void Remember(ByteWriter& memory) const override;
    void Recall(ByteReader memory) override;
    void LoggedIn(User& user) override { ShowClanOf(user); }
    void SignedOut(User& user) override { ShowClanOf(user); }

    void Request(User& user, ByteReader packet);
    void Approve(User& user, ByteReader packet);
    void PassInvitationOn(User& user, ByteReader packet);
    void Accept(User& user, ByteReader packet);
    void Promote(User& user, ByteReader packet);
    void Drop(User& user, ByteReader packet);
    void TellMembers(User& user, ByteReader packet);

    Entry* FindClan(uint32_t user_id); // a player is in one at a time, or in none
    Entry& Found(const std::string& name, uint32_t founder);
    void Admit(Entry& clan, const User& user);
    void Dismiss(Entry& clan, uint32_t user_id);
    void Show(const Entry& clan); // to its members, and in the room of the clans
    void ShowClanOf(const User& user);
    void SendInvitation(const User& user, const Entry& clan, std::string_view inviter);

    Channels& channels_;
    Rooms& rooms_;
    std::map<uint32_t, Clan> clans_;
};

} // namespace practice
