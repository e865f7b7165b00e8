#include "bench/client/bench_player.h"
#include "card_views/card_collection.h"
#include "cards/card_database.h"
#include "client/purchase/payment_demand.h"

#include <benchmark/benchmark.h>

namespace {

// Two full sides of four kinds each against a large collection. The goal is 20 ms.
void CheckFullPayment(benchmark::State& state)
{
    constexpr uint32_t owned = 50'000;
    SignInAnew({.Cards = 20'000});
    const auto card_id = [](size_t number) {
        return GetAttrValue(ATTR_CARD_ID, 0, *CardData[number % CardData.size()]);
    };
    std::vector<CardCopy> copies;
    for (uint32_t serial = 1; serial <= owned; ++serial)
        copies.push_back({serial, card_id(serial)});
    CardCollection collection;
    collection.AddNewCardsToCollection(copies);

    PaymentDemand demand;
    for (PaymentSide& side : demand.Sides)
        for (size_t i = 0; i < MostObjectsOnSide; ++i)
            side.push_back({card_id(i % 4 * 4999)});
    for (auto _ : state)
        CheckPayment(demand, collection);
    state.counters["missing"] = double(MissingObjects(demand.Sides[0]).size());
}
BENCHMARK(CheckFullPayment)->Name("CheckPayment")->Unit(benchmark::kMillisecond);

} // namespace
