#include "base/text_format.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace std::string_literals;

namespace {

TEST(TextFormatTest, Conversions)
{
    const char* const null_text = nullptr;
    const std::string outside = "100%d";
    const std::pair<std::string, std::string> cases[] = {
        {SPrintF(""), ""},
        {SPrintF("%s has %d of %i%c", outside, -3, uint8_t(200), '!'), "100%d has -3 of 200!"},
        {SPrintF("%/2s: %/1d", 3, "total"), "total: 3"},
        {SPrintF("%5d|%-08.3s|%/0d", 7, "whole", 8), "7|whole|8"},
        {SPrintF("%%d %d%%", 50), "%d 50%"},
        {SPrintF("[%s%c]", null_text, 0), "[]"},
        {SPrintF("%d %d", 0xffffffffu, 0xffffffffll), "-1 4294967295"},
        {SPrintF("cut %d%/1", 1), "cut 1"},
        // Wide sections: of the format, of an argument, of both.
        {SPrintF("\1\1%\0d\0!\0"s, -7), "\1\1-\0007\0!\0"s},
        {SPrintF("<%s>%s", "\1\1A\0"s, "\1\1B\0"s), "<\1\1A\0\1\0>\1\1B\0\1\0"s},
        {SPrintF("\1\1<\0%\0s\0\1\0%s"s, "\1\1A\0\1\0b"s, "c"), "\1\1<\0A\0b\0\1\0c"s},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(text, expected);
}

TEST(TextFormatTest, AFieldIsCut)
{
    char field[] = "######";
    SNPrintF(field, 6, "%s=%d", "ab", 12345);
    EXPECT_EQ(field, "ab=12"s);
}

TEST(TextFormatTest, BadFormatsAreFatal)
{
    const struct {
        const char *format, *message;
    } cases[] = {
        {"%x", "unrecognized format char x in %x"},
        {"%/2d", "Undefined arg size: 0"},
        {"%d %/1d", "duplicate '/' delimiter entry in %d %/1d"},
        {"%/d", "format string invalid %/d - non-numeric after '/'"},
        {"%d%d%d%d%d%d%d%d%d%d%d%d%d%d%d%d%d",
         "Max args needs to be incremented - current 16 needs 16"},
        {"%s", "wrong type of argument for %s in %s"},
        {"%d %d", "too few arguments for %d %d"},
    };
    for (const auto& [format, message] : cases)
        EXPECT_EXIT(SPrintF(format, 1), testing::ExitedWithCode(1), testing::HasSubstr(message));
    EXPECT_EXIT(SPrintF("%c", "a"), testing::ExitedWithCode(1), "wrong type of argument for %c");
}

TEST(TextFormatTest, StringPrintFIsAsLongAsItsText)
{
    EXPECT_EQ(StringPrintF("%05d.%-3s|%.2f", 42, "a", 1.5), "00042.a  |1.50");
    EXPECT_EQ(StringPrintF("%5000d", 1).size(), 5000u);
}

} // namespace
