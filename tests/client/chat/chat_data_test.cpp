#include "client/chat/buddies.h"
#include "client/chat/chat_panel.h"
#include "client/chat/embedded_commands.h"
#include "client/chat/player_profile.h"
#include "client/chat/user_lists.h"
#include "client/chat/user_menus.h"
#include "client/chat/user_texts.h"
#include "hex.h"
#include "platform/os_clock.h"
#include "session/game_types.h"
#include "session/login_session.h"
#include "session/server_clock.h"

#include <gtest/gtest.h>

#include <ctime>

namespace {

constexpr int64_t hour = 3600, day = 24 * hour;
constexpr int64_t may_15 = 1'715'731'200; // the start of a Wednesday in 2024

struct ChatDataTest : testing::Test {
    ChatDataTest()
    {
        setenv("TZ", "UTC", 1);
        tzset();
        platform::StopClocks();
        platform::SetWallTime(may_15 + 10 * hour);
    }
    ~ChatDataTest() override
    {
        TimeZoneDiff = 0;
        platform::FollowSystemClocks();
    }
};

Bytes Payload(const std::string& hex)
{
    return FromHex(std::string(24, '0') + hex);
}

TEST_F(ChatDataTest, TimesAreToldByThePlayersClock)
{
    const struct {
        int64_t Now, Time; // from May 15 on
        int Zone;
        const char *Short, *Long;
    } cases[] = {
        {10 * hour, 0, 0, "at 12:00am", "Wednesday, May 15 12:00am"},
        {10 * hour, 12 * hour, 0, "at 12:00pm", "Wednesday, May 15 12:00pm"},
        {10 * hour, day + 7 * 60, 0, "tomorrow at 12:07am", "Thursday, May 16 12:07am"},
        {16 * day, 17 * day + 13 * hour, 0, "at 1:00pm", "Saturday, June 1 1:00pm"},
        {10 * hour, 32 * day, 0, "at 12:00am", "Sunday, June 16 12:00am"},
        {10 * hour, 366 * day, 0, "at 12:00am", "Friday, May 16 2025 12:00am"},
        {10 * hour, day + hour, 2, "at 11:00pm", "Wednesday, May 15 11:00pm"},
        {10 * hour, 23 * hour, -2, "tomorrow at 1:00am", "Thursday, May 16 1:00am"},
    };
    for (const auto& [now, time, zone, short_text, long_text] : cases) {
        platform::SetWallTime(may_15 + now);
        TimeZoneDiff = zone;
        EXPECT_EQ(MakeTimeString(may_15 + time), short_text);
        EXPECT_EQ(MakeTimeDateString(may_15 + time), long_text);
    }
}

TEST_F(ChatDataTest, CommandsBecomeWords)
{
    PlayFormats = {{"Three in a ring", 3}};
    const struct {
        const char *Text, *Expanded;
        std::map<int, uint32_t> Values;
    } cases[] = {
        {"@R@(p125) left", "@R2:05 left"},
        {"@(f3)", "Three in a ring"},
        {"a@(x1)b@()c", "abc"},
        {"@@(p5)@", "@@(p5)@"},
        {"open @(p5", "open "},
        {"@(t0)", "at 12:00am"},
        {"a&@(t1715778000)&&@(T1715731260)",
         "a&at 1:00pm&&Wednesday, May 15 12:01am",
         {{1, 1715778000}, {3, 1715731260}}},
    };
    for (const auto& [text, expanded, values] : cases) {
        EXPECT_EQ(ParseEmbeddedStringCommands(text).Text, expanded);
        EXPECT_EQ(ParseEmbeddedStringCommands(text).Values, values) << text;
    }
    EXPECT_EQ(ParseEmbeddedStringCommands("ab@(f3)c", 6).Text, "abThr");
}

TEST_F(ChatDataTest, OnlyMarksAtTheEndLeaveAName)
{
    EXPECT_EQ(KillEndSymbols("Ann{z}{s}"), "Ann");
    EXPECT_EQ(KillEndSymbols("Ann{z}{l}{s}"), "Ann{z}{l}");
    EXPECT_EQ(KillEndSymbols("Ann{"), "Ann{");
}

TEST_F(ChatDataTest, AUserListEndsWithItsLastWholeEntry)
{
    const Bytes record = FromHex("0200"
                                 "416c0001000080120380"
                                 "426f0002000000080000"
                                 "4f776c7300");
    const UserListRecord list = ReadUserList(record);
    ASSERT_EQ(list.Users.size(), 2u);
    const UserListEntry& first = list.Users[0];
    EXPECT_EQ(
        std::tie(first.Name, first.ID, first.Flags, first.Privilege),
        std::tuple("Al", 0x80000001, 0x12, 0x8003));
    EXPECT_EQ(list.ClanName, "Owls");
    for (size_t size = 0; size < 22; ++size) {
        const UserListRecord cut = ReadUserList(ByteView(record).first(size));
        EXPECT_EQ(cut.Users.size(), size < 12 ? 0u : 1u) << size;
        EXPECT_EQ(cut.ClanName, "");
    }
}

TEST_F(ChatDataTest, BuddiesAreReadAndPutIntoWords)
{
    // The second name has no end, and a third buddy is cut off.
    const std::vector<Buddy> buddies = ReadBuddies(Payload("03"
                                                           "01000080100000000341260040060700"
                                                           "0380"
                                                           "020000000000000002426fdc0500000000"
                                                           "030000000000000002426fdc05000000"));
    ASSERT_EQ(buddies.size(), 2u);
    EXPECT_EQ(buddies[0].ID, 0x80000001);
    const std::string time = "Thu Jan  1 00:00:16 1970";
    const std::pair<Buddy, std::string> cases[] = {
        {buddies[0], "@RA\x1F{l}{j}&@K1600&@KLogged in since " + time + "; trading; drafting."},
        {buddies[1], "@ABo&@A1500&@ANot logged in."},
        {{1, 16, "Cy"}, "@ACy&@A0&@ANot logged in.  Last login time: " + time + "."},
        {{1, 0, "Di", 7, 1}, "@KDi&@K7&@KLogged in.."},
        {{1, 0, "Ed", 7, 56}, "@yEd&@K7&@KLogged in.; playing sealed-deck; playing constructed."},
    };
    for (const auto& [buddy, row] : cases)
        EXPECT_EQ(BuddyRow(buddy), row);
}

TEST_F(ChatDataTest, AProfileIsReadWholeOrNotAtAll)
{
    std::string long_name = "20";
    for (int i = 0; i < 32; ++i)
        long_name += "61";
    const Bytes packet = Payload(
        long_name + "0152014501430001000200030004000500000006000080"
                    "01");
    const std::optional<PlayerProfile> read = ReadProfile(packet);
    ASSERT_TRUE(read);
    EXPECT_EQ(
        std::tie(read->Name, read->RealName, read->EMail, read->Comment, read->Clan),
        std::tuple(std::string(29, 'a'), "R", "E", "C", ""));
    EXPECT_EQ(
        std::tie(read->Constructed, read->Limited, read->Composite, read->Avatar, read->LogInTime),
        std::tuple(1, 2, 3, 4, 5u));
    EXPECT_EQ(read->UserID, 0x80000006);
    EXPECT_TRUE(read->IsLoggedIn);
    for (size_t size = 0; size < packet.size(); ++size)
        EXPECT_FALSE(ReadProfile(ByteView(packet).first(size))) << size;
}

TEST_F(ChatDataTest, AMailGoesToOneAddressOnly)
{
    EXPECT_EQ(MailLink("a.b-c_d+e@x9.org"), "mailto:a.b-c_d+e@x9.org");
    EXPECT_EQ(MailLink("a@b,c?attach=/\xE9 %"), "mailto:a@b%2Cc%3Fattach%3D%2F%E9%20%25");
}

// What each kind of user is offered stands in user_menu_test.cpp. These are the exceptions.
TEST_F(ChatDataTest, SomePlacesAndPeopleOfferLess)
{
    const UserStanding usual, barred = {.AccountFlags = AccountMayNotTrade};
    const uint32_t in_room = ChatUserMenu(usual, CHAT_ROOM, 0, 0), for_buddy = BuddyMenu(usual, 1);
    const std::pair<uint32_t, uint32_t> missing[] = {
        {in_room ^ ChatUserMenu(usual, CHAT_PRIVATE, 0, 0), OfferPrivateChat},
        {in_room ^ ChatUserMenu(usual, CHAT_DRAFT, 0, 0), OfferPrivateChat},
        {in_room ^ ChatUserMenu(usual, CHAT_TRADE, 0, 0), OfferTrade},
        {in_room ^ ChatUserMenu(usual, CHAT_ROOM, 0, 0x2000), OfferTrade},
        {in_room ^ ChatUserMenu(barred, CHAT_ROOM, 0, 0), OfferTrade},
        {for_buddy ^ BuddyMenu(barred, 1), OfferTrade},
        {for_buddy ^ BuddyMenu(usual, BuddyIsDrafting), OfferChallenge},
        {for_buddy ^ BuddyMenu(usual, BuddyIsTrading), 0},
    };
    for (size_t i = 0; i < std::size(missing); ++i)
        EXPECT_EQ(missing[i].first, missing[i].second) << i;
}

} // namespace
