#include "practice/server/serve_messages.h"

#include "base/text_format.h"
#include "practice/server/practice_server.h"

namespace practice {

namespace {

constexpr size_t longest = 1023; // that a client shows

ByteWriter StoredMessage(uint32_t writer_id, std::string_view text)
{
    return Packet(PacketStoredMessage).U32(writer_id).Text(text);
}

} // namespace

Messages::Messages(Server& server) : Subject(server)
{
    On(PacketBuddyMessage, &Messages::Take);
    On(PacketDeleteMessage, &Messages::Delete);
}

void Messages::Remember(ByteWriter& memory) const
{
    for (const auto& [reader_id, messages] : kept_)
        for (const auto& [writer_id, text] : messages)
            memory.U32(reader_id).U32(writer_id).Text(text);
}

void Messages::Recall(ByteReader memory)
{
    while (memory.Ok() && memory.Left() > 0) {
        std::map<uint32_t, std::string>& messages = kept_[memory.U32()];
        const uint32_t writer_id = memory.U32();
        messages[writer_id] = memory.Text();
    }
}

void Messages::LoggedIn(User& user)
{
    for (const auto& [writer_id, text] : kept_[user.ID])
        server_.Send(user, StoredMessage(writer_id, text));
}

void Messages::Leave(
    const User& reader, uint32_t writer_id, std::string_view writer, std::string_view text)
{
    std::map<uint32_t, std::string>& messages = kept_[reader.ID];
    const auto unread = messages.find(writer_id);
    const std::string all = unread == messages.end() ? SPrintF("%s: @W%s", writer, text)
                                                     : SPrintF("%s\n%s", unread->second, text);
    if (all.size() <= longest) {
        messages[writer_id] = all;
        server_.Send(reader, StoredMessage(writer_id, all));
    } else if (const User* const user = server_.FindUser(writer_id)) {
        server_.SendNotice(
            *user, "That is too long, together with what " + reader.Name + " has not read yet.");
    }
}

void Messages::Take(User& writer, ByteReader packet)
{
    if (const User* const reader = server_.KnownUser(packet.U32()))
        Leave(*reader, writer.ID, writer.Name, packet.Text());
}

void Messages::Delete(User& reader, ByteReader packet)
{
    kept_[reader.ID].erase(packet.U32());
}

} // namespace practice
