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
#include <random>

namespace {

constexpr int cards = 30'000;

std::string Words(std::mt19937& random, int count)
{
    const char* const words[] = {"tide ",  "lantern ", "of ",     "the ",  "clerk ",   "whenever ",
                                 "comes ", "into ",    "play, ",  "draw ", "a card ",  "target ",
                                 "goat ",  "gets ",    "+1/+1. ", "moss ", "harbour ", "{T}: "};
    std::string text;
    while (count-- > 0)
        text += words[random() % std::size(words)];
    return text;
}

// Cards as a service of many years has them: each name in two printings, texts of a few lines.
void WriteFiles()
{
    std::mt19937 random(1);
    std::vector<AttrList> records;
    for (int id = 0; id < cards; id += 2) {
        AttrList card = MKALIST({
            {ATTR_NAME_TOKEN, 0x40110000 + id},
            {ATTR_AVAILABLE, 1},
            {ATTR_COLOR, int(random() % 32)},
            {ATTR_SPELL_TYPE, int(67 + random() % 30)},
            {ATTR_HAS_CREATURE_TYPES, 1},
            {ATTR_POWER, int(random() % 9)},
            {ATTR_TOUGHNESS, int(random() % 9)},
            {ATTR_CREATURE_TYPE, int(random() % 200)},
            {ATTR_CREATURE_TYPE + 1, int(random() % 200)},
            {ATTR_FLYING, 1},
            {ATTR_RARITY, RARITY_RARE},
        });
        SetAttrValue(ATTR_CARD_NAME, Words(random, 3) + std::to_string(id), card);
        SetAttrValue(ATTR_MANA_COST, std::to_string(random() % 9) + "BG", card);
        SetAttrValue(ATTR_RULES_TEXT, Words(random, 30), card);
        SetAttrValue(ATTR_ORACLE_TEXT, Words(random, 30), card);
        SetAttrValue(ATTR_FLAVOR_TEXT, Words(random, 15), card);
        SetAttrValue(ATTR_ARTIST, "Artist " + std::to_string(random() % 300), card);
        for (const int printing : {id, id + 1}) {
            AttrList record = CloneAttributeList(card);
            SetAttrValue(ATTR_CARD_ID, printing, record);
            SetAttrValue(ATTR_SET_CODE, "S" + std::to_string(random() % 50), record);
            records.push_back(std::move(record));
        }
    }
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
