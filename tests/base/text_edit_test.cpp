#include "base/text_edit.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

TEST(TextEditTest, Tokens)
{
    const std::pair<std::string, std::vector<std::string>> cases[] = {
        {"  one, two", {"one", "two"}},
        {"one,,two, ", {"one", "two"}},
        {" , ", {}},
        {"", {}},
    };
    for (const auto& [text, expected] : cases) {
        std::vector<std::string> tokens;
        std::string_view rest = text;
        for (std::string token; StrTok(rest, " ,", token);)
            tokens.push_back(token);
        EXPECT_EQ(tokens, expected) << text;
    }
}

TEST(TextEditTest, WhichWord)
{
    const std::pair<const char*, int> cases[] = {
        {"  SCROLL;x", 2}, {"TEXTURE 5", 1}, {"TEX", 0}, {"SCROLLS", -1}, {"SCR", -1}, {"", -1},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(WhichWord("TEX/TEXTURE/SCROLL/", text), expected) << text;
}

TEST(TextEditTest, TrimString)
{
    const std::pair<std::string, std::string> cases[] = {
        {"\t\ta   b ; a comment", "a b"},
        {"a \t\n b\n", "a b"},
        {R"(name = "two  words; \"  " ; end)", R"(name = "two  words; \"  ")"},
        {R"("a"  ";"  b)", R"("a" ";" b)"},
        {" \t ", ""},
        {"; all", ""},
    };
    for (auto [text, expected] : cases) {
        TrimString(text, ';');
        EXPECT_EQ(text, expected);
    }
}

TEST(TextEditTest, BackSlashSequences)
{
    std::string text = R"(a\nb\tc\r\\n\"\x\)";
    ApplyBackSlashSequences(text);
    EXPECT_EQ(text, "a\nb\tc\r\\n\"x");
}

TEST(TextEditTest, InsertAndReplace)
{
    std::string text = "NAME=3";
    EXPECT_EQ(StrRep(text, "WIDTH"), "WIDTH=3");
    EXPECT_EQ(StrIns(text, "MY "), "MY WIDTH=3");
    EXPECT_EQ(StrReplC(text, 'M', 'B'), "BY WIDTH=3");
    text = "alone";
    EXPECT_EQ(StrRep(text, "b"), "b");
}

} // namespace
