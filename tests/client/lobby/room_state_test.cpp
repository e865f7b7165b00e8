#include "base/md5.h"
#include "client/lobby/rich_room.h"
#include "client/lobby/room_state.h"
#include "damaged.h"
#include "hex.h"
#include "practice/server/room_writer.h"

#include <gmock/gmock.h>

using namespace practice;
using testing::StartsWith;

namespace {

RoomTextCode CodeOf(const ByteCounts& counts)
{
    return OrFail(RoomTextCode::FromFile(CountsFile(counts)));
}

Bytes Coded(std::string_view text, const RoomTextCode& code)
{
    ByteWriter writer;
    WriteCodedText(writer, text, code);
    return writer.Written();
}

void ExpectDecodes(const Bytes& bytes, std::string_view text, const RoomTextCode& code)
{
    ByteReader reader(bytes);
    EXPECT_EQ(code.Decode(reader), text);
    EXPECT_TRUE(reader.Ok());
    EXPECT_EQ(reader.Left(), 0u);
}

size_t CountItems(const RoomState& state)
{
    size_t count = state.Pictures.size() + state.Texts.size() + state.Tables.size();
    for (const SpreadSheetHeaderItem& table : state.Tables)
        count += table.Rows.size();
    return count;
}

} // namespace

TEST(RoomTextCode, KnownAnswers)
{
    ByteCounts even, few{};
    even.fill(1);
    few[0] = few['a'] = 1;
    few['b'] = 2;
    few['c'] = 4;
    const struct {
        RoomTextCode Code;
        const char *Text, *Hex;
    } cases[] = {
        {CodeOf(even), "Ann", "0037b7200000000000"},
        {CodeOf(few), "cab", "0000004a00"},
        {CodeOf(few), "", "0000000000"},
        {CodeOf(few), "cccccccccccccccccccccccccccc", "f8ffff7f00"},          // fills its word
        {CodeOf(few), "ccccccccccccccccccccccccccccc", "fcffff7f0000000000"}, // and one bit more
        {UnevenCode(), "Room 100 & Co", "4b4c4c5664649e2be9ac30570000003000"},
    };
    for (const auto& [code, text, hex] : cases) {
        SCOPED_TRACE(text);
        ExpectDecodes(FromHex(hex), text, code);
        EXPECT_EQ(Coded(text, code), FromHex(hex));
    }
}

TEST(RoomTextCode, EqualCountsGetTheServersLengths)
{
    const RoomTextCode code = UnevenCode();
    Bytes lengths;
    for (int byte = 0; byte < 256; ++byte)
        lengths.push_back(uint8_t(code.WordOf(uint8_t(byte)).Length));
    const MD5Digest digest = MD5().Update(lengths).Final();
    EXPECT_EQ(Bytes(digest.begin(), digest.end()), FromHex("e0ad476d3d69cda8e4eba196e7f68b8f"));
}

TEST(RoomTextCode, SteepCountsGiveNoWordOfMoreThan31Bits)
{
    for (int steep = 30; steep <= 44; ++steep) {
        SCOPED_TRACE(steep);
        ByteCounts counts{1, 1};
        std::string text = "\x01";
        for (int byte = 2; byte < steep; ++byte) {
            counts[byte] = counts[byte - 1] + counts[byte - 2] + 1;
            text += char(byte);
        }
        const RoomTextCode code = CodeOf(counts);
        EXPECT_EQ(code.WordOf(0).Length, std::min(steep - 1, 31));
        ExpectDecodes(Coded(text, code), text, code);
    }
}

TEST(RoomTextCode, AnyFileGivesACodeOrAReason)
{
    ByteCounts counts{};
    counts[0] = 5;
    ExpectDecodes(FromHex("0000000000"), "", CodeOf(counts));
    counts.fill(3);
    ForEachDamaged(CountsFile(counts), 300, [](const Bytes& file) {
        auto code = RoomTextCode::FromFile(file);
        EXPECT_TRUE(!code || file.size() == 1024);
        if (code)
            ExpectDecodes(Coded("", *code), "", *code);
    });
}

TEST(RoomState, KnownAnswer)
{
    // clang-format off
    const Bytes bytes = FromHex(
        "486900" "00" "6500" "07000000" "01100000" "ff010000" "0200" "0400" "0100" "4400"
        "01" "14000000" "02" "feff" "0300" "04000000" "01000000" "08000000" "09000000" "7500"
             "0c000000" "03" "02" "0001" "40000800" "01" "0500000006000000" "6800"
        "05" "80000000" "08" "0000" "0000" "00000000" "00000000" "10000000" "00000000" "00" "476f00");
    // clang-format on
    const RoomTextCode code = UnevenCode();
    RoomState state = OrFail(ReadRoomState(bytes, false, code));
    const RoomHead& head = state.Head;
    EXPECT_EQ(
        std::tie(head.Title, head.Number, head.Background, head.Flags, head.Capabilities),
        std::tuple("Hi", 101, 7u, 0x1001u, 0x1FFu));
    EXPECT_EQ(
        std::tie(head.MinPlayers, head.MaxPlayers, head.GameTypes.at(0)), std::tuple(2, 4, 0x44));
    const BitmapItem& picture = state.Pictures.at(0);
    const RoomItem& item = picture.Item;
    EXPECT_EQ(
        std::tie(
            item.Flags, item.Action, item.X, item.Y, item.First, item.Second, item.ID, item.Link),
        std::tuple(0x14u, 2, -2, 3, 4u, 1u, 0x900000008u, "u"));
    EXPECT_EQ(picture.PictureNumber(1), 1201u);
    EXPECT_EQ(
        std::tie(picture.Frames.at(0).Duration, picture.WaitsFor, picture.HelpText),
        std::tuple(64u, 0x600000005u, "h"));
    EXPECT_EQ(state.Buttons.at(0).Label, "Go");
    EXPECT_EQ(WriteRoomState(state, code), bytes);
}

TEST(RoomState, ACutStateIsShownAsFarAsItIsWholeOrHasItsReason)
{
    const RoomTextCode code = UnevenCode();
    const Bytes whole = WriteRoomState(RichRoom(), code);
    EXPECT_EQ(WriteRoomState(OrFail(ReadRoomState(whole, false, code)), code), whole);

    const size_t head_size = WriteRoomState({RichRoom().Head}, code).size();
    std::vector<std::string> reasons;
    size_t whole_items = 0;
    for (size_t size = 0; size <= whole.size(); ++size) {
        const Bytes cut(whole.begin(), whole.begin() + size);
        if (auto complete = ReadRoomState(cut, false, code))
            whole_items = CountItems(*complete);
        else if (std::ranges::count(reasons, complete.Reason()) == 0)
            reasons.push_back(complete.Reason());

        auto partial = ReadRoomState(cut, true, code);
        ASSERT_EQ(bool(partial), size >= head_size) << size;
        if (partial) {
            EXPECT_EQ(CountItems(*partial), whole_items) << size;
            EXPECT_TRUE(partial->Buttons.empty());
        }
    }
    const std::string mismatch = "RoomContents - statesize mismatch- ";
    EXPECT_THAT(
        reasons, testing::ElementsAre(
                     mismatch + "last content type is 0", mismatch + "ROOMCONTENT_BITMAP",
                     mismatch + "ROOMCONTENT_TEXT", mismatch + "ROOMCONTENT_BUTTON",
                     mismatch + "ROOMCONTENT_SPREADSHEET_HEADER",
                     mismatch + "ROOMCONTENT_SPREADSHEET_ENTRY"));

    Bytes spare = whole;
    spare.push_back(6);
    EXPECT_THAT(
        ReadRoomState(spare, false, code).Reason(), StartsWith("unknown roomcontent type 6 - "));
}

TEST(RoomState, SurvivesDamage)
{
    const RoomTextCode code = UnevenCode();
    ForEachDamaged(WriteRoomState(RichRoom(), code), 10'000, [&](const Bytes& damaged) {
        auto state = ReadRoomState(damaged, false, code);
        EXPECT_TRUE(state || !state.Reason().empty());
    });
}
