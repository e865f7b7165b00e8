#include "base/process.h"
#include "base/settings_file.h"
#include "damaged.h"
#include "practice/pack/packer.h"
#include "temp_folder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

using Records = std::vector<ConfigRecord>;

Records AllKinds()
{
    return {
        {.Keyword = "MIN_CARDS=", .DefaultValue = 7},
        {.Keyword = "Stereo=", .Type = ConfigRecord::Choice, .Choices = "on|off"},
        {.Keyword = "NAME=", .Type = ConfigRecord::ByteString},
        {.Keyword = "FAST", .Type = ConfigRecord::Flag},
        {.Keyword = "SCALE=", .Type = ConfigRecord::Float, .DefaultFloat = 1},
        {.Keyword = "SIZE=", .Type = ConfigRecord::Expression},
    };
}

std::string Show(const SExpr& expression)
{
    std::string text;
    switch (expression.Type) {
    case SExpr::Symbol:
        return expression.Text;
    case SExpr::String:
        return '"' + expression.Text + '"';
    case SExpr::Number:
        return testing::PrintToString(expression.Value);
    case SExpr::Vector:
        return testing::PrintToString(expression.Numbers);
    case SExpr::List:
        for (const SExpr& child : expression.Children)
            text += (text.empty() ? "" : " ") + Show(child);
        return "(" + text + ")";
    }
    return text;
}

std::string Show(const Records& records)
{
    return testing::PrintToString(std::tuple(
        records[0].Value, records[1].Value, records[2].Data, records[3].Value,
        records[4].FloatValue, Show(records[5].Tree)));
}

constexpr char settings[] = "; a comment\n"
                            "#INCLUDE more.cfg\n"
                            "#define W 40\n"
                            "Size=(W 2 ; half of it\n  (b \"c;)\"))\n"
                            "stereo=OFF\n"
                            "name=\"Al\\npha\"\n"
                            "Unknown=3\n"
                            "$TEST=C3\n"
                            "scale=2.5";
constexpr char included[] = "MIN_CARDS=$3C\nFAST\n";
constexpr char expected[] = "(60, 1, \"Al\\npha\", 1, 2.5, \"(40 2 (b \\\"c;)\\\"))\")";

// Each case is a process and a folder of its own, since archives are opened once.
TEST(SettingsFileTest, AFileReadsTheSameWhereverItStands)
{
    const Bytes main_file(settings, std::end(settings) - 1);
    const Bytes more(included, std::end(included) - 1);
    const auto Text = [](const Bytes& bytes) { return std::string(bytes.begin(), bytes.end()); };
    const std::vector<std::pair<std::string, Bytes>> cases[] = {
        {{"game.cfg", main_file}, {"more.cfg", more}},
        {{"default/game.cfg", main_file}, {"default/more.cfg", more}},
        {{"cfgs.pig", PackArchive({{"game.cfg", main_file}, {"more.cfg", more}})}},
        {{"game.cfg", PackFile(main_file)}, {"more.cfg", PackFile(more)}},
        {{"German/game.cfg", main_file}, {"game.cfg", {}}, {"more.cfg", more}},
    };
    for (const auto& files : cases) {
        const TempFolder folder;
        for (const auto& [name, content] : files)
            folder.Write(name, Text(content));
        EXPECT_EXIT(
            {
                std::filesystem::current_path(folder.Path());
                LanguageTrack = 1;
                LanguageString = "German";
                Records records = AllKinds();
                ParseConfigFile("game.cfg", records);
                std::fputs(Show(records).c_str(), stderr);
                std::exit(0);
            },
            testing::ExitedWithCode(0), testing::Eq(expected));
    }
}

TEST(SettingsFileTest, Lines)
{
    const struct {
        const char *lines, *shown;
    } cases[] = {
        {"", "(7, 0, \"\", 0, 1, \"()\")"},
        {"-min_cards=+12", "(12, 0, \"\", 0, 1, \"()\")"},
        {"@FAST0\n/FAST1", "(7, 0, \"\", 1, 1, \"()\")"},
        {"Stereo= loud\nNAME=41 4a", "(7, 0, \"AJ\", 0, 1, \"()\")"},
        {"#DEFINE W 40\nSIZE=W", "(7, 0, \"\", 0, 1, \"W\")"},
        {"#DEFINE W W W\nSIZE=(W 2)", "(7, 0, \"\", 0, 1, \"(W W 2)\")"},
        {"SIZE=(A\nB)\nSTEREO=\\\noff", "(7, 1, \"\", 0, 1, \"(A B)\")"},
    };
    for (const auto& [lines, shown] : cases) {
        Records records = AllKinds();
        FreeConfigData(records);
        const std::string_view text = lines;
        const auto done = ParseConfig("x", Bytes(text.begin(), text.end()), records);
        EXPECT_TRUE(bool(done)) << done.Reason();
        EXPECT_EQ(Show(records), shown) << lines;
    }
}

TEST(SettingsFileTest, Faults)
{
    const TempFolder folder;
    folder.Write("loop.txt", "#INCLUDE loop.txt");
    std::filesystem::current_path(folder.Path());
    const struct {
        const char *lines, *reason;
    } cases[] = {
        {"MIN_CARDS=abc", "strange integer assigned to MIN_CARDS="},
        {"SIZE=(a", "no closing parens found in x"},
        {"#DEFINE", "bare #define in config file"},
        {"#INCLUDE none", "can't open include files none (used in x)"},
        {"#INCLUDE loop.txt", "can't open include files loop.txt (used in loop.txt)"},
        {"SIZE=[1 2]", "Bad vec3   bracket syntax"},
        {"SIZE=[1 2 3 4]", "no close ] or too many numbers in bracket syntax"},
    };
    for (const auto& [lines, reason] : cases) {
        Records records = AllKinds();
        const std::string_view text = lines;
        const auto done = ParseConfig("x", Bytes(text.begin(), text.end()), records);
        ASSERT_FALSE(bool(done)) << lines;
        EXPECT_EQ(done.Reason(), reason);
    }
}

TEST(SettingsFileTest, DamagedFilesAreReadOrHaveAReason)
{
    ForEachDamaged(Bytes(settings, std::end(settings) - 1), 3000, [](const Bytes& damaged) {
        Records records = AllKinds();
        if (const auto done = ParseConfig("x", damaged, records); !done) {
            EXPECT_FALSE(done.Reason().empty());
        }
    });
}

TEST(SExpressionTest, ScriptsHoldOneAfterTheOther)
{
    std::string_view script = "Lesson 1\n(move [1 -2.5 0] 0x1F -.5 - \"a \\\"(;\\\" b\") ; (no\n"
                              "()(a(b)";
    EXPECT_EQ(Show(*ParseSExprFromFile(script)), "(move { 1, -2.5, 0 } 31 -0.5 - \"a \"(;\" b\")");
    EXPECT_EQ(Show(*ParseSExprFromFile(script)), "()");
    EXPECT_EQ(ParseSExprFromFile(script).Reason(), "eof on input 2");
    script = "none";
    EXPECT_EQ(ParseSExprFromFile(script).Reason(), "eof on input");
}

TEST(SExpressionTest, DamagedScriptsAreReadOrHaveAReason)
{
    constexpr std::string_view good = "(say [1 2 3] \"a \\\" b\" (wait 0x10)) (end \"x\" -1.5)";
    const auto ReadAll = [](std::string_view script) {
        while (ParseSExprFromFile(script))
            ;
    };
    ForEachDamaged(Bytes(good.begin(), good.end()), 5000, [&](const Bytes& damaged) {
        ReadAll({reinterpret_cast<const char*>(damaged.data()), damaged.size()});
    });
    ReadAll(std::string(100'000, '(') + std::string(100'000, ')'));
}

} // namespace
