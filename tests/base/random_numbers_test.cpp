#include "base/random_numbers.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <thread>
#include <vector>

namespace {

constexpr uint32_t first_seed = 0x1234567;

// The upper 30 bits of a draw, as far as one call shows them.
int DrawBits()
{
    return RangeRand(1 << 30);
}

// ctest runs each test in a process of its own, so nobody has drawn before.
TEST(RandomNumbersTest, SequenceIsFixedFromTheStart)
{
    for (const uint32_t draw : {0x30741EDBu, 0x9C5C0625u, 0xF8A8D2D7u, 0xEAEEA391u, 0x5D0AD573u})
        EXPECT_EQ(DrawBits(), static_cast<int>(draw >> 2));
}

TEST(RandomNumbersTest, SeedGivesTheKeyBytesOfDataFiles)
{
    constexpr std::array<unsigned char, 8> key = {255, 235, 198, 143, 28, 184, 64, 113};
    std::array<unsigned char, 8> bytes;
    SeededRand(0x6D2B83F1, bytes);
    EXPECT_EQ(bytes, key);
    EXPECT_EQ(DrawBits(), 0x30741EDB >> 2) << "the program's own sequence has moved";
    Randomize(0x6D2B83F1);
    TrueRand(bytes);
    EXPECT_EQ(bytes, key);
}

TEST(RandomNumbersTest, EachFormScalesOneDraw)
{
    const auto first = [](auto draw) {
        Randomize(first_seed);
        const auto result = draw();
        EXPECT_EQ(DrawBits(), 0x9C5C0625 >> 2); // the second draw comes next
        return result;
    };
    EXPECT_EQ(first([] { return RangeRand(6); }), 1);
    EXPECT_EQ(first([] { return RangeRand(0); }), 0);
    EXPECT_EQ(first([] { return RangeRand(1, 6); }), 2);
    EXPECT_EQ(first([] { return RangeRand(-6, -1); }), -5);
    EXPECT_EQ(first([] { return RangeRand(9, 9); }), 9);
    EXPECT_FLOAT_EQ(first([] { return FRand1(); }), -0.62147893f);
    EXPECT_FLOAT_EQ(first([] { return FRangeRand(2, 10); }), 3.5141749f);
}

TEST(RandomNumbersTest, NoDrawIsLostOrDoubledThreads)
{
    constexpr int each = 10'000;
    std::array<std::vector<int>, 4> drawn;
    Randomize(first_seed);
    std::vector<std::thread> threads;
    for (auto& mine : drawn)
        threads.emplace_back(
            [&mine] { std::generate_n(std::back_inserter(mine), each, DrawBits); });
    for (std::thread& thread : threads)
        thread.join();

    std::vector<int> together, expected;
    for (const auto& mine : drawn)
        together.insert(together.end(), mine.begin(), mine.end());
    Randomize(first_seed);
    std::generate_n(std::back_inserter(expected), together.size(), DrawBits);
    std::ranges::sort(together);
    std::ranges::sort(expected);
    EXPECT_EQ(together, expected);
}

} // namespace
