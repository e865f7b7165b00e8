#include "client/duel/damage_assignment.h"
#include "client/duel/targeting.h"
#include "net/packet_frames.h"
#include "net/packet_types.h"
#include "practice/server/toy_targets.h"

#include <gmock/gmock.h>

#include <climits>
#include <numeric>

using practice::ToyGroup;
using testing::ElementsAre;

namespace {

using Ints = std::vector<int>;
using Step = Targeting::Step;

ValdrinThing Thing(int id, AttrList attributes = {})
{
    return {.ThingId = id, .Attributes = std::make_shared<const AttrList>(std::move(attributes))};
}

// Seat 1 controls the things 13 and 12, seat 0 the things 11 and 10.
Targeting Choice(const std::vector<ToyGroup>& groups, AttrList action = {}, bool control = false)
{
    std::vector<ValdrinThing> things;
    for (int id = 13; id >= 10; --id)
        things.push_back(Thing(id, MKALIST({{ATTR_CONTROLLER, id >= 12}})));
    for (const ToyGroup& group : groups)
        AddTargetGroup(group, action);
    AttrList card;
    SetAttrValue(ATTR_ACTION + 1, std::move(action), card);
    return {99, ATTR_ACTION + 1, card, control, things};
}

AttrList Divided()
{
    return MKALIST({{ATTR_DIVIDED, 1}});
}

Ints NumbersIn(const ByteWriter& packet)
{
    Ints numbers;
    for (ByteReader reader = ByteReader(packet.Written()).At(PacketHeaderSize); reader.Left() > 0;)
        numbers.push_back(reader.I32());
    return numbers;
}

Ints ValuesOf(const std::vector<NumberField>& fields)
{
    Ints values;
    for (const NumberField& field : fields)
        values.push_back(field.Value);
    return values;
}

TEST(TargetingTest, EachTargetNarrowsWhatIsLegal)
{
    const Ints all = {0, 1, 10, 11, 12, 13};
    const ToyGroup one = {all}, same = {.Candidates = all, .SameController = true};
    const ToyGroup must = {{10, 11, 12}, 0, 2, {12}};
    constexpr uint32_t cancel = PromptCancel, both = PromptOkay | PromptCancel;
    const struct {
        std::vector<ToyGroup> Groups;
        Ints Clicks, Legal;
        uint32_t Buttons;
        const char* Text;
    } cases[] = {
        {{one}, {9}, all, cancel, "Choose target"},
        {{{.Candidates = {10}, .Hint = "a goat"}}, {}, {10}, cancel, "Choose target\n@i(a goat)@i"},
        {{{{10, -1, 11}, 0, 2}}, {}, {10}, both, "Choose first target."},
        {{one, {{0, 11}, 0, 2}}, {0, 0}, {11}, both, "Choose second target."},
        {{one, {{11, 12}, 2, 3}}, {10, 11}, {12}, cancel, "Choose third target."},
        {{one, {{11, 12}, 0, 2}}, {10, 11, 12}, {}, 0, ""},
        {{same, one}, {12}, {13}, cancel, "Choose target"},
        {{same, one}, {0}, {10, 11}, cancel, "Choose target"},
        {{must}, {}, {10, 11, 12}, cancel, "Choose first target."},
        {{must}, {10, 11}, {12}, cancel, "Choose second target."},
        {{must}, {12}, {10, 11}, both, "Choose second target."},
        {{{{10, 12}, 1, 1, {12}}, {{10, 12}, 1, 1, {12}}}, {}, {10, 12}, cancel, "Choose target"},
        {{{{0, 10}, 0, 1, {0}}}, {}, {0, 10}, both, "Choose target"},
        {{{{1, 2, 3, 4, 5, 6, 7, 8}, 8, 8}},
         {1, 2, 3, 4, 5, 6, 7},
         {8},
         cancel,
         "Choose target #8."},
    };
    for (int number = 0; const auto& each : cases) {
        SCOPED_TRACE(number++);
        Targeting choice = Choice(each.Groups);
        for (const int target : each.Clicks)
            choice.AddTarget(target);
        EXPECT_EQ(choice.LegalTargets(), each.Legal);
        EXPECT_EQ(choice.Asks().Flags, each.Buttons);
        EXPECT_EQ(choice.Asks().Text, each.Text);
        EXPECT_EQ(choice.FinishTargetting(), each.Buttons == both);
    }
}

TEST(TargetingTest, ADropSendsAtOnceWhenOneTargetWillDo)
{
    const struct {
        std::vector<ToyGroup> Groups;
        int ExtraMana;
        const char* Text; // empty when nothing is left to ask
    } cases[] = {
        {{{{10, 11}, 1, 3}}, 0, ""},
        {{{{10, 11}, 0, 2, {10}}}, 0, ""},
        {{{{10, 11}, 0, 2, {11}}}, 0, "Choose other target"},
        {{{{10, 11}, 3, 3}}, 0, "Choose other targets"},
        {{{{10}}, {{11}, 0, 1}}, 0, "Choose other target"},
        {{{{10}}}, 1, "Choose a color to add one mana of that color."},
    };
    for (const auto& [groups, extra_mana, text] : cases) {
        Targeting choice = Choice(groups, MKALIST({{ATTR_EXTRA_MANA, extra_mana}}));
        EXPECT_TRUE(choice.DropOn(10));
        EXPECT_EQ(choice.Asks().Text, text);
    }
}

TEST(TargetingTest, SharesAlwaysAddUp)
{
    Targeting choice = Choice({{{0, 10, 11, 12}, 1, 5}}, Divided());
    choice.AddTarget(10);
    EXPECT_THAT(choice.Shares(), ElementsAre(NumberField{10, 5, 5, 5}));
    choice.AddTarget(0);
    EXPECT_THAT(choice.Shares(), ElementsAre(NumberField{10, 4, 1, 4}, NumberField{0, 1, 1, 2}));
    choice.AddTarget(12);
    const struct {
        int Target, Value;
        Ints Shares;
    } changes[] = {
        {10, 2, {2, 1, 2}},
        {0, 2, {2, 2, 1}},
        {0, 3, {1, 3, 1}},
        {0, 4, {1, 3, 1}},
        {0, 2, {2, 2, 1}}};
    for (const auto& [target, value, shares] : changes) {
        choice.ChangeShare(target, value);
        EXPECT_EQ(ValuesOf(choice.Shares()), shares);
    }
}

TEST(TargetingTest, ThePacketCarriesTargetsSharesAndMana)
{
    AttrList action =
        MKALIST({{ATTR_DIVIDED, 1}, {ATTR_EXTRA_MANA, 2}, {ATTR_EXTRA_MANA_COLOURS, 0x25}});
    Targeting choice = Choice({{{0, 10}, 1, 3}}, std::move(action), true);
    EXPECT_FALSE(choice.AddAnExtraMana(0x40)) << "before the targets";
    choice.AddTarget(10);
    choice.AddTarget(0);
    choice.FinishTargetting();
    EXPECT_EQ(choice.Asks().Flags, 0x52u);
    for (const uint32_t bit : {0x20, 0x200, 0x2, 0x40, 0x10})
        choice.AddAnExtraMana(bit);
    EXPECT_EQ(choice.Now(), Step::Complete);
    EXPECT_THAT(
        NumbersIn(choice.ActionPacket()),
        ElementsAre(99, ATTR_ACTION + 1, 0x020202, 10, 0, 2, 1, 3, 1));

    const Targeting without_room = Choice({{{10}, 0, 0}}, Divided());
    EXPECT_EQ(without_room.Now(), Step::Complete);
    EXPECT_THAT(NumbersIn(without_room.ActionPacket()), ElementsAre(99, ATTR_ACTION + 1, 0x010000));
}

TEST(TargetingTest, ThePacketNeverOverflows)
{
    Ints many(260);
    std::iota(many.begin(), many.end(), 100);
    for (const auto& [divided, most] : {std::pair(0, 255u), {1, 128u}}) {
        Targeting choice = Choice({{many, 1, 300}}, MKALIST({{ATTR_DIVIDED, divided}}));
        for (const int target : many)
            choice.AddTarget(target);
        EXPECT_EQ(choice.Targets().size(), most);
        EXPECT_LE(choice.ActionPacket().Written().size(), 1048u);
    }
}

// The attacker is thing 20, the blockers are 10 and 11, the attacked seat is 1.
DamageAssignment Assignment(
    uint32_t flags, int total, std::vector<DamagingInfo> recipients, bool as_unblocked = false)
{
    AttrList attacker = MKALIST(
        {{ATTR_POWER, total}, {ATTR_EXTRA_HIGHLIGHT, 1}, {ATTR_ASSIGN_AS_UNBLOCKED, as_unblocked}});
    return {
        {20, flags, total, std::move(recipients)},
        {Thing(20, std::move(attacker)), Thing(11), Thing(10)},
        2};
}

TEST(DamageAssignmentTest, TheOthersMakeUpForAChange)
{
    constexpr uint32_t trample = DamageToAssign::Tramples;
    constexpr int most = INT_MAX;
    const std::vector<DamagingInfo> three = {{10, 5, 1, 6}, {11, 1, 1, 6}, {1, 0, 0, 4}};
    const struct {
        DamageAssignment Damage;
        std::vector<std::pair<int, int>> Changes;
        Ints Shown; // the player first
    } cases[] = {
        {Assignment(0, 3, {{10, 2, 0, 3}, {11, 1, 0, 3}}), {{10, 3}}, {3, 0}},
        {Assignment(0, 3, {{10, 2, 0, 3}, {11, 1, 1, 3}}), {{10, 3}}, {2, 1}},
        {Assignment(trample, 3, {{10, 3, 2, 3}, {1, 0, 0, 1}}), {{10, 2}}, {1, 2}},
        {Assignment(trample, 6, three), {{11, 2}, {11, 1}}, {0, 5, 1}},
        {Assignment(trample, 6, three), {{1, 1}}, {1, 3, 2}},
        {Assignment(trample, 6, three), {{1, 1}, {1, 2}}, {2, 2, 2}},
        {Assignment(trample, 6, three), {{1, 1}, {1, 0}, {11, 1}, {11, 0}}, {0, 6, 0}},
        {Assignment(0, 4, {{10, 4, 0, 4}, {1, 0, 0, 0}}, true), {{1, 4}}, {4, 0}},
        {Assignment(0, 4, {{10, 4, 0, 4}, {1, 0, 0, 0}}, true), {{1, 4}, {1, 0}}, {0, 4}},
        {Assignment(trample, 4, {{10, 3, 2, 4}, {1, 1, 0, 1}}, true), {{1, 4}}, {4, 0}},
        {Assignment(trample, 4, {{10, 3, 2, 4}, {1, 1, 0, 1}}, true), {{1, 4}, {1, 1}}, {1, 3}},
        // Totals that don't fit the ranges
        {Assignment(trample, 1, three), {{1, 1}}, {1, 1, 1}},
        {Assignment(trample, 99, three), {{1, 1}}, {1, 6, 6}},
        {Assignment(trample, most, {{10, most, 0, most}, {11, 0, 0, most}, {1, 0, 0, 1}}),
         {{1, 1}},
         {1, most / 2, most / 2}},
    };
    for (int number = 0; auto [damage, changes, shown] : cases) {
        for (const auto& [recipient, value] : changes)
            damage.Change(recipient, value);
        EXPECT_EQ(ValuesOf(damage.Fields()), shown) << number;
        ++number;
    }
}

TEST(DamageAssignmentTest, RangesFollowWhatTramplesOver)
{
    DamageAssignment damage =
        Assignment(DamageToAssign::Tramples, 3, {{10, 3, 2, 3}, {77, 0, 0, 3}, {1, 0, 0, 1}});
    damage.Change(1, 1);
    EXPECT_EQ(damage.Fields()[1], (NumberField{10, 2, 2, 3}));
    EXPECT_THAT(NumbersIn(damage.AssignmentPacket()), ElementsAre(20, 2, 1, 1, 10, 2));
    damage.Change(1, 0);
    EXPECT_EQ(damage.Fields()[1], (NumberField{10, 3, 0, 3}));
}

} // namespace
