// Other tests trust the Player's eyes and hands.
#include "client/child_process.h"
#include "client/guest.h"
#include "client/outer_main_window.h"
#include "client/player.h"
#include "client/test_server.h"
#include "gui/animation.h"
#include "gui/buttons.h"
#include "gui/simple_dialog.h"
#include "gui/text_box.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

#include <set>

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace {

// Lies over the client, and notes what happens to it.
class Board : public GUIObject {
public:
    Board() : GUIObject(10, 10, 400, 300) { OuterMainWindow->AddChildToHead(this); }

    GUIButton* AddButton(int x, int y, const char* label, int message)
    {
        auto* const button = new GUIButton(x, y, 100, 30, label, message, Colour{90, 90, 90});
        AddChildToHead(button);
        button->RedrawRegion();
        return button;
    }

    void Animate() override
    {
        if (platform::MonotonicTime() >= MovesUntil)
            return;
        Times.insert(platform::MonotonicTime());
        CallAnimateAgainIn(1);
    }

    std::vector<int> Messages;
    platform::nanoseconds MovesUntil{};
    std::set<platform::nanoseconds> Times;

private:
    bool HandleMessage(const GUIMessage& message) override
    {
        Messages.push_back(message.Code);
        return true;
    }
};

TEST(PlayerTest, SeesOnlyWhatIsOnTheScreen)
{
    Player player;
    auto* const board = new Board;
    board->AddButton(0, 0, "Under", 1);
    board->AddButton(0, 0, "Over", 2);
    board->AddButton(0, 50, "Over there", 3);
    board->AddButton(0, 100, "Twin", 4);
    board->AddButton(150, 100, "Twin", 5);
    board->AddButton(0, 150, "Gone", 6)->Flags = FlagDisabled;
    auto* const list = new GUITextBox(0, 200, 300, 40, {255, 255, 255});
    board->AddChild(list);
    for (const char* line : {"@Rone  {T} @@", "two", "three", "four", "five"})
        list->AddLineAtBottom(line);
    list->ScrollToTop();

    const Player::Texts texts = player.ShownTexts(board);
    EXPECT_THAT(texts, testing::IsSupersetOf({"Over", "Over there", "Twin", "one {T} @"}));
    for (const char* unseen : {"Under", "Gone", "five"})
        EXPECT_FALSE(player.Shows(unseen)) << unseen;
    EXPECT_EQ(player.LinesOf(list).back(), "five");

    player.Click("Over");
    player.Click("there");
    player.Click(Spot("Twin").Nth(1));
    player.Drag("Over", "there");
    EXPECT_THAT(board->Messages, ElementsAre(2, 3, 5));

    player.Click("one");
    player.Click("two", platform::ShiftHeld);
    EXPECT_TRUE(list->Lines()[0]->Selected && list->Lines()[1]->Selected);
}

TEST(PlayerTest, RefusesWhatAPersonCannotDo)
{
    const std::function<void(Player&, GUIButton*)> cases[] = {
        [](Player& player, GUIButton* covered) { player.Click(covered); },
        [](Player& player, GUIButton*) { player.Click("Under"); },
        [](Player& player, GUIButton*) { player.Click("Twin"); },
        [](Player& player, GUIButton*) {
            new GUISimpleDialogBox(OuterMainWindow, {.Text = "First me", .Okay = DialogOnlyCloses});
            player.Click(Spot("Twin").Nth(0));
        },
        [](Player& player, GUIButton*) { player.Until([] { return false; }, 2s); },
    };
    for (const auto& impossible : cases) {
        const TempFolder folder;
        const int status = InChildProcess([&] {
            Player player({.Folder = folder.Path()});
            auto* const board = new Board;
            GUIButton* const covered = board->AddButton(0, 0, "Under", 1);
            board->AddButton(0, 0, "Twin", 2);
            board->AddButton(0, 50, "Twin", 3);
            impossible(player, covered);
        });
        EXPECT_EQ(status, 3) << "case " << &impossible - cases;
    }
}

TEST(PlayerTest, AFailureInAChildProcessIsNoticed)
{
    EXPECT_NE(0, InChildProcess([] { ADD_FAILURE() << "as it should"; }));
}

TEST(PlayerTest, TimePassesInTicksWhileSomethingMoves)
{
    Player player;
    auto* const board = new Board;
    board->MovesUntil = platform::MonotonicTime() + 1s;
    player.WaitUntilNothingMoves();
    EXPECT_EQ(board->Times.size(), 64u);
}

TEST(PlayerTest, MeetsAGuestThreads)
{
    Player player({.ReceiveThread = true});
    player.SignIn();
    {
        Guest guest(player, "Mara");
        EXPECT_EQ(player.TheServer().FindUser("Mara")->ID, guest.ID);
        player.ServerSends(Packet(PacketNotice).U8(0).Text("To both"));
        EXPECT_EQ(guest.Got(PacketNotice).size(), 1u);
        player.UntilInRealTime([&] { return player.Shows("To both"); });
    }
    EXPECT_FALSE(player.TheServer().FindUser("Mara"));
}

} // namespace
