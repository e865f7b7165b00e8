#include "bench/client/bench_player.h"
#include "client/duel/test_duel.h"
#include "gui/redraw.h"

#include <benchmark/benchmark.h>

namespace {

// Two seats with a hundred things each. One land is tapped or not.
practice::StateWriter FullTable(bool tapped)
{
    using namespace practice;
    constexpr int lands[] = {Forest, Mountain, Plains, Island};
    constexpr int creatures[] = {KilnApprentice, GoatOfCivicPride, FoundryDragon, Lamplighter};
    StateWriter state =
        PlainState(20, {.Stage = StageMain, .PromptFlags = PromptOkay, .Text = "Go."});
    int id = MostSeats;
    for (const int seat : {0, 1}) {
        const auto add = [&](int count, const int(&cards)[4], int zone) {
            for (int i = 0; i < count; ++i, ++id) {
                const bool turned = i % 5 == 0 || (tapped && id == 9);
                AttrList thing = SentThing(id, cards[i % 4], zone, seat, {{ATTR_TAPPED, turned}});
                state.AddThing(seat == 0 ? WithAction(std::move(thing)) : std::move(thing));
            }
        };
        add(40, lands, ZONE_IN_PLAY);
        add(25, creatures, ZONE_IN_PLAY);
        add(25, creatures, ZONE_GRAVEYARD + seat);
        for (int aura = 0; aura < 3; ++aura, ++id)
            state.AddThing(
                SentThing(id, SealOfApproval, ZONE_IN_PLAY, seat, {{ATTR_LINKED_TO, id - 30}}));
        add(7, creatures, seat == 0 ? ZONE_HAND : ZONE_GRAVEYARD + seat);
    }
    return state;
}

// From the packet of a difference to the finished layout, and perhaps on to the picture.
void TakeStates(benchmark::State& state, bool draw)
{
    TestDuel duel(SignInAnew());
    const practice::StateWriter tables[] = {FullTable(false), FullTable(true)};
    duel.Send(tables[0]);
    const std::vector<Bytes> differences[] = {
        practice::StatePackets(tables[1], 0, &tables[0].Elements),
        practice::StatePackets(tables[0], 0, &tables[1].Elements),
    };
    size_t turn = 0;
    for (auto _ : state) {
        const KeepDestroyed keep;
        for (const Bytes& packet : differences[turn++ % 2])
            TheDuel().HandlePacketFromGameServer(packet);
        if (draw)
            GUIRedrawWindows();
    }
}

void TakeState(benchmark::State& state)
{
    TakeStates(state, false);
}
BENCHMARK(TakeState)->Unit(benchmark::kMillisecond);

void TakeStateAndDraw(benchmark::State& state)
{
    TakeStates(state, true);
}
BENCHMARK(TakeStateAndDraw)->Unit(benchmark::kMillisecond);

} // namespace
