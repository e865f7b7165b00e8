#pragma once

#include "practice/server/serve_channels.h"

#include <set>

namespace practice {

// Residents answer what players write, after a second: in private, with a message when one is left
// for them, and on their channels who names them or has no other player there. In private they also
// show, for a word, what a lone player would otherwise never get.
class SmallTalk : public Subject {
public:
    explicit SmallTalk(Server& server);

private:
    void SignedOut(User& user) override { introduced_.erase(user.ID); }
    bool Overhear(User& user, ByteReader packet);
    bool AnswerMessage(User& user, ByteReader packet);
    const Resident* WhoAnswers(const User& writer, Channel channel, std::string_view text);
    void AnswerInPrivate(const User& user, const Resident& resident, const std::string& text);
    void LeaveMessage(const User& user, const Resident& resident, std::string_view text);
    std::string_view NextLine(const Resident& resident);

    Channels& channels_;
    std::map<uint32_t, std::set<uint32_t>> introduced_; // to a player, the residents who have been
    std::map<uint32_t, size_t> lines_said_;             // by each resident
    size_t turn_ = 0;                                   // of the residents on a channel
    uint32_t last_system_chat_ = 0;
};

} // namespace practice
