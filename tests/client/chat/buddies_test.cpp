#include "client/chat/buddy_list.h"
#include "client/chat/chat_fixture.h"
#include "client/chat/ignore_list.h"
#include "client/outer_main_window.h"
#include "gui/columnar_text_box.h"
#include "gui/simple_dialog.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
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
