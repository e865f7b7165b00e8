#include "base/archive.h"
#include "build_folders.h"
#include "client/games/table_seats.h"
#include "gfx/run_length.h"
#include "practice/server/room_pictures.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

// The practice world's archives of room pictures.
class RoomPictures : public testing::Test {
protected:
    RoomPictures()
    {
        for (const auto& file :
             std::filesystem::directory_iterator(WorldFolder + "/default/roombms"))
            if (file.path().extension() == ".pig")
                archives_.push_back(OrFail(FileArchive::Open(file.path())));
    }

    void Expect(int number, int width, int height)
    {
        const std::string name = RoomPictureName(number);
        const auto picture =
            ReadRunLengthFile(FindFileInArchive(name, archives_).value_or(Bytes()));
        ASSERT_TRUE(picture) << name;
        EXPECT_EQ(std::pair(picture->Width, picture->Height), std::pair(width, height)) << name;
        EXPECT_LT(picture->TopMargin, height) << name << " is empty";
    }

    void ExpectFrame(int pose, int frame)
    {
        for (int avatar = 1; avatar <= practice::AvatarCount; ++avatar) {
            const int overlays = avatar <= practice::AvatarsWithOverlays ? 2 : 0;
            const int number = AvatarFrameNumber(avatar, pose, frame);
            for (int overlay = 0; overlay <= overlays; ++overlay)
                Expect(OverlayNumber(number, overlay), SeatWidth, SeatHeight);
        }
    }

private:
    ArchiveList archives_;
};

} // namespace

TEST(TableSeats, PeopleSitOppositeEachOtherFromTheTablesEnd)
{
    const std::vector<std::vector<int>> tables = {
        {7}, {0, 7}, {0, 6, 7}, {0, 1, 6, 7}, {0, 1, 2, 4, 5, 6, 7}, {0, 1, 2, 3, 4, 5, 6, 7}};
    for (const std::vector<int>& entries : tables) {
        const int seats = int(entries.size());
        for (int seat = 0; seat < seats; ++seat)
            EXPECT_EQ(SeatEntry(seat, seats), entries[seat]) << seat << " of " << seats;
    }
}

TEST(TableSeats, PicturesHaveTheNamesThatServersUse)
{
    EXPECT_EQ(TableNumber(8, TableKind::BoosterDraft), 8);
    EXPECT_EQ(TableNumber(8, TableKind::RochesterDraft), 7);
    EXPECT_EQ(TableNumber(6, TableKind::RochesterDraft), 3);
    EXPECT_EQ(TableNumber(4, TableKind::Sealed), 10);
    EXPECT_EQ(TableNumber(1), 1);
    EXPECT_EQ(
        RoomPictureName(OverlayNumber(AvatarFrameNumber(5, 1, WaitingFrame), 1)),
        "roombms/00105111.rle");
    EXPECT_EQ(RoomBackgroundName(InRoomStyle(FloorNumber, 2)), "roombms/02000100.tga");
    EXPECT_EQ(PortraitName(3, 4), "icons/avat0304.tga");
}

TEST_F(RoomPictures, EveryAvatarHasAllItsFrames)
{
    for (int pose = 0; pose < 4; ++pose) {
        Expect(ChairNumber(pose), SeatWidth, SeatHeight);
        for (int frame = RestingFrame; frame <= WaitingFrame; ++frame)
            ExpectFrame(pose, frame);
    }
    for (int step = 0; step <= LastGestureFrame; ++step)
        ExpectFrame(1, FirstGreetingFrame + step);
}

TEST_F(RoomPictures, TablesAndFurnitureHaveTheSizesThatRoomsAreLaidOutWith)
{
    using namespace practice;
    using enum TableKind;
    for (const TableKind kind : {Constructed, Sealed, BoosterDraft, RochesterDraft})
        for (int seats = 2; seats <= MostSeats; seats += 2)
            Expect(TableNumber(seats, kind), TableWidth(seats), TableHeight - TableYOffset(seats));
    for (const RoomPicture& piece :
         {GamesSignpost, EventsSignpost, ClansSignpost, HallSignpost, Candelabra, Fern, Barrels,
          SleepingCat, RedRug, BlueRug})
        for (int frame = 0; frame < piece.Frames; ++frame)
            Expect(piece.Number + frame, piece.Width, piece.Height);
}
