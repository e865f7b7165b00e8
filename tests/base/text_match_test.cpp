#include "base/text_match.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

namespace {

TEST(TextMatchTest, Patterns)
{
    const struct {
        const char* pattern;
        bool expected;
    } cases[] = {
        {"", true},
        {"beta & alp", true},
        {"beta & gamma", false},
        {"gamma|beta", true},
        {"beta | gamma", true},
        {"gamma | delta", false},
        {"~gamma", true},
        {"~beta", false},
        {"Beta", false},
        {" beta ", true},
        {"  beta", true},
        {"beta  ", false},
        // "~" holds for all up to the next "&".
        {"~gamma|beta", false},
        {"~gamma|delta", true},
        {"gamma|~delta", true},
        {"gamma|~beta", false},
        {"gamma|beta&alpha", true},
        {"alpha|beta&gamma", false},
    };
    for (const auto& [pattern, expected] : cases)
        EXPECT_EQ(PatternMatchString("alpha beta", pattern), expected) << pattern;
}

TEST(TextMatchTest, NumbersSortByValue)
{
    // Each text comes before all that follow it; those in one row are equal.
    const std::vector<std::vector<std::string>> rows = {
        {""},
        {" 1"},
        {"0"},
        {"00"},
        {"1"},
        {"1a", "1A"},
        {"01"},
        {"2"},
        {"10"},
        {"ABC", "abc", "aBc"},
        {"abc_"},
        {"abcd"},
        {"card"},
        {"card 10"},
        {"card9"},
        {"Card9b"},
        {"card09"},
        {"card10"},
        {"card" + std::string(300, '1')},
        {"card" + std::string(299, '1') + "2"},
        {"card" + std::string(301, '1')},
        {"cardx"},
        {"Pile 2"},
        {"pile 10"},
        {"x1a"},
        {"x10"},
        {"\xe9"},
    };
    for (size_t i = 0; i < rows.size(); ++i)
        for (size_t j = 0; j < rows.size(); ++j)
            for (const std::string& a : rows[i])
                for (const std::string& b : rows[j])
                    EXPECT_EQ(stricmp_numerically(a, b), i < j ? -1 : i > j) << a << " and " << b;
}

} // namespace
