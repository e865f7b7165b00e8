// What the practice server keeps from one run to the next, as ./play lets it.
#include "build_folders.h"
#include "client/chat/buddy_list.h"
#include "client/duel/test_duel.h"
#include "client/games/table_seats.h"
#include "client/guest.h"
#include "client/test_server.h"
#include "client/tournaments/games_page.h"
#include "client/tournaments/my_games.h"
#include "client/tournaments/tournament_steps.h"
#include "full_disk.h"
#include "practice/server/serve_clans.h"
#include "practice/server/serve_collections.h"
#include "practice/server/serve_duels.h"
#include "practice/server/serve_records.h"
#include "preferences/preferences.h"
#include "session/login_session.h"
#include "temp_folder.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

using namespace testing;

namespace {

const std::vector<std::string> keeping = {"--memory", "server.memory"};

void LogOut(Player& player)
{
    Session.LogOut();
    player.Settle();
}

// His only game.
void OpenReplay(Player& player)
{
    OpenMyGames(player);
    ASSERT_THAT(MyGames(), SizeIs(1));
    player.Click(Spot(std::to_string(MyGames()[0].ID)).In(player.The<GameDisplayWindow>()));
    player.Click("Replay");
}

void ReplayToItsEnd(Player& player)
{
    OpenReplay(player);
    for (int turns = 0; turns < 50 && player.Boxes().empty(); ++turns) {
        player.WaitUntilNothingMoves();
        player.Click(player.WithHelp("Next Turn"));
    }
}

TEST(ServerMemoryTest, TheNextEveningGoesOnWhereThisOneEnded)
{
    Player player({.Server = {"--memory", "server.memory", "--life", "6"}});
    const auto cards = [&] {
        return player.TheServer().Get<practice::Collections>().Of(Session.MyUserID).Digest();
    };

    player.SignIn("another");
    LogOut(player);
    player.SignIn();
    const uint32_t id = Session.MyUserID;
    const std::vector<int> deck(40, practice::GoatOfCivicPride);
    player.TheServer().Get<practice::Collections>().Take(
        id, std::vector{MyCollection.Copies()[0].Serial});
    Session.HandleDatagramToLoginServer(
        Packet(PacketSetAvatar).U32(uint32_t(AvatarFrameNumber(5, 0, 0))));
    Session.HandleDatagramToLoginServer(Packet(PacketRemoveBuddy).U32(902));
    Session.HandleDatagramToLoginServer(Packet(PacketClanApprove).U32(id).Text("Owls"));
    player.Settle();
    player.TheServer().Get<practice::Duels>().Start(
        *player.TheServer().FindUser(id), practice::ToyGame::Player::Plays, 0, {.Deck = deck});
    player.UntilShown("mulligan");
    player.Click("No");
    PlayUntil(player, [&] { return !player.Boxes().empty(); });
    const std::string result = player.Boxes().at(0);
    player.Click("OK");
    const MD5Digest owned = cards();
    LogOut(player);

    player.StopServer();
    player.StartServer(keeping);
    player.SignIn("Tester"); // it was "tester"
    EXPECT_EQ(Session.MyUserID, id);
    EXPECT_EQ(cards(), owned);
    EXPECT_EQ(player.TheServer().FindUser(id)->Account.Avatar, 5);
    EXPECT_EQ(player.TheServer().Get<practice::Clans>().ClanOf(id), "Owls");
    EXPECT_TRUE(IsABuddy(901));
    EXPECT_FALSE(IsABuddy(902));

    // The same game, with what the player did in it.
    ReplayToItsEnd(player);
    EXPECT_THAT(player.Boxes(), ElementsAre(result));
}

// There a player took a mulligan, and clicked his attacker and his blocker twice.
TEST(ServerMemoryTest, AnOlderServersMemoryIsStillRead)
{
    Player player;
    std::filesystem::copy(TestsFolder + "/client/older_server.memory", "server.memory");
    player.StartServer(keeping);
    player.SignIn("old");
    EXPECT_EQ(
        player.TheServer().FindUser("old")->Account.PrivacyBits, practice::Account().PrivacyBits);
    ReplayToItsEnd(player);
    EXPECT_THAT(
        player.Boxes(), ElementsAre(HasSubstr("Torvald is the winner! The game ended on turn 6.")));
    EXPECT_THAT(CardsIn(ZoneKind::Hand), SizeIs(4));
    EXPECT_THAT(CardsIn(ZoneKind::InPlay), SizeIs(6)) << "his goat fell as an attacker";
}

TEST(ServerMemoryTest, WhoLeavesADuelHasConcededItAndCanReplayIt)
{
    Player player({.Server = keeping});
    player.SignIn();
    GlobalPrefs.BackgroundName = "felt01.png";
    player.TheServer().Get<practice::Duels>().Start(
        *player.TheServer().FindUser(Session.MyUserID), practice::ToyGame::Player::Plays);
    player.UntilShown("mulligan");
    player.Click("No");
    LetCardsLand(player);
    player.Click(CardToClick(practice::Mountain, ZoneKind::Hand));
    LogOut(player);

    player.SignIn();
    OpenReplay(player);
    EXPECT_EQ(TheDuel().Handoff.Seats[0].Background, "felt01.png");
    for (int turn = 0; turn < 2; ++turn) {
        player.WaitUntilNothingMoves();
        player.Click(player.WithHelp("Next Turn"));
    }
    player.UntilShown("Torvald is the winner!");
    EXPECT_THAT(CardsIn(ZoneKind::InPlay), SizeIs(3 + 1)) << "his Mountain is missing";
}

TEST(ServerMemoryTest, TheServersEndConcedesTheDuelsOfAll)
{
    Player player({.Server = keeping});
    {
        const Guest mara(player, "Mara");
        player.TheServer().Get<practice::Duels>().Start(
            *player.TheServer().FindUser(mara.ID), practice::ToyGame::Player::Plays);
        player.TheServer().SignAllOut();
    }
    player.StartServer(keeping);
    const auto duel =
        player.TheServer().Get<practice::Records>().FindLast(*player.TheServer().KnownUser("Mara"));
    ASSERT_TRUE(duel);
    EXPECT_EQ(duel->End.Winner, 1);
}

TEST(ServerMemoryTest, AMessageComesAgainUntilItIsDeleted)
{
    Player player({.Server = keeping});
    player.SignIn("ann");
    LogOut(player);
    player.SignIn("bo");
    player.Click("My buddies");
    for (const char* text : {"Are you there?\n", "Call me!\n"}) {
        player.DoubleClick(Spot("ann").In(player.The<BuddyListWindow>()));
        player.Type(text);
    }
    LogOut(player);

    player.StopServer();
    player.StartServer(keeping);
    for (const char* button : {"Ignore", "Delete"}) {
        player.SignIn("ann");
        EXPECT_THAT(player.Boxes(), ElementsAre("bo:"));
        EXPECT_TRUE(player.Shows("Are you there?"));
        EXPECT_TRUE(player.Shows("Call me!"));
        player.Click(button);
        LogOut(player);
    }
    player.SignIn("ann");
    EXPECT_THAT(player.Boxes(), IsEmpty());
}

TEST(ServerMemoryTest, WhatAFullDiskRefusesIsWrittenLater)
{
    const TempFolder folder;
    const std::string file = folder.Path("server.memory");
    practice::Memory memory(file);
    memory.Parts["cards"] = {1, 2, 3};
    {
        const FullDisk full;
        EXPECT_FALSE(memory.Save());
    }
    EXPECT_TRUE(memory.Save());
    EXPECT_EQ(practice::Memory(file).Parts, memory.Parts);
}

TEST(ServerMemoryTest, ADamagedFileIsSetAside)
{
    Player player({.Server = keeping});
    player.SignIn();
    LogOut(player);
    player.StopServer();
    std::string content = player.ReadFile("server.memory");
    content.at(content.size() / 2) ^= 1;
    std::ofstream("server.memory") << content;

    player.StartServer(keeping);
    EXPECT_THAT(player.TheServer().Log, Contains(HasSubstr("server.memory is damaged")));
    EXPECT_EQ(player.ReadFile("server.memory.damaged"), content);
    player.SignIn("another");
    EXPECT_EQ(Session.MyUserID, 1u);
}

TEST(ServerMemoryTest, AFileThatCannotBeReadIsSetAside)
{
    const TempFolder folder;
    const std::string file = folder.Path("server.memory");
    std::filesystem::create_symlink("on a disk that is missing", file); // keeps out root, too
    practice::Memory memory(file);
    EXPECT_THAT(memory.Problem(), HasSubstr("server.memory cannot be read"));
    memory.Parts["cards"] = {1, 2, 3};
    EXPECT_TRUE(memory.Save());
    EXPECT_TRUE(std::filesystem::is_symlink(file + ".damaged"));
}

} // namespace
