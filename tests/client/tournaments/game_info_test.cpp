#include "client/tournaments/game_info.h"
#include "client/tournaments/ratings_page.h"
#include "gui/columnar_text_box.h"
#include "session/game_types.h"

#include <gmock/gmock.h>

namespace {

const GameInfo known = {16, 1'000'000'000, 4, 9, 1, {{1001, "Ann"}, {901, "Bea"}}, {2, 1}};

Bytes Integers(const std::vector<uint32_t>& integers)
{
    ByteWriter file;
    for (const uint32_t integer : integers)
        file.U32(integer);
    return file.Written();
}

TEST(GameInfoTest, HasItsKnownForms)
{
    const Bytes hashed = {0x10, 0, 0, 0, 0, 0xCA, 0x9A, 0x3B, 2, 4, 9, 1, 3, 3, 2, 1};
    EXPECT_EQ(CalcLocalGamesMD5({&known, 1}), MD5().Update(hashed).Final());

    const Bytes file = Integers(
        {1, 1, 16, 1000000000, 2, 4, 9, 1, 1001, 901, 65, 110, 110, 0, 66, 101, 97, 0, 2, 1});
    EXPECT_EQ(WriteGamesFile({&known, 1}), file);
    EXPECT_EQ(ReadGamesFile(file), std::vector{known});

    ByteWriter record, written;
    record.Raw(ByteView(hashed).first(12)).U32(1001).U32(901);
    record.At(44).Text("Ann").At(74).Text("Bea").At(284).U8(2).U8(1).At(292);
    WriteGameRecord(written, known);
    EXPECT_EQ(written.Written(), record.Written());
    ByteReader reader(record.Written());
    EXPECT_EQ(ReadGameRecord(reader), known);
}

TEST(GameInfoTest, ADamagedFileKeepsWhatCameBefore)
{
    constexpr size_t head = 8, record = 72;
    const Bytes file = WriteGamesFile(std::vector(3, known));
    for (size_t size = 0; size < file.size(); ++size) {
        const size_t whole = size < head ? 0 : (size - head) / record;
        EXPECT_EQ(ReadGamesFile(ByteView(file).first(size)), std::vector(whole, known)) << size;
    }
    for (size_t at = head + record; at < file.size(); ++at) {
        Bytes damaged = file;
        damaged[at] ^= 0xFF;
        EXPECT_EQ(ReadGamesFile(damaged).at(0), known) << at;
    }
    const auto games_with = [&](size_t at, uint32_t integer) {
        return ReadGamesFile(ByteWriter().Raw(file).At(at).U32(integer).Written()).size();
    };
    EXPECT_EQ(games_with(0, 2), 0u);                 // another version
    EXPECT_EQ(games_with(4, INT32_MAX), 3u);         // the count
    EXPECT_EQ(games_with(head + record + 8, 9), 1u); // the players of the second game

    GameInfo wordy = known;
    wordy.Players[0].Name = std::string(40, '\xE4');
    const GameInfo read = ReadGamesFile(WriteGamesFile({&wordy, 1})).at(0);
    EXPECT_EQ(read.Players[0].Name, std::string(29, '\xE4'));
    EXPECT_EQ(read.Players[1], known.Players[1]);
}

TEST(GameInfoTest, ALineNamesWinnersTypeAndFormat)
{
    setenv("TZ", "UTC", 1);
    tzset();
    PlayFormats = {{"Two players", 9}};
    EXPECT_EQ(
        GameLineText(known),
        "16&Sun Sep  9 01:46:40 2001&2&@RAnn@K&Ann,Bea&Constructed&Two players&Completed&");

    GameInfo game = known;
    game.ID = 17;
    game.Type = 6;
    game.PlayFormat = 1;
    game.Completed = 0;
    game.Results = {};
    EXPECT_EQ(
        GameLineText(game),
        "17&  Sun Sep  9 01:46:40 2001&2&@K&Ann,Bea&Draft&Two players&Incomplete&");

    game.ID = 23;
    game.Players[0].Name = "A&B";
    game.Results = {2, 2};
    EXPECT_EQ(GetNthField(1, GameLineText(game)).front(), 'S');
    EXPECT_EQ(GetNthField(3, GameLineText(game)), "@RA&B,@RBea@K");
}

TEST(RatingListsTest, TakeOnlyWholeLinesOfThreeSections)
{
    const std::pair<const char*, RatingLists> cases[] = {
        {"", {}},
        {"a\nb\nc", {{{"a", "b"}, {}, {}}}},
        {"a\n$b\n$", {{{"a"}, {"b"}, {}}}},
        {"lost$$c\n$d\n", {{{}, {}, {"c"}}}},
    };
    for (const auto& [text, lists] : cases)
        EXPECT_EQ(ReadRatingLists(text), lists) << text;
}

} // namespace
