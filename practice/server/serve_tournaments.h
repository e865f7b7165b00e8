#pragma once

#include "practice/server/server_subject.h"

namespace practice {

// The events that players set up: each is a game for eight (serve_games.h).
class Tournaments : public Subject {
public:
    explicit Tournaments(Server& server);

private:
    void Create(User& user, ByteReader packet);
    void Remove(User& user, ByteReader packet);
};

} // namespace practice
