#include "cards/card_database.h"
#include "client/chat/chat_fixture.h"
#include "client/chat/chat_lines.h"
#include "client/chat/ignore_list.h"
#include "client/guest.h"
#include "client/outer_main_window.h"
#include "client/test_server.h"
#include "client/window_messages.h"
#include "gui/event_routing.h"
#include "gui/form_layout.h"
#include "gui/task_bar.h"
#include "session/test_player.h"

#include <list>
#include <ranges>
#include <set>

using namespace std::chrono_literals;
using practice::ChannelUsersPacket;
using practice::ChatPacket;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

ByteWriter Line(uint32_t type, uint32_t id, std::string_view text)
{
    return Packet(PacketChat).U32(id).U32(type).U32(0).Text(text);
}

TEST_F(ChatTest, TwoPlayersTalkInPrivate)
{
    Guest ann(player, "Ann"), bob(player, "Bob");
    ann.Send(Line(CHAT_PRIVATE, Session.MyUserID, "Hello"));
    GUIUnFramedChatBox* const chat = FindChatPanel(CHAT_PRIVATE, ann.ID);
    ASSERT_TRUE(chat);
    EXPECT_TRUE(player.Shows("Ann (private chat)"));
    EXPECT_THAT(player.LinesOf(chat->UserList), ElementsAre("Ann"));

    player.Click(chat->InputLine);
    player.Type("\nHi\n");
    EXPECT_EQ(
        LastSent(PacketChat), FromHex("020000006400000000000000"
                                      "48690000"));
    EXPECT_EQ(chat->InputLine->Text(), "");
    EXPECT_THAT(player.ShownTexts(chat->ChatText), ElementsAre("Ann: Hello", "tester: Hi"));
    const Bytes answer = ann.Got(PacketChat).back();
    EXPECT_EQ(ByteReader(answer).At(12).U32(), Session.MyUserID);
    EXPECT_EQ(ByteReader(answer).At(24).Text(), "@Btester@K: Hi");

    // A second partner's window leaves the keyboard where it is.
    bob.Send(Line(CHAT_PRIVATE, Session.MyUserID, "Psst"));
    EXPECT_TRUE(player.Shows("Bob: Psst"));
    EXPECT_EQ(KeyOwner, chat->InputLine);

    player.Click(chat->Frame->DragBar->CloseGadget);
    EXPECT_TRUE(chat->IsHidden());
    ann.Send(Line(CHAT_PRIVATE, Session.MyUserID, "@(p125)"));
    EXPECT_THAT(
        player.ShownTexts(chat->ChatText), ElementsAre("Ann: Hello", "tester: Hi", "Ann: 2:05"));

    player.DoubleClick("Ann (private chat)");
    EXPECT_FALSE(chat->Frame->HasChangedWhileMinimized());
    ann.Send(Line(CHAT_PRIVATE, Session.MyUserID, "Are you there?"));
    EXPECT_TRUE(chat->Frame->HasChangedWhileMinimized());
    player.Click(Spot("Ann (private chat)").In(player.The<GUIIconifiedTaskbar>()));
    EXPECT_TRUE(player.Shows("Ann: Are you there?"));
}

TEST_F(ChatTest, NewChatsHideNeitherTheLineInUseNorEachOther)
{
    player.Resize(800, 580);
    std::list<Guest> friends;
    std::set<std::pair<int, int>> places;
    for (const char* name : {"Ann", "Bob", "Cleo", "Dora", "Eve", "Finn", "Gus"}) {
        Guest& guest = friends.emplace_back(player, name);
        guest.Send(Line(CHAT_PRIVATE, Session.MyUserID, "Hello"));
        const GUIUnFramedChatBox* const chat = FindChatPanel(CHAT_PRIVATE, guest.ID);
        EXPECT_TRUE(places.emplace(chat->Frame->X, chat->Frame->Y).second) << name;
        if (friends.size() == 1)
            player.Click(chat->InputLine);
        player.PointAt({KeyOwner, 0, 0});
        player.PointAt({KeyOwner, KeyOwner->Width - 1, KeyOwner->Height - 1});
    }
}

TEST_F(ChatTest, EachOfFourChatsCanBeSeen)
{
    player.Resize(800, 580);
    std::list<Guest> friends;
    for (const char* name : {"Ann", "Bob", "Cleo", "Dora"})
        friends.emplace_back(player, name);
    const auto chat_with = [](const Guest& guest) { return FindChatPanel(CHAT_PRIVATE, guest.ID); };
    const auto write = [&](Guest& guest) {
        guest.Send(Line(CHAT_PRIVATE, Session.MyUserID, "Hello"));
    };
    const auto expect_all_in_sight_and_close = [&] {
        player.PointAt({KeyOwner, 0, 0});
        player.PointAt({KeyOwner, KeyOwner->Width - 1, KeyOwner->Height - 1});
        for (const Guest& guest : friends) {
            const GUIDragBar* const title = chat_with(guest)->Frame->DragBar;
            player.PointAt({title, 0, 0});
            player.PointAt(title->CloseGadget);
        }
        for (const Guest& guest : friends)
            player.Click(chat_with(guest)->Frame->DragBar->CloseGadget);
    };
    write(friends.front());
    player.Click(chat_with(friends.front())->InputLine);
    std::ranges::for_each(friends, write);
    expect_all_in_sight_and_close();

    // They come again, in another order.
    player.Click(FindChatPanel(CHAT_ROOM, Session.MyRoomID)->InputLine);
    std::ranges::for_each(friends | std::views::reverse, write);
    expect_all_in_sight_and_close();
}

TEST_F(ChatTest, AChatFromTheTaskBarHidesNoOtherWhole)
{
    player.Resize(800, 580);
    Guest ann(player, "Ann"), bob(player, "Bob"), cleo(player, "Cleo");
    const auto write = [](Guest& guest) {
        guest.Send(Line(CHAT_PRIVATE, Session.MyUserID, "Hello"));
        return FindChatPanel(CHAT_PRIVATE, guest.ID);
    };
    player.Click(write(ann)->InputLine);
    const GUIFramedChatBox* const minimised = write(bob)->Frame;
    player.Click(minimised->DragBar->MinimiseGadget);
    const GUIFramedChatBox* const newest = write(cleo)->Frame;
    player.Click(Spot("Bob (private chat)").In(player.The<GUIIconifiedTaskbar>()));
    EXPECT_NE(minimised->Bounds(), newest->Bounds());
}

TEST_F(ChatTest, WhoWritesToOneWhoHasLeftIsTold)
{
    std::optional<Guest> ann(std::in_place, player, "Ann");
    ann->Send(Line(CHAT_PRIVATE, Session.MyUserID, "Bye"));
    const GUIUnFramedChatBox* const chat = FindChatPanel(CHAT_PRIVATE, ann->ID);
    ann.reset();
    player.Fill(chat->InputLine, "Wait\n");
    EXPECT_THAT(
        player.ShownTexts(chat->ChatText),
        ElementsAre("Ann: Bye", "tester: Wait", "Ann isn't logged in."));
}

TEST_F(ChatTest, PlayersMeetInTheHall)
{
    const GUIUnFramedChatBox* const hall = FindChatPanel(CHAT_ROOM, Session.MyRoomID);
    Guest ann(player, "Ann");
    ann.Send(Line(CHAT_ROOM, Session.MyRoomID, "Anybody?"));
    Choose("Ann: Anybody?", "Private chat");
    player.Type("Me\n");
    EXPECT_EQ(ByteReader(ann.Got(PacketChat).back()).At(16).U32(), CHAT_PRIVATE);

    // The same window comes back for her name in the list.
    const GUIUnFramedChatBox* const chat = FindChatPanel(CHAT_PRIVATE, ann.ID);
    player.Click(chat->Frame->DragBar->CloseGadget);
    player.DoubleClick(Spot("Ann").In(hall->UserList));
    EXPECT_THAT(player.ShownTexts(chat->ChatText), ElementsAre("tester: Me"));

    player.DoubleClick({hall->Frame, 200, 10});
    EXPECT_FALSE(hall->IsHidden());
}

TEST_F(ChatTest, AReaderKeepsHisPlace)
{
    const GUIUnFramedChatBox* const chat = OpenOffice();
    for (int i = 0; i < 40; ++i)
        player.ServerSends(ChatPacket(office, 0, "Line " + std::to_string(i) + "."));
    EXPECT_TRUE(player.Shows("Line 39."));
    player.Click("Line 38.");
    player.PressKey(GUIKeyPageUp);
    const Player::Texts read = player.ShownTexts(chat->ChatText);
    player.ServerSends(ChatPacket(office, 0, "More"));
    EXPECT_EQ(player.ShownTexts(chat->ChatText), read);
    EXPECT_FALSE(player.Shows("Line 39."));
}

TEST_F(ChatTest, NewsIsShownOnceAndASystemChatEndsWithItsWindow)
{
    const GUIUnFramedChatBox* const chat = OpenOffice();
    std::string news = "@g";
    for (int i = 0; i < 60; ++i)
        news += "word ";
    for (const std::string& text : {news, std::string("again"), news, std::string("again")})
        player.ServerSends(ChatPacket(office, 0, text));
    EXPECT_THAT(player.LinesOf(chat->ChatText), ElementsAre(HasSubstr("word"), "again", "again"));

    player.Click(chat->Frame->DragBar->CloseGadget);
    EXPECT_EQ(LastSent(PacketLeaveSystemChat), FromHex("4d000000"));
    EXPECT_FALSE(FindChatPanel(office.Type, office.ID));
}

TEST_F(ChatTest, LinksLeadToPagesAndCards)
{
    struct Owner : GUIGroupWindow {
        Owner() : GUIGroupWindow(100, 100, 600, 300) {}
        bool HandleMessage(const GUIMessage& message) override
        {
            if (message.Code == MessageCardNameClicked)
                Card = int(message.P1);
            return true;
        }
        int Card = 0;
    };
    auto* const owner = new Owner;
    owner->AddChild(new GUIUnFramedChatBox(0, 0, 600, 300, CHAT_TRADE));
    ShowInFront(OuterMainWindow, owner);
    constexpr int card_id = 1001;
    const std::string name = CardnameFromId(card_id);
    player.ServerSends(ChatPacket({CHAT_TRADE, 0}, 0, "@[" + name + "@]"));
    player.ServerSends(ChatPacket({CHAT_TRADE, 0}, 0, "@[see http://example.org/a@]"));
    player.Click(Spot(name).In(owner));
    EXPECT_EQ(owner->Card, card_id);
    player.Click("example.org");
    EXPECT_EQ(player.OpenedPage(), "http://example.org/a");
}

TEST_F(ChatTest, MacrosTravelAsNumbers)
{
    constexpr std::string_view macros[] = {"Good luck", "Well played"};
    GUIUnFramedChatBox* const chat = OpenOffice();
    EXPECT_THAT(MenuOf(chat->InputLine), ElementsAre());
    chat->Macros = macros;
    Choose(chat->InputLine, "\"Well played\"");
    EXPECT_EQ(
        LastSent(PacketChatMacro), FromHex("0000000000000000"
                                           "4d0000006c0000000100000000"));

    AddNameToIgnoreList("Rude", 6);
    const auto newer = [](uint32_t sender, uint32_t index) {
        return Packet(PacketChatMacro).At(16).U32(sender).U32(77).U32(108).U32(index).Text("New: ");
    };
    HandleNewChatMacro(newer(5, 1).Written());
    HandleNewChatMacro(newer(5, 2).Written());
    HandleNewChatMacro(newer(6, 0).Written());
    HandleOldChatMacro(newer(5, 0).Written());
    HandleOldChatMacro(
        Packet(PacketOldChatMacro).At(16).U32(77).U32(108).U32(1).Text("Old: ").Written());
    EXPECT_THAT(
        player.LinesOf(chat->ChatText),
        ElementsAre("New: Well played", "New: Good luck", "Old: Well played"));
}

TEST_F(ChatTest, AUserListShowsWhoIsWhat)
{
    const std::vector<UserListEntry> users = {
        {"dora", 0x80000004, UserIsAway | UserIsCaptain, 0x8006},
        {"Carl", 13, UserIsYellow | UserIsRed, 2},
        {"Maribel", maribel, UserIsYellow, 1},
    };
    const GUIUnFramedChatBox* const chat = OpenOffice(users);
    const auto texts = [&] {
        std::vector<std::string> all;
        for (const TextLine* line : chat->UserList->Lines())
            all.push_back(line->Text);
        return all;
    };
    EXPECT_THAT(texts(), ElementsAre("@RCarl{i}", "@Kdora{z}{h}{j}", "@yMaribel{s}"));
    Session.AccountFlags = 8;
    player.ServerSends(ChannelUsersPacket(office, {users}));
    EXPECT_EQ(texts()[0], "@RCarl @B(13)@W{i}");

    Choose(Spot("dora").In(chat), "Block user");
    EXPECT_THAT(texts()[1], EndsWith("{j}{f}"));
}

TEST_F(ChatTest, ANewUserListKeepsSelectionAndView)
{
    std::vector<UserListEntry> users;
    for (uint32_t id = 100; id < 160; ++id)
        users.push_back({"U" + std::to_string(id), id});
    GUITextBox* const list = OpenOffice(users)->UserList;
    list->SetTopLine(list->FindLineByUserData(120));
    player.Click("U125");

    std::erase_if(users, [](const UserListEntry& user) { return user.ID < 105 || user.ID == 120; });
    player.ServerSends(ChannelUsersPacket(office, {users}));
    EXPECT_EQ(player.ShownTexts(list)[0], "U121");
    EXPECT_TRUE(list->FindLineByUserData(125)->Selected);

    // Also a name above the view gets its mark.
    player.ServerSends(Packet(PacketIgnoreList).U8(1).At(16).U32(105).At(246));
    EXPECT_EQ(player.LinesOf(list)[0], "U105{f}");
}

TEST_F(ChatTest, ARoomsListComesAsDifferences)
{
    constexpr practice::Channel room = {CHAT_ROOM, 4000};
    auto* const frame = new GUIFramedChatBox(CHAT_ROOM, 0, 0, 400, 200, "", TitleBar::Plain);
    frame->Panel->ChannelID = room.ID;
    ShowInFront(OuterMainWindow, frame);
    const auto users_after = [&](const ByteWriter& packet) {
        player.ServerSends(packet);
        return player.LinesOf(frame->Panel->UserList);
    };
    const auto differences = [&](uint8_t update, const char* script) {
        const Bytes data = FromHex(script);
        ByteWriter packet = Packet(PacketChannelUsers);
        return packet.U32(room.ID).U32(room.Type).U32(data.size()).U8(1).U8(update).Raw(data);
    };
    EXPECT_THAT(users_after(ChannelUsersPacket(room, {{{"Al", 5}}}, 0)), ElementsAre("Al"));
    EXPECT_THAT(users_after(ChannelUsersPacket(room, {{{"Bo", 6}}}, 0)), ElementsAre("Al"));

    // A new count, the old entry, a new entry. A script that reaches beyond the list changes
    // nothing.
    EXPECT_THAT(users_after(differences(1, "ff00")), ElementsAre("Al"));
    EXPECT_THAT(player.ClientLog(), HasSubstr("are damaged"));
    EXPECT_THAT(
        users_after(differences(
            1, "020200"
               "8a02"
               "0a"
               "43790007000000000000")),
        ElementsAre("Al", "Cy"));
}

TEST_F(ChatTest, TheTestPlayerAnswersAndFindsItsPartner)
{
    Autobot = std::make_unique<RobotInfo>();
    Autobot->HasSignedIn = true;
    Autobot->Flags = RobotInfo::HasPartner;
    Autobot->PartnerName = "Bo";
    OpenOffice({{"Al", 5}, {"Bo", 6}, {"Bob", 7}});
    EXPECT_EQ(Autobot->PartnerID, 6u);

    // Its own answer comes back, and is not answered.
    AddNameToIgnoreList("Al", 5);
    WriteInPrivate(5, "Al", "Hello");
    player.ServerSends(ChatPacket({CHAT_ROOM, 100}, 6, "Hello"));
    ASSERT_EQ(player.ServerGot(PacketChat).size(), 1u);
    const Bytes answer = LastSent(PacketChat);
    EXPECT_EQ(ByteReader(answer).U32(), 5u);
    EXPECT_THAT(ByteReader(answer).At(12).Text(), testing::MatchesRegex("\\*.+\\*"));
}

} // namespace
