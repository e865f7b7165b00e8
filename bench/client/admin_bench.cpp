#include "bench/client/bench_player.h"
#include "client/admin/administration_window.h"
#include "client/admin/status_lists.h"
#include "client/main_window.h"
#include "gui/columnar_text_box.h"
#include "practice/server/serve_administration.h"

#include <benchmark/benchmark.h>

namespace {

// The list of all who are logged in comes anew, a packet for each. The goal is 100 ms.
void FillUserList(benchmark::State& state)
{
    constexpr uint32_t users = 5000;
    Player& player = SignInAnew({.Server = {"--account", "0x80"}});
    player.OpenTab(MainWindow->AdminWindow);
    std::vector<ByteWriter> packets = {Packet(PacketUserListStart)};
    for (uint32_t id = 1; id <= users; ++id)
        packets.push_back(practice::UserEntryPacket(id, "Player" + std::to_string(id)));

    for (auto _ : state) {
        const KeepDestroyed keep;
        for (const ByteWriter& packet : packets)
            HandleAdminPacket(packet.Written());
    }
    state.counters["users"] = double(MainWindow->AdminWindow->Users->List->Lines().size());
}
BENCHMARK(FillUserList)->Unit(benchmark::kMillisecond);

} // namespace
