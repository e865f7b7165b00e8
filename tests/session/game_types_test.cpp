#include "session/game_types.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

TEST(GameTypes, PlayFormatsEndAtTheFirstLineWithoutANumber)
{
    EXPECT_THAT(
        ReadPlayFormatNames(AsBytes("9 Two\r\n27x - 4 Four of us\n57\n\n63 Never")),
        ElementsAre(
            StringPlusInt{"Two", 9}, StringPlusInt{"Four of us", 27}, StringPlusInt{"", 57}));
}

TEST(GameTypes, CodesAndLevels)
{
    EXPECT_EQ(WhichGameType(0x51), "Sealed");
    EXPECT_EQ(WhichGameType(0x63), "Rochester Draft");
    EXPECT_EQ(WhichGameType(2), "Unknown");
    EXPECT_TRUE(PlayFormatSupported(9, 0));
    EXPECT_TRUE(PlayFormatSupported(0x89, 2));
    EXPECT_FALSE(PlayFormatSupported(0x89, 5));
}

} // namespace
