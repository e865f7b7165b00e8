#include "gfx/dart_throw.h"

#include <gmock/gmock.h>

#include <cmath>

namespace {

TEST(DartThrowTest, TakesTheFirstOfTheFarthestCandidates)
{
    const std::vector<int> thrown = {50, 60, 0, 100, 40, 90, 75, 25};
    size_t next = 0;
    const auto make = [&] { return thrown[next++]; };
    const auto distance = [](int a, int b) { return std::abs(a - b); };
    EXPECT_THAT(DartThrow(1, 3, make, distance), testing::ElementsAre(50));
    EXPECT_EQ(next, 1u);
    next = 0;
    EXPECT_THAT(DartThrow(3, 3, make, distance), testing::ElementsAre(50, 0, 90));
}

} // namespace
