#include "bench/client/bench_player.h"
#include "cards/card_database.h"
#include "client/collection/collection_packets.h"
#include "client/collection/collection_window.h"
#include "client/collection/my_collection.h"
#include "client/main_window.h"
#include "gui/event_routing.h"
#include "net/packet_types.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int n_cards = 5000, n_copies = 20'000;

std::vector<CardCopy> ManyCopies()
{
    std::vector<CardCopy> copies;
    for (uint32_t serial = 1; serial <= n_copies; ++serial)
        copies.push_back(
            {serial, GetAttrValue(ATTR_CARD_ID, 0, *CardData[serial % CardData.size()])});
    return copies;
}

// A whole collection into the model, and its digest. Goal: 20 ms.
void ReceiveCollection(benchmark::State& state)
{
    SignInAnew({.Cards = n_cards});
    SyncCollectionAndDeckEditor(); // the clock stands, so windows and file never follow again
    const std::vector<CardCopy> copies = ManyCopies();
    std::vector<ByteWriter> packets;
    for (const std::span<const CardCopy> portion : InPortions(copies))
        WriteCopies(
            packets.emplace_back(Packet(PacketCardsAdded)).U8(uint8_t(portion.size())).At(24),
            portion);
    for (auto _ : state) {
        MyCollection.ClearCollection();
        for (const ByteWriter& packet : packets)
            HandleCardsAdded(packet.Written());
        benchmark::DoNotOptimize(CalcLocalCollectionSums(MyCollection));
    }
    state.counters["copies"] = double(MyCollection.Copies().size());
}
BENCHMARK(ReceiveCollection)->Unit(benchmark::kMillisecond);

// One more letter in the search field, until the binder or the table has its new rows. One letter
// is in nearly all cards; with the other each text is read to its end. Goal: 30 ms.
void FilterCollection(benchmark::State& state, bool as_table, char letter)
{
    Player& player = SignInAnew({.Cards = n_cards});
    MyCollection.ClearCollection();
    MyCollection.AddNewCardsToCollection(ManyCopies());
    SyncCollectionAndDeckEditor();
    player.OpenTab(MainWindow->Collection);
    if (as_table)
        player.Click(player.WithHelp("Show as a table"));
    for (auto _ : state) {
        GUIHandleKey(letter, 0);
        state.PauseTiming();
        GUIHandleKey('\b', 0);
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(FilterCollection, binder_most, false, 'e')->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FilterCollection, binder_none, false, '#')->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FilterCollection, table_most, true, 'e')->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FilterCollection, table_none, true, '#')->Unit(benchmark::kMillisecond);

} // namespace
