#include "bench/client/bench_player.h"
#include "client/settings/avatar_panel.h"
#include "client/settings/settings_window.h"
#include "gui/redraw.h"

#include <benchmark/benchmark.h>

namespace {

// There are 3.2 of them in a second, so 6 ms for one would be 2 % of a core.
void DrawAvatarFrame(benchmark::State& state)
{
    Player& player = SignInAnew();
    OpenSettings(SettingsPage::Account);
    player.Settle();
    GUIObject* const panel = player.The<AvatarSelectionWindow>();
    for (auto _ : state) {
        panel->Redraw();
        GUIRedrawWindows();
    }
}
BENCHMARK(DrawAvatarFrame)->Unit(benchmark::kMillisecond);

} // namespace
