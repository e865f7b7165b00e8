#include "client/chat/ignore_list.h"
#include "client/lobby/room_window.h"
#include "client/settings/game_play_page.h"
#include "client/settings/password_window.h"
#include "client/settings/settings_player.h"
#include "gui/animation.h"
#include "gui/redraw.h"
#include "gui/string_gadget.h"
#include "gui/text_box.h"
#include "preferences/preferences.h"
#include "session/my_profile.h"

#include <gmock/gmock.h>

namespace {

using enum SettingsPage;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

TEST(AccountPage, ABadPasswordBringsTheEmptyWindowBack)
{
    SettingsPlayer player;
    player.SignIn();
    player.Open(Account);
    player.Click("Change Password");
    for (const auto& [typed, refusal] :
         {std::pair("Secret\nsecret\n", "New password and confirmation"),
          {"Short\tShort\n", "Passwords must be at least six"},
          {"simple\tsimple\n", "Password must contain"},
          {"#~Secret\t#~Secret\n", "Passwords must not begin with #~."}}) {
        player.Type("secret\n");
        player.Type(typed);
        EXPECT_THAT(player.Boxes(), ElementsAre(StartsWith(refusal)));
        EXPECT_THAT(player.All<ChangePasswordWindow>(), IsEmpty());
        player.Click("OK");
        for (const auto* field : player.All<GUIStringGadget>(player.The<ChangePasswordWindow>()))
            EXPECT_EQ(field->Text(), "");
    }
    player.Click(Spot("Cancel").In(player.The<ChangePasswordWindow>()));
    EXPECT_THAT(player.All<ChangePasswordWindow>(), IsEmpty());
    EXPECT_TRUE(player.Shows("Select Avatar"));
    EXPECT_THAT(player.ServerGot(PacketChangePassword), IsEmpty());
}

TEST(AccountPage, ClicksBesideAPasswordLeaveTheKeyboardThere)
{
    SettingsPlayer player;
    player.SignIn();
    player.Open(Account);
    player.Click("Change Password");
    player.Type("sec");
    player.Click(Spot("Change Password").Nth(1)); // the button, not the title
    player.Click("Select Avatar");
    player.Type("ret");
    EXPECT_TRUE(player.Shows("******"));
    player.TurnTo(Profile);
    player.TurnTo(Account);
    player.Type("s");
    EXPECT_TRUE(player.Shows("*******"));
}

TEST(AccountPage, OnlyTheNewPasswordSignsIn)
{
    SettingsPlayer player;
    player.SignIn();
    player.Open(Account);
    player.Click("Change Password");
    player.Type("guess\tOther1\tOther1\n");
    player.UntilShown("That is not your current password.");
    player.Click("OK");

    player.Click("Change Password");
    player.Type("secret\tn@wSecret\tn@wSecret");
    player.Click(Spot("OK").In(player.The<ChangePasswordWindow>()));
    player.Click("Cancel");
    player.LogOut();
    player.TryToSignIn();
    player.UntilShown("This is not your password.");
    player.Click("OK");
    player.SignIn("tester", "n@wSecret");
}

TEST(AccountPage, TheAvatarMovesOnlyWhileItIsShown)
{
    SettingsPlayer player;
    player.SignIn();
    MainWindow->Room->Disable(); // where people never keep still
    player.Open(Account);
    player.Wait(platform::milliseconds(400));
    EXPECT_TRUE(FindTexture("00001132.rle"));
    EXPECT_FALSE(FindTexture("00001133.rle"));
    EXPECT_FALSE(SomethingToRedraw());
    player.Wait(platform::seconds(4));
    EXPECT_TRUE(FindTexture("00001140.rle"));
    EXPECT_FALSE(FindTexture("00001141.rle"));
    EXPECT_FALSE(FindTexture("00101131.rle")); // an overlay

    player.TurnTo(Sound);
    EXPECT_FALSE(SomethingMoves());
    player.TurnTo(Account);
    EXPECT_TRUE(SomethingMoves());
    player.Click("OK");
    EXPECT_FALSE(SomethingMoves());
}

TEST(ProfilePage, AnAddressSurvivesManySessions)
{
    SettingsPlayer player;
    player.SignIn();
    player.Open(Profile);
    player.Fill("Robin Newcomer", std::string(40, 'n'));
    player.Type("\t");
    player.Fill("robin@valdrin.example", "me@home.example\n");
    EXPECT_TRUE(KeyOwner && KeyOwner->IsIn(MainWindow->Room)); // Enter closes the settings
    for (int round = 0; round < 3; ++round) {
        player.LogOut();
        EXPECT_EQ(MyProfile.Email, "");
        player.SignIn();
        player.Open(Profile);
        EXPECT_TRUE(player.Shows("me@home.example"));
        player.Click("OK");
    }
    const practice::Account& account = player.TheServer().FindUser("tester")->Account;
    EXPECT_EQ(account.EMail, "me@home.example");
    EXPECT_EQ(account.RealName, std::string(29, 'n'));
    EXPECT_EQ(account.Digits, practice::Account().Digits);
}

TEST(GamePlayPage, StopsYieldsAndDefaults)
{
    using Page = GamePlayPreferencesWindow;
    const auto bits = [] {
        return std::vector{
            GlobalPrefs.MyTurnStops, GlobalPrefs.OthersTurnStops, GlobalPrefs.AutoYields};
    };
    SettingsPlayer player;
    GlobalPrefs.MyTurnStops = 0xF64;
    GlobalPrefs.OthersTurnStops = 0x260;
    player.Open(GamePlay);
    player.Click(player.BoxOf("Hide actions that change nothing"));
    EXPECT_THAT(bits(), ElementsAre(0x764, 0x260, 0x2F));
    player.Click("Default");
    EXPECT_THAT(bits(), ElementsAre(0x124, 0x220, 0x1B));
    player.Click("OK");

    // The page has no copy that would undo what a duel changes.
    GlobalPrefs.MyTurnStops |= 1;
    for (const int message :
         {Page::MessageMyStop + 10, Page::MessageOthersStop, Page::MessageOthersStop + 11,
          Page::MessageYield + 6})
        Send(player.Window()->Page(GamePlay), {.Code = message});
    EXPECT_THAT(bits(), ElementsAre(0x525, 0x221, 0x1B));
}

TEST(BlockedUsersPage, UnblockingGoesOutAtOnce)
{
    SettingsPlayer player;
    player.SignIn();
    player.Open(BlockedUsers);
    EXPECT_FALSE(player.Shows("Unblock"));
    player.Click("Slowpoke");
    player.Click("SoreLoser", platform::ShiftHeld);
    player.Click("Unblock");
    EXPECT_EQ(
        player.LastSent(PacketIgnoreList),
        ByteWriter().U32(3).U32(955).U32(952).U32(951).At(306 - 12).Written());
    EXPECT_FALSE(player.Shows("Unblock"));
    player.Click(player.Window()->DragBar->CloseGadget);

    player.LogOut();
    EXPECT_THAT(IgnoreList, IsEmpty());
    player.SignIn();
    player.Open(BlockedUsers);
    EXPECT_THAT(
        player.LinesOf(player.The<GUITextBox>(player.Window())),
        ElementsAre("Gloater", "CheapGold4U", "Loudmouth"));
}

TEST(BlockedUsersPage, TheServerRefillsIt)
{
    SettingsPlayer player;
    player.SignIn();
    player.Open(BlockedUsers);
    player.Click("Slowpoke");
    ByteWriter list = Packet(PacketIgnoreList);
    list.U32(3).U32(5).U32(6).U32(7).At(216).Text("Five", 30).Text("Six", 30);
    player.ServerSends(list);
    EXPECT_THAT(
        player.LinesOf(player.The<GUITextBox>(player.Window())), ElementsAre("", "Six", "Five"));
    EXPECT_FALSE(player.Shows("Unblock"));
    player.Click("Six");
    player.Click("Unblock");
    EXPECT_EQ(
        player.LastSent(PacketIgnoreList),
        ByteWriter().U32(2).U32(7).U32(5).At(276 - 12).Written());
}

} // namespace
