#include "bench/cards/invented_cards.h"
#include "cards/card_database.h"
#include "cards/play_formats.h"
#include "practice/world/cards/card_packer.h"

#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace {

constexpr int cards = 30'000;

void WriteFiles()
{
    std::vector<AttrList> records = InventCards(cards);
    ShareTexts(records);
    const auto write = [](const char* name, const Bytes& content) {
        std::ofstream(name, std::ios::binary)
            .write(reinterpret_cast<const char*>(content.data()), std::streamsize(content.size()));
    };
    write("strconst.dat", PackStringConstants());
    write("cards.dat", PackCards(records));
    std::ofstream formats("legality.cfg");
    for (int i = 0; i < 30; ++i)
        formats << "{\nTOKENLIST=(*S" << i << " *S1 *S2 *S3 *S4 *S5 -Goat ~Gull)\n}\n";
}

// The folder with the files, in which the benchmarks run. Another process writes them, so that the
// memory of this one is what loading takes.
class CardFolder {
public:
    CardFolder()
    {
        std::string name = std::filesystem::temp_directory_path() / "cards_bench_XXXXXX";
        path_ = mkdtemp(name.data());
        std::filesystem::current_path(path_);
        if (const pid_t writer = fork()) {
            waitpid(writer, nullptr, 0);
        } else {
            WriteFiles();
            _exit(0);
        }
    }
    ~CardFolder() { std::filesystem::remove_all(path_); }

private:
    std::filesystem::path path_;
};

void EnterCardFolder()
{
    static const CardFolder folder;
}

double PeakMegabytes()
{
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024.0;
}

void Cards(benchmark::State& state)
{
    EnterCardFolder();
    (void)LoadCardData();
    state.counters["peak_MB"] = PeakMegabytes();
    for (auto _ : state) {
        CardRecords old = LoadCardData();
        state.PauseTiming();
        old.clear();
        state.ResumeTiming();
    }
}
BENCHMARK(Cards)->Unit(benchmark::kMillisecond)->Iterations(10);

void Formats(benchmark::State& state)
{
    EnterCardFolder();
    (void)LoadCardData();
    for (auto _ : state)
        LoadPlayFormats();
}
BENCHMARK(Formats)->Unit(benchmark::kMillisecond)->Iterations(10);

} // namespace
