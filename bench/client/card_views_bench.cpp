#include "bench/client/bench_player.h"
#include "card_views/card_frames.h"
#include "card_views/card_window.h"
#include "cards/card_database.h"
#include "gui/redraw.h"

#include <benchmark/benchmark.h>

namespace {

// Draws the windows in a page that is not among the client's, once their pictures are there.
void DrawAgainAndAgain(benchmark::State& state, GUIObject* page)
{
    do {
        NTexturesLoadedThisFrame = 0;
        page->Draw(0, 0);
    } while (NTexturesLoadedThisFrame > 0);
    for (auto _ : state)
        page->Draw(0, 0);
    Destroy(page);
}

CardWindow* NewCard(const AttrList& card, int size, int x, int y)
{
    auto* const window = new CardWindow(x, y, 0, 0, card);
    window->SetCSize(size, true);
    return window;
}

// A creature with rules text. Goal: 0.25 ms.
void DrawCard(benchmark::State& state)
{
    SignInAnew();
    constexpr int queue_warden = 1001;
    DrawAgainAndAgain(state, NewCard(FindCardByTextureNumber(queue_warden), 5, 0, 0));
}
BENCHMARK(DrawCard)->Unit(benchmark::kMillisecond);

// Goal: 8 ms.
void DrawCardPage(benchmark::State& state)
{
    constexpr int size = 2, columns = 15, rows = 10;
    SignInAnew({.Height = rows * CardHeights[size]});
    auto* const page = new GUIObject(0, 0, 0, 0);
    for (int i = 0; i < columns * rows; ++i)
        page->AddChild(NewCard(
            *CardData[i % CardData.size()], size, i % columns * CardWidths[size],
            i / columns * CardHeights[size]));
    DrawAgainAndAgain(state, page);
}
BENCHMARK(DrawCardPage)->Unit(benchmark::kMillisecond);

// The longest text, on a card of size 5. Goal: 1 ms.
void FitLongestText(benchmark::State& state)
{
    SignInAnew();
    constexpr int cartographer = 1008;
    const ShownCard card = {FindCardByTextureNumber(cartographer)};
    const CardTextOptions options = CardTextOptions::For(NormalCardLayout.Text, CardHeights[5]);
    for (auto _ : state)
        benchmark::DoNotOptimize(FitCardText(card, options));
}
BENCHMARK(FitLongestText)->Name("FitCardText")->Unit(benchmark::kMillisecond);

} // namespace
