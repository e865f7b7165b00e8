#include "practice/server/serve_small_talk.h"

#include "base/text.h"
#include "base/text_edit.h"
#include "base/text_format.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_clans.h"
#include "practice/server/serve_games.h"
#include "practice/server/serve_messages.h"

using namespace std::chrono_literals;

namespace practice {

SmallTalk::SmallTalk(Server& server) : Subject(server), channels_(server.Get<Channels>())
{
    On(PacketChat, &SmallTalk::Overhear);
    On(PacketBuddyMessage, &SmallTalk::AnswerMessage);
}

// The line itself is left for the channel.
bool SmallTalk::Overhear(User& user, ByteReader packet)
{
    const uint32_t id = packet.U32(), type = packet.U32();
    const std::string text = LowerCase(packet.At(24).Text());
    const Channel channel = {type, id};
    const Resident* const resident = WhoAnswers(user, channel, text);
    if (!resident)
        return false;
    server_.After(1s, user, [=, this, &user] {
        if (type == CHAT_PRIVATE)
            return AnswerInPrivate(user, *resident, text);
        const std::string line = SpokenLine(resident->Name, NextLine(*resident));
        if (type == CHAT_TRADE)
            server_.Send(user, ChatPacket(channel, resident->ID, line));
        else
            channels_.SendLine(channel, resident->ID, line);
    });
    return false;
}

// On a channel the one who is named. To a player who is alone there each answers in turn. Null when
// nobody does.
const Resident* SmallTalk::WhoAnswers(const User& writer, Channel channel, std::string_view text)
{
    std::vector<const Resident*> present;
    bool has_company = false;
    const auto add = [&](uint32_t id) {
        if (const Resident* const resident = FindResident(id); resident && resident->IsPresent)
            present.push_back(resident);
    };
    if (channel.Type == CHAT_PRIVATE || channel.Type == CHAT_TRADE)
        add(channel.ID);
    for (const UserListEntry& user : channels_.Users(channel).Users) {
        add(user.ID);
        has_company |= user.ID != writer.ID && server_.FindUser(user.ID);
    }
    for (const Resident* resident : present)
        if (text.find(LowerCase(resident->Name)) != text.npos)
            return resident;
    return present.empty() || has_company ? nullptr : present[turn_++ % present.size()];
}

void SmallTalk::AnswerInPrivate(const User& user, const Resident& resident, const std::string& text)
{
    const auto say = [&](std::string_view words) {
        const std::string line = SpokenLine(resident.Name, words);
        server_.Send(user, ChatPacket({CHAT_PRIVATE, resident.ID}, resident.ID, line));
    };
    if (text == "note") {
        LeaveMessage(user, resident, NextLine(resident));
    } else if (text == "challenge") {
        server_.Get<Games>().Challenge(user, resident);
    } else if (text == "clan") {
        server_.Get<Clans>().Invite(user, resident);
    } else if (text == "system") {
        const Channel channel = {CHAT_SYSTEM, ++last_system_chat_};
        server_.Send(user, Packet(PacketSystemChat).U32(channel.ID).Text("The Hall's Office"));
        server_.Send(user, AdvicePacket(channel, "How can we help you?"));
    } else if (introduced_[user.ID].insert(resident.ID).second) {
        say(SPrintF(
            "Well met, %s. Say @Rchallenge@K and we play, @Rnote@K and I leave you a message, "
            "@Rclan@K and I invite you to "
            "mine, or @Rsystem@K and the office calls you.",
            user.Name));
    } else {
        say(NextLine(resident));
    }
}

bool SmallTalk::AnswerMessage(User& user, ByteReader packet)
{
    const Resident* const resident = FindResident(packet.U32());
    if (!resident)
        return false;
    // He knows few lines. Without what he answers to, one that comes again would pass for the old.
    const std::string answer =
        SPrintF("\"%s\"? %s", FitText(packet.Text(), 200).Text, NextLine(*resident));
    server_.After(1s, user, [=, this, &user] { LeaveMessage(user, *resident, answer); });
    return true;
}

void SmallTalk::LeaveMessage(const User& user, const Resident& resident, std::string_view text)
{
    server_.Get<Messages>().Leave(user, resident.ID, resident.Name, text);
}

std::string_view SmallTalk::NextLine(const Resident& resident)
{
    return resident.Lines[lines_said_[resident.ID]++ % resident.Lines.size()];
}

} // namespace practice
