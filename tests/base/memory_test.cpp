#include "base/memory.h"

#include <gtest/gtest.h>

#include <cstring>
#include <vector>

TEST(MemoryTest, BlocksOfAnySizeCanBeWrittenAndFreed)
{
    for (const size_t size : {size_t(0), size_t(1), size_t(100'000)}) {
        void* block = MustAlloc(size);
        ASSERT_NE(block, nullptr) << size;
        std::memset(block, 0xFF, size);
        ZTSFree(block);
    }
    ZTSFree(nullptr);
}

TEST(MemoryTest, DamagedLengthsGiveNoMemory)
{
    // Such as a length of -1 from a file.
    EXPECT_EQ(ZTSAlloc(size_t(-1)), nullptr);
    EXPECT_EQ(ZTSAlloc(0xFFFFFFFF), nullptr);
    EXPECT_EXIT(MustAlloc(0xFFFFFFFF), testing::ExitedWithCode(1), "Failed to allocate 4294967295");
}

TEST(MemoryTest, ChecksumAgreesWithTheServers)
{
    const struct {
        std::vector<unsigned char> bytes;
        uint32_t sum;
    } cases[] = {
        {{}, 0x6D2B83F1},
        {{0}, 0xDA5707E2},
        {{1, 2}, 0xB4AE0FC8},
        {{2, 1}, 0xB4AE0FC9},
    };
    for (const auto& [bytes, sum] : cases)
        EXPECT_EQ(ChecksumMemory(bytes), sum);
}
