#pragma once

#include "client/tournaments/game_info.h"
#include "practice/server/server_subject.h"

#include <map>

namespace practice {

struct GameRecording;

constexpr const char* NoUnfinishedGames = "The practice server keeps no unfinished games.";

// A player's past games and the rating lists. A server with a memory knows the games that he has
// finished, and how he played them. Otherwise they are invented, as the ratings always are, and the
// same for everybody.
class Records : public Subject {
public:
    explicit Records(Server& server);

    // At the end of a game. Without a memory nothing happens.
    void Add(const User& user, const GameRecording& game);

    // Nothing when he hasn't played it.
    std::optional<GameRecording> Find(const User& user, uint32_t game_id) const;
    std::optional<GameRecording> FindLast(const User& user) const;

private:
    struct PlayedGame {
        GameInfo Info;
        Bytes Recording;
    };

    void Remember(ByteWriter& memory) const override;
    void Recall(ByteReader memory) override;
    void SendList(User& user, ByteReader packet);
    void SendRatings(User& user, ByteReader packet);
    void Resume(User& user, ByteReader packet);

    std::vector<GameInfo> GamesOf(const User& user) const;

    std::map<uint32_t, std::vector<PlayedGame>> played_; // by user, the oldest first
};

} // namespace practice
