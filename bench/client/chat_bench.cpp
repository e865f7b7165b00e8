#include "bench/client/bench_player.h"
#include "client/chat/chat_panel.h"
#include "client/chat/ignore_list.h"
#include "client/chat/user_lists.h"
#include "gui/text_box.h"
#include "practice/server/serve_channels.h"
#include "session/login_session.h"

#include <benchmark/benchmark.h>

namespace {

// A crowded room's list comes anew, and is sorted and marked. The goal is 10 ms.
void RefillUserList(benchmark::State& state)
{
    constexpr uint32_t users = 2000, buddies = 200, blocked = 50, first_id = 10'000;
    Player& player = SignInAnew();

    UserListRecord list;
    for (uint32_t i = 0; i < users; ++i)
        list.Users.push_back({"Player" + std::to_string(i * 7919 % users), first_id + i});
    ByteWriter buddy_list = Packet(PacketBuddyStatus).U8(buddies);
    for (uint32_t i = 0; i < buddies; ++i)
        buddy_list.U32(first_id + 10 * i).U32(0).U8(6).Text("Buddy").U16(1600).U16(1).U16(0);
    player.ServerSends(buddy_list);
    for (uint32_t i = 0; i < blocked; ++i)
        AddNameToIgnoreList("Blocked", first_id + 40 * i + 1);

    // A list with the update id of the last one would be passed over.
    const practice::Channel room = {CHAT_ROOM, Session.MyRoomID};
    const ByteWriter packets[] = {
        practice::ChannelUsersPacket(room, list, 200),
        practice::ChannelUsersPacket(room, list, 201)};
    size_t turn = 0;
    for (auto _ : state) {
        const KeepDestroyed keep;
        HandleUserList(packets[turn++ % 2].Written());
    }
    state.counters["users"] = double(FindChatPanel(room.Type, room.ID)->UserList->Lines().size());
}
BENCHMARK(RefillUserList)->Unit(benchmark::kMillisecond);

} // namespace
