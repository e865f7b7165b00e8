#pragma once

#include "practice/server/server_subject.h"

namespace practice {

// What players change in their settings: avatar, password, profile and privacy. All but the
// password outlasts the server's run. The blocked users are with the buddies (serve_buddies.h).
class Accounts : public Subject {
public:
    explicit Accounts(Server& server);

private:
    void FillAccount(User& user) override;
    void SetAvatar(User& user, ByteReader packet);
    void ChangePassword(User& user, ByteReader packet);
    void SetProfile(User& user, ByteReader packet);

    const bool offers_no_avatars_;
};

} // namespace practice
