#include "bench/client/bench_player.h"
#include "client/duel/test_duel.h"
#include "gui/redraw.h"

#include <benchmark/benchmark.h>

namespace {

// From the state that asks for one of 15,000 names to the picture. Each state closes the chooser of
// the one before.
void OpenCardChooser(benchmark::State& state)
{
    TestDuel duel(SignInAnew({.Cards = 30'000}));
    const Bytes packet =
        practice::StatePackets(PlainState(20, Asking(PromptNonlandName)), 0, nullptr).at(0);
    for (auto _ : state) {
        const KeepDestroyed keep;
        TheDuel().HandlePacketFromGameServer(packet);
        GUIRedrawWindows();
    }
}
BENCHMARK(OpenCardChooser)->Unit(benchmark::kMillisecond);

} // namespace
