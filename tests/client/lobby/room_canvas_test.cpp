#include "client/lobby/lobby_player.h"
#include "damaged.h"
#include "gfx/gfx_device.h"
#include "gfx/true_color_bitmap.h"
#include "gui/scroll_bar.h"
#include "net/packet_types.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

namespace {

// A signpost, whose sign covers (32, 25) and whose corners are clear.
BitmapItem Sign(int16_t x, int16_t y, uint32_t id, uint32_t flags = 0)
{
    return {
        .Item = {.Flags = flags, .Action = ActionItemCommand, .X = x, .Y = y, .ID = id},
        .Base = practice::GamesSignpost.Number,
        .HelpText = "Sign " + std::to_string(id),
    };
}

// Of the pictures that were clicked.
std::vector<uint32_t> IDs(const Player& player, PacketKind type = PacketRoomItemAction)
{
    std::vector<uint32_t> ids;
    for (const Bytes& packet : player.ServerGot(type))
        ids.push_back(ByteReader(packet).At(12).U32());
    return ids;
}

TEST(RoomCanvasTest, ClicksAndHelpFollowWhatIsDrawn)
{
    LobbyPlayer player;
    player.TheServer().Add<NoSpectators>();
    RoomState room = BareRoom();
    room.Pictures = {Sign(100, 100, 1), Sign(120, 100, 2), Sign(300, 100, 3, ItemForManagers)};
    room.Texts = {
        {{.Flags = TextCentred | TextAtBottom, .Action = ActionWatch, .First = 24, .ID = 1},
         "Tied to it"},
        {{.Action = ActionLink, .X = 400, .Y = 50, .Link = "file:webhelp/main.htm"}, "Read me"},
    };
    player.ShowRoom(room);
    const GUIObject* const canvas = player.Canvas();

    player.Click({canvas, 140, 125}); // the upper one of two
    player.Click({canvas, 132, 165}); // through a clear part of it
    player.Click({canvas, 100, 125}); // just beside
    player.Click({canvas, 332, 125}); // not for this player
    player.Drag({canvas, 110, 125}, {canvas, 170, 125});
    EXPECT_THAT(IDs(player), ElementsAre(2, 1, 1));

    player.Press({canvas, 170, 125});
    player.ShowRoom(room);
    player.Release();
    EXPECT_THAT(IDs(player), ElementsAre(2, 1, 1, 2));

    player.Click("Tied to it");
    EXPECT_THAT(IDs(player, PacketWatchGame), ElementsAre(24));
    player.Click("Read me");
    EXPECT_THAT(player.OpenedPage(), EndsWith("main.htm"));

    player.PointAt({canvas, 140, 125});
    player.UntilShown("Sign 1");
    player.PointAt({canvas, 170, 125});
    player.UntilShown("Sign 2");
    room.Pictures.insert(room.Pictures.begin(), Sign(500, 200, 2)); // like a table and its chairs
    for (int i = 0; i < 3; ++i) {
        player.ShowRoom(room);
        EXPECT_TRUE(player.Shows("Sign 2"));
        player.Wait(1s);
        EXPECT_TRUE(player.Shows("Sign 2"));
    }
    room.Pictures[2].HelpText = "Sold";
    player.ShowRoom(room);
    EXPECT_FALSE(player.Shows("Sign 2"));
    player.UntilShown("Sold");
    player.ShowRoom(BareRoom());
    EXPECT_FALSE(player.Shows("Sold"));
}

TEST(RoomCanvasTest, APictureThatHasPlayedMakesWayForAnother)
{
    LobbyPlayer player;
    RoomState room = BareRoom();
    room.Pictures = {Sign(100, 100, 1, PicturePlaysOnce), Sign(100, 100, 2), Sign(200, 100, 3)};
    room.Pictures[0].Frames = {{0, 32}, {1, 0}, {2, 192}};
    room.Pictures[1].WaitsFor = 1;
    room.Pictures[2].Frames = {{0, 0}, {1, 0}};
    player.ShowRoom(room);
    const auto& shown = player.Canvas()->Pictures();
    player.PointAt({player.Canvas(), 132, 125});
    player.Wait(3s);
    EXPECT_EQ(shown.front().Frame, 2u);
    EXPECT_TRUE(player.Shows("Sign 1"));

    player.Wait(1s);
    EXPECT_EQ(shown.size(), 2u);
    EXPECT_FALSE(player.Shows("Sign 1"));
    player.UntilShown("Sign 2");
    player.WaitUntilNothingMoves();
}

TEST(RoomCanvasTest, NothingMovesWhileTheRoomIsHidden)
{
    LobbyPlayer player;
    MainWindow->Room->Disable();
    player.WaitUntilNothingMoves();
}

TEST(RoomCanvasTest, ALargeRoomScrollsToPeopleAndTables)
{
    LobbyPlayer player;
    RoomState room = BareRoom(RoomOpenChat, 100);
    const uint32_t tournament = 0x80000008;
    room.Pictures = {
        {.Item = {.X = 1500, .Y = 900, .ID = 902}, .Base = 21, .Kind = PictureOfPerson},
        {.Item = {.X = 2500, .Y = 20, .ID = 0xFFFFFFFF00000000 | tournament},
         .Base = 1,
         .Kind = PictureOfTable},
        Sign(3000, 2000, 1),
    };
    room.Texts = {{{.Flags = TextCentred | TextAbove, .ID = 902}, "There he is"}};
    player.ShowRoom(room);
    const RoomBitmapsWindow& canvas = *player.Canvas();
    EXPECT_EQ(player.All<GUIScrollBar>(player.Display()).size(), 2u);
    EXPECT_FALSE(player.Shows("There he is"));

    player.Click("Torvald");
    EXPECT_TRUE(player.Shows("There he is"));
    EXPECT_EQ(canvas.ScrollX, 1500 - (canvas.Width - SeatWidth) / 2);
    player.ShowRoom(room);
    EXPECT_TRUE(player.Shows("There he is"));

    MainWindow->Room->TableToMakeVisible = tournament;
    player.ShowRoom(room);
    EXPECT_GT(canvas.ScrollX, 2000);
    EXPECT_EQ(canvas.ScrollY, 0);

    player.ShowRoom(BareRoom(RoomOpenChat, 100));
    EXPECT_THAT(player.All<GUIScrollBar>(player.Display()), IsEmpty());
    EXPECT_EQ(canvas.ScrollX, 0);
}

TEST(RoomCanvasTest, ATableFindsItsPlaceWhenTheBackgroundArrives)
{
    LobbyPlayer player;
    RoomState room = BareRoom();
    room.Head.Background = 999;
    room.Tables = {{{.X = 20, .Y = 10, .First = 40, .Second = 30}, "Notice", {{{}, "Wet paint"}}}};
    player.ShowRoom(room);
    EXPECT_FALSE(player.Shows("Wet paint"));

    const RoomBitmapsWindow& canvas = *player.Canvas();
    std::filesystem::create_directory("roombms");
    ASSERT_TRUE(TrueColorBitmap(80, 60).WriteTGAFile(RoomBackgroundName(999)));
    CurGfxDevice->ReloadMissingTexture(canvas.Texture);
    player.UntilShown("Wet paint");
    const GUIObject& table = *player.The<RoomSpreadSheet>();
    EXPECT_EQ(
        std::tie(table.X, table.Y, table.Width, table.Height),
        std::tuple(canvas.Width / 4, canvas.Height / 6, canvas.Width / 2, canvas.Height / 2));
}

TEST(RoomCanvasTest, WhateverCanBeReadCanBeShown)
{
    LobbyPlayer player;
    ForEachDamaged(player.Written(RichRoom()), 150, [&](const Bytes& damaged) {
        auto room = ReadRoomState(damaged, false, TheRoomTextCode());
        if (!room)
            return;
        // The names of pictures are the textures' concern.
        room->Head.Background %= 1000;
        for (BitmapItem& picture : room->Pictures)
            picture.Base %= 1000;
        player.ShowRoom(*room);
    });
    player.ShowRoom(RichRoom());
    EXPECT_TRUE(player.Shows("Read me"));
}

} // namespace
