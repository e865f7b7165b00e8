#pragma once

#include "practice/server/server_subject.h"

#include <string_view>

namespace practice {

// What the administrator's page shows: invented servers, all who are there, and a log that tells of
// his requests. Nobody else gets any of it.
class Administration : public Subject {
public:
    explicit Administration(Server& server);

private:
    void SendStatus(User& user, ByteReader packet);
    void SendUsers(User& user, ByteReader packet);
    void NoteNewAccount(User& user, ByteReader packet);
    bool NoteRestore(User& user, ByteReader packet);

    void SendLog(const User& user, std::string_view text);

    uint32_t status_count_ = 0; // makes the figures move
};

ByteWriter UserEntryPacket(uint32_t id, std::string_view name);

} // namespace practice
