#include "base/diff_script.h"
#include "damaged.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

namespace {

std::string Apply(const std::string& old, const Bytes& script, size_t most = 1000)
{
    const auto result = ApplyDiffs2(Bytes(old.begin(), old.end()), script, most);
    return result ? std::string(result->begin(), result->end()) : "damaged";
}

TEST(DiffScriptTest, Operations)
{
    const struct {
        const char* name;
        Bytes script;
        std::string result;
    } cases[] = {
        {"empty", {}, ""},
        {"copy, literal, copy back", {0x83, 2, 2, 'X', 'Y', 0x82, 0xFD}, "cdeXYcd"},
        {"long copy", {0, 8, 0, 0, 0}, "abcdefgh"},
        {"copies follow each other", {0x82, 0, 0x82, 0}, "abcd"},
        {"long copy of nothing moves", {0, 0, 0, 5, 0, 0x81, 0}, "f"},
        {"also to outside", {0, 0, 0, 0x14, 0, 0x81, 0xF1}, "f"},
        {"wide offset", {0x80, 2, 6, 0, 0x80, 3, 0xF8, 0xFF}, "ghabc"},
        {"long literal", {0x80, 0, 2, 0, 0, 'X', 'Y'}, "XY"},
        {"copy before the start", {0x81, 0xFF}, "damaged"},
        {"copy past the end", {0x82, 7}, "damaged"},
        {"literal past the end", {3, 'X', 'Y'}, "damaged"},
        {"operands missing", {0, 1}, "damaged"},
    };
    for (const auto& [name, script, result] : cases)
        EXPECT_EQ(Apply("abcdefgh", script), result) << name;
    EXPECT_EQ(Apply("abcdefgh", {0, 8, 0, 0, 0}, 7), "damaged");
}

TEST(DiffScriptTest, DamagedScriptsStayWithinTheirBounds)
{
    const Bytes script = {0x83, 2, 2, 'X', 'Y',  0x82, 0xFD, 0, 4, 0,   0xFE, 0xFF,
                          0x80, 2, 0, 0,   0x80, 0,    2,    0, 0, 'a', 'b'};
    ForEachDamaged(script, 5000, [](const Bytes& damaged) { Apply("abcdefgh", damaged, 50); });
}

} // namespace
