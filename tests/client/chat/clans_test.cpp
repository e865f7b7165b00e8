#include "client/chat/chat_fixture.h"
#include "client/chat/clan_name_window.h"
#include "client/chat/clan_requests.h"
#include "client/chat/clan_window.h"
#include "client/guest.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/window_messages.h"
#include "gui/columnar_text_box.h"
#include "gui/form_layout.h"
#include "session/number_packets.h"

using practice::ChannelUsersPacket;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using testing::StartsWith;

namespace {

ByteWriter Request(uint32_t id, const char* requester, const char* clan)
{
    return Packet(PacketClanRequest).U32(id).Text(requester, 30).Text(clan);
}

TEST_F(ChatTest, AnInvitationLeadsIntoAClanAndOut)
{
    const GUIUnFramedChatBox* const chat = WriteInPrivate(torvald, "Torvald", "Hello");
    player.Fill(chat->InputLine, "clan\n");
    player.UntilShown("Torvald invites you to join clan\"Torvald's Lanterns\". Do you accept?");
    player.Click("No");
    EXPECT_EQ(LastSent(PacketClanReject), FromHex("01000000"));
    player.Fill(chat->InputLine, "clan\n");
    player.UntilShown("Do you accept?");
    player.Click("Yes");
    player.Click(chat->Frame->DragBar->CloseGadget);

    const ClanInfoWindow* const clan = player.The<ClanInfoWindow>();
    EXPECT_TRUE(player.Shows("Torvald's Lanterns"));
    EXPECT_TRUE(player.Shows("Torvald -Captain", clan));
    player.Fill(clan->Chat->InputLine, "Hello, Saffi\n");
    player.UntilShown("Saffi: One squirrel");

    player.DoubleClick(Spot("Oswin").In(clan));
    EXPECT_TRUE(player.Shows("Clan Message Window"));
    player.Type("Hi\n");
    EXPECT_EQ(LastSent(PacketBuddyMessage), FromHex("8c030000486900"));

    Choose(Spot("tester").In(clan->Chat->UserList), "Drop from clan");
    player.Click("Yes");
    EXPECT_THAT(player.Boxes(), ElementsAre("You have been dropped from your clan."));
    EXPECT_FALSE(FindChatPanel(CHAT_CLAN, 1));
}

TEST_F(ChatTest, AClanWindowWaitsUntilSomebodyComesOrGoes)
{
    constexpr practice::Channel owls = {CHAT_CLAN, 500};
    player.ServerSends(ChannelUsersPacket(owls, {{{"Al", 5}}, "Owls"}));
    player.ServerSends(ChannelUsersPacket(owls, {{{"Al", 5, UserIsAbsent}}, "Owls"}));
    player.ServerSends(practice::ChatPacket(owls, 5, "Hoot"));
    EXPECT_TRUE(player.Shows("Owls"));
    EXPECT_TRUE(MainWindow->ClanInfo->HasChangedWhileMinimized());
    player.ServerSends(ChannelUsersPacket(owls, {{{"Al", 5}, {"Bo", 6}}, "Owls"}));
    EXPECT_TRUE(player.Shows("Hoot"));
}

TEST_F(ChatTest, AFounderLeadsHisClan)
{
    // Its owner sends what was typed.
    struct Owner : GUIGroupWindow {
        Owner() : GUIGroupWindow(100, 100, 400, 200) {}
        bool HandleMessage(const GUIMessage& message) override
        {
            if (message.Code == MessageNewClanOkay)
                static_cast<NewClanRequestWindow*>(message.P3)->SendText();
            return true;
        }
    };
    auto* const owner = new Owner;
    ShowInFront(MainWindow, owner);
    ShowInFront(owner, new NewClanRequestWindow);
    player.Fill(player.The<GUIStringGadget>(owner), "Owls @R& co");
    player.Click(player.WithHelp("OK"));
    EXPECT_EQ(
        LastSent(PacketClanRequest), ByteWriter().At(34).Text("Owls @@R& co").At(49).Written());
    Destroy(owner);

    player.Click(Spot("Owls").In(player.The<ClanRequestWindow>()));
    player.Click("Approve");
    EXPECT_THAT(player.All<ClanRequestWindow>(), ElementsAre());
    EXPECT_TRUE(player.Shows("Owls @R& co is founded!"));
    player.Click("Owls @R& co");
    const GUITextBox* const members = player.The<ClanInfoWindow>()->Chat->UserList;

    Guest ann(player, "Ann");
    const GUIUnFramedChatBox* const chat = WriteInPrivate(ann.ID, "Ann", "May I?");
    Choose(Spot("Ann").In(chat->UserList), "Invite to clan");
    EXPECT_EQ(LastSent(PacketClanInvite), ByteWriter().U32(ann.ID).U32(1).At(41).Written());
    EXPECT_EQ(ann.Got(PacketClanInvite).size(), 1u);
    ann.Send(Packet(PacketClanAccept).U32(1));
    player.Click(chat->Frame->DragBar->CloseGadget);

    for (const char* answer : {"No", "Yes"}) {
        EXPECT_THAT(player.LinesOf(members), Contains("Ann"));
        Choose(Spot("Ann").In(members), "Kick from clan");
        EXPECT_THAT(player.Boxes(), ElementsAre("Are you sure you want to kick Ann from clan?"));
        player.Click(answer);
    }
    EXPECT_THAT(player.LinesOf(members), Not(Contains("Ann")));
    EXPECT_EQ(ann.Got(PacketClanDrop).size(), 1u);

    SendNumber(PacketChangeRoom, 104); // where a captain has a button for his clan's message
    player.Settle();
    EXPECT_THAT(
        player.LinesOf(player.The<ColumnarTextBox>(player.The<RoomWindow>())),
        Contains(StartsWith("Owls @R")));
    player.Click("Message");
    player.Type("Hoot");
    player.Click(player.WithHelp("OK"));
    EXPECT_EQ(LastSent(PacketClanMessage), ByteWriter().Text("Hoot").Written());
    EXPECT_TRUE(player.Shows("tester: Hoot"));

    ann.Send(Packet(PacketClanAccept).U32(1));
    Choose(Spot("Ann").In(members), "Promote to captain");
    player.Click("Yes");
    EXPECT_TRUE(player.Shows("Ann -Captain"));
    EXPECT_THAT(MenuOf(Spot("Pemberly").In(members)), Not(Contains("Kick from clan")));

    // A player comes after the captain, and before the residents.
    ann.Send(Packet(PacketClanDrop).U32(1).U32(ann.ID));
    EXPECT_TRUE(player.Shows("tester -Captain"));
    ann.Send(Packet(PacketClanAccept).U32(1));
    Choose(Spot("tester").In(members), "Drop from clan");
    player.Click("Yes");
    player.Click("OK");
    ann.Send(Packet(PacketClanInvite).U32(Session.MyUserID).U32(1));
    player.Click("Yes");
    EXPECT_TRUE(player.Shows("Ann -Captain"));
}

// Each resident is in all clans.
TEST_F(ChatTest, AFounderKicksAResidentFromHisClan)
{
    Guest ann(player, "Ann");
    ann.Send(Packet(PacketClanApprove).U32(ann.ID).Text("Bats"));
    ann.Send(Packet(PacketClanApprove).U32(Session.MyUserID).Text("Owls"));
    player.Click("Owls");
    const GUITextBox* const members = player.The<ClanInfoWindow>()->Chat->UserList;
    Choose(Spot("Saffi").In(members), "Kick from clan");
    player.Click("Yes");
    EXPECT_THAT(player.LinesOf(members), Not(Contains("Saffi")));
}

TEST_F(ChatTest, RequestsAreDecidedOneByOne)
{
    player.ServerSends(Request(0x80000005, "Al", "Owls"));
    player.ServerSends(Request(60, "Bo", "Bats"));
    player.ServerSends(Request(70, "Cy", "Cats"));
    const ClanRequestWindow* const window = player.The<ClanRequestWindow>();
    player.Click("Approve");
    EXPECT_THAT(player.ServerGot(PacketClanApprove), ElementsAre());

    player.Click("Owls");
    EXPECT_EQ(player.Near<GUIStringGadget>("Requested by")->Text(), "Al");
    player.Click("Approve");
    EXPECT_EQ(LastSent(PacketClanApprove), FromHex("050000804f776c7300"));
    EXPECT_TRUE(player.Shows("Bo", window));
    player.Click("Decline");
    EXPECT_EQ(LastSent(PacketClanDecline), ByteWriter().Text("Bats", 129).Written());
    player.Fill(player.Near<GUIStringGadget>("Reason"), "Taken");
    player.Click("Decline");
    EXPECT_EQ(LastSent(PacketClanDecline), ByteWriter().Text("Cats", 128).Text("Taken").Written());
    EXPECT_TRUE(window->IsHidden());

    player.ServerSends(Request(80, "Di", "Dogs"));
    EXPECT_THAT(player.ShownTexts(player.The<GUITextBox>(window)), ElementsAre("Dogs"));
}

} // namespace
