#include "base/lzs.h"

#include <benchmark/benchmark.h>

#include <cstring>
#include <random>

namespace {

// Half text, half records of numbers, as packets and archives hold them.
Bytes Sample()
{
    const char* const words[] = {"Whenever ", "a ",      "creature ", "of ",   "the ",
                                 "guild ",    "enters ", "play, ",    "draw ", "two cards. "};
    std::mt19937 random(1);
    Bytes sample;
    while (sample.size() < 500'000)
        for (const char letter : std::string_view(words[random() % std::size(words)]))
            sample.push_back(letter);
    while (sample.size() < 1'000'000)
        for (const int byte : {int(random() % 256), 0x0F, 0x40, int(random() % 4), 0, 0, 0})
            sample.push_back(uint8_t(byte));
    return sample;
}

void Encode(benchmark::State& state)
{
    const Bytes plain = Sample();
    for (auto _ : state)
        benchmark::DoNotOptimize(LZSEncode(plain));
    state.SetBytesProcessed(state.iterations() * plain.size());
}
BENCHMARK(Encode);

void Decode(benchmark::State& state)
{
    Bytes plain = Sample();
    const Bytes packed = LZSEncode(plain);
    for (auto _ : state)
        benchmark::DoNotOptimize(LZSDecode(packed, plain));
    state.SetBytesProcessed(state.iterations() * plain.size());
}
BENCHMARK(Decode);

} // namespace
