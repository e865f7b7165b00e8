#include "bench/client/bench_player.h"
#include "client/outer_main_window.h"
#include "client/test_server.h"
#include "client/update/download_window.h"
#include "shell/startup.h"
#include "temp_folder.h"

#include <benchmark/benchmark.h>

using namespace std::chrono_literals;

namespace {

// With digests, from the practice server in the same thread. The longest pass of the main loop is
// what a key may have to wait.
void Download(benchmark::State& state, int count, size_t size)
{
    const TempFolder served;
    const std::string content(size, 'x');
    const MD5Digest digest = DigestOf(AsBytes(content));
    served.Write("brklinks.txt", "");
    for (int i = 0; i < count; ++i)
        served.Write("files/" + std::to_string(i), content);
    Player& player = SignInAnew({.Server = {"--files", served.Path()}});
    player.Wait(2s);
    DownloadWindow& window = *OuterMainWindow->DownloadWin;

    using Clock = std::chrono::steady_clock;
    std::chrono::duration<double, std::milli> longest_pass{};
    for (auto _ : state) {
        for (int i = 0; i < count; ++i)
            window.Queue.AddNewDownload({"files/" + std::to_string(i), {}, DownloadAlways, digest});
        window.HandleTimerTick();
        while (window.Queue.Head() && window.Errors().empty()) {
            player.TheServer().Serve(0ns);
            const auto start = Clock::now();
            DoMainLoopPass(true);
            longest_pass = std::max<decltype(longest_pass)>(longest_pass, Clock::now() - start);
        }
    }
    if (!window.Errors().empty())
        state.SkipWithError(window.Errors().front().c_str());
    state.counters["longest_pass_ms"] = longest_pass.count();
    std::filesystem::remove_all("files");
}

void Download200Files(benchmark::State& state)
{
    Download(state, 200, 20'000);
}
BENCHMARK(Download200Files)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

void Download200Megabytes(benchmark::State& state)
{
    Download(state, 1, 200'000'000);
}
BENCHMARK(Download200Megabytes)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);

} // namespace
