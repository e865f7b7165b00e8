#pragma once

#include "practice/server/server_subject.h"

namespace practice {

// A player's past games and the rating lists. Both are invented, and always the same.
class Records : public Subject {
public:
    explicit Records(Server& server);

private:
    void SendList(User& user, ByteReader packet);
    void SendRatings(User& user, ByteReader packet);
    void Resume(User& user, ByteReader packet);
};

} // namespace practice
