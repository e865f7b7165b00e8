#include "bench/client/bench_player.h"
#include "client/draft/test_draft.h"
#include "gui/redraw.h"
#include "session/game_types.h"

#include <benchmark/benchmark.h>

namespace {

// From a packet with 15 cards to the finished page. Their pictures have been read before.
void ShowPack(benchmark::State& state)
{
    TestDraft draft(SignInAnew(), GameTypeBoosterDraft, DraftSeats);
    const ByteWriter pack = practice::WriteDraftPack({.Token = 1, .Cards = SomeDraftCards()});
    const ByteWriter picked = Packet(PacketDraftPickedCard).U32(SomeDraftCards()[0].CardID).U32(1);
    const auto Show = [](const ByteWriter& packet) {
        const KeepDestroyed keep;
        TheDraft().HandlePacketFromGameServer(packet.Written());
        GUIRedrawWindows();
    };
    draft.Send(pack);
    for (auto _ : state) {
        state.PauseTiming();
        Show(picked);
        state.ResumeTiming();
        Show(pack);
    }
}
BENCHMARK(ShowPack)->Unit(benchmark::kMillisecond);

} // namespace
