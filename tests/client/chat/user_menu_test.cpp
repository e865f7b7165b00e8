#include "client/chat/buddy_list.h"
#include "client/chat/chat_fixture.h"
#include "client/chat/clan_window.h"
#include "client/chat/ignore_list.h"
#include "client/chat/kick_window.h"
#include "client/chat/player_profile.h"
#include "client/chat/voice_chat_window.h"
#include "client/main_window.h"
#include "client/outer_main_window.h"
#include "gui/drop_down_box.h"
#include "practice/server/serve_buddies.h"

using practice::ChannelUsersPacket;
using practice::ChatPacket;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

// Without the entries of games and trades, which their own tests look at.
std::string Joined(const Player::Texts& entries)
{
    std::string all;
    for (const std::string& entry : entries)
        if (entry != "Challenge" && entry != "Trade")
            all += (all.empty() ? "" : ", ") + entry;
    return all;
}

TEST_F(ChatTest, EachKindOfUserHasHisMenu)
{
    const UserListEntry me = {"tester", Session.MyUserID}, stranger = {"Stan", 20},
                        buddy = {"Maribel", maribel}, blocked = {"Rude", 21},
                        absent = {"Abe", 22, UserIsAbsent};
    AddNameToIgnoreList(blocked.Name, blocked.ID);
    GUIUnFramedChatBox* const outside = OpenOffice({me, stranger, buddy, blocked});
    outside->Frame->X = 390;
    outside->Frame->Y = 420;

    enum Role { Member, Captain, Moderator };
    const struct {
        Role Player;
        bool InClanChat;
        const char *Name, *Entries;
    } cases[] = {
        {Member, false, "tester", ""},
        {Member, false, "Stan", ", Private chat, Add to my buddies, Block user"},
        {Member, false, "Maribel", ", Private chat, Remove from my buddies, Block user"},
        {Member, false, "Rude", ", Private chat, Add to my buddies, Unblock user"},
        {Member, true, "tester", ", Drop from clan"},
        {Member, true, "Maribel", ", Private chat, Remove from my buddies, Block user"},
        {Member, true, "Abe", ", Leave message"},

        {Captain, false, "tester", ""},
        {Captain, false, "Stan", ", Private chat, Add to my buddies, Invite to clan, Block user"},
        {Captain, false, "Maribel", ", Private chat, Remove from my buddies, Block user"},
        {Captain, false, "Rude", ", Private chat, Add to my buddies, Invite to clan, Unblock user"},
        {Captain, true, "tester", ", Drop from clan"},
        {Captain, true, "Maribel",
         ", Private chat, Promote to captain, Kick from clan, Remove from my buddies, Block user"},
        {Captain, true, "Abe", ", Leave message, Promote to captain, Kick from clan"},

        {Moderator, false, "tester", ""},
        {Moderator, false, "Stan",
         ", Private chat, Add to my buddies, Block user, Kick user, Mute user"},
        {Moderator, false, "Maribel",
         ", Private chat, Remove from my buddies, Block user, Kick user, Mute user"},
        {Moderator, false, "Rude",
         ", Private chat, Add to my buddies, Unblock user, Kick user, Mute user"},
        {Moderator, true, "Abe", ", Leave message"},
    };
    for (const auto& [role, in_clan_chat, name, entries] : cases) {
        Session.AccountFlags = role == Moderator ? AccountIsModerator : 0;
        // Another captain further down the list changes nothing.
        UserListRecord clan = {{me, buddy, absent, {"Zed", 23, UserIsCaptain}}, "Owls"};
        clan.Users[0].Flags = role == Captain ? UserIsCaptain : 0;
        MaximizeClanWin = true;
        player.ServerSends(ChannelUsersPacket({CHAT_CLAN, 500}, clan));
        const GUIUnFramedChatBox* const chat = in_clan_chat ? MainWindow->ClanInfo->Chat : outside;
        EXPECT_EQ(
            Joined(MenuOf(Spot(name).In(chat->UserList))), std::string("Information") + entries)
            << role << " " << name;
    }
}

TEST_F(ChatTest, ALineOfTheChatIsAboutItsWriter)
{
    const GUIUnFramedChatBox* const chat = OpenOffice({{"Stan", 20, UserIsAway}});
    std::string long_line = "@BWanda@K:";
    for (int i = 0; i < 40; ++i)
        long_line += " word";
    player.ServerSends(ChatPacket(office, 0, "From nobody"));
    player.ServerSends(ChatPacket(office, 0x80000019, long_line + " ending"));
    EXPECT_THAT(MenuOf("From nobody"), ElementsAre());
    player.DoubleClick("ending");
    EXPECT_FALSE(FindChatPanel(CHAT_PRIVATE, 0x80000019));

    Choose("ending", "Private chat");
    EXPECT_TRUE(player.Shows("Wanda (private chat)"));
    player.Type("Hi\n");
    EXPECT_EQ(
        LastSent(PacketChat), FromHex("190000806400000000000000"
                                      "48690000"));
    const GUIUnFramedChatBox* const wanda = FindChatPanel(CHAT_PRIVATE, 0x80000019);
    EXPECT_THAT(MenuOf(Spot("Wanda").In(wanda->UserList)), Not(Contains("Private chat")));
    player.Click(wanda->Frame->DragBar->CloseGadget);

    player.DoubleClick(Spot("Stan").In(chat));
    EXPECT_TRUE(player.Shows("Stan (private chat)"));
}

TEST_F(ChatTest, ABlockedUserIsSilentAndMarkedEverywhere)
{
    IgnoreList.clear(); // of those whom a new player has blocked
    RemoveFromIgnoreList({});
    const GUIUnFramedChatBox* const alone = WriteInPrivate(isaude, "Isaude", "One");
    const GUIUnFramedChatBox* const chat = OpenOffice({{"Isaude", isaude}, {"Stan", 20}});
    Choose(Spot("Stan").In(chat), "Block user");
    Choose(Spot("Isaude").In(chat), "Block user");
    WriteInPrivate(isaude, "Isaude", "Two");
    EXPECT_THAT(player.LinesOf(chat->UserList), ElementsAre("Isaude{f}", "Stan{f}"));
    EXPECT_THAT(player.LinesOf(alone->UserList), ElementsAre("Isaude{f}"));

    Choose(Spot("Isaude").In(chat), "Unblock user");
    EXPECT_EQ(LastSent(PacketIgnoreList), ByteWriter().U32(1).U32(20).At(234).Written());
    WriteInPrivate(isaude, "Isaude", "Three");
    EXPECT_THAT(player.LinesOf(chat->UserList), ElementsAre("Isaude", "Stan{f}"));
    EXPECT_THAT(player.LinesOf(alone->ChatText), ElementsAre("Isaude: One", "Isaude: Three"));

    // The next player has blocked nobody.
    Session.LogOut();
    player.Settle();
    EXPECT_TRUE(IgnoreList.empty());
}

TEST_F(ChatTest, TheBlockedListHasFiftyUsersAtMost)
{
    player.ServerSends(
        Packet(PacketIgnoreList).U8(3).At(16).U32(5).U32(0).U32(5).At(216).Text("Al", 90));
    ASSERT_EQ(IgnoreList.size(), 1u);
    EXPECT_EQ(IgnoreList[0].Name, "Al");

    player.ServerSends(Packet(PacketIgnoreList).U8(2).At(16).U32(6).U32(7)); // without names
    EXPECT_EQ(IgnoreList.size(), 2u);

    ByteWriter many = Packet(PacketIgnoreList).U8(255).At(16);
    for (uint32_t id = 1; id <= 255; ++id)
        many.U32(id);
    player.ServerSends(many.At(216 + 255 * 30));
    EXPECT_EQ(IgnoreList.size(), 50u);
    AddNameToIgnoreList("More", 60);
    AddNameToIgnoreList("And more", 61);
    UnblockUserByID(1);
    player.Settle();
    EXPECT_EQ(LastSent(PacketIgnoreList).size(), 204u + 50 * 30);
}

TEST_F(ChatTest, AModeratorKicksAndMutes)
{
    Session.AccountFlags = AccountIsModerator | 3;
    OpenOffice({{"Stan", 20}});
    const auto order = [](const char* reason, uint32_t seconds, uint32_t id) {
        return ByteWriter().Text(reason, 256).U32(seconds).U32(id).Written();
    };
    Choose("Stan", "Kick user");
    player.Click(player.WithHelp("Cancel"));
    EXPECT_THAT(player.All<KickUserWindow>(), ElementsAre());
    EXPECT_THAT(player.ServerGot(PacketKick), ElementsAre());

    Choose("Stan", "Kick user");
    player.Fill(player.Near<GUIStringGadget>("Reason for kicking Stan"), "Rude");
    EXPECT_TRUE(player.The<GUIDropDownBox>()->SelectItem(INT32_MAX));
    player.Click(player.WithHelp("Kick User"));
    EXPECT_EQ(LastSent(PacketKick), order("Rude", INT32_MAX, 20));

    // The lowest rank of moderators has a day at most.
    Session.AccountFlags = AccountIsModerator | 2;
    Choose("Stan", "Mute user");
    GUIDropDownBox* const duration = player.The<GUIDropDownBox>();
    EXPECT_EQ(duration->GetSelectedValue(), 60);
    EXPECT_FALSE(duration->SelectItem(604800));
    EXPECT_TRUE(duration->SelectItem(86400));
    player.Click(duration->Button);
    player.Click("5 min");
    player.Fill(player.Near<GUIStringGadget>("ID:"), "4000000000");
    player.Click(player.WithHelp("Mute User"));
    EXPECT_EQ(LastSent(PacketMute), order("", 300, 4000000000));
}

TEST_F(ChatTest, AProfileShowsThePlayer)
{
    const GUIUnFramedChatBox* const chat = OpenOffice({{"Maribel", maribel}});
    Choose(Spot("Maribel").In(chat), "Information");
    const GUIFramedWindow* const window = player.The<PlayerInformationWindow>();
    EXPECT_THAT(
        player.ShownTexts(window),
        testing::IsSupersetOf(
            {"(Maribel Oakhollow)", "Composite: 1715", "Constructed: 1742", "Limited: 1688"}));
    player.Click("(Maribel Oakhollow)");
    player.Click("maribel@valdrin.example");
    EXPECT_EQ(player.OpenedPage(), "mailto:maribel@valdrin.example");

    // A second answer brings the same window back.
    player.Click(window->DragBar->MinimiseGadget);
    Choose(Spot("Maribel").In(chat), "Information");
    EXPECT_EQ(player.The<PlayerInformationWindow>(), window);
    player.Click(window->DragBar->CloseGadget);
    EXPECT_THAT(PInfoWins, ElementsAre());

    // Without a real name the address moves up.
    player.ServerSends(
        practice::ProfilePacket({.Name = "Eve", .EMail = "e@x?cc=y", .Avatar = 100}));
    player.Click("e@x?cc=y");
    EXPECT_EQ(player.OpenedPage(), "mailto:e@x%3Fcc%3Dy");
}

TEST_F(ChatTest, SixProfilesAreOpenAtMost)
{
    for (size_t session = 1; session <= 2; ++session) {
        for (uint32_t id = 901; id <= 907; ++id) {
            InfoByID(id);
            player.Settle();
        }
        EXPECT_EQ(player.ServerGot(PacketProfileRequest).size(), 6 * session);
        player.ServerSends(practice::ProfilePacket({.Name = "Late", .Avatar = 1}));
        EXPECT_EQ(player.All<PlayerInformationWindow>().size(), 6u);
        Session.LogOut();
        player.Settle();
        player.SignIn();
    }
}

TEST_F(ChatTest, AVoiceChatWaitsForItsPartner)
{
    VoiceChatByID(20);
    player.Settle();
    EXPECT_EQ(LastSent(PacketVoiceChatRequest), ByteWriter().U32(20).At(11).Written());
    EXPECT_TRUE(player.Shows("(Voice) Waiting..."));
    player.ServerSends(Packet(PacketVoiceChatEnded).U32(20));
    EXPECT_FALSE(player.Shows("(Voice)"));

    VoiceChatByID(20);
    player.ServerSends(Packet(PacketVoiceChatStarted).U32(20).Text("Stan"));
    EXPECT_TRUE(player.Shows("(Voice) Stan"));
}

} // namespace
