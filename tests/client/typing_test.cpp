// What the player types goes where he means it, whatever opens meanwhile.
#include "client/chat/chat_fixture.h"
#include "client/chat/kick_window.h"
#include "client/draft/test_draft.h"
#include "client/duel/test_duel.h"
#include "client/games/game_requests.h"
#include "client/games/game_steps.h"
#include "client/guest.h"
#include "client/lobby/lobby_steps.h"
#include "client/lobby/room_display.h"
#include "client/lobby/room_window.h"
#include "client/main_window.h"
#include "client/test_server.h"
#include "gui/drag_bars.h"
#include "gui/simple_dialog.h"
#include "net/real_tcp_connection.h"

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

    // Who has got a text that ends so: "hall", "friend 711", "author 5", "table", "trade", "duel"
    // or "nobody".
    std::string ReaderOf(std::string_view end) const
    {
        for (const Bytes& packet : player.ServerGot(PacketBuddyMessage))
            if (ByteReader reader(packet); reader.At(16).Text().ends_with(end))
                return "author " + std::to_string(reader.At(12).U32());
        for (const Bytes& packet : player.ServerGot(PacketChat)) {
            ByteReader reader(packet);
            const uint32_t id = reader.At(12).U32(), type = reader.U32();
            if (reader.At(24).Text().ends_with(end))
                return type == CHAT_PRIVATE      ? "friend " + std::to_string(id)
                       : type == CHAT_ROOM       ? "hall"
                       : type == CHAT_GAME_TABLE ? "table"
                       : type == CHAT_TRADE      ? "trade"
                                                 : "duel";
        }
        return "nobody";
    }

    void StoredMessageOpens(uint32_t author)
    {
        player.ServerSends(Packet(PacketStoredMessage).U32(author).Text("Al: @WHello"));
    }

    static GameOptions Challenge()
    {
        return {GameTypeSealed, PlayFormatTwoPlayers, MatchFormatDuel, false,
                false,          Session.MyUserID};
    }

    // As after signing in: the hall's line has the keyboard, and he has done nothing.
    void BeginAnew()
    {
        while (Modal)
            Destroy(Modal);
        for (GUIUnFramedChatBox* chat : std::vector(ChatWindowArray))
            if (chat->ChannelType == CHAT_PRIVATE)
                Destroy(chat->Frame);
        KeyOwner = nullptr;
        MainWindow->Room->ShowRoomChat(Session.MyRoomID);
    }

    void OpenDraft() { draft_ = std::make_unique<TestDraft>(player, GameTypeBoosterDraft, 8); }

    Guest Mara{player, "Mara"};

private:
    std::unique_ptr<TestDraft> draft_;
};

TEST_F(TypingTest, AfterAPauseALineGoesWhereItIsMeant)
{
    constexpr uint32_t ann = 711, bob = 712; // no residents: these answer
    std::optional<TestDuel> duel;
    const auto writes = [&](const char* text) {
        player.Type(text);
        player.Wait(std::chrono::seconds(2));
    };
    const auto friend_writes = [&](uint32_t id) {
        WriteInPrivate(id, "Friend" + std::to_string(id), "Psst");
    };
    const auto clicks_beside_box = [&](const GUIObject* object) { // where it takes no letters
        player.Click(Spot::OnScreen(object->AbsoluteX() + 20, object->AbsoluteY() + 40));
    };
    const auto list_of_names_comes = [&] {
        duel->Send(PlainState(20, Asking(PromptCreatureType)));
    };
    const struct {
        const char* name;
        std::function<void()> happens;
        const char* reader;
    } cases[] = {
        {"a stored message opens", [&] { StoredMessageOpens(5); }, "author 5"},
        {"a stored message opens after Alt",
         [&] {
             player.PressKey(0x38, platform::AltHeld);
             StoredMessageOpens(5);
         },
         "author 5"},
        {"a stored message opens after F5",
         [&] {
             player.PressKey(0x3F);
             StoredMessageOpens(5);
         },
         "author 5"},
        {"a stored message opens after an arrow",
         [&] {
             player.PressKey(0xCB);
             StoredMessageOpens(5);
         },
         "author 5"},
        {"a friend writes", [&] { friend_writes(ann); }, "friend 711"},
        {"a friend writes after a line to the hall",
         [&] {
             writes("Hello all\n");
             friend_writes(ann);
         },
         "friend 711"},
        {"another writes after a line to a friend",
         [&] {
             friend_writes(ann);
             writes("The password is\n");
             friend_writes(bob);
         },
         "friend 711"},
        {"a friend's line is clicked beside a stored message",
         [&] {
             friend_writes(ann);
             player.Click(RoomChat(player).InputLine);
             StoredMessageOpens(5);
             player.Click(FindChatPanel(CHAT_PRIVATE, ann)->InputLine);
         },
         "friend 711"},
        {"the hall's line is clicked beside a stored message",
         [&] {
             friend_writes(ann);
             StoredMessageOpens(5);
             player.Click(RoomChat(player).InputLine);
             player.Wait(std::chrono::seconds(4));
         },
         "hall"},
        {"the older of two messages is clicked after a line to the hall",
         [&] {
             StoredMessageOpens(5);
             const GUIObject* const older = Modal;
             StoredMessageOpens(6);
             player.Drag(Spot(Modal, 40, 8), Spot::OnScreen(700, 60));
             player.Click(RoomChat(player).InputLine);
             writes("Hello all\n");
             clicks_beside_box(older);
             writes("Thanks");
             player.Click("Ignore");
         },
         "author 5"},
        {"a trade is refused beside a stored message, after a line to a friend",
         [&] {
             friend_writes(ann);
             StoredMessageOpens(5);
             player.Click(FindChatPanel(CHAT_PRIVATE, ann)->InputLine);
             writes("One moment\n");
             Mara.Send(Packet(PacketTradeRequest).At(60).U32(Session.MyUserID));
             player.Click("No");
         },
         "friend 711"},
        {"half an answer is left for half a line to a friend, and its message ignored",
         [&] {
             friend_writes(ann);
             StoredMessageOpens(5);
             StoredMessageOpens(6);
             player.Click("Response:");
             writes("half ");
             player.Click(FindChatPanel(CHAT_PRIVATE, ann)->InputLine);
             writes("half ");
             player.Click("Ignore");
         },
         "friend 711"},
        {"one of two messages is answered after a line to the hall",
         [&] {
             StoredMessageOpens(5);
             StoredMessageOpens(6);
             player.Click(RoomChat(player).InputLine);
             writes("Hello all\n");
             player.Click("Response:");
             writes("Thanks\n");
         },
         "author 5"},
        {"one of two messages is ignored after a line to the hall",
         [&] {
             StoredMessageOpens(5);
             StoredMessageOpens(6);
             player.Click(RoomChat(player).InputLine);
             writes("Hello all\n");
             player.Click("Ignore");
         },
         "author 5"},
        {"half an answer goes on beside a trade request, and its message is ignored",
         [&] {
             writes("Hello all\n");
             StoredMessageOpens(5);
             StoredMessageOpens(6);
             player.Click("Response:");
             writes("half ");
             const GUIObject* const answer = KeyOwner;
             Mara.Send(Packet(PacketTradeRequest).At(60).U32(Session.MyUserID));
             player.Click(answer);
             writes("an answer");
             player.Click("No");
             player.Click("Ignore");
         },
         "author 5"},
        {"a trade is refused over half an answer and half a line to the hall",
         [&] {
             writes("half ");
             StoredMessageOpens(5);
             player.Click("Response:");
             writes("half ");
             Mara.Send(Packet(PacketTradeRequest).At(60).U32(Session.MyUserID));
             player.Click("No");
         },
         "author 5"},
        {"a stored message opens soon after a line to the hall",
         [&] {
             writes("Hello all\n");
             StoredMessageOpens(5);
         },
         "hall"},
        {"a stored message opens long after a line to the hall",
         [&] {
             writes("Hello all\n");
             StoredMessageOpens(5);
             player.Wait(std::chrono::seconds(2));
         },
         "author 5"},
        {"a friend writes behind a stored message",
         [&] {
             writes("Hello all\n");
             StoredMessageOpens(5);
             friend_writes(ann);
         },
         "friend 711"},
        {"a friend writes behind a stored message, which is ignored",
         [&] {
             writes("Hello all\n");
             StoredMessageOpens(5);
             friend_writes(ann);
             player.Click("Ignore");
         },
         "friend 711"},
        {"a right click on a friend's name",
         [&] {
             friend_writes(ann);
             writes("Hi\n");
             MenuOf(Spot("Friend711").In(FindChatPanel(CHAT_PRIVATE, ann)->UserList));
         },
         "friend 711"},
        {"a friend's window is moved",
         [&] {
             friend_writes(ann);
             player.Click(RoomChat(player).InputLine);
             player.Drag("Friend711 (private chat)", Spot::OnScreen(500, 60));
         },
         "friend 711"},
        {"another friend is answered, his window is closed, and a stored message opens",
         [&] {
             friend_writes(ann);
             writes("The password is\n");
             friend_writes(bob);
             const GUIUnFramedChatBox* const chat = FindChatPanel(CHAT_PRIVATE, bob);
             player.Click(chat->InputLine);
             writes("Bye\n");
             player.Click(chat->Frame->DragBar->CloseGadget);
             StoredMessageOpens(5);
         },
         "friend 711"},
        {"another friend's window is put away by its title",
         [&] {
             friend_writes(ann);
             writes("The password is\n");
             friend_writes(bob);
             player.DoubleClick("Friend712 (private chat)");
         },
         "friend 711"},
        {"the settings are opened and closed",
         [&] {
             friend_writes(ann);
             writes("The password is\n");
             player.Click(player.WithHelp("Settings"));
             player.Click("Cancel");
         },
         "friend 711"},
        {"a challenge is refused by Enter",
         [&] {
             friend_writes(ann);
             writes("The password is\n");
             Mara.Send(CreateGamePacket(Challenge(), {}));
             player.Click("Optional excuse:");
             player.Type("Sorry\n");
         },
         "friend 711"},
        {"a friend is answered, and a challenge accepted",
         [&] {
             friend_writes(ann);
             writes("Hi\n");
             Mara.Send(CreateGamePacket(Challenge(), {}));
             player.Click("Accept");
         },
         "table"},
        {"a challenge is put away and comes back",
         [&] {
             friend_writes(ann);
             writes("The password is\n");
             Mara.Send(CreateGamePacket(Challenge(), {}));
             player.Click(player.The<GUISimpleDialogBox>()->DragBar->MinimiseGadget);
             player.Click("Challenge Window");
         },
         "friend 711"},
        {"an excuse is typed after a click on its label", [&] { player.Click("Optional excuse:"); },
         "nobody"},
        {"a challenge is moved aside",
         [&] {
             friend_writes(ann);
             writes("The password is\n");
             Mara.Send(CreateGamePacket(Challenge(), {}));
             player.Drag("Challenge Window", Spot::OnScreen(700, 60));
         },
         "friend 711"},
        {"of two stored messages over half a line to a friend one is ignored",
         [&] {
             friend_writes(ann);
             writes("half ");
             StoredMessageOpens(5);
             StoredMessageOpens(6);
             player.Click("Ignore");
         },
         "friend 711"},
        {"a challenge opens long after a line to the hall",
         [&] {
             writes("Hello all\n");
             Mara.Send(CreateGamePacket(Challenge(), {}));
             player.Wait(std::chrono::seconds(2));
         },
         "hall"}, // Enter in its box would refuse the game
        {"another stored message opens over half an answer",
         [&] {
             StoredMessageOpens(5);
             writes("half");
             StoredMessageOpens(6);
             EXPECT_TRUE(player.Shows("half"));
         },
         "nobody"},
        {"a duel opens over the hall, where he was before he wrote to a friend",
         [&] {
             friend_writes(ann);
             writes("Hi\n");
             player.Click(RoomChat(player).InputLine);
             writes("Hello all\n");
             friend_writes(bob);
             writes("Bye\n");
             duel.emplace(player);
             duel->Send(PlainState());
             player.Click(FindChatPanel(CHAT_PRIVATE, bob)->Frame->DragBar->CloseGadget);
         },
         "duel"},
        {"a list of names comes after a line in a duel",
         [&] {
             duel->Send(PlainState());
             writes("One moment\n");
             list_of_names_comes();
         },
         "duel"},
        {"a list of names comes after half a line in a duel",
         [&] {
             duel->Send(PlainState());
             writes("half ");
             list_of_names_comes();
         },
         "duel"},
        {"he plays on, and a friend's window is closed",
         [&] {
             friend_writes(ann);
             writes("Hi\n");
             duel->Send(PlainState(20, Asking(PromptOkay)));
             player.Click("OK");
             friend_writes(bob);
             player.Click(FindChatPanel(CHAT_PRIVATE, bob)->Frame->DragBar->CloseGadget);
         },
         "duel"},
        {"a friend's window is clicked beside a stored message, after a line in a duel",
         [&] {
             friend_writes(ann);
             StoredMessageOpens(5);
             player.Click(TheDuel().ChatBox().InputLine);
             writes("One moment\n");
             clicks_beside_box(FindChatPanel(CHAT_PRIVATE, ann)->ChatText);
         },
         "friend 711"},
        {"a list of names comes after an answer by key",
         [&] {
             duel->Send(PlainState(20, Asking(PromptOkay)));
             writes("One moment\n");
             player.PressKey(0x3C); // F2
             list_of_names_comes();
         },
         "nobody"},
        {"a friend's window is closed beside a list of names",
         [&] {
             duel->Send(PlainState());
             writes("Hey\n");
             player.Click(TheDuel().ZoneWindows().InPlayAreas()[0]);
             list_of_names_comes();
             friend_writes(ann);
             player.Click(FindChatPanel(CHAT_PRIVATE, ann)->Frame->DragBar->CloseGadget);
         },
         "nobody"},
        {"a list of names comes behind the lobby",
         [&] {
             player.OpenTab(MainWindow->Room);
             player.PressKey(0x3F); // F5: the duel's tab waits
             list_of_names_comes();
         },
         "hall"},
        {"a trade is accepted beside a stored message, after a line to a friend",
         [&] {
             friend_writes(ann);
             StoredMessageOpens(5);
             player.Click(FindChatPanel(CHAT_PRIVATE, ann)->InputLine);
             writes("One moment\n");
             Mara.Send(Packet(PacketTradeRequest).At(60).U32(Session.MyUserID));
             player.Click("Yes");
         },
         "trade"},
    };
    for (int number = 0; const auto& [name, happens, reader] : cases) {
        BeginAnew();
        happens();
        const std::string line = "line " + std::to_string(++number);
        player.Type(line + "\n");
        EXPECT_EQ(ReaderOf(line), reader) << name;
    }
    EXPECT_EQ(Got(player, PacketPromptAnswer).back().front(), uint32_t(PromptCreatureType));
}

TEST_F(TypingTest, EachListOfNamesGetsTheKeyboard)
{
    TestDuel duel(player);
    player.Type("One moment\n");
    duel.Send(PlainState(20, Asking(PromptOkay)));
    player.PressKey(0x3C); // F2
    const size_t before = Got(player, PacketPromptAnswer).size();
    for (size_t number = 1; number < 4; ++number) {
        duel.Send(PlainState(20, Asking(PromptCreatureType)));
        player.Type("gob\n");
        EXPECT_EQ(Got(player, PacketPromptAnswer).size(), before + number);
    }
    EXPECT_EQ(player.ServerGot(PacketChat).size(), 1u);
}

TEST_F(TypingTest, AListOfNamesKeepsTheKeyboardWhileAWindowIsMoved)
{
    TestDuel duel(player);
    player.Type("One moment\n");
    duel.Send(PlainState(20, Asking(PromptOkay)));
    player.PressKey(0x3C); // F2
    duel.Send(PlainState(20, Asking(PromptCreatureType)));
    Mara.Send(CreateGamePacket(Challenge(), {}));
    player.Drag("Challenge Window", Spot::OnScreen(700, 60));
    player.Type("gob\n");
    EXPECT_EQ(ReaderOf("gob"), "nobody");
    EXPECT_EQ(Got(player, PacketPromptAnswer).back().front(), uint32_t(PromptCreatureType));
}

TEST_F(TypingTest, AltTakesNothingFromALineBesideAListOfNames)
{
    TestDuel duel(player);
    player.Type("half ");
    duel.Send(PlainState(20, Asking(PromptCreatureType)));
    player.PressKey(0x38, platform::AltHeld);
    player.Type("gob\n");
    EXPECT_EQ(TheDuel().ChatBox().InputLine->Text(), "");
    EXPECT_THAT(Got(player, PacketPromptAnswer), IsEmpty());
}

TEST_F(TypingTest, EnterIsNotRepeatedBesideABox)
{
    Session.LogOut();
    player.Settle();
    player.TryToSignIn("tester", "wrong");
    const size_t tries = player.ServerGot(PacketLogIn).size();
    player.Type("\n\n");
    EXPECT_EQ(player.ServerGot(PacketLogIn).size(), tries);
    EXPECT_EQ(player.Boxes().size(), 1u);
}

// The client is still connecting while he goes on.
TEST_F(TypingTest, AHalfWrittenLineGoesAlongIntoTheGame)
{
    constexpr uint16_t port = 9900;
    player.ServerSends(TestTable().Status());
    player.Type("Good ");
    player.ServerSends(practice::HandoffPacket(
        {.Address = address,
         .Port = port,
         .GameID = TestTable().ID,
         .Seats = {{{Session.MyUserID, "tester"}, {torvald, "Torvald"}}},
         .NSeats = 2}));
    player.Type("luck\n"); // waits for the game's chat, too
    RealTCPConnection game_server;
    game_server.Listen(port, address);
    player.Until([] { return !PlayWindows.empty(); });
    player.Type("!");
    EXPECT_EQ(TheDuel().ChatBox().InputLine->Text(), "Good luck!");

    game_server.Accept(); // and its line goes at once
    player.Until([] { return PlayWindows.empty(); });
    player.Type("!\n");
    player.Until([] { return !PlayWindows.empty(); });
    player.Type("!");
    EXPECT_EQ(TheDuel().ChatBox().InputLine->Text(), "Good luck!!!");
    EXPECT_EQ(RoomChat(player).InputLine->Text(), "");
}

TEST_F(TypingTest, ATabThatOpensByItselfWaitsForAPauseOrAnAnswer)
{
    const auto wait = [&] { player.Wait(std::chrono::seconds(3)); };
    player.Type("we s");
    OpenDraft();
    player.Wait(std::chrono::seconds(2));
    player.Type("ell");
    player.Wait(std::chrono::seconds(2));
    EXPECT_TRUE(TheDraft().IsHidden());
    wait();
    EXPECT_FALSE(TheDraft().IsHidden());

    player.OpenTab(MainWindow->Room);
    wait();
    EXPECT_TRUE(TheDraft().IsHidden()) << "he has chosen the lobby";

    StoredMessageOpens(5);
    ActivateWindowAndOrBeep(&TheDraft(), "");
    wait();
    EXPECT_TRUE(TheDraft().IsHidden());
    player.Click("Ignore");
    EXPECT_FALSE(TheDraft().IsHidden());
}

TEST_F(TypingTest, ATabThatWaitsMayBeShownAlready)
{
    OpenDraft();
    WriteInPrivate(maribel, "Maribel", "Psst");
    player.Type("Hi\n");
    StoredMessageOpens(5);
    ActivateWindowAndOrBeep(MainWindow->Room, "");
    EXPECT_TRUE(MainWindow->Room->IsHidden());
    Destroy(&TheDraft());
    player.Click("Ignore");
    player.Type("Bye\n");
    EXPECT_THAT(Written(CHAT_PRIVATE), ElementsAre("Hi", "Bye"));
}

TEST_F(TypingTest, WhatOpensByItselfGetsNothingOfALine)
{
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"a stored message",
         [&] { player.ServerSends(Packet(PacketStoredMessage).U32(5).Text("Al: @WHello")); }},
        {"a trade request",
         [&] { Mara.Send(Packet(PacketTradeRequest).At(60).U32(Session.MyUserID)); }},
        {"a challenge", [&] { Mara.Send(CreateGamePacket(Challenge(), {})); }},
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
    player.Type("Ru");
    player.Click("Kick User Window");
    player.Type("de");
    EXPECT_EQ(player.Near<GUIStringGadget>("Reason for kicking Stan")->Text(), "Rude");
    EXPECT_EQ(chat->InputLine->Text(), "half a li");
    player.Click(player.WithHelp("Cancel"));

    player.Click(Spot("The Hall").In(MainWindow->Room->Display));
    player.ServerSends(TestTable().Status());
    player.Type("Hello\n");
    EXPECT_THAT(Written(CHAT_GAME_TABLE), ElementsAre("Hello"));
    EXPECT_THAT(Written(CHAT_ROOM), IsEmpty());
}

TEST_F(TypingTest, ADoubleClickInAMenuReachesNothingBelow)
{
    const GUIUnFramedChatBox* const chat =
        OpenOffice({{"Ann", 20}, {"Bea", 21}, {"Cid", 22}, {"Dan", 23}});
    GUIFramedChatBox* const window = chat->Frame;

    // Beside it, here on the title bar, the first click closes it and the second is one.
    player.RightClick(Spot("Ann").In(chat->UserList));
    player.DoubleClick(Spot::OnScreen(window->AbsoluteX() + 50, window->AbsoluteY() + 5));
    EXPECT_TRUE(window->IsMinimized());
    window->UnMinimize();

    player.RightClick(Spot("Ann").In(chat->UserList));
    player.DoubleClick(Spot("Add to my buddies").In(player.The<GUIMenuObject>()));
    for (uint32_t id = 20; id < 24; ++id)
        EXPECT_FALSE(FindChatPanel(CHAT_PRIVATE, id));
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
