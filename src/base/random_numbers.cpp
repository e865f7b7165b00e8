#include "base/random_numbers.h"

#include <array>
#include <mutex>

namespace {

// Each number is the sum of those drawn 55 and 24 draws before it.
class Generator {
public:
    constexpr explicit Generator(uint32_t seed)
    {
        for (uint32_t& word : last_) {
            word = seed;
            seed = (seed + 1) * 0xBB40E62D;
        }
    }

    uint32_t Next()
    {
        const uint32_t number = last_[oldest_] += last_[other_];
        oldest_ = Before(oldest_);
        other_ = Before(other_);
        return number;
    }

private:
    static int Before(int place) { return place == 0 ? 54 : place - 1; }

    std::array<uint32_t, 55> last_{}; // a ring, filled downwards
    int oldest_ = 54;
    int other_ = 23;
};

std::mutex generator_lock;
constinit Generator generator(0x1234567); // guarded by generator_lock

uint32_t Draw()
{
    std::lock_guard lock(generator_lock);
    return generator.Next();
}

// 0 to n - 1
uint32_t DrawBelow(uint32_t n)
{
    return (uint64_t{Draw()} * n) >> 32;
}

} // namespace

void Randomize(uint32_t seed)
{
    std::lock_guard lock(generator_lock);
    generator = Generator(seed);
}

int RangeRand(int n)
{
    return DrawBelow(n);
}

int RangeRand(int lo, int hi)
{
    return lo + DrawBelow(hi + 1u - lo);
}

float FRand1()
{
    return (static_cast<int>(DrawBelow(65535)) - 32767) / 32767.0f;
}

float FRangeRand(float lo, float hi)
{
    return lo + (Draw() >> 1) / 2147483647.0 * (hi - lo);
}

void TrueRand(std::span<unsigned char> bytes)
{
    for (unsigned char& byte : bytes)
        byte = DrawBelow(256);
}

void SeededRand(uint32_t seed, std::span<unsigned char> bytes)
{
    Generator own(seed);
    for (unsigned char& byte : bytes)
        byte = own.Next() >> 24;
}
