#include "bench/client/bench_player.h"
#include "cards/card_database.h"
#include "gui/redraw.h"
#include "session/login_session.h"
#include "shell/startup.h"

#include <benchmark/benchmark.h>

namespace {

// What the program does each time that it wakes up for nothing.
void IdlePass(benchmark::State& state)
{
    SignInAnew();
    for (auto _ : state)
        DoMainLoopPass(true);
}
BENCHMARK(IdlePass)->Unit(benchmark::kMicrosecond);

void DrawScreen(benchmark::State& state)
{
    SignInAnew();
    for (auto _ : state) {
        Need_Redraw = true;
        GUIRedrawWindows();
    }
}
BENCHMARK(DrawScreen)->Unit(benchmark::kMillisecond);

// Reads so many cards and builds all windows anew.
void ReturnToSignIn(benchmark::State& state)
{
    SignInAnew({.Cards = int(state.range())});
    for (auto _ : state) {
        Session.LogOut();
        DoMainLoopPass(true);
    }
    state.counters["cards"] = double(CardData.size());
}
BENCHMARK(ReturnToSignIn)
    ->Arg(30'000)
    ->Arg(5000)
    ->Arg(0)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(5);

} // namespace
