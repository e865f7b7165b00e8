#include "base/bytes.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

namespace {

Bytes FromText(const std::string& text)
{
    return {text.begin(), text.end()};
}

TEST(BytesTest, WhatIsWrittenIsReadAgain)
{
    ByteWriter writer;
    writer.U16(0xFFFE).At(12).U32(0x80000001).Text("Ann").Text("Bartholomew", 6).U8(7);
    writer.At(2).U8(5);
    const Bytes expected = FromText("\xFE\xFF\5\0\0\0\0\0\0\0\0\0\1\0\0\x80"
                                    "Ann\0Barth\0\7"s);
    EXPECT_EQ(writer.Written(), expected);

    ByteReader reader(expected);
    EXPECT_EQ(reader.I16(), -2);
    EXPECT_EQ(reader.At(12).U32(), 0x80000001);
    EXPECT_EQ(reader.Text(), "Ann");
    EXPECT_EQ(reader.Text(6), "Barth");
    EXPECT_EQ(reader.U8(), 7);
    EXPECT_TRUE(reader.Ok());
    EXPECT_EQ(reader.Left(), 0u);
}

TEST(BytesTest, NothingPassesTheEnd)
{
    const Bytes three = {1, 2, 3};
    const struct {
        const char* name;
        void (*read)(ByteReader&);
        bool ok;
    } cases[] = {
        {"number", [](ByteReader& r) { EXPECT_EQ(r.U32(), 0u); }, false},
        {"raw", [](ByteReader& r) { EXPECT_TRUE(r.Raw(4).empty()); }, false},
        {"array", [](ByteReader& r) { EXPECT_EQ(r.Array<4>(), (std::array<uint8_t, 4>{})); },
         false},
        {"offset", [](ByteReader& r) { EXPECT_EQ(r.At(4).U8(), 0); }, false},
        {"part", [](ByteReader& r) { EXPECT_EQ(r.Part(2).Skip(1).U16(), 0); }, true},
        {"text", [](ByteReader& r) { EXPECT_EQ(r.Text(), " \2\3"); }, true},
        {"field", [](ByteReader& r) { EXPECT_EQ(r.Skip(1).Text(9), "\2\3"); }, true},
        {"missing text", [](ByteReader& r) { EXPECT_EQ(r.Skip(3).Text(), ""); }, true},
        {"count", [](ByteReader& r) { EXPECT_EQ(r.Count(0xFFFFFFFF, 2), 1); }, true},
    };
    for (const auto& [name, read, ok] : cases) {
        SCOPED_TRACE(name);
        ByteReader reader(three);
        read(reader);
        EXPECT_EQ(reader.Ok(), ok);
    }
}

TEST(BytesTest, TextsKeepOnlyWideSectionsThatEnd)
{
    const struct {
        std::string bytes, text;
        size_t size;
    } cases[] = {
        {"ab\0c"s, "ab", 3},
        {"ab\1\1c\0\1\0d\0e"s, "ab\1\1c\0\1\0d"s, 10},
        {"\1\1c\0\0\0x"s, "\1\1c\0"s, 6},
        {"a\1b\0"s, "a b", 4},
        {"a\1\1bc\0d"s, "a  bc", 6}, // no end at an even distance
        {"a\1"s, "a ", 2},
    };
    for (const auto& [bytes, text, size] : cases) {
        const Bytes outside = FromText(bytes);
        ByteReader reader(outside);
        EXPECT_EQ(reader.Text(), text);
        EXPECT_EQ(reader.Position(), size);
    }
    // In time proportional to its length.
    const Bytes marks(1'000'000, 1);
    EXPECT_EQ(ByteReader(marks).Text(), std::string(marks.size(), ' '));
}

} // namespace
