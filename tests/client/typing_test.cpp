// What the player types goes where he means it, whatever opens meanwhile.
#include "client/chat/chat_fixture.h"
#include "client/chat/kick_window.h"
#include "client/draft/test_draft.h"
#include "client/games/game_requests.h"
#include "client/games/game_steps.h"
#include "client/guest.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct TypingTest : ChatTest {
    // What he has written on channels of a type.
    Player::Texts Written(ChatChannelType type) const
    {
        Player::Texts texts;
        for (const Bytes& packet : player.ServerGot(PacketChat))
            if (ByteReader reader(packet); reader.At(16).U32() == type)
                texts.push_back(reader.At(24).Text());
        return texts;
    }

    void OpenDraft() { draft_ = std::make_unique<TestDraft>(player, GameTypeBoosterDraft, 8); }

    Guest Mara{player, "Mara"};

private:
    std::unique_ptr<TestDraft> draft_;
};

TEST_F(TypingTest, WhatOpensByItselfGetsNothingOfALine)
{
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"a stored message",
         [&] { player.ServerSends(Packet(PacketStoredMessage).U32(5).Text("Al: @WHello")); }},
        {"a trade request",
         [&] { Mara.Send(Packet(PacketTradeRequest).At(60).U32(Session.MyUserID)); }},
        {"a challenge",
         [&] {
             const GameOptions game = {GameTypeSealed, PlayFormatTwoPlayers, MatchFormatDuel, false,
                                       false,          Session.MyUserID};
             Mara.Send(CreateGamePacket(game, {}));
         }},
        {"a private chat", [&] { WriteInPrivate(maribel, "Maribel", "Psst"); }},
        {"a draft", [&] { OpenDraft(); }},
    };
    Player::Texts lines;
    for (const auto& [name, happens] : cases) {
        player.Type("we sell ");
        happens();
        player.Type("the dragon\n");
        lines.push_back("we sell the dragon");
        EXPECT_EQ(Written(CHAT_ROOM), lines) << name;
    }
    EXPECT_EQ(player.ServerGot(PacketChat).size(), lines.size());
    EXPECT_THAT(player.ServerGot(PacketDeleteMessage), IsEmpty());
    EXPECT_FALSE(MainWindow->Room->IsHidden());
}

TEST_F(TypingTest, ADraftOpensBehindAPrivateChat)
{
    WriteInPrivate(maribel, "Maribel", "And the password?");
    player.Type("it is ");
    OpenDraft();
    EXPECT_FALSE(TheDraft().IsHidden());
    player.Type("pelican\n");
    EXPECT_THAT(Written(CHAT_PRIVATE), ElementsAre("it is pelican"));
    EXPECT_THAT(Written(CHAT_DRAFT), IsEmpty());
}

TEST_F(TypingTest, ATabThatChangesByItselfTakesNoLineWithIt)
{
    OpenDraft();
    player.OpenTab(MainWindow->Room);
    player.Type("half a li");
    player.Wait(platform::seconds(3));
    ActivateWindowAndOrBeep(&TheDraft(), "");
    EXPECT_FALSE(TheDraft().IsHidden()) << "a pick is kept from him";
    player.Type("Hello\n");
    EXPECT_THAT(Written(CHAT_DRAFT), ElementsAre("Hello"));
    EXPECT_THAT(Written(CHAT_ROOM), IsEmpty());
}

TEST_F(TypingTest, AWindowThatThePlayerOpensGetsTheKeyboard)
{
    Session.AccountFlags = AccountIsModerator;
    const GUIUnFramedChatBox* const chat = OpenOffice({{"Stan", 20}});
    player.Type("half a li");
    Choose("Stan", "Kick user");
    player.Type("Rude");
    EXPECT_EQ(player.Near<GUIStringGadget>("Reason for kicking Stan")->Text(), "Rude");
    EXPECT_EQ(chat->InputLine->Text(), "half a li");
    player.Click(player.WithHelp("Cancel"));

    player.ServerSends(TestTable().Status());
    player.Type("Hello\n");
    EXPECT_THAT(Written(CHAT_GAME_TABLE), ElementsAre("Hello"));
    EXPECT_THAT(Written(CHAT_ROOM), IsEmpty());
}

TEST_F(TypingTest, AfterAClickOnItsLinesAChatIsTypedInto)
{
    OpenOffice({{"Stan", 20}});
    player.ServerSends(practice::ChatPacket(office, 0, "Anybody there?"));
    for (const char* clicked : {"Anybody there?", "Stan"}) {
        player.Click(clicked);
        player.Type("Yes\n");
    }
    EXPECT_THAT(Written(CHAT_SYSTEM), ElementsAre("Yes", "Yes"));
}

} // namespace
