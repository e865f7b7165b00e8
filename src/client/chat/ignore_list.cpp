#include "client/chat/ignore_list.h"

#include "client/chat/user_lists.h"
#include "client/settings/blocked_users_page.h"
#include "net/packet_types.h"
#include "session/login_session.h"

#include <algorithm>

std::vector<IgnoredUser> IgnoreList;

namespace {

// The packet, in both directions: a count, room for all ids, and a name for each.
constexpr size_t most_users = 50, ids_offset = 16, names_offset = 216, name_size = 30;

// The server knows the names.
void SendIgnoreList()
{
    const size_t count = std::min(IgnoreList.size(), most_users);
    ByteWriter packet = Packet(PacketIgnoreList);
    packet.U8(uint8_t(count)).At(ids_offset);
    for (size_t i = 0; i < count; ++i)
        packet.U32(IgnoreList[i].UserID);
    Session.HandleDatagramToLoginServer(packet.At(names_offset + count * name_size));
}

void ShowChange()
{
    UpdateNamesInChatWindows();
    DisplayIgnoreList();
}

} // namespace

bool IsUserOnIgnoreList(uint32_t user_id)
{
    return std::ranges::find(IgnoreList, user_id, &IgnoredUser::UserID) != IgnoreList.end();
}

bool AddNameToIgnoreList(std::string_view name, uint32_t user_id)
{
    if (!user_id || IsUserOnIgnoreList(user_id))
        return false;
    IgnoreList.insert(IgnoreList.begin(), {std::string(name.substr(0, name_size)), user_id});
    return true;
}

void RemoveFromIgnoreList(std::span<const uint32_t> user_ids)
{
    std::erase_if(IgnoreList, [&](const IgnoredUser& user) {
        return std::ranges::find(user_ids, user.UserID) != user_ids.end();
    });
    SendIgnoreList();
    ShowChange();
}

void HandleIgnoreList(ByteView packet)
{
    IgnoreList.clear();
    ByteReader reader(packet);
    const size_t count = std::min<size_t>(reader.At(12).U8(), most_users);
    for (size_t i = 0; i < count; ++i) {
        const uint32_t user_id = reader.At(ids_offset + i * sizeof user_id).U32();
        if (!reader.Ok())
            break;
        // A name that the packet lacks is empty.
        AddNameToIgnoreList(
            ByteReader(packet).At(names_offset + i * name_size).Text(name_size), user_id);
    }
    ShowChange();
}
