#pragma once

#include "practice/server/serve_channels.h"

namespace practice {

// A clan is its chat channel, with all residents on it. Whoever asks for a new one decides on his
// own request.
class Clans : public Subject {
public:
    explicit Clans(Server& server);

    // To the clan whose captain the resident is.
    void Invite(const User& user, const Resident& resident);

    std::string ClanOf(uint32_t user_id); // its name, or nothing

private:
    void Request(User& user, ByteReader packet);
    void Approve(User& user, ByteReader packet);
    void PassInvitationOn(User& user, ByteReader packet);
    void Accept(User& user, ByteReader packet);
    void Promote(User& user, ByteReader packet);
    void Drop(User& user, ByteReader packet);

    std::optional<Channel> FindClan(uint32_t user_id);
    Channel Found(const std::string& name);
    void Admit(Channel clan, const User& user);
    void Dismiss(Channel clan, uint32_t user_id);
    void MakeCaptain(Channel clan, uint32_t user_id);
    void SendInvitation(const User& user, Channel clan, std::string_view inviter);

    Channels& channels_;
    uint32_t last_clan_id_ = 0;
    std::map<uint32_t, Channel> residents_clans_; // by their captains' ids
};

} // namespace practice
