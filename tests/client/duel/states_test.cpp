#include "client/duel/game_results.h"
#include "client/duel/test_duel.h"

#include <gmock/gmock.h>

using practice::StatePackets;
using practice::StateWriter;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

std::string AsText(ByteView bytes)
{
    return {bytes.begin(), bytes.end()};
}

// What the last packet gives: the state, or the reason.
std::string Outcome(StateStore& store, const std::vector<Bytes>& packets)
{
    for (const Bytes& packet : packets) {
        auto taken = store.Take(packet);
        if (!taken)
            return taken.Reason();
        if (*taken && &packet == &packets.back())
            return AsText((*taken)->Elements);
    }
    return "nothing";
}

Result<GameState> Read(const Bytes& elements, uint32_t count)
{
    return ReadGameState({.Elements = elements, .ElementCount = count}, 2);
}

TEST(StateStoreTest, ADifferenceGoesAgainstTheSlotThatItNames)
{
    const StateWriter first = PlainState(20),
                      second = PlainState(7).AddThing(SentThing(8, 1, 2, 0));
    const StateWriter third = PlainState(19);
    StateStore store;
    EXPECT_EQ(Outcome(store, StatePackets(first, 5, nullptr, 100)), AsText(first.Elements));
    EXPECT_EQ(Outcome(store, StatePackets(second, 6, nullptr)), AsText(second.Elements));
    EXPECT_EQ(Outcome(store, StatePackets(third, 5, &first.Elements, 3)), AsText(third.Elements));
    EXPECT_EQ(Outcome(store, StatePackets(second, 5, &third.Elements)), AsText(second.Elements));
}

TEST(StateStoreTest, AFirstFragmentBeginsAnewAndOnlyTheLastOnesHeaderCounts)
{
    StateWriter state = PlainState();
    StateStore store;
    const Bytes early = StatePackets(state, 0, nullptr, 200).front();
    EXPECT_EQ(Outcome(store, {early, early}), "nothing");
    state.Clocks = {.Ticks = {64, 128}, .RunningSeat = 1};
    state.Waits = true;
    const StoredState stored = **store.Take(StatePackets(state, 0, nullptr, 200).back());
    EXPECT_EQ(stored.Clocks.RunningSeat, 1);
    EXPECT_EQ(stored.Clocks.Ticks[1], 128);
    EXPECT_TRUE(stored.Waits);
}

TEST(StateStoreTest, SaysWhyAStateCannotBeFollowed)
{
    const StateWriter base = PlainState(20), next = PlainState(19);
    const struct {
        size_t Offset;
        uint32_t Value;
        const char* Reason;
    } cases[] = {
        {52, 5000, "ERROR: damaged game state: a fragment is longer than its packet"},
        {56, 7, "ERROR: ApplyDiffs2 in duel.cpp: BufSize!=UndiffedBufferSize 280 7"},
        {56, 1 << 25, "ERROR: damaged game state: it is too large"},
        {64, 5, "Got a game state diff packet with no last state"},
        {64, 8, "ERROR: damaged game state: there is no slot 8"},
        {68, 1, "ERROR: game state checksum doesn't match 0 "},
        {72, 1, "ERROR: last state checksum doesn't match"},
        {78, 0x00FFFF00, "ERROR: ApplyDiffs2 in duel.cpp: BufSize!=UndiffedBufferSize -1 280"},
    };
    for (const auto& [offset, value, reason] : cases) {
        StateStore store;
        Outcome(store, StatePackets(base, 0, nullptr));
        ByteWriter packet;
        packet.Raw(StatePackets(next, 0, &base.Elements).at(0)).At(offset).U32(value);
        EXPECT_THAT(Outcome(store, {packet.Written()}), StartsWith(reason));
    }
}

TEST(GameStateTest, ReadsEveryKindOfElement)
{
    ByteWriter bytes;
    const auto element = [&](uint32_t size, uint32_t type) {
        const size_t start = bytes.Written().size();
        bytes.At(start + size).At(start).U32(size).U32(type);
        return start;
    };
    element(257, 2);
    bytes.At(10).U16(uint16_t(-3)).At(42).U16(4).At(74).U16(30).At(106).U16(9).At(137).U8(8);
    bytes.At(152).U8(1).At(166).Text("thirteenchars");
    element(12, 9);
    element(26, 3);
    bytes.U32(6).U32(5).U32(0x4001).U8(2).U8(7).Text("Hi?");
    element(32, 4); // too short for the last amount
    bytes.U32(1).U32(10).U32(11).U32(12).U32(13).U32(14);
    element(36, 4);
    bytes.U32(2); // no such seat
    element(21, 5);
    bytes.U32(0xF4501).U32(ATTR_THING_ID).U8(9);
    element(21, 5);
    bytes.U32(0).U32(ATTR_THING_ID).U8(12);
    element(80, 6);
    bytes.U32(77).Text("a/b.tga", 50).U8(1).U8(5).U8(2).U8(8).U8(0).U8(0).U32(3);
    bytes.U32(0x3F000000).U32(0x7FC00000); // a half, and no number
    element(80, 6);
    bytes.U32(78).Text("../b.tga", 50);
    element(40, 7);
    bytes.U32(9).U32(2).U32(5).U32(1000).U32(12).U32(3).U32(1).U32(4);

    const GameState state = *Read(bytes.Written(), 10);
    ASSERT_EQ(state.Progress.size(), 2u);
    const auto& status = std::get<PlayerStatus>(state.Progress[0]);
    const SeatStatus& seat = status.Seats[1];
    EXPECT_THAT(
        (std::array{
            status.ActivePlayer, seat.Life, seat.HandSize, seat.LibrarySize, seat.GraveyardSize,
            seat.DamageColour}),
        ElementsAre(1, -3, 4, 30, 9, COLOR_RED));
    EXPECT_EQ(seat.Background, "thirteenchar");
    EXPECT_THAT(
        std::get<TurnStep>(state.Progress[1]), testing::FieldsAre(6, 5, 0x4001, 2, 7, "Hi?"));
    EXPECT_THAT(state.Mana, ElementsAre(testing::FieldsAre(1, ElementsAre(10, 11, 12, 13, 14, 0))));
    ASSERT_EQ(state.Things.size(), 2u);
    EXPECT_EQ(state.Things[0].ThingId, 12);
    EXPECT_EQ(state.Things[1].FromZone, ZONE_LIBRARY + 1);
    EXPECT_THAT(
        state.Animations,
        ElementsAre(testing::FieldsAre(77, "a/b.tga", 1, 5, 5, 8, 1, 3, .5f, 0.f)));
    EXPECT_THAT(
        state.Damage, testing::FieldsAre(9, 2, 5, ElementsAre(testing::FieldsAre(12, 3, 1, 4))));

    EXPECT_THAT(Read(bytes.Written(), 11).Reason(), StartsWith("ERROR: damaged game state: "));
}

TEST(GameStateTest, AnimationsRunFromTheirFirstFrameToTheirLast)
{
    SeatAnimation animation = {
        .FirstFrame = 2, .LastFrame = 5, .FrameDelay = 8, .TicksPerFrame = 4};
    const auto frames = [&] {
        std::vector<int> at;
        for (const uint32_t ticks : {7, 8, 19, 20, 24, 1000})
            at.push_back(animation.FrameAfter(ticks).value_or(-1));
        return at;
    };
    EXPECT_THAT(frames(), ElementsAre(-1, 2, 4, 5, 5, 5));
    animation.AnimFlags = SeatAnimation::Loops;
    EXPECT_THAT(frames(), ElementsAre(-1, 2, 4, 5, 2, 2));
}

TEST(GameResultsTest, NameTheWinners)
{
    const std::string end = " The game ended on turn 1.";
    const struct {
        int Kind;
        std::vector<uint8_t> Results;
        std::string Text, Sound;
    } cases[] = {
        {0, {0, 2}, "B is the winner!" + end, "sounds/lose.wav"},
        {0, {2, 1}, "A is the winner!" + end, "sounds/win.wav"},
        {0, {2}, "A is the winner!" + end, "sounds/win.wav"},
        {0, {2, 2}, "The game is a draw." + end, "sounds/lose.wav"},
        {0, {0, 0}, "No winner.The game is a draw." + end, ""},
        {0, {2, 0, 2}, "A and C are the winners!" + end, "sounds/win.wav"},
        {0, {0, 2, 2, 2}, "B, C, and D are the winners!" + end, "sounds/lose.wav"},
        {1,
         {0, 0},
         "No winner.The game is a draw.The game has crashed, please report this bug and reference "
         "game number: 48",
         ""},
        {2, {2, 0}, "The game was adjourned.", ""},
    };
    for (const auto& [kind, results, text, sound] : cases) {
        const Seating seats = {.NSeats = int(results.size()), .Names = {"A", "B", "C", "D"}};
        const ByteWriter packet =
            Packet(PacketGameOver).U32(48).U32(0).U8(uint8_t(kind)).Raw(results);
        const GameResults read = ReadGameResults(packet.Written(), seats, 0);
        EXPECT_EQ(read.Text, text);
        EXPECT_EQ(read.Sound ? read.Sound : "", sound) << text;
    }
}

} // namespace
