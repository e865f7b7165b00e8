#pragma once

#include "practice/server/draft_server.h"
#include "practice/server/serve_deck_building.h"
#include "practice/server/server_subject.h"

namespace practice {

// Starts drafts of both kinds. A draft outlasts a session: it waits for its player's next pick, and
// he is handed off to it again when he signs in. With --draft one begins after each log-in that
// finds none.
class Drafts : public Subject {
public:
    explicit Drafts(Server& server);

    // Hands the user off. `seats` has the ids of those at the table, his among them; a free seat's
    // 0 is passed over. Null when the type has no format with packs.
    DraftServer* Start(
        const User& user, uint32_t tournament_id, uint32_t game_type,
        const std::vector<uint32_t>& seats, const DeckBuilding::StartGame& start_game = {},
        platform::seconds deck_time = UsualDeckTime);

    // To all who still draft at that event's table.
    void SendLine(uint32_t tournament_id, uint32_t writer_id, std::string_view line);

    // The oldest first. One that is over goes when its player starts another.
    std::vector<std::shared_ptr<DraftServer>> Tables;

private:
    void LoggedIn(User& user) override;
    bool Resign(User& user, ByteReader packet);

    const uint32_t type_after_log_in_, seats_after_log_in_;
};

} // namespace practice
