#include "base/files.h"
#include "base/text_match.h"
#include "client/child_process.h"
#include "client/duel/duels.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/player.h"
#include "client/test_server.h"
#include "client/tournaments/game_list_window.h"
#include "client/tournaments/games_page.h"
#include "client/tournaments/my_games.h"
#include "client/tournaments/ratings_page.h"
#include "client/tournaments/tournament_steps.h"
#include "gfx/text_markup.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "practice/server/serve_duels.h"
#include "session/login_session.h"
#include "shell/packet_dispatch.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

ColumnarTextBox* GamesTable(Player& player)
{
    return player.The<ColumnarTextBox>(player.The<GameDisplayWindow>());
}

std::vector<intptr_t> ShownGames(Player& player)
{
    std::vector<intptr_t> ids;
    for (const TextLine* line : GamesTable(player)->Lines())
        ids.push_back(line->Data);
    return ids;
}

GameInfo Game(uint32_t id, size_t players = 2)
{
    return {id, 1'000'000 + id, 4, 9, 0, std::vector<GameInfo::Player>(players, {7, "Ann"})};
}

ByteWriter Part(const std::vector<GameInfo>& games)
{
    ByteWriter packet = Packet(PacketGameListPart).U16(uint16_t(games.size())).At(16);
    for (const GameInfo& game : games)
        WriteGameRecord(packet, game);
    return packet;
}

ByteWriter Change(const GameInfo& game)
{
    ByteWriter packet = Packet(PacketGameListChange);
    WriteGameRecord(packet, game);
    return packet;
}

TEST(MyGamesTest, ListsTheNewestFirstAndSortsByEveryColumn)
{
    Player player({.Width = 1280, .Height = 800});
    player.SignIn();
    GameListWindow* const window = OpenMyGames(player);
    ColumnarTextBox* const table = GamesTable(player);
    ASSERT_EQ(table->Lines().size(), 40u);
    EXPECT_TRUE(std::ranges::is_sorted(table->Lines(), std::greater(), &TextLine::Data4));
    player.Click("Date");
    EXPECT_TRUE(std::ranges::is_sorted(table->Lines(), {}, &TextLine::Data4));

    player.Drag({window, window->Width - 2, 200}, Spot::OnScreen(1270, 300));
    for (const auto& [column, title] : std::map<int, const char*>{
             {0, "Game #"},
             {2, "# Plyrs"},
             {3, "Winner(s)"},
             {4, "Players"},
             {5, "Type"},
             {6, "Format"},
             {7, "Status"}}) {
        player.Click(Spot(title).In(table));
        EXPECT_TRUE(std::ranges::is_sorted(table->Lines(), [&](TextLine* a, TextLine* b) {
            const auto cell = [&](TextLine* line) {
                return PlainText(GetNthField(column, line->Text));
            };
            return !cell(a).empty() && !cell(b).empty() &&
                   stricmp_numerically(cell(a), cell(b)) < 0;
        })) << title;
    }

    OpenRatingsTab(player);
    std::vector<std::string> leaders; // from the top
    auto tables = player.All<ColumnarTextBox>(window);
    std::ranges::sort(tables, {}, &GUIObject::Y);
    for (const ColumnarTextBox* ratings : tables) {
        EXPECT_EQ(ratings->Lines().size(), 10u);
        leaders.push_back(GetNthField(2, ratings->TopLine()->Text));
    }
    EXPECT_THAT(leaders, ElementsAre("1873", "1874", "1902"));
}

TEST(MyGamesTest, TheSelectedLineOffersReplayOrRestore)
{
    Player player;
    player.SignIn();
    OpenMyGames(player);
    EXPECT_FALSE(player.Shows("Replay") || player.Shows("Restore"));
    player.Click("40296");
    EXPECT_FALSE(player.Shows("Replay"));
    player.Click("Restore");
    EXPECT_EQ(ByteReader(player.ServerGot(PacketResumeGame).at(0)).At(12).U32(), 40296u);
    EXPECT_THAT(player.Boxes(), ElementsAre(HasSubstr("keeps no unfinished games")));
    player.Click("OK");

    GameInfo ended = Game(40296, 0);
    ended.Completed = 1;
    ended.Results = {1, GameInfo::Won};
    player.ServerSends(Change(ended));
    EXPECT_THAT(GamesTable(player)->FindLineByUserData(40296)->Text, HasSubstr("&@RGrumbold@K&"));
    EXPECT_FALSE(player.Shows("Restore"));
    player.Click("Replay");
    EXPECT_EQ(ByteReader(player.ServerGot(PacketReplayGame).at(0)).At(12).U32(), 40296u);
}

TEST(MyGamesTest, AGameThatIsBeingPlayedIsNotRestored)
{
    Player player;
    player.SignIn();
    constexpr uint32_t running = 792;
    Server& server = player.TheServer();
    server.Get<practice::Duels>().Start(
        *server.FindUser("tester"), practice::ToyGame::Player::Plays, running);
    player.Until([] { return FindDuel(running); });
    player.OpenTab(MainWindow->Room);
    server.Silent = true;
    OpenMyGames(player);
    HandleGameListPart(Part({Game(running), Game(800)}).Written());
    EXPECT_THAT(ShownGames(player), ElementsAre(800));

    HandleGameListChange(Change(Game(running)).Written());
    player.DoubleClick(Spot("792").In(GamesTable(player)));
    EXPECT_FALSE(player.Shows("Restore") || player.Shows("Replay"));
    player.DoubleClick(Spot("800").In(GamesTable(player)));
    EXPECT_EQ(player.ServerGot(PacketResumeGame).size(), 1u);
}

TEST(MyGamesTest, TheListOutlastsSessionsThatNeverLookAtIt)
{
    const TempFolder folder;
    for (const bool looks : {true, false}) {
        ASSERT_EQ(0, InChildProcess([&] {
                      Player player({.Folder = folder.Path()});
                      player.SignIn("a:b");
                      if (looks)
                          OpenMyGames(player);
                      player.CloseProgram();
                  }));
    }
    Player player({.Folder = folder.Path()});
    player.SignIn("a:b");
    EXPECT_NE(player.ReadFile("mygames.a_b.dat"), "");
    player.TheServer().Silent = true;
    OpenMyGames(player);
    EXPECT_EQ(ShownGames(player).size(), 40u);
}

TEST(MyGamesTest, EachSessionHasItsOwnListAndSendsItsDigestOnce)
{
    Player player;
    const auto sign_in_anew = [&](const char* name) {
        Session.LogOut();
        player.Settle();
        player.SignIn(name);
    };
    player.SignIn();
    player.Click(OpenMyGames(player)->DragBar->CloseGadget);
    GameListWindow* const window = OpenMyGames(player);
    const GUIObject* const button = player.WithHelp("My Games");
    player.Click(button);
    EXPECT_EQ(player.ServerGot(PacketGameListRequest).size(), 1u);
    EXPECT_EQ(player.ServerGot(PacketGameListRefresh).size(), 1u);

    player.Click(window->DragBar->MinimiseGadget);
    player.ServerSends(Change(Game(8, 1)));
    EXPECT_TRUE(window->HasChangedWhileMinimized());
    player.Wait(platform::seconds(1));
    EXPECT_EQ(ReadGamesFile(ReadRequiredFile("mygames.tester.dat")).size(), 41u);
    player.Click(button);
    EXPECT_EQ(ShownGames(player).size(), 40u);

    sign_in_anew("other");
    EXPECT_THAT(MyGames(), IsEmpty());
    sign_in_anew("tester");
    player.ServerSends(Change(Game(16)));
    EXPECT_EQ(MyGames().size(), 42u);
    OpenMyGames(player);
    EXPECT_EQ(MyGames().size(), 40u); // the server's list replaces it
    EXPECT_EQ(player.ServerGot(PacketGameListRequest).size(), 2u);
}

TEST(MyGamesTest, DamagedPacketsLoseOnlyWhatIsDamaged)
{
    constexpr size_t record = GameInfo::RecordSize;
    Player player;
    player.SignIn();
    player.TheServer().Silent = true;
    OpenMyGames(player);
    // Tells how many games it has added.
    const auto take = [](ByteView packet) {
        if (MyGames().size() > 20) { // so that it stays quick
            CloseGamesList();
            RemoveFile("mygames.tester.dat");
        }
        const size_t before = MyGames().size();
        DispatchLoginServerPacket(packet);
        return MyGames().size() - before;
    };

    ByteWriter mixed = Part({Game(8), Game(16), Game(24, 1), Game(32)});
    mixed.At(16 + record + 8).U8(9);
    mixed.At(16 + 3 * record + 44).Raw(Bytes(60, 'x'));
    take(mixed.At(12).U16(0xFFFF).Written());
    EXPECT_THAT(ShownGames(player), ElementsAre(32, 8));
    EXPECT_EQ(MyGames().at(1).Players.at(0).Name, std::string(29, 'x'));

    const Bytes part = Part({Game(8), Game(16)}).Written(), change = Change(Game(48)).Written();
    const Bytes ratings = Packet(PacketRatings).Text("1&Ann&1600\n$1&Bea\n$1&Cy\n").Written();
    for (size_t size = 12; size <= part.size(); ++size)
        EXPECT_EQ(take(ByteView(part).first(size)), size < 16 ? 0 : (size - 16) / record);
    for (const Bytes& whole : {change, ratings}) {
        for (size_t at = 12; at < whole.size(); ++at) {
            EXPECT_EQ(take(ByteView(whole).first(at)), 0u);
            Bytes damaged = whole;
            damaged[at] ^= 0xFF;
            take(damaged);
        }
    }

    std::string long_list;
    for (int rank = 0; rank < 500; ++rank)
        long_list += "1&Somebody&1600&1&1\n";
    take(Packet(PacketRatings).Text(long_list).Written());
    OpenRatingsTab(player);
    const auto tables = player.All<ColumnarTextBox>(player.The<RatingDisplayWindow>());
    EXPECT_EQ(tables.at(0)->Lines().size(), 500u);
}

} // namespace
