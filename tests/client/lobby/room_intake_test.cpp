#include "client/lobby/room_intake.h"

#include <gtest/gtest.h>

namespace {

constexpr uint8_t middle = 0, head = RoomFragment::Head, tail = RoomFragment::Tail;
constexpr uint8_t whole = head | tail, difference = RoomFragment::Difference;

struct Step {
    uint8_t Flags, UpdateID;
    std::optional<std::string> Data; // nothing for a packet that is too short
    const char* Shows = nullptr;     // with dots behind a partial state
    int Pause = 0;                   // seconds before it
    uint16_t Room = 100;
};

void Play(const std::vector<Step>& steps)
{
    RoomIntake intake;
    uint16_t my_room = 100;
    int64_t now = 1000;
    intake.EndProcessing(my_room, now);
    for (const Step& step : steps) {
        SCOPED_TRACE(&step - steps.data());
        const Bytes data = step.Data ? Bytes(step.Data->begin(), step.Data->end()) : Bytes();
        RoomFragment fragment = {0, step.Room, step.Flags, step.UpdateID};
        if (step.Data)
            fragment.Data = data;
        now += step.Pause;
        ASSERT_TRUE(intake.Take(fragment, my_room, now));
        ASSERT_EQ(intake.StateWaits(), step.Shows != nullptr);
        if (!step.Shows)
            continue;
        const std::string state(intake.LastState().begin(), intake.LastState().end());
        EXPECT_EQ(state + (intake.IsPartial() ? "..." : ""), step.Shows);
        EXPECT_EQ(my_room, step.Room);
        intake.EndProcessing(my_room, now);
    }
}

} // namespace

TEST(RoomIntake, PutsStatesTogether)
{
    const std::string half(RoomIntake::LargestState / 2 + 1, 'x');
    const std::string copy_two = "\x82" + std::string(1, '\0');
    const struct {
        const char* Name;
        std::vector<Step> Steps;
    } cases[] = {
        {"a slow state shows every two seconds",
         {{head, 0, "a", nullptr, 60},
          {middle, 0, "b", nullptr, 1},
          {middle, 0, "c", "abc...", 1},
          {middle, 0, "d", nullptr, 1},
          {middle, 0, "e", "abcde...", 1},
          {tail, 0, "f", "abcdef"}}},
        {"differences wait for their tail, and work across rooms",
         {{whole, 1, "abc", "abc"},
          {head | difference, 2, copy_two, nullptr, 5, 101},
          {tail | difference, 2, "\x01z", "abz", 0, 101}}},
        {"damaged differences leave the last state",
         {{whole, 1, "ab", "ab"},
          {whole | difference, 2, "\x09z"},
          {whole | difference, 3, copy_two, "ab"}}},
        {"a repeated update is dropped to its tail",
         {{whole, 1, "a", "a"},
          {head, 1, "x"},
          {middle, 1, "y", nullptr, 5},
          {tail, 1, "z"},
          {whole, 2, "b", "b"}}},
        {"and its id can come round again",
         {{whole, 1, "a", "a"},
          {whole, 1, "a"},
          {head, 1, "a"},
          {whole, 2, "b", "b"},
          {head, 1, "c"},
          {tail, 1, "d", "cd"}}},
        {"a head drops what had no tail", {{head, 1, "x"}, {whole, 2, "a", "a"}}},
        {"only a head enters another room",
         {{middle, 1, "x", nullptr, 5, 101},
          {tail, 1, "y", nullptr, 0, 101},
          {whole, 1, "a", "a"}}},
        {"a fragment longer than its packet",
         {{head, 1, "a"}, {middle, 1, {}}, {tail, 1, "c"}, {whole, 2, "d", "d"}}},
        {"an update that is too long",
         {{head, 1, half}, {middle, 1, half}, {tail, 1, "c"}, {whole, 2, "d", "d"}}},
    };
    for (const auto& [name, steps] : cases) {
        SCOPED_TRACE(name);
        Play(steps);
    }
}

TEST(RoomIntake, DifferencesNeedAState)
{
    uint16_t my_room = 100;
    const RoomFragment fragment = {0, 100, whole | difference, 1, ByteView()};
    EXPECT_EQ(
        RoomIntake().Take(fragment, my_room, 0).Reason(),
        "Got a diff packet for room 100 with no last state!");
}

TEST(RoomIntake, AnyNumberOfHiddenStatesWait)
{
    RoomIntake intake;
    uint16_t my_room = 100;
    for (int i = 0; i < 256; ++i)
        ASSERT_TRUE(intake.Take({0, 100, whole, uint8_t(i), ByteView()}, my_room, 0));
    EXPECT_TRUE(intake.StateWaits());

    // Part of a slow one doesn't hide the whole one before it.
    ASSERT_TRUE(intake.Take({0, 100, head, 1, ByteView()}, my_room, 10));
    ASSERT_TRUE(intake.Take({0, 100, middle, 1, ByteView()}, my_room, 20));
    EXPECT_FALSE(intake.IsPartial());
}
