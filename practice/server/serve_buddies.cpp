#include "practice/server/serve_buddies.h"

#include "client/chat/buddies.h"
#include "client/chat/player_profile.h"
#include "practice/server/practice_server.h"
#include "practice/server/serve_clans.h"
#include "practice/server/serve_duels.h"
#include "session/my_profile.h"

namespace practice {

namespace {

constexpr size_t most_blocked = 50, name_size = 30;
constexpr uint16_t first_rating = 1600;
constexpr uint32_t hour = 3600;

// A new player's buddies among the residents, and what they are doing.
const std::map<uint32_t, uint16_t> first_buddies = {
    {901, BuddyIsLoggedIn},
    {902, BuddyIsLoggedIn | BuddyPlaysConstructed},
    {908, 0},
};

// Those whom a new player has blocked. They appear nowhere else.
const std::map<uint32_t, std::string> first_blocked = {
    {951, "Loudmouth"}, {952, "CheapGold4U"}, {953, "SoreLoser"},
    {954, "Slowpoke"},  {955, "Gloater"},
};

ByteWriter& CountedText(ByteWriter& packet, std::string_view text)
{
    packet.U8(uint8_t(text.size()));
    for (const char character : text)
        packet.U8(character);
    return packet;
}

void WriteIds(ByteWriter& memory, const std::set<uint32_t>& ids)
{
    memory.U32(uint32_t(ids.size()));
    for (const uint32_t id : ids)
        memory.U32(id);
}

std::set<uint32_t> ReadIds(ByteReader& memory)
{
    std::set<uint32_t> ids;
    for (int left = memory.Count(memory.U32(), 4); left > 0; --left)
        ids.insert(memory.U32());
    return ids;
}

} // namespace

struct Buddies::Person : PlayerProfile {
    uint16_t Privilege = 0;
};

Buddies::Buddies(Server& server) : Subject(server), start_time_(uint32_t(platform::WallTime()))
{
    On(PacketBuddyStatusRequest, &Buddies::SendBuddies);
    On(PacketAddBuddy, &Buddies::AddBuddy);
    On(PacketRemoveBuddy, &Buddies::RemoveBuddy);
    On(PacketBlockUser, &Buddies::Block);
    On(PacketIgnoreList, &Buddies::TakeBlocked);
    On(PacketProfileRequest, &Buddies::SendProfile);
}

void Buddies::Remember(ByteWriter& memory) const
{
    for (const auto& [id, player] : players_) {
        memory.U32(id).U32(player.LogInTime);
        WriteIds(memory, player.Buddies);
        WriteIds(memory, player.Blocked);
    }
}

void Buddies::Recall(ByteReader memory)
{
    while (memory.Ok() && memory.Left() > 0) {
        Player& player = players_[memory.U32()];
        player.LogInTime = memory.U32();
        player.Buddies = ReadIds(memory);
        player.Blocked = ReadIds(memory);
    }
}

void Buddies::LoggedIn(User& user)
{
    if (!players_.contains(user.ID)) {
        Player player;
        for (const auto& [id, status] : first_buddies)
            player.Buddies.insert(id);
        for (const auto& [id, earlier] : players_)
            player.Buddies.insert(id);
        for (const auto& [id, name] : first_blocked)
            player.Blocked.insert(id);
        players_[user.ID] = player;
    }
    players_[user.ID].LogInTime = uint32_t(platform::WallTime());
    SendBlocked(user);
}

bool Buddies::HasBlocked(uint32_t user_id, uint32_t other_id) const
{
    const auto player = players_.find(user_id);
    return player != players_.end() && player->second.Blocked.contains(other_id);
}

Buddies::Person Buddies::Describe(uint32_t id, const User& viewer) const
{
    if (const Resident* const resident = FindResident(id)) {
        const PlayerProfile profile = {
            .Name = std::string(resident->Name),
            .RealName = std::string(resident->RealName),
            .EMail = std::string(resident->EMail),
            .Comment = std::string(resident->Comment),
            .Constructed = resident->Constructed,
            .Limited = resident->Limited,
            .Composite = resident->Composite,
            .Avatar = resident->Avatar,
            .LogInTime = start_time_ - (resident->IsPresent ? hour : 200 * hour),
            .UserID = id,
            .IsLoggedIn = resident->IsPresent,
        };
        return {profile, resident->Privilege};
    }
    if (first_blocked.contains(id))
        return {{.Name = first_blocked.at(id), .UserID = id}};
    const auto player = players_.find(id);
    if (player == players_.end())
        return {{.Name = "Stranger", .UserID = id}};
    const User& user = *server_.KnownUser(id);
    const auto shows = [&](PrivacyBits piece) {
        const Audience audience = AudienceOf(user.Account.PrivacyBits, piece);
        const bool is_buddy = player->second.Buddies.contains(viewer.ID);
        return &viewer == &user || audience == Audience::AllPlayers ||
               (audience == Audience::Buddies && is_buddy);
    };
    const PlayerProfile profile = {
        .Name = user.Name,
        .RealName = shows(RealNamePrivacy) ? user.Account.RealName : "",
        .EMail = shows(EmailPrivacy) ? user.Account.EMail : "",
        .Comment = user.Account.Comment,
        .Constructed = first_rating,
        .Limited = first_rating,
        .Composite = first_rating,
        .Avatar = user.Account.Avatar,
        .LogInTime = shows(LastLogInPrivacy) ? player->second.LogInTime : 0,
        .UserID = id,
        .IsLoggedIn = user.IsSignedIn,
    };
    return {profile, uint16_t(user.Account.Flags)};
}

// What he plays himself, as bits of his status.
uint16_t Buddies::DuelOf(uint32_t user_id) const
{
    constexpr auto not_his = GameServerHandoffPacket::Watch | GameServerHandoffPacket::Recorded;
    for (const auto& game : server_.Get<Duels>().Games) {
        const GameServerHandoffPacket& table = game->Line->Handoff;
        if (game->Line->Player.ID == user_id && !game->IsOver() && !(table.Flags & not_his))
            return table.GameType & GameTypeLimited ? BuddyPlaysSealed : BuddyPlaysConstructed;
    }
    return 0;
}

void Buddies::SendBuddies(User& user, ByteReader)
{
    const std::set<uint32_t>& buddies = players_[user.ID].Buddies;
    ByteWriter packet = Packet(PacketBuddyStatus);
    packet.U8(uint8_t(buddies.size()));
    for (const uint32_t id : buddies) {
        const Person buddy = Describe(id, user);
        const uint16_t status =
            first_buddies.contains(id) ? first_buddies.at(id) : buddy.IsLoggedIn | DuelOf(id);
        packet.U32(id).U32(buddy.LogInTime).U8(uint8_t(buddy.Name.size() + 1)).Text(buddy.Name);
        packet.U16(buddy.Composite).U16(status).U16(buddy.Privilege);
    }
    server_.Send(user, packet);
}

void Buddies::AddBuddy(User& user, ByteReader packet)
{
    players_[user.ID].Buddies.insert(packet.U32());
    SendBuddies(user, packet);
}

void Buddies::RemoveBuddy(User& user, ByteReader packet)
{
    players_[user.ID].Buddies.erase(packet.U32());
    SendBuddies(user, packet);
}

void Buddies::Block(User& user, ByteReader packet)
{
    std::set<uint32_t>& blocked = players_[user.ID].Blocked;
    if (blocked.size() < most_blocked)
        blocked.insert(packet.U32());
    SendBlocked(user);
}

void Buddies::TakeBlocked(User& user, ByteReader packet)
{
    std::set<uint32_t>& blocked = players_[user.ID].Blocked;
    blocked.clear();
    const size_t count = std::min<size_t>(packet.U8(), most_blocked);
    packet.At(16);
    for (size_t i = 0; i < count; ++i)
        blocked.insert(packet.U32());
    SendBlocked(user);
}

void Buddies::SendBlocked(const User& user)
{
    const std::set<uint32_t>& blocked = players_[user.ID].Blocked;
    ByteWriter packet = Packet(PacketIgnoreList);
    packet.U8(uint8_t(blocked.size())).At(16);
    for (const uint32_t id : blocked)
        packet.U32(id);
    packet.At(216);
    for (const uint32_t id : blocked)
        packet.Text(Describe(id, user).Name, name_size);
    server_.Send(user, packet);
}

void Buddies::SendProfile(User& user, ByteReader packet)
{
    Person person = Describe(packet.U32(), user);
    person.Clan = server_.Get<Clans>().ClanOf(person.UserID);
    server_.Send(user, ProfilePacket(person));
}

ByteWriter ProfilePacket(const PlayerProfile& profile)
{
    ByteWriter packet = Packet(PacketPersonalStats);
    for (const std::string& text :
         {profile.Name, profile.RealName, profile.EMail, profile.Comment, profile.Clan})
        CountedText(packet, text);
    packet.U16(profile.Constructed).U16(profile.Limited).U16(profile.Composite).U16(profile.Avatar);
    packet.U32(profile.LogInTime).U32(profile.UserID).U8(profile.IsLoggedIn);
    return CountedText(packet, "");
}

} // namespace practice
