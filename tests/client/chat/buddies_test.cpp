#include "client/chat/buddies.h"
#include "client/chat/buddy_list.h"
#include "client/chat/chat_fixture.h"
#include "client/chat/ignore_list.h"
#include "client/chat/player_profile.h"
#include "client/chat/user_actions.h"
#include "client/guest.h"
#include "client/outer_main_window.h"
#include "client/test_server.h"
#include "gui/columnar_text_box.h"
#include "gui/simple_dialog.h"
#include "practice/server/serve_duels.h"
#include "session/my_profile.h"

using namespace std::chrono_literals;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

TEST_F(ChatTest, TheBuddyListWaitsAndKeepsItsOrder)
{
    EXPECT_THAT(player.All<BuddyListWindow>(), ElementsAre());
    player.Click("My buddies");
    EXPECT_EQ(player.ServerGot(PacketBuddyStatusRequest).size(), 2u);
    const BuddyListWindow* const window = player.The<BuddyListWindow>();
    const ColumnarTextBox* const table = player.The<ColumnarTextBox>(window);
    EXPECT_TRUE(player.Shows("playing constructed", table));

    player.Click(Spot("Status").In(table));
    EXPECT_THAT(player.LinesOf(table).back(), StartsWith("Oswin"));
    player.Click(Spot("Status").In(table));
    player.Click(Spot("Torvald").In(table));
    const Player::Texts order = player.LinesOf(table);
    EXPECT_THAT(
        order, ElementsAre(StartsWith("Oswin"), StartsWith("Torvald"), StartsWith("Maribel")));

    player.Wait(301s);
    EXPECT_EQ(player.ServerGot(PacketBuddyStatusRequest).size(), 3u);
    EXPECT_EQ(player.LinesOf(table), order);
    EXPECT_TRUE(table->FindLineByUserData(torvald)->Selected);

    player.Click(window->DragBar->MinimiseGadget);
    player.Wait(301s);
    EXPECT_EQ(player.ServerGot(PacketBuddyStatusRequest).size(), 3u);
}

TEST_F(ChatTest, BuddiesComeAndGo)
{
    player.Click("My buddies");
    const BuddyListWindow* const window = player.The<BuddyListWindow>();
    EXPECT_THAT(
        MenuOf(Spot("Oswin").In(window)),
        ElementsAre("Information", "Leave message", "Remove from my buddies"));
    for (const char* name : {"Oswin", "Torvald", "Maribel"})
        Choose(Spot(name).In(window), "Remove from my buddies");
    EXPECT_EQ(LastSent(PacketRemoveBuddy), FromHex("85030000"));
    EXPECT_FALSE(player.Shows("My buddies"));

    const GUIUnFramedChatBox* const chat = OpenOffice({{"Isaude", isaude}});
    Choose(Spot("Isaude").In(chat), "Add to my buddies");
    EXPECT_THAT(player.LinesOf(chat->UserList), ElementsAre("Isaude{s}"));
    player.DoubleClick(Spot("Isaude").In(window));
    EXPECT_TRUE(player.Shows("Isaude{j} (private chat)"));

    ByteWriter many = Packet(PacketBuddyStatus).U8(255);
    for (uint32_t id = 1; id <= 255; ++id)
        many.U32(0x80000000 + id).U32(0).U8(2).Text("B").U16(0).U16(1).U16(0);
    player.ServerSends(many);
    EXPECT_TRUE(IsABuddy(0x800000FF));
    EXPECT_THAT(player.LinesOf(chat->UserList), ElementsAre("Isaude"));
}

TEST_F(ChatTest, ABuddyWhoPlaysADuelIsShownSo)
{
    Guest ann(player, "Ann");
    AddToBuddyListByID(ann.ID);
    const auto row_of_ann = [&] {
        RequestBuddies();
        player.Settle();
        return player.LinesOf(player.The<ColumnarTextBox>(player.The<BuddyListWindow>())).front();
    };
    practice::Duels& duels = player.TheServer().Get<practice::Duels>();
    const practice::User& user = *player.TheServer().FindUser(ann.ID);
    duels.Start(user, practice::ToyGame::Player::Watches);
    EXPECT_THAT(row_of_ann(), Not(HasSubstr("playing")));
    practice::GameServer& duel = duels.Start(user, practice::ToyGame::Player::Plays);
    EXPECT_THAT(row_of_ann(), HasSubstr("playing constructed"));
    duel.Concede();
    EXPECT_THAT(row_of_ann(), Not(HasSubstr("playing")));
}

TEST_F(ChatTest, OnlyThoseWhomHeHasChosenSeeWhoHeIs)
{
    // Each begins with those who came before as buddies.
    Guest ann(player, "Ann"), bob(player, "Bob"), cyd(player, "Cyd");
    const auto seen_by = [&](Guest& viewer) {
        viewer.Send(Packet(PacketProfileRequest).U32(bob.ID));
        const PlayerProfile profile = *ReadProfile(viewer.Got(PacketPersonalStats).back());
        std::string seen = profile.RealName.empty() ? "" : "name ";
        seen += profile.EMail.empty() ? "" : "mail ";
        return seen += profile.LogInTime ? "time" : "";
    };
    const struct {
        uint32_t Flags;
        const char *Buddy, *Stranger;
    } cases[] = {
        {0, "name mail time", "name mail time"},
        {practice::Account().PrivacyBits, "name mail time", "time"},
        {RealNamePrivacy.NoOne | LastLogInPrivacy.Buddies, "mail time", "mail "},
        {EmailPrivacy.NoOne | RealNamePrivacy.Buddies, "name time", "time"},
        {LastLogInPrivacy.NoOne | EmailPrivacy.Buddies, "name mail ", "name "},
    };
    for (const auto& [flags, buddy, stranger] : cases) {
        PersonalStats choice;
        choice.PrivacyFlags = flags;
        bob.Send(choice.PrivacyPacket());
        EXPECT_EQ(seen_by(ann), buddy) << flags;
        EXPECT_EQ(seen_by(cyd), stranger) << flags;
        EXPECT_EQ(seen_by(bob), "name mail time") << flags;
    }

    // Nor does the list of those who have him as a buddy tell more.
    cyd.Send(Packet(PacketBuddyStatusRequest));
    EXPECT_THAT(
        ReadBuddies(cyd.Got(PacketBuddyStatus).back()),
        Contains(AllOf(Field(&Buddy::ID, bob.ID), Field(&Buddy::LogInTime, 0u))));
}

TEST_F(ChatTest, MessagesAreLeftAndAnswered)
{
    player.Click("My buddies");
    player.DoubleClick(Spot("Oswin").In(player.The<BuddyListWindow>()));
    EXPECT_TRUE(player.Shows("Enter a message for Oswin"));
    player.Type("Hi\n");
    EXPECT_EQ(LastSent(PacketBuddyMessage), FromHex("8c030000486900"));

    const struct {
        const char *Typed, *Button;
        size_t Deleted, Sent;
    } cases[] = {
        {"No", "Ignore", 0, 1},
        {"No", "Delete", 1, 1},
        {"", "Respond", 2, 1},
        {"Ho", "Respond", 3, 2},
    };
    const ByteWriter note = Packet(PacketStoredMessage).U32(0x80000005).Text("Al: @WSee you: soon");
    for (const auto& [typed, button, deleted, sent] : cases) {
        player.ServerSends(note);
        EXPECT_THAT(player.Boxes(), ElementsAre("Al:"));
        const GUITextBox* const body = player.The<GUITextBox>(player.The<GUISimpleDialogBox>());
        EXPECT_EQ(body->Lines()[0]->Text, "@KSee you: soon");
        player.Type(typed);
        player.Click(button);
        EXPECT_EQ(player.ServerGot(PacketDeleteMessage).size(), deleted) << button;
        EXPECT_EQ(player.ServerGot(PacketBuddyMessage).size(), sent) << button;
    }
    EXPECT_EQ(LastSent(PacketDeleteMessage), FromHex("05000080"));
    EXPECT_EQ(LastSent(PacketBuddyMessage), FromHex("05000080486f00"));

    AddNameToIgnoreList("Al", 0x80000005);
    player.ServerSends(note);
    EXPECT_THAT(player.Boxes(), ElementsAre());
}

TEST_F(ChatTest, AResidentShowsWhatThereIs)
{
    player.Click("My buddies");
    player.DoubleClick(Spot("Maribel").In(player.The<BuddyListWindow>()));
    player.Type("Hello\n");
    player.UntilShown("Well met, tester.");
    player.Type("note\n");
    player.UntilShown("Response:");
    player.Click("Ignore");
    player.Fill(FindChatPanel(CHAT_PRIVATE, maribel)->InputLine, "System\n");
    player.UntilShown("Clerk: How can we help you?");
}

} // namespace
