#include "client/lobby/canvas_pictures.h"
#include "client/lobby/news_ticker.h"
#include "client/lobby/room_tables.h"
#include "session/login_session.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

BitmapItem
Picture(uint64_t id, uint8_t kind = 0, int16_t x = 0, int16_t y = 0, uint64_t waits_for = 0)
{
    return {.Item = {.X = x, .Y = y, .ID = id}, .Kind = kind, .WaitsFor = waits_for};
}

std::vector<uint32_t> IDs(const std::list<CanvasPicture>& pictures)
{
    std::vector<uint32_t> ids;
    for (const CanvasPicture& picture : pictures)
        ids.push_back(picture.Item.LowID());
    return ids;
}

} // namespace

TEST(NewsTicker, ALongLineShiftsNothing)
{
    const std::string long_line(600, 'x');
    EXPECT_THAT(
        ReadTickerItems(
            AsBytes("One\r\nhttp:a\r\n" + long_line + "\nTwo\nhttp:b\n\nThree\nhttp:c\n")),
        ElementsAre(
            TickerData{"One\n", "http:a", long_line.substr(0, 511)},
            TickerData{"Two\n", "http:b", "\n"}));
}

TEST(RoomTables, TeamRows)
{
    const struct {
        const char* Row;
        uint32_t Type, Present, Captain;
    } cases[] = {
        {"@BOwls@K&Ann, Bob&Cy", 7, 7, 7},
        {"@BOwls@K: Bob , Ann &Cy", 7, 7, 0},
        {"@BOwls@K&Bob&Cy&Ann", 0, 1, 0},
        {"@BOwls@K&Bob&Anna&", 7, 0, 0},
        {"@BAnn&Ann", 7, 0, 0},
        {"Owls@K&Ann", 7, 0, 0},
        {"@BOwls@K", 7, 0, 0},
    };
    const KeepDestroyed keep;
    Session.MyName = "Ann";
    for (const auto& [text, type, present, captain] : cases) {
        auto* const row = new TextLine(text, ActionTeam);
        row->Data2 = type;
        EXPECT_EQ(IAmPresentInTeamLine(*row), present) << text;
        EXPECT_EQ(IAmCaptainInTeamLine(*row), captain) << text;
        Destroy(row);
    }
}

TEST(CanvasPictures, AWaitingPersonSitsDownBehindThoseInFront)
{
    const uint64_t at_table = uint64_t(19) << 32; // the low bits of a game's id are flags
    CanvasPictures pictures;
    pictures.Add(Picture(16, PictureOfTable));
    pictures.Add(Picture(at_table | 901, PictureOfPerson, 80, 10));
    pictures.Add(Picture(at_table | 902, PictureOfPerson, 20, 90));
    pictures.Add(Picture(5));
    pictures.Add(Picture(at_table | 903, PictureOfPerson, 0, 0, 5));
    pictures.Add(Picture(at_table | 903, PictureOfPerson, 50, 50)); // replaces the one before
    pictures.Add(Picture(uint64_t(40) << 32 | 904, PictureOfPerson, 0, 0, 16));
    pictures.Add(Picture(6, 0, 0, 0, 99)); // what it waits for isn't there
    EXPECT_THAT(IDs(pictures.Waiting), ElementsAre(903, 904));

    EXPECT_TRUE(pictures.ShowSuccessorOf(5));
    EXPECT_FALSE(pictures.ShowSuccessorOf(16)); // he has no table
    EXPECT_THAT(IDs(pictures.Shown), ElementsAre(16, 901, 903, 902, 5, 6));
    EXPECT_TRUE(pictures.Waiting.empty());
}

TEST(CanvasPictures, ACrowdRestsLonger)
{
    for (const auto& [people, rest] : {std::pair(8, 60'000u), {16, 120'000u}}) {
        CanvasPictures pictures;
        for (int i = 0; i < people; ++i)
            pictures.Add({.Kind = PictureOfPerson, .Frames = {{0, 60'000}, {1, 60'000}}});
        pictures.AdjustAvatarIdleTimes();
        EXPECT_EQ(pictures.Shown.back().Frames[0].Duration, rest);
    }
}
