#include "client/duel/card_grid.h"
#include "client/duel/table_layout.h"

#include <gmock/gmock.h>

void PrintTo(const Area& rect, std::ostream* out)
{
    *out << rect.X << "," << rect.Y << " " << rect.Width << "x" << rect.Height;
}

namespace {

using Values = std::initializer_list<std::pair<uint32_t, int>>;
using Things = std::vector<ValdrinThing>;

ValdrinThing Thing(int id, int zone, Values more = {}, const char* name = "")
{
    AttrList attributes = MKALIST(more);
    SetAttrValue(ATTR_ZONE, zone, attributes);
    SetAttrValue(ATTR_CARD_NAME, name, attributes);
    return {.ThingId = id, .Attributes = std::make_shared<const AttrList>(std::move(attributes))};
}

ValdrinThing Land(int id, const char* name)
{
    return Thing(id, ZONE_IN_PLAY, {{ATTR_LAND, 1}}, name);
}

ValdrinThing Creature(int id)
{
    return Thing(id, ZONE_IN_PLAY, {{ATTR_HAS_CREATURE_TYPES, 1}});
}

ValdrinThing Aura(int id, int host)
{
    return Thing(id, ZONE_IN_PLAY, {{ATTR_LINKED_TO, host}});
}

struct Table : Zones {
    explicit Table(Things things) : Zones(2) { Take(std::move(things)); }

    void Take(Things things)
    {
        std::ranges::sort(things, std::greater(), &ValdrinThing::ThingId);
        Place(things);
    }

    Zone& Of(ZoneKind kind, int seat = 0)
    {
        return *std::ranges::find_if(
            All, [&](const Zone& zone) { return zone.Kind == kind && zone.Seat == seat; });
    }

    // "12@9" stands beside thing 9, and "12~9" is a link copy there.
    std::string In(ZoneKind kind, int seat = 0)
    {
        std::string text;
        for (const ValdrinThing& thing : Of(kind, seat).Things) {
            text += (text.empty() ? "" : " ") + std::to_string(thing.ThingId);
            if (thing.HostId != ValdrinThing::NoHost)
                text += (thing.LinkCopy ? "~" : "@") + std::to_string(thing.HostId);
        }
        return text;
    }
};

TEST(ZonesTest, ThingsGoToEveryZoneThatMatches)
{
    using enum ZoneKind;
    Table table({
        Thing(8, ZONE_IN_PLAY, {{ATTR_CONTROLLER, 1}}),
        Thing(9, ZONE_REMOVED, {{ATTR_MADNESS, 1}}),
        Thing(10, ZONE_REMOVED),
        Thing(11, ZONE_LIBRARY, {{ATTR_SELECT_ZONE, 2}}),
        Thing(12, ZONE_GRAVEYARD + 1, {{ATTR_SELECT_ZONE, 1}}),
        Thing(13, ZONE_LIBRARY, {{ATTR_SELECT_ZONE, 3}}),
        Thing(14, ZONE_GRAVEYARD + 1),
        Thing(15, ZONE_STACK),
        Thing(16, ZONE_STACK, {{ATTR_TARGET, 1}}),
        Thing(17, 0xF5000),
        Thing(18, 0xF5000),
    });
    EXPECT_EQ(table.In(InPlay, 0) + "|" + table.In(InPlay, 1), "|8");
    EXPECT_EQ(table.In(Madness) + "|" + table.In(Removed), "9|10");
    EXPECT_EQ(table.In(SelectPile, 0) + "|" + table.In(SelectPile, 1), "12|11");
    EXPECT_EQ(table.In(Library), "13");
    EXPECT_EQ(table.In(Graveyard, 1) + "|" + table.In(GraveyardPile, 1), "12 14|12 14");
    EXPECT_EQ(table.In(Stack), "16 15");
    EXPECT_EQ(table.In(Unknown), "17 18");

    Things strays;
    for (int id = 8; id < 200; ++id)
        strays.push_back(Thing(id, id));
    table.Take(strays);
    EXPECT_EQ(table.All.size(), 100u);
    EXPECT_EQ(table.In(Unknown), "");
}

TEST(ZonesTest, AttachedThingsStandBesideEveryCopyOfTheirHosts)
{
    using enum ZoneKind;
    Table table({
        Creature(8),
        Thing(9, ZONE_IN_PLAY, {{ATTR_CONTROLLER, 1}, {ATTR_BLOCKS, 8}}),
        Thing(10, ZONE_IN_PLAY, {{ATTR_CONTROLLER, 1}, {ATTR_LINKED_TO, 9}}),
        Thing(11, ZONE_STACK, {{ATTR_TARGET, 8}}),
    });
    EXPECT_EQ(table.In(InPlay, 0), "8 9~8 10~9 11~8");
    EXPECT_EQ(table.In(InPlay, 1), "9 10@9");
    EXPECT_EQ(table.In(Stack), "11");

    // Each other's hosts, and the half of a split card as a host.
    table.Take({
        Thing(8, ZONE_STACK, {{ATTR_TARGET, 9}}),
        Thing(9, ZONE_STACK, {{ATTR_TARGET, 8}}),
        Creature(10),
        Thing(11, ZONE_IN_PLAY, {{ATTR_ATTACHED_TO, 10}}),
        Aura(12, 11),
    });
    EXPECT_EQ(table.In(Stack), "9 9~8 8");
    EXPECT_EQ(table.In(InPlay), "10 11 12@10");
    EXPECT_EQ(table.Of(InPlay).CardCount(), 2);
}

TEST(ZonesTest, TheHandKeepsThePlayersOrder)
{
    const auto cards = [](std::vector<int> ids) {
        Things things;
        for (const int id : ids)
            things.push_back(Thing(id, ZONE_HAND));
        return things;
    };
    Table table(cards({20, 21, 22}));
    HandOrder& order = table.Of(ZoneKind::Hand).Order;
    const auto after_state = [&](std::vector<int> ids) {
        table.Take(cards(ids));
        return table.In(ZoneKind::Hand);
    };
    order.MoveBeside(20, 22);
    EXPECT_EQ(after_state({20, 21, 22}), "21 22 20");
    order.MoveBeside(20, 21);
    EXPECT_EQ(after_state({20, 21, 22}), "20 21 22");
    order.MoveToEnd(21);
    EXPECT_EQ(after_state({20, 21, 22}), "20 22 21");
    EXPECT_EQ(after_state({9, 21, 22}), "22 21 9");
    EXPECT_EQ(after_state({9, 20, 21, 22}), "22 21 9 20");
}

// Cards of size 2 are 74 by 103.
GridRequest Room(int width, int height, PrefVars prefs = {.CardSize = 2}, unsigned flags = 0)
{
    GridRequest request = {.ZoneFlags = flags, .Prefs = prefs, .Width = width, .Height = height};
    request.StackSteps.fill(13);
    return request;
}

// "id:x,y" from the back to the front.
std::string Places(Things things, const GridRequest& request, ZoneKind kind = ZoneKind::InPlay)
{
    Table table(std::move(things));
    std::string text;
    for (const GridCard& card : LayOutCards(table.Of(kind).Things, request).Cards)
        text += std::to_string(card.Thing->ThingId) + ":" + std::to_string(card.Place.X) + "," +
                std::to_string(card.Place.Y) + " ";
    return text;
}

TEST(CardGridTest, LandsOfOneNameLieTogether)
{
    const Things lands = {Land(8, "A"), Land(9, "B"), Land(10, "A")};
    const PrefVars flat = {.TappedCards = 1, .CardSize = 2, .CreaturesAboveLands = false};
    EXPECT_EQ(Places(lands, Room(900, 200, flat)), "8:4,4 10:84,4 9:164,4 ");

    // At this height a pile takes four cards.
    Things five;
    for (int id = 8; id < 13; ++id)
        five.push_back(Land(id, "A"));
    five.push_back(Creature(13));
    const PrefVars vertical = {
        .LandArrangement = PrefVars::Vertical, .CardSize = 2, .CreaturesAboveLands = false};
    EXPECT_EQ(
        Places(five, Room(900, 600, vertical)), "8:4,4 9:4,17 10:4,30 11:4,43 13:4,152 12:113,4 ");
}

TEST(CardGridTest, PreferencesChooseTheRows)
{
    const Things things = {Land(8, "A"), Creature(9), Thing(10, ZONE_IN_PLAY)};
    const struct {
        bool CreaturesAbove, Grouped;
        const char* Places;
    } cases[] = {
        {false, false, "8:76,4 9:76,115 10:185,115 "},
        {false, true, "8:76,4 9:76,115 10:185,4 "},
        {true, false, "9:76,4 8:76,115 10:185,4 "},
        {true, true, "9:76,4 8:76,115 10:185,115 "},
    };
    for (const auto& [above, grouped, places] : cases) {
        GridRequest request = Room(900, 230, {.CardSize = 2, .CreaturesAboveLands = above});
        request.GroupNoncreatures = grouped;
        request.PanelWidth = 72;
        EXPECT_EQ(Places(things, request), places);
    }
}

TEST(CardGridTest, AnAuraTakesItsHostOutOfItsPile)
{
    // The aura with the lower id is filed before its host.
    const Things things = {Aura(8, 10), Land(9, "A"), Land(10, "A"), Land(11, "A")};
    GridRequest request = Room(900, 280, {0, PrefVars::Diagonal, 2, true, false});
    EXPECT_EQ(Places(things, request), "9:4,4 11:13,17 10:131,4 8:144,17 ");
    request.EnchantedOnTop = true;
    EXPECT_EQ(Places(things, request), "9:4,4 11:13,17 8:144,4 10:131,17 ");
    request.Prefs.LandArrangement = PrefVars::Vertical;
    EXPECT_EQ(Places(things, request), "9:4,4 11:4,17 8:113,4 10:113,17 ");
}

TEST(CardGridTest, APileClosesUpAtTheLowerEdge)
{
    const Things lands = {Land(8, "A"), Land(9, "A"), Land(10, "A")};
    const PrefVars vertical = {.LandArrangement = PrefVars::Vertical, .CardSize = 2};
    EXPECT_EQ(Places(lands, Room(900, 134, vertical)), "8:4,4 9:4,17 10:4,30 ");
    EXPECT_EQ(Places(lands, Room(900, 120, vertical)), "8:4,4 9:4,10 10:4,16 ");
    EXPECT_EQ(Places(lands, Room(900, 111, vertical)), "8:4,4 9:4,7 10:4,10 ");
}

TEST(CardGridTest, TheNewestSpellLiesLowestAndInFront)
{
    const ZoneRules& stack = RulesOf(ZoneKind::Stack);
    const Things spells = {Thing(8, ZONE_STACK), Thing(9, ZONE_STACK), Thing(10, ZONE_STACK)};
    EXPECT_EQ(
        Places(spells, Room(140, 300, stack.Prefs, stack.Flags), ZoneKind::Stack),
        "8:4,4 9:4,17 10:4,30 ");
}

TEST(CardGridTest, CardsShrinkUntilTheyFitAndThenGoBelow)
{
    const struct {
        int Cards;
        bool AutoResize;
        int Size;
        bool AllInSight, Overflow;
    } cases[] = {
        {8, true, 2, true, false},    {9, true, 1, true, false},   {13, true, 0, true, false},
        {100, true, 0, false, false}, {9, false, 2, false, false}, {300, true, 0, false, true},
    };
    for (const auto& expected : cases) {
        Things things;
        for (int id = 8; id < 8 + expected.Cards; ++id)
            things.push_back(Creature(id));
        Table table(things);
        const CardGrid grid = LayOutCards(
            table.Of(ZoneKind::InPlay).Things,
            Room(500, 230, {.CardSize = 2, .AutoResize = expected.AutoResize}));
        SCOPED_TRACE(expected.Cards);
        EXPECT_EQ(std::ssize(grid.Cards), expected.Cards);
        EXPECT_EQ(grid.CardSize, expected.Size);
        EXPECT_EQ(grid.Overflow, expected.Overflow);
        const auto in_sight = [](const GridCard& card) {
            return card.Place.Right() <= 500 && card.Place.Bottom() <= 230;
        };
        EXPECT_EQ(std::ranges::all_of(grid.Cards, in_sight), expected.AllInSight);
    }
}

TEST(CardGridTest, LandsThatKeepUnsettlingEachOtherStillGetTheirPlaces)
{
    Things things = {Land(400, "A")};
    for (int id = 8; id < 150; ++id)
        things.push_back(Creature(id));
    for (int id = 150; id < 154; ++id)
        things.push_back(Aura(id, 400));
    Table table(things);
    EXPECT_EQ(
        LayOutCards(table.Of(ZoneKind::InPlay).Things, Room(500, 230)).Cards.size(), things.size());
}

TEST(SeatingTest, ThePlayersSideIsBelow)
{
    const struct {
        Seating Seats;
        std::vector<int> ByPosition;
    } cases[] = {
        {{.NSeats = 2, .LocalSeat = 1}, {1, 0}},
        {{.NSeats = 3, .LocalSeat = 2}, {2, 0, 1}},
        {{.NSeats = 4, .TeamSeating = true}, {1, 2, 3, 0}},
        {{.NSeats = 4, .LocalSeat = 2, .TeamSeating = true}, {3, 0, 1, 2}},
        {{.NSeats = 6, .Watching = true}, {2, 3, 4, 5, 0, 1}},
        {{.NSeats = 4, .Watching = true, .LeftGame = true}, {0, 1, 2, 3}},
    };
    for (const auto& [seats, by_position] : cases) {
        for (int position = 0; position < seats.NSeats; ++position) {
            EXPECT_EQ(seats.SeatAt(position), by_position[position]);
            EXPECT_EQ(seats.PositionOf(by_position[position]), position);
        }
    }
}

TableRequest Window(int width, int height, int seats, int hand_cards = 7)
{
    return {
        .Width = width,
        .Height = height,
        .Seats = {.NSeats = seats},
        .HandCards = {hand_cards},
        .HandCardSize = 3,
        .ChatLineHeight = 14,
        .StepIcon = {28, 28},
        .PanelPictures = {{{72, 140}, {39, 76}}},
    };
}

TEST(TableLayoutTest, KnownPlaces)
{
    const TableLayout layout = LayOutTable(Window(1200, 800, 2));
    EXPECT_EQ(layout.HandCardSize, 3);
    EXPECT_EQ(layout.Preview, (Area{0, 1, 196, 281}));
    EXPECT_EQ(layout.Chat, (Area{200, 719, 1000, 80}));
    EXPECT_EQ(layout.Prompt, (Area{0, 417, 196, 75}));
    EXPECT_EQ(layout.Turnbar, (Area{3, 492, 196, 308}));
    EXPECT_EQ(layout.Stack, (Area{60, 492, 134, 308}));
    EXPECT_EQ(layout.Seats[0].Place, (Area{200, 281, 1000, 281}));
    EXPECT_EQ(layout.Seats[0].Hand, (Area{200, 564, 1000, 154}));
    EXPECT_EQ(layout.Seats[0].Panel, (Area{0, 66, 72, 215}));
    EXPECT_EQ(layout.Seats[0].GraveyardPile, (Area{200, 282, 72, 73}));
    EXPECT_EQ(layout.Seats[1].Place, (Area{200, 0, 1000, 281}));
    EXPECT_EQ(layout.Seats[1].GraveyardPile, (Area{200, 205, 72, 74}));

    EXPECT_EQ(LayOutTable(Window(949, 800, 2)).Turnbar.Height, 224);
    EXPECT_EQ(LayOutTable(Window(900, 800, 2, 9)).HandCardSize, 1);
    EXPECT_EQ(LayOutTable(Window(900, 800, 2, 200)).HandCardSize, 0);
    EXPECT_EQ(LayOutTable(Window(800, 500, 2, 1)).Seats[0].PanelKind, SmallPanel);
    EXPECT_FALSE(LayOutTable(Window(800, 380, 2)).PreviewShown);
}

TEST(TableLayoutTest, AHandThatHasShrunkGrowsWhenTwoMoreCardsWouldFit)
{
    Table table({});
    TableRequest request = Window(1366, 768, 2);
    request.HandCardSize = 4;
    for (const auto& [cards, size] :
         {std::pair(7, 4), {8, 3}, {7, 3}, {6, 3}, {7, 3}, {5, 4}, {7, 4}, {9, 3}, {2, 4}}) {
        table.Take(Things(cards, Thing(10, ZONE_HAND)));
        request.HandCards[0] = table.Of(ZoneKind::Hand).Room;
        EXPECT_EQ(LayOutTable(request).HandCardSize, size) << cards << " cards";
    }
}

TEST(TableLayoutTest, ARevealedHandPushesOnlyItsOwnAreaDown)
{
    TableRequest request = Window(1200, 800, 3);
    request.HandCards[2] = 1;
    const TableLayout layout = LayOutTable(request);
    EXPECT_EQ(layout.Seats[2].Hand, (Area{700, 0, 500, 154}));
    EXPECT_EQ(layout.Seats[2].Place, (Area{700, 154, 500, 204}));
    EXPECT_EQ(layout.Seats[1].Place, (Area{200, 0, 500, 358}));
}

TEST(TableLayoutTest, TheSeatsShareTheFieldClockwise)
{
    for (int seats = 1; seats <= MostSeats; ++seats) {
        const TableLayout layout = LayOutTable(Window(1200, 800, seats));
        const auto area = [&](int seat) { return layout.Seats[seat % seats].Place; };
        const int last_above = seats == 1 ? 0 : (seats + 1) / 2;
        SCOPED_TRACE(seats);
        EXPECT_EQ(area(0).X, 200);
        EXPECT_EQ(area(1).X, 200);
        for (int seat = 1; seat < last_above; ++seat)
            EXPECT_EQ(area(seat).Right(), area(seat + 1).X);
        EXPECT_EQ(area(last_above).Right(), 1200);
        EXPECT_EQ(area(last_above + 1).Right(), 1200);
        for (int seat = last_above + 1; seat < seats; ++seat)
            EXPECT_EQ(area(seat + 1).Right(), area(seat).X);
    }
}

} // namespace
