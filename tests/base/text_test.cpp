#include "base/text.h"

#include <gtest/gtest.h>

#include <vector>

using namespace std::string_literals;

namespace {

// A wide section that stays open, and what closes it.
std::string Wide(std::string_view letters)
{
    std::string text = "\1\1";
    for (const char letter : letters)
        text += {letter, '\0'};
    return text;
}
const std::string Narrow = "\1\0"s;

// The text stands in memory of just its size, so that the sanitizer sees a read past its end.
std::u16string Characters(std::string_view text)
{
    const std::vector<char> bytes(text.begin(), text.end());
    std::string_view rest(bytes.data(), bytes.size());
    bool wide = false;
    std::u16string characters;
    while (const char16_t character = NextChar(rest, wide))
        characters += character;
    EXPECT_EQ(NextChar(rest, wide), 0);
    return characters;
}

TEST(TextTest, CharactersAndBytesOfAText)
{
    const struct {
        std::string text;
        std::u16string characters;
        size_t bytes;
    } cases[] = {
        {"", u"", 1},
        {"a\xe9", u"a\u00e9", 3},
        {"ab\0c"s, u"ab", 3},
        {"a\1b\1"s, u"a\1b\1", 5},
        {"\1\0b"s, u"\1", 2},
        {Wide("ab"), u"ab", 8},
        {Wide("") + "\x42\x30\1\1", u"\u3042\u0101", 8},
        {Wide("a\0b"s), u"a", 6},
        {Wide("a") + "b", u"a", 6},
        {"x" + Wide("a") + Narrow + "yz", u"xayz", 10},
        {Wide("a") + Narrow + Wide("b"), u"ab", 12},
        {"x\1\1", u"x", 5},
    };
    for (const auto& [text, characters, bytes] : cases) {
        SCOPED_TRACE(testing::PrintToString(text));
        EXPECT_EQ(Characters(text), characters);
        EXPECT_EQ(StrBytes(text), bytes);
    }
}

TEST(TextTest, FieldsHoldWholeCharactersAndTheRightEnd)
{
    const std::string text = "a" + Wide("BC") + Narrow + "d";
    // What fills fields of just these sizes; a field in between holds the shorter one.
    const std::string fillings[] = {"",         "\0"s, "a\0"s, "a\1\1B\0\0\0"s, "a\1\1B\0C\0\0\0"s,
                                    text + '\0'};
    for (size_t size = 0; size < 13; ++size) {
        std::string expected;
        for (const std::string& filling : fillings)
            if (filling.size() <= size)
                expected = filling;
        expected.resize(size, '#');
        std::vector<char> field(size, '#');
        StrNCpy(field.data(), text, size);
        EXPECT_EQ(std::string(field.begin(), field.end()), expected) << size;
    }
}

TEST(TextTest, AppendingToAFieldKeepsItsEnd)
{
    const struct {
        std::string field, more, expected;
    } cases[] = {
        {"ab\0###"s, "cdef", "abcde\0"s},
        {"ab\0###"s, Wide("c"), "ab\0###"s},
        {"\1\1a\0\0\0#####"s, "bc", "\1\1a\0\1\0bc\0##"s},
        {"\1\1a\0\0\0##"s, Wide("bc"), "\1\1a\0b\0\0\0"s},
        {"full", "x", "ful\0"s},
    };
    for (const auto& [before, more, expected] : cases) {
        std::vector<char> field(before.begin(), before.end());
        StrNAppend(field.data(), more, field.size());
        EXPECT_EQ(std::string(field.begin(), field.end()), expected);
    }
}

TEST(TextTest, JoinedTextsKeepTheirCharacters)
{
    const std::string texts[] = {
        "", "ab", "a\0b"s, Wide("ab"), Wide("a") + Narrow, "a" + Wide("b") + Narrow + "c", "d\1\1"};
    for (const std::string& first : texts)
        for (const std::string& second : texts) {
            std::string joined = first;
            StrAppend(joined, second);
            StrAppend(joined, "z");
            EXPECT_EQ(Characters(joined), Characters(first) + Characters(second) + u"z")
                << testing::PrintToString(first) << " and " << testing::PrintToString(second);
        }
    // Two bytes that are no mark must not become one.
    std::string joined = "a\1";
    StrAppend(joined, "\1bc");
    EXPECT_EQ(Characters(joined), u"a  bc");
}

TEST(TextTest, SearchSeesWholeCharactersAndGoesOnInTheModeReached)
{
    // The first wide character has the low byte of a "b".
    const std::string text = "a\1\1\x62\x30"s + "b\0"s + Narrow + "b";
    bool wide = false;
    const size_t first = StrChr(text, 'b', wide);
    EXPECT_EQ(first, 5u);
    EXPECT_TRUE(wide);
    EXPECT_EQ(StrChr(text.substr(first + 2), 'b', wide), 2u);
    EXPECT_FALSE(wide);
    EXPECT_EQ(StrChr(text, '\1', wide), std::string::npos);
}

TEST(TextTest, Comparison)
{
    const struct {
        std::string a, b;
        int expected;
    } cases[] = {
        {"abc", "abd", -1}, {"ab", "abc", -1},     {"abc", "abc", 0},
        {"z", "\xe9", -1},  {"ab", Wide("ab"), 0}, {"\xff", "\1\1\x01\x30", -1},
    };
    for (const auto& [a, b, expected] : cases) {
        EXPECT_EQ(StrCmp(a, b), expected) << a << " and " << b;
        EXPECT_EQ(StrCmp(b, a), -expected) << b << " and " << a;
    }
}

TEST(TextTest, KillNewLineEndsTheText)
{
    const std::pair<std::string, std::string> cases[] = {
        {"one\ntwo\n", "one"},
        {"one", "one"},
        {Wide("a\nb"), Wide("a")},
        {"\1\1\n\x30"s, "\1\1\n\x30"s},
    };
    for (auto [text, expected] : cases) {
        KillNewLine(text);
        EXPECT_EQ(text, expected);
    }
}

TEST(TextTest, SafeAToIAcceptsOnlyNumbers)
{
    EXPECT_EQ(SafeAToI("-42"), -42);
    EXPECT_EQ(SafeAToI("+7"), 7);
    EXPECT_EQ(SafeAToI(""), 0);
    EXPECT_EXIT(SafeAToI("4 2"), testing::ExitedWithCode(1), "bad integer 4 2");
}

} // namespace
