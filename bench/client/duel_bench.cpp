#include "bench/client/bench_player.h"
#include "client/duel/table_overlay.h"
#include "client/duel/test_duel.h"
#include "gui/animation.h"
#include "gui/event_routing.h"
#include "gui/redraw.h"
#include "platform/os_clock.h"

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

constexpr int spell = 300;

// One step of a card that goes back and forth between the hand and the stack.
void FlightFrame(benchmark::State& state)
{
    TestDuel duel(SignInAnew());
    const auto table = [](int zone) {
        return FullTable(false).AddThing(SentThing(spell, practice::FoundryDragon, zone, 0));
    };
    duel.Send(table(ZONE_HAND));
    duel.WaitsForFlights = false;
    bool on_stack = false;
    for (auto _ : state) {
        if (TheOverlay().CardsInFlight().empty()) {
            state.PauseTiming();
            on_stack = !on_stack;
            duel.Send(table(on_stack ? ZONE_STACK : ZONE_HAND));
            state.ResumeTiming();
        }
        platform::AdvanceClocks(platform::nanoseconds(1'000'000'000 / 64));
        GUIAnimateWindows();
        GUIRedrawWindows();
    }
}
BENCHMARK(FlightFrame)->Unit(benchmark::kMillisecond);

// In turns at a spell with three arrows and at a card without any.
void PointAtCard(benchmark::State& state)
{
    TestDuel duel(SignInAnew());
    const AttrValues targets = {{ATTR_TARGET, 50}, {ATTR_TARGET + 1, 150}, {ATTR_TARGET + 2, 1}};
    duel.Send(FullTable(false).AddThing(
        SentThing(spell, practice::UnscheduledFireworks, ZONE_STACK, 0, targets)));
    const GUIObject* const cards[] = {CardOfThing(spell), CardsIn(ZoneKind::Hand).back()};
    size_t turn = 0;
    for (auto _ : state) {
        const GUIObject& card = *cards[turn++ % 2];
        GUIDoMouseMove(card.AbsoluteX() + 10, card.AbsoluteY() + 10, 0);
        GUIRedrawWindows();
        if (TheOverlay().Arrows().size() != turn % 2 * 3)
            return state.SkipWithError("the arrows don't follow the pointer");
    }
}
BENCHMARK(PointAtCard)->Unit(benchmark::kMillisecond);

} // namespace
