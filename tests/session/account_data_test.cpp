#include "net/packet_types.h"
#include "session/my_profile.h"
#include "session/passwords.h"
#include "session/user_files.h"

#include <gtest/gtest.h>

namespace {

TEST(Passwords, TheFirstBrokenRuleIsNamed)
{
    const struct {
        const char *Password, *Confirmation, *Start;
    } cases[] = {
        {"abc", "abd", "New password and"},
        {"Abcde", "Abcde", "Passwords must be at least"},
        {"#~ab", "#~ab", "Passwords must be at least"},
        {"abcdef", "abcdef", "Password must contain"},
        {"ABCDEF", "ABCDEF", "Password must contain"},
        {"#~Abcd", "#~Abcd", "Passwords must not begin"},
        {"abcdeF", "abcdeF", ""},
        {"abc ef", "abc ef", ""},
        {"123456", "123456", ""},
        {"abcde\xE9", "abcde\xE9", ""},
        {"ab@@cd", "ab@@cd", ""},
        {"a#~bcd", "a#~bcd", ""},
    };
    for (const auto& [password, confirmation, start] : cases) {
        const std::string_view fault = ValidateNewPassword(password, confirmation);
        EXPECT_TRUE(*start ? fault.starts_with(start) : fault.empty()) << password << ": " << fault;
    }
}

TEST(Passwords, ThePacketHasTheNewDigestFirst)
{
    ByteWriter expected = Packet(PacketChangePassword);
    expected.Text("900150983cd24fb0d6963f7d28e17f72").Text("d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(ChangePasswordPacket("", "abc").Written(), expected.U16(0).Written());
}

TEST(MyProfile, OfTwoAtSignsOneIsLeft)
{
    for (const auto& [text, single] :
         {std::pair("a@b", "a@b"), {"a@@b", "a@b"}, {"@@@", "@@"}, {"@@@@", "@@"}, {"", ""}})
        EXPECT_EQ(RemoveRedundantAtSigns(text), single);
}

TEST(MyProfile, TheLongestTextsGoBackAsTheyCame)
{
    const std::string name = "@R" + std::string(27, 'n'), comment(127, 'c');
    const std::string address = "@@" + std::string(124, 'a') + "@";
    ByteWriter received;
    received.Text(name, 30).Text(address, 128).Text(comment, 128).Text(std::string(32, '7'), 33);
    PersonalStats profile;
    profile.Update(ByteReader(received.U32(0x21).Written()));

    ByteWriter texts = Packet(PacketSetProfile);
    texts.Text(name).Text(address).Text(comment).Text(std::string(29, '7')).U32(0xFFFFFFFF);
    EXPECT_EQ(profile.TextsPacket().Written(), texts.Written());
    EXPECT_EQ(
        profile.PrivacyPacket().Written(), Packet(PacketSetProfile).At(328).U32(0x21).Written());
}

TEST(MyProfile, NoOneWinsOverBuddies)
{
    EXPECT_EQ(AudienceOf(0x2D, LastLogInPrivacy), Audience::NoOne);
    EXPECT_EQ(AudienceOf(0x21, LastLogInPrivacy), Audience::Buddies);
    EXPECT_EQ(AudienceOf(0x21, RealNamePrivacy), Audience::NoOne);
    EXPECT_EQ(AudienceOf(0x2D, EmailPrivacy), Audience::AllPlayers);
}

TEST(UserFiles, ANameStaysInItsFolderAndOffTheClientsFiles)
{
    const std::pair<std::string, std::string> names[] = {
        {"Ann Lee", "Ann Lee"}, {"../cards", ".._cards"}, {"c:\\x\n\x01", "c__x__"},
        {"CaRds", "_CaRds"},    {"phys", "_phys"},        {"language", "_language"},
        {"cards2", "cards2"},   {"J\xF6rg", "J\xF6rg"},
    };
    for (const auto& [name, file_name] : names)
        EXPECT_EQ(FileNameOfUser(name), file_name);
}

} // namespace
