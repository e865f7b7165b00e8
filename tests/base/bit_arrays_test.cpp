#include "base/bit_arrays.h"

#include <gtest/gtest.h>

#include <array>

namespace {

using Bytes = std::array<unsigned char, 3>;

TEST(BitArraysTest, CopiesTheRunAndNothingElse)
{
    const struct {
        Bytes source;
        int offset, count;
        Bytes before, packed;
    } cases[] = {
        {{0xFF}, 4, 8, {0x00, 0x00, 0x00}, {0x0F, 0xF0, 0x00}},
        {{0x00}, 4, 8, {0xFF, 0xFF, 0xFF}, {0xF0, 0x0F, 0xFF}},
        {{0xA5, 0x20}, 11, 11, {0xFF, 0xFF, 0xFF}, {0xFF, 0xF4, 0xA7}},
        {{0xFF}, 5, 0, {0x00, 0xFF, 0x00}, {0x00, 0xFF, 0x00}},
    };
    for (const auto& [source, offset, count, before, packed] : cases) {
        Bytes destination = before;
        PackBitArray(source.data(), destination.data(), offset, count);
        EXPECT_EQ(destination, packed);

        Bytes unpacked = {};
        UnpackBitArray(packed.data(), unpacked.data(), offset, count);
        EXPECT_EQ(unpacked, count ? source : Bytes{});
    }
}

} // namespace
