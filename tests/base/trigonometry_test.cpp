#include "base/trigonometry.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace {

TEST(TrigonometryTest, KnownValues)
{
    const struct {
        int angle, sine, cosine;
    } cases[] = {
        {0, 0, 32767},       {1, 3, 32766}, // between two steps it rounds down
        {32769, -4, -32767},                // also below zero
        {512, 1607, 32727},                 // a step is cut, not rounded
        {16384, 32767, 0},   {49152, -32767, 0},     {65535, -4, 32766}, {65536 + 16384, 32767, 0},
        {-16384, -32767, 0}, {INT32_MAX, -4, 32766},
    };
    for (const auto& [angle, sine, cosine] : cases) {
        EXPECT_EQ(WORDSin(angle), sine) << angle;
        EXPECT_EQ(WORDCos(angle), cosine) << angle;
    }
}

TEST(TrigonometryTest, StaysCloseToTheTrueCurve)
{
    for (int angle = 0; angle < 65536; ++angle) {
        const double exact = angle * std::numbers::pi / 32768;
        ASSERT_NEAR(WORDSin(angle), 32767 * std::sin(exact), 5) << angle;
        ASSERT_NEAR(WORDCos(angle), 32767 * std::cos(exact), 5) << angle;
    }
}

} // namespace
