#pragma once

#include "practice/server/server_subject.h"

#include <map>

namespace practice {

// Messages for players, kept until they delete them. Who deletes one names only its writer, so all
// that a writer leaves until then is one message.
class Messages : public Subject {
public:
    explicit Messages(Server& server);

    // It comes at once if he is signed in, and at each of his log-ins.
    void
    Leave(const User& reader, uint32_t writer_id, std::string_view writer, std::string_view text);

private:
    void Remember(ByteWriter& memory) const override;
    void Recall(ByteReader memory) override;
    void LoggedIn(User& user) override;
    void Take(User& writer, ByteReader packet);
    void Delete(User& reader, ByteReader packet);

    std::map<uint32_t, std::map<uint32_t, std::string>> kept_; // by reader, then by writer
};

} // namespace practice
