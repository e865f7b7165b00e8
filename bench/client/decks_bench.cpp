#include "bench/client/bench_player.h"
#include "card_views/card_collection.h"
#include "cards/card_database.h"
#include "client/decks/deck_figures.h"
#include "client/decks/deck_helpers.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace {

constexpr int cards = 5'000;
constexpr uint32_t copies = 20'000;

// With a deck of 60 cards, and the pool as pictures.
ConstructedEditorWindow& OpenWithLargeCollection()
{
    std::filesystem::remove_all("autosave");
    Player& player = SignInAnew({.Cards = cards});
    ConstructedEditorWindow& editor = OpenDeckEditor(player);
    LoadDeck(player, "decks/Red Tape.dec");
    std::vector<CardCopy> owned;
    for (uint32_t i = 0; i < copies; ++i)
        owned.push_back({i + 1, GetAttrValue(ATTR_CARD_ID, 0, *CardData[i % cards])});
    MyCollection.ClearCollection();
    MyCollection.AddNewCardsToCollection(owned);
    editor.SyncronizeDeckEditor();
    return editor;
}

void RebuildPool(benchmark::State& state)
{
    ConstructedEditorWindow& editor = OpenWithLargeCollection();
    for (auto _ : state) {
        const KeepDestroyed keep;
        editor.SyncronizeDeckEditor();
    }
}
BENCHMARK(RebuildPool)->Unit(benchmark::kMillisecond);

void MoveCardToDeck(benchmark::State& state)
{
    ConstructedEditorWindow& editor = OpenWithLargeCollection();
    Panel &pool = PoolOf(editor), &deck = *editor.Own->Main;
    // The deck is kept in memory, so that the disk is not measured.
    constexpr char in_memory[] = "/dev/shm/decks_bench";
    std::filesystem::create_directory(in_memory);
    std::filesystem::remove_all("autosave");
    std::filesystem::create_directory_symlink(in_memory, "autosave");
    const int card_id = pool.List.Entries.back().CardID;
    for (auto _ : state) {
        const KeepDestroyed keep;
        editor.MoveOneCopy(pool, pool.List.Entries.back(), deck);
        state.PauseTiming();
        editor.MoveOneCopy(deck, *deck.List.FindCardEntry(card_id), pool);
        state.ResumeTiming();
    }
    std::filesystem::remove_all(in_memory);
}
BENCHMARK(MoveCardToDeck)->Unit(benchmark::kMillisecond);

void DrawChancesOfDeck(benchmark::State& state)
{
    const DeckList& deck = OpenWithLargeCollection().Own->Deck.Main;
    const Criterion criteria[] = {
        {Criterion::Land, 3},
        {Criterion::NamedCard, 1, "Queue Warden"},
        {Criterion::Or},
        {Criterion::Creature, 2}};
    for (auto _ : state)
        benchmark::DoNotOptimize(DrawChances(deck, criteria));
}
BENCHMARK(DrawChancesOfDeck)->Name("DrawChances")->Unit(benchmark::kMillisecond);

} // namespace
