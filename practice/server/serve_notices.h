#pragma once

#include "practice/server/server_subject.h"

namespace practice {

// With --notices, whoever signs in is greeted in a box and stands in two tournaments.
class Notices : public Subject {
public:
    explicit Notices(Server& server);

private:
    void LoggedIn(User& user) override;

    const bool wanted_;
};

} // namespace practice
