#include "base/md5.h"
#include "client/admin/admin_forms.h"
#include "client/admin/administration_window.h"
#include "client/admin/status_lists.h"
#include "client/duel/play_window.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/player.h"
#include "client/sent_packets.h"
#include "client/test_server.h"
#include "gui/buttons.h"
#include "gui/columnar_text_box.h"
#include "gui/pop_up_menu.h"
#include "gui/string_gadget.h"
#include "gui/tab_list.h"
#include "practice/server/serve_administration.h"
#include "session/login_session.h"

#include <gmock/gmock.h>

using namespace std::chrono_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;

namespace {

struct Administrator : Player {
    explicit Administrator(const char* flags, int width = 1280, int height = 800)
        : Player({.Server = {"--account", flags}, .Width = width, .Height = height})
    {
        SignIn();
    }

    AdministrationWindow& OpenPage()
    {
        OpenTab(MainWindow->AdminWindow);
        Wait(500ms);
        return *MainWindow->AdminWindow;
    }

    // For the status and for the users
    std::pair<size_t, size_t> Requests()
    {
        return {
            ServerGot(PacketServerStatusRequest).size(), ServerGot(PacketUserListRequest).size()};
    }
};

ByteWriter LogPacket(const std::string& text)
{
    return Packet(PacketAdminLog).U32(uint32_t(text.size())).Raw(Bytes(text.begin(), text.end()));
}

std::vector<std::string> Rows(const StatusListWindow* window)
{
    std::vector<std::string> rows;
    for (const TextLine* line : window->List->Lines())
        rows.push_back(line->Text);
    return rows;
}

TEST(AdministrationTest, TheAccountSaysWhatThePageHolds)
{
    const struct {
        const char* Flags;
        size_t Windows, AccountForms, GameForms;
    } accounts[] = {
        {"0x108", 0, 0, 0}, {"0x80", 4, 0, 0},  {"0x180", 5, 0, 1},
        {"0x88", 6, 1, 1},  {"0x188", 7, 1, 2},
    };
    Player player;
    for (const auto& account : accounts) {
        SCOPED_TRACE(account.Flags);
        player.StartServer({"--account", account.Flags});
        player.SignIn();
        player.ServerSends(practice::UserEntryPacket(7, "ann"));
        player.ServerSends(LogPacket("left over"));
        ASSERT_EQ(MainWindow->AdminWindow != nullptr, account.Windows > 0);
        if (AdministrationWindow* const page = MainWindow->AdminWindow) {
            EXPECT_EQ(MainWindow->Tabs->SubWindows().back(), page);
            player.OpenTab(page);
            EXPECT_THAT(player.All<GUIFramedWindow>(page), SizeIs(account.Windows));
            EXPECT_THAT(player.All<AccountCreationWindow>(), SizeIs(account.AccountForms));
            EXPECT_THAT(player.All<GameRequestorWindow>(), SizeIs(account.GameForms));

            // Nothing is left of the last session's page.
            player.Wait(500ms);
            EXPECT_THAT(player.ServerGot(PacketUserListRequest), SizeIs(1));
            EXPECT_THAT(
                player.LinesOf(page->LogBox), ElementsAre(testing::StartsWith("left overStatus")));
            player.ServerSends(LogPacket("half a line"));
        }
        Session.LogOut();
        player.Settle();
    }
}

TEST(AdministrationTest, NoWindowCoversAnother)
{
    Administrator player("0x188");
    const AdministrationWindow& page = player.OpenPage();
    for (const auto& [width, height] : {std::pair{800, 580}, {1320, 800}, {1920, 1080}}) {
        player.Resize(width, height);
        for (const GUIObject* window : page.Children()) {
            player.PointAt({window, 0, 0});
            player.PointAt({window, window->Width - 1, window->Height - 1});
        }
    }
}

TEST(AdministrationTest, ItAsksWhileItIsShown)
{
    Administrator player("0x80");
    player.Wait(10s);
    EXPECT_THAT(player.Requests(), Pair(0, 0));
    AdministrationWindow& page = player.OpenPage();
    EXPECT_THAT(player.Requests(), Pair(1, 1));
    EXPECT_THAT(Rows(page.GameServers), SizeIs(2));
    EXPECT_THAT(Rows(page.LoginServers), SizeIs(1));
    EXPECT_THAT(Rows(page.Users), SizeIs(9));

    player.Wait(5s);
    player.OpenTab(MainWindow->Room);
    player.Wait(20s);
    EXPECT_THAT(player.Requests(), Pair(1, 1));
    player.OpenPage();
    EXPECT_THAT(player.Requests(), Pair(2, 1));

    player.Click("Logged in users");
    const GUIButton* const refresh = dynamic_cast<GUIButton*>(player.WithHelp("Refresh"));
    player.Click(player.The<GUIToggleButton>(page.Users));
    EXPECT_TRUE(refresh->Flags & FlagDisabled);
    player.Wait(5500ms);
    EXPECT_THAT(player.Requests(), Pair(3, 2));
    player.Click(player.The<GUIToggleButton>(page.Users));
    player.Click(refresh);
    EXPECT_THAT(player.Requests(), Pair(3, 3));
    EXPECT_THAT(Rows(page.Users), SizeIs(9));
}

TEST(AdministrationTest, WholePacketsBecomeRowsAndLines)
{
    Administrator player("0x80");
    const AdministrationWindow& page = *MainWindow->AdminWindow;
    constexpr uint32_t address = 0x04030201, other_address = 0xFF000A0B;
    const ByteWriter packets[] = {
        Packet(PacketGameServerListEntry).U32(address).U16(1).U16(1204).U16(7),
        Packet(PacketGameServerListEntry).U32(address).U16(0).U16(1).U16(1),
        Packet(PacketLoginServerListEntry).U32(address).U16(2).U16(30).U32(9896).U32(500),
        Packet(PacketUserListEntry)
            .U32(77)
            .At(20)
            .Text("ann", 30)
            .U32(address)
            .U32(other_address)
            .U16(0)
            .U32(-1),
        Packet(PacketDatabaseQueue).U32(4711),
    };
    for (const ByteWriter& whole : packets)
        for (size_t size = 12; size <= whole.Written().size(); ++size)
            player.TheServer().Send(ByteView(whole.Written()).first(size));
    player.Settle();
    EXPECT_THAT(Rows(page.GameServers), ElementsAre("1.2.3.4&12.04&7"));
    EXPECT_THAT(Rows(page.LoginServers), ElementsAre("1.2.3.4&30&500&Yes&9896"));
    EXPECT_THAT(Rows(page.Users), ElementsAre("ann&77&1.2.3.4&11.10.0.255&-1"));

    const Bytes endless = LogPacket("abc").At(12).U32(0xFFFFFFFF).Written();
    for (size_t size = 12; size <= endless.size(); ++size)
        player.TheServer().Send(ByteView(endless).first(size));
    player.ServerSends(LogPacket("\r\n" + std::string(300, 'x') + "\nunfinished"));
    EXPECT_THAT(player.LinesOf(page.LogBox), ElementsAre("aababc", std::string(255, 'x')));
    player.OpenTab(&page);
    EXPECT_TRUE(player.Shows("4711", page.QueueSize));
}

TEST(AdministrationTest, TheMenuActsOnWhoWasPressedThoughHisRowHasGone)
{
    Administrator player("0x80");
    const AdministrationWindow& page = player.OpenPage();
    player.RightClick(Spot("tester").In(page.Users));
    EXPECT_THAT(player.ShownTexts(player.The<GUIMenuObject>()), ElementsAre("Information"));
    player.Click(Spot::OnScreen(600, 700));

    player.ServerSends(Packet(PacketUserListStart));
    player.ServerSends(practice::UserEntryPacket(77, "a&1"));
    EXPECT_EQ(GetNthField(1, Rows(page.Users).at(0)), "77");
    player.RightClick(Spot("77").In(page.Users));
    EXPECT_THAT(
        player.ShownTexts(player.The<GUIMenuObject>()),
        ElementsAre(
            "Information", "Private chat", "Add to my buddies", "Block user", "Kick user",
            "Mute user"));
    player.ServerSends(Packet(PacketUserListStart));
    player.ServerSends(practice::UserEntryPacket(78, "bo"));
    player.Click("Kick user");
    EXPECT_TRUE(player.Shows("Reason for kicking a&1."));
    player.Click("Kick User");
    EXPECT_EQ(ByteReader(player.ServerGot(PacketKick).at(0)).At(272).U32(), 77u);
}

TEST(AdministrationTest, AnAccountIsCreated)
{
    Administrator player("0x88");
    const AdministrationWindow& page = player.OpenPage();
    player.Click("Create Account");
    const GUIObject* const form = player.The<AccountCreationWindow>();
    const auto create = [&](const std::string& name, const std::string& password) {
        player.Fill(player.All<GUIStringGadget>(form).at(0), name);
        player.Fill(player.All<GUIStringGadget>(form).at(1), password);
        player.Click("Create");
        return SentPackets(player, PacketCreateAccount);
    };
    EXPECT_THAT(create("ab", "long"), IsEmpty());
    EXPECT_THAT(create("abc", "not"), IsEmpty());
    EXPECT_THAT(create("abc", "#~long"), IsEmpty());
    player.Click("Yes");

    for (const GUIToggleButton* box : player.All<GUIToggleButton>(form))
        player.Click(box);
    ByteWriter expected = Packet(PacketCreateAccount).Text(std::string(29, 'n'));
    expected.Text(ConvertStringToMD5("p@@ss")).At(76).U16(0x408).At(80);
    EXPECT_THAT(create(std::string(30, 'n'), "p@ss"), ElementsAre(expected.Written()));
    EXPECT_FALSE(player.Shows("p@ss"));
    EXPECT_TRUE(player.Shows("****"));
    EXPECT_THAT(player.LinesOf(page.LogBox), Contains(HasSubstr("nnn with flags 0x0408")));
}

TEST(AdministrationTest, GamesAreAskedForAlsoInTheSmallestWindow)
{
    Administrator player("0x188", 800, 580);
    const struct {
        const char* Form;
        const char* Typed;
        PacketKind Type;
        uint32_t GameID;
    } requests[] = {
        {"replay game", "1234x\n", PacketReplayGame, 1234},
        {"replay game", "\n", PacketReplayGame, 0},
        {"restore game", "4000000000\n", PacketWatchGame, 4'000'000'000},
    };
    for (const auto& request : requests) {
        player.OpenPage();
        player.Click(player.Near<GUIStringGadget>(request.Form));
        player.Type(request.Typed);
        EXPECT_EQ(
            SentPackets(player, request.Type).back(),
            Packet(request.Type).U32(request.GameID).Written());
        player.Until([] { return MainWindow->AdminWindow->IsHidden(); });
    }
    EXPECT_THAT(PlayWindows, SizeIs(3));
    EXPECT_THAT(
        player.LinesOf(MainWindow->AdminWindow->LogBox),
        Contains("tester asks to restore game 4000000000."));
}

} // namespace
