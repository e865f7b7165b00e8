#include "client/duel/effect_arrows.h"
#include "client/duel/flights.h"

#include <gmock/gmock.h>

#include <set>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

using Ints = std::vector<int>;

const Zone hand = {ZoneKind::Hand}, in_play = {ZoneKind::InPlay}, stack = {ZoneKind::Stack},
           graveyard = {ZoneKind::GraveyardPile};

PlacedCard At(int thing, int x, const Zone& zone, int source = -1)
{
    return {.ThingID = thing, .Place = {x, 0, 50, 70}, .In = &zone, .Sources = {-1, source}};
}

// The library lies at x = 900.
std::optional<Area> OriginOf(size_t, int zone)
{
    return zone == ZONE_LIBRARY ? std::optional(Area{900, 0, 29, 39}) : std::nullopt;
}

TEST(FlightsTest, ACardFliesFromWhereItWas)
{
    const struct {
        std::vector<PlacedCard> Before, After;
        Ints From;
        bool Resized = false;
    } cases[] = {
        {{At(8, 10, hand)}, {At(8, 10, hand)}, {}},
        {{At(8, 10, hand)}, {At(8, 60, hand)}, {10}},
        {{At(8, 10, hand), At(9, 20, hand)}, {At(8, 60, hand), At(9, 70, stack)}, {20}, true},
        {{At(8, 10, stack), At(8, 500, in_play)}, {At(8, 90, in_play)}, {}, true},
        {{At(8, 10, stack)}, {At(8, 60, stack)}, {}},
        {{At(8, 10, in_play)}, {At(8, 60, graveyard)}, {}},
        {{At(8, 10, in_play), At(8, 500, in_play)}, {At(8, 400, hand), At(8, 90, hand)}, {500, 10}},
        {{At(8, 10, in_play)}, {At(20, 60, stack, 8)}, {10}},
        {{}, {At(20, 60, hand), At(21, 90, hand), At(22, 120, hand)}, {900}},
        {{At(20, 60, hand)}, {At(20, 60, hand)}, {}},
    };
    for (int number = 0; const auto& [before, after, from, resized] : cases) {
        Flights flights;
        flights.Remember(before);
        flights.NoteFormerZones(
            {{.ThingId = 21, .FromZone = ZONE_REMOVED}, {.ThingId = 20, .FromZone = ZONE_LIBRARY}});
        flights.Begin(after, resized, OriginOf);
        Ints starts;
        for (const Flight& flight : flights.UnderWay())
            starts.push_back(flight.From.X);
        EXPECT_EQ(starts, from) << number;
        ++number;
    }
}

TEST(FlightsTest, AFlightStartsWithItsSecondFrame)
{
    Flights flights;
    flights.Remember({At(8, 0, hand)});
    flights.Begin({At(8, 500, in_play)}, false, OriginOf);
    const auto step = [&](uint32_t now) {
        flights.Step(now, 800, 600, [](size_t) { return Area{500, 0, 81, 101}; });
        return flights.UnderWay().empty() ? Area{} : flights.UnderWay()[0].Frame;
    };
    constexpr uint32_t start = 0xFFFFFFFA, duration = 14 + 70 / 4; // the timer goes round
    EXPECT_EQ(step(start - 100), (Area{0, 0, 50, 70}));
    EXPECT_EQ(step(start), (Area{0, 0, 50, 70}));
    EXPECT_EQ(step(start + 10), (Area{161, 0, 60, 80}));
    EXPECT_EQ(step(start + duration), (Area{500, 0, 81, 101}));
    EXPECT_EQ(step(start + duration + 1), Area{});

    EXPECT_EQ(FlightDuration({}, {1, 0}, 0, 0), 84);
    EXPECT_EQ(FlightDuration({}, {100'000, 100'000}, 800, 600), 84);
}

TEST(FlightsTest, OnlySoManyFlyAtOnce)
{
    std::vector<PlacedCard> before, after;
    for (int thing = 8; thing < 300; ++thing) {
        before.push_back(At(thing, 0, hand));
        after.push_back(At(thing, 90, in_play));
    }
    Flights flights;
    flights.Remember(before);
    flights.Begin(after, false, OriginOf);
    EXPECT_THAT(flights.UnderWay(), SizeIs(120));
}

// Things of 60 by 90, each with its left edge at 100 times its id unless it is put elsewhere.
struct ArrowTable {
    std::map<int, ValdrinThing, std::greater<>> Things;
    std::map<int, std::optional<ArrowEnd>> Elsewhere;

    ArrowTable& Add(int id, std::initializer_list<std::pair<uint32_t, int>> values = {})
    {
        Things[id] = {
            .ThingId = id, .Attributes = std::make_shared<const AttrList>(MKALIST(values))};
        return *this;
    }

    std::vector<DrawArrow> From(int pointed_at) const
    {
        std::vector<ValdrinThing> things;
        for (const auto& [id, thing] : Things)
            things.push_back(thing);
        EffectArrows arrows;
        arrows.Take(things, 2);
        return arrows.From(pointed_at, [&](int id) {
            std::optional<ArrowEnd> end =
                Elsewhere.contains(id) ? Elsewhere.at(id) : ArrowEnd{{100 * id, 0, 60, 90}};
            if (end && Things.contains(id))
                end->Card = Things.at(id).Attributes.get();
            return end;
        });
    }

    // Each as the ids of its two ends.
    std::set<std::pair<int, int>> LinksFrom(int pointed_at) const
    {
        std::set<std::pair<int, int>> links;
        for (const DrawArrow& arrow : From(pointed_at))
            links.emplace(int(arrow.Starts[0].X / 100), int(arrow.Ends[0].X / 100));
        return links;
    }
};

TEST(EffectArrowsTest, TheWalkFollowsEveryChain)
{
    using Links = std::set<std::pair<int, int>>;
    ArrowTable table;
    table.Add(8).Add(9, {{ATTR_BLOCKS, 8}}).Add(10, {{ATTR_TARGET, 8}, {ATTR_TARGET + 1, 0}});
    table.Add(11, {{ATTR_TARGET, 10}, {ATTR_TARGET + 1, -1}, {ATTR_TARGET + 2, 1}});
    table.Add(12).Add(13, {{ATTR_ANIM_SOURCE, 12}, {ATTR_TARGET, 12}, {ATTR_ARROW_TO2, 11}});
    table.Add(14, {{ATTR_LINKED_TO, 8}, {ATTR_ARROW_TO, 15}, {ATTR_TARGET, 77}}).Add(15);
    table.Add(16, {{ATTR_ANIM_SOURCE2, 14}, {ATTR_ARROW_FROM, 15}, {ATTR_ANIM_SOURCE, 8}});

    EXPECT_EQ(table.LinksFrom(12), (Links{{12, 13}, {13, 11}, {11, 10}, {10, 8}, {10, 0}, {8, 9}}));
    EXPECT_EQ(table.LinksFrom(9), (Links{{8, 9}}));
    EXPECT_EQ(table.LinksFrom(14), (Links{{14, 16}, {15, 16}}));
    table.Elsewhere[10] = std::nullopt;
    EXPECT_EQ(table.LinksFrom(12), (Links{{12, 13}, {13, 11}}));

    for (int id = 20; id < 60; ++id)
        table.Add(id, {{ATTR_BLOCKS, 8}});
    EXPECT_THAT(table.From(8), SizeIs(32));
}

TEST(EffectArrowsTest, ARibbonBendsWithItsSlope)
{
    const auto arrow_to = [](ArrowEnd target) {
        ArrowTable table;
        table.Add(8, {{ATTR_TARGET, 9}}).Add(9);
        table.Elsewhere = {{8, ArrowEnd{{70, 70, 60, 90}}}, {9, target}}; // it starts at 100, 100
        return table.From(8);
    };
    const DrawArrow down = arrow_to({{70, 284, 60, 90}}).at(0);
    EXPECT_THAT(down.Ends, ElementsAre(vec2{121, 300}, vec2{79, 300}));
    const DrawArrow level = arrow_to({.Place = {282, 70, 90, 60}, .Sideways = true}).at(0);
    EXPECT_THAT(level.Ends, ElementsAre(vec2{356, 86}, vec2{356, 114}));
    const DrawArrow diagonal = arrow_to({{370, 384, 60, 90}}).at(0);
    EXPECT_NEAR(diagonal.Control.X, 150 + 9.9, 0.1);
    EXPECT_NEAR(diagonal.Control.Y, 350 - 9.9, 0.1);

    EXPECT_THAT(
        arrow_to({.Place = {-500, -500, 60, 90}, .Within = Area{100, 100, 50, 50}}), IsEmpty());
}

TEST(EffectArrowsTest, TheSourceGivesColourAndAmount)
{
    const struct {
        int Colour;
        std::string Picture;
        std::array<int, 3> Tint;
    } cases[] = {
        {0, "icons/arrow1.tga", {0, 0, 0}},
        {COLOR_BLACK | 0x40, "icons/arrowb.tga", {0, 0, 0}},
        {COLOR_BLUE | COLOR_GREEN, "icons/arrow.tga", {72, 60, 16}},
        {COLOR_WHITE, "icons/arrow.tga", {102, 102, 84}},
    };
    for (const auto& [colour, picture, tint] : cases) {
        ArrowTable table;
        table.Add(
            8, {{ATTR_COLOR, colour},
                {ATTR_TARGET, 77},
                {ATTR_TARGET + 1, 0},
                {ATTR_TARGET_AMOUNT + 1, 2}});
        const DrawArrow arrow = table.From(8).at(0);
        EXPECT_EQ(arrow.Picture, picture);
        EXPECT_EQ(arrow.Tint, tint);
        EXPECT_EQ(arrow.Amount, 2);
        EXPECT_EQ(arrow.GreenAmount, colour == COLOR_WHITE);
    }
}

} // namespace
