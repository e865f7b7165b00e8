#pragma once

#include "client/chat/chat_panel.h"
#include "client/chat/user_lists.h"
#include "practice/server/residents.h"
#include "practice/server/server_subject.h"

#include <map>

namespace practice {

struct Channel {
    uint32_t Type, ID; // a ChatChannelType, and what goes with it
    auto operator<=>(const Channel&) const = default;
};

UserListEntry EntryOf(const User& user);
UserListEntry EntryOf(const Resident& resident);

// The packets themselves, also for the lines of games and drafts.
ByteWriter ChannelUsersPacket(Channel channel, const UserListRecord& list, uint8_t update_id = 0);
ByteWriter ChatPacket(Channel channel, uint32_t writer_id, std::string_view line);

// What a user has typed, as the others read it.
std::string SpokenLine(std::string_view name, std::string_view text);
ByteWriter AdvicePacket(Channel channel, std::string_view text); // a line of the service's clerk

// The chat of a game's line, whose channel has the game's id: those at its table and the one who
// watches.
class GameLine;
ByteWriter UsersAtTable(const GameLine& line, ChatChannelType type);

// Who is on which chat channel, and the lines that players write there. Other subjects put users on
// their channels; whoever signs out leaves all but his clan's. Private chats and trades need no
// members: they are between the writer and the user whose id they have.
//
// With --account, players get the flags that make them moderators and the like.
class Channels : public Subject {
public:
    explicit Channels(Server& server);

    bool IsOn(Channel channel, uint32_t user_id);

    // A change sends nothing: SendUsers follows when the time is right.
    UserListRecord& Users(Channel channel) { return channels_[channel].List; }
    void Join(Channel channel, const UserListEntry& user); // in place of an entry with this id
    void JoinResidents(Channel channel);                   // those who are present
    void Leave(Channel channel, uint32_t user_id);
    void Close(Channel channel) { channels_.erase(channel); }

    void SendUsers(Channel channel); // to all on it, with a new update id
    void SendLine(Channel channel, uint32_t writer_id, std::string_view line); // likewise

private:
    struct State {
        UserListRecord List;
        uint8_t UpdateID = 0;
    };

    void FillAccount(User& user) override;
    void SignedOut(User& user) override;
    void PassLineOn(User& writer, ByteReader packet);
    void SendToAllOn(Channel channel, const ByteWriter& packet);

    const uint32_t account_flags_;
    std::map<Channel, State> channels_;
};

} // namespace practice
