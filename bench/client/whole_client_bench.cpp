// What makes the whole program feel quick. With SDL_VIDEODRIVER=x11 the figures include what it
// costs to open a window and to show a picture in it.
#include "bench/client/bench_player.h"
#include "build_folders.h"
#include "client/admin/administration_window.h"
#include "client/collection/trade_window.h"
#include "client/collection/trading.h"
#include "client/decks/constructed_editor.h"
#include "client/decks/game_editor.h"
#include "client/draft/draft_window.h"
#include "client/duel/play_window.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/test_server.h"
#include "gfx/texture_cache.h"
#include "gui/animation.h"
#include "gui/redraw.h"
#include "gui/tab_list.h"
#include "practice/server/serve_duels.h"
#include "session/login_session.h"
#include "shell/startup.h"
#include "temp_folder.h"

#include <benchmark/benchmark.h>
#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <thread>

using namespace std::chrono_literals;

namespace {

using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start)
{
    return std::chrono::duration<double>(Clock::now() - start).count();
}

pid_t StartTestPlayerIn(const TempFolder& folder)
{
    const std::string command = "cd '" + folder.Path() + "' && LOGFILENAME=game.log exec '" +
                                ProgramsFolder + "/valdrin' -M " + address_text +
                                " -U tester -P secret -R 1";
    const char* const words[] = {"sh", "-c", command.c_str(), nullptr};
    pid_t process = 0;
    if (posix_spawnp(&process, words[0], nullptr, nullptr, const_cast<char**>(words), environ))
        Fail("the client cannot be started");
    return process;
}

// The real program, from nothing until it calls the server, which a test player does as soon as the
// sign-in window is up. Goal: 500 ms.
void StartProgram(benchmark::State& state)
{
    StartAnew().StopServer();
    RealTCPConnection listener;
    listener.Listen(login_port, address);
    for (auto _ : state) {
        const TempFolder folder;
        const auto start = Clock::now();
        const pid_t process = StartTestPlayerIn(folder);
        while (!listener.Accept()) {
            if (waitpid(process, nullptr, WNOHANG) != 0)
                return state.SkipWithError("the client has ended");
            std::this_thread::sleep_for(1ms);
        }
        state.SetIterationTime(SecondsSince(start));
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }
}
BENCHMARK(StartProgram)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

// From the packet that accepts the log-in, through the check of the files, until the hall is drawn
// with all its pictures, none of which was in memory. Goal: 300 ms.
void EnterLobby(benchmark::State& state)
{
    for (auto _ : state) {
        Player& player = StartAnew({.Server = {"--step", "100"}});
        player.TryToSignIn();
        GarbageCollectMainMemory();
        platform::AdvanceClocks(300ms);
        player.TheServer().Serve(0ns);

        const auto start = Clock::now();
        player.Settle();
        state.SetIterationTime(SecondsSince(start));
        if (!player.Shows("Tourneys"))
            return state.SkipWithError("the hall is not shown");
    }
}
BENCHMARK(EnterLobby)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(5);

struct NamedTab {
    const char* Name;
    GUIObject* Window;
};

// A tab of each kind, at 1920 x 1080. The server takes no more steps.
std::vector<NamedTab> OpenAllTabs()
{
    constexpr uint32_t pemberly = 904;
    Player& player = SignInAnew({
        .Server = {"--duel", "play", "--draft", "3", "--sealed", "--account", "0x188"},
        .Width = 1920,
        .Height = 1080,
    });
    Server& server = player.TheServer();
    server.StepTime = 1h;
    server.Get<practice::Duels>().Start(
        *server.FindUser(Session.MyUserID), practice::ToyGame::Player::Watches);
    RequestTradeByID(pemberly, "Pemberly");
    player.Wait(5s);
    if (!AmITrading())
        player.GiveUp("the trade doesn't begin");
    return {
        {"lobby", MainWindow->Room},
        {"deck_editor", MainWindow->ConstructedDeckEditor},
        {"administration", MainWindow->AdminWindow},
        {"duel", PlayWindows.at(0)},
        {"watched_game", PlayWindows.at(1)},
        {"draft", DraftWindows.at(0)},
        {"sealed_deck", MainWindow->DraftEditors.at(0)},
        {"trade", CollectionWindowForUID(pemberly)},
        {"collection", MainWindow->Collection},
    };
}

// Once through all tabs. The counters say in how many milliseconds each is on the screen, and the
// worst of the first round, in which pictures are read. Goal: 30 ms for each.
void SwitchTabs(benchmark::State& state)
{
    const std::vector<NamedTab> tabs = OpenAllTabs();
    const auto switch_to = [](const NamedTab& tab) {
        const auto start = Clock::now();
        MainWindow->Tabs->SelectItem(tab.Window);
        DoMainLoopPass(true);
        const double milliseconds = 1000 * SecondsSince(start);
        while (SomethingToRedraw() && !SomethingMoves())
            DoMainLoopPass(true);
        return milliseconds;
    };

    double worst_at_first = 0;
    for (const NamedTab& tab : tabs)
        worst_at_first = std::max(worst_at_first, switch_to(tab));
    for (auto _ : state)
        for (const NamedTab& tab : tabs)
            state.counters[tab.Name].value += switch_to(tab);
    for (const NamedTab& tab : tabs)
        state.counters[tab.Name].flags = benchmark::Counter::kAvgIterations;
    state.counters["worst_at_first"] = worst_at_first;
}
BENCHMARK(SwitchTabs)->Unit(benchmark::kMillisecond)->Iterations(20);

// All that the program does in ten seconds in which nobody touches it, with those tabs open behind
// the collection's. It doesn't really sleep: tests/client/idle_test measures that. Goal: 50 ms.
void IdleTenSeconds(benchmark::State& state)
{
    constexpr auto tick = 1'000'000'000ns / 64, blink = platform::nanoseconds(GUITickPeriod * 1ms);
    OpenAllTabs();
    MainWindow->Tabs->SelectItem(MainWindow->Collection);
    int passes = 0;
    const auto idle = [&] {
        for (const auto end = platform::MonotonicTime() + 10s; platform::MonotonicTime() < end;) {
            platform::AdvanceClocks(
                SomethingToRedraw() ? 1ms
                : SomethingMoves()  ? std::min(TicksToNextStep() * tick, blink)
                                    : blink);
            DoMainLoopPass(true);
            ++passes;
        }
    };
    idle();
    passes = 0;
    for (auto _ : state)
        idle();
    state.counters["passes"] = {double(passes), benchmark::Counter::kAvgIterations};
}
BENCHMARK(IdleTenSeconds)->Unit(benchmark::kMillisecond)->Iterations(3);

} // namespace
