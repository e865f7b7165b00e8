#include "client/duel/zones.h"

#include "base/log.h"
#include "cards/attribute_families.h"

#include <algorithm>
#include <list>

namespace {

constexpr size_t most_zones = 100, most_things = 16384; // in one zone
constexpr int select_piles = 2;
constexpr int spare_room = 2; // in a hand

constexpr int64_t priority_step = 10, last_priority = -999999;

bool IsAttachedThing(const ValdrinThing& thing)
{
    if (thing.Value(ATTR_LINKED_TO) != 0)
        return true;
    const int target = thing.Value(ATTR_TARGET);
    return (target != 0 ? target : thing.Value(ATTR_BLOCKS)) >= MostSeats;
}

// From 0; -1 for none.
int SelectPileOf(const ValdrinThing& thing)
{
    const int pile = thing.Value(ATTR_SELECT_ZONE);
    return pile >= 1 && pile <= select_piles ? pile - 1 : -1;
}

// It belongs to the zone, but another window shows it for now.
bool IsShownElsewhere(const ValdrinThing& thing, const Zone& zone)
{
    return (zone.Kind == ZoneKind::Removed && thing.Value(ATTR_MADNESS) != 0) ||
           (zone.Kind == ZoneKind::Library && SelectPileOf(thing) >= 0);
}

// The copies of one thing stand side by side in a zone.
auto CopiesOf(int thing_id, Zone& zone)
{
    const auto comes_before = [&](int a, int b) {
        return zone.Flags & ZoneDescending ? a > b : a < b;
    };
    return std::ranges::equal_range(zone.Things, thing_id, comes_before, &ValdrinThing::ThingId);
}

} // namespace

const ZoneRules& RulesOf(ZoneKind kind)
{
    using enum ZoneRules::Belonging;
    constexpr unsigned piled = ZoneSimple | ZoneStacked, pop_up = piled | ZoneOnlyWithContent;
    constexpr unsigned row = ZoneSimple | ZoneNeverWraps;
    constexpr const char *blue = "backgrnd/menublue.tga", *grave = "backgrnd/gravback.tga";
    constexpr auto upright = [](uint8_t size, uint8_t arrangement = PrefVars::NoPiles) {
        return PrefVars{.TappedCards = 1, .LandArrangement = arrangement, .CardSize = size};
    };
    // clang-format off
    static constexpr ZoneRules rules[] = { // in the order of ZoneKind
        {ZONE_IN_PLAY,   ByController, 0,      {},         nullptr, blue},
        {ZONE_HAND,      BySeat,       row,    {.TappedCards = 1, .AutoResize = 0}, nullptr, blue},
        {ZONE_GRAVEYARD, BySeat,       piled,  upright(6), "%s's graveyard", grave},
        {ZONE_LIBRARY,   BySeat,       pop_up, upright(3), "%s's library", blue},
        {ZONE_SIDEBOARD, BySeat,       pop_up, upright(3), "%s's sideboard", blue},
        {ZONE_REMOVED,   ByController, pop_up, upright(6), "%s's removed from the game zone", blue},
        {ZONE_REMOVED,   ByController, pop_up, upright(6), "%s's Madness cards", blue},
        {ZONE_SHIELDS,   ByController, pop_up, upright(6), "%s's prevention shields", blue},
        {ZONE_GRAVEYARD, BySeat,       piled | ZoneUnlimited, upright(6), " ", grave},
        {ZONE_TRIGGERS,  BySeat,       row | ZoneOnlyWithContent | ZoneKeepsAttached,
            upright(5), "@Z%s's Triggered Abilities", blue},
        {int(ATTR_SELECT_ZONE), ToNobody, piled | ZoneDescending,
            upright(5, PrefVars::Diagonal), "@ZPile %d", blue},
        {ZONE_STACK,     ToNobody,     pop_up | ZoneKeepsAttached | ZoneDescending,
            upright(5, PrefVars::Diagonal), nullptr, "backgrnd/menubrwn.tga"},
        {0,              ToNobody,     pop_up, upright(6), "NewGameZone", blue},
    };
    // clang-format on
    return rules[int(kind)];
}

int64_t HandOrder::Priority(int thing_id) const
{
    const auto found = priorities_.find(thing_id);
    return found != priorities_.end() ? found->second : -priority_step * thing_id;
}

void HandOrder::MoveBeside(int thing_id, int other_id)
{
    const int64_t other = Priority(other_id), half_step = priority_step / 2;
    priorities_[thing_id] = Priority(thing_id) < other ? other + half_step : other - half_step;
}

void HandOrder::MoveToEnd(int thing_id)
{
    priorities_[thing_id] = last_priority;
}

void HandOrder::Sort(ThingList& things)
{
    std::ranges::reverse(things); // of equals the later one comes first
    std::ranges::stable_sort(things, std::greater(), [this](const ValdrinThing& thing) {
        return Priority(thing.ThingId);
    });
    priorities_.clear();
    int64_t priority = 0;
    for (const ValdrinThing& thing : things)
        priorities_[thing.ThingId] = priority -= priority_step;
}

int Zone::CardCount() const
{
    return int(std::ranges::count_if(
        Things, [](const ValdrinThing& thing) { return thing.Value(ATTR_ATTACHED_TO) == 0; }));
}

Zones::Zones(int seats)
{
    for (int seat = 0; seat < seats; ++seat)
        for (int kind = 0; kind < int(ZoneKind::SelectPile); ++kind)
            Add(ZoneKind(kind), seat, RulesOf(ZoneKind(kind)).Number);
    for (int pile = 0; pile < select_piles; ++pile)
        Add(ZoneKind::SelectPile, pile, RulesOf(ZoneKind::SelectPile).Number);
    Add(ZoneKind::Stack, 0, ZONE_STACK);
}

Zone& Zones::Add(ZoneKind kind, int seat, int number)
{
    const ZoneRules& rules = RulesOf(kind);
    AttrList pattern =
        MKALIST({{ATTR_ZONE, rules.Belongs == ZoneRules::BySeat ? number + seat : number}});
    if (rules.Belongs == ZoneRules::ByController)
        SetAttrValue(ATTR_CONTROLLER, seat, pattern);
    if (kind == ZoneKind::Madness)
        SetAttrValue(ATTR_MADNESS, 1, pattern);
    return All.emplace_back(Zone{kind, seat, rules.Flags, std::move(pattern), {}, {}});
}

void Zones::Place(const std::vector<ValdrinThing>& things)
{
    last_serial_ = 0;
    for (Zone& zone : All)
        zone.Things.clear();
    for (const ValdrinThing& thing : things)
        PlaceInPiles(thing);

    std::list<const ValdrinThing*> waiting; // for their hosts
    for (const ValdrinThing& thing : things) {
        if (IsAttachedThing(thing))
            waiting.push_back(&thing);
        else
            PlaceByPattern(thing);
    }
    while (!waiting.empty()) {
        auto placed = waiting.begin();
        while (placed != waiting.end() && !PlaceBesideHosts(**placed))
            ++placed;
        if (placed == waiting.end()) // no host is in sight: the last one stands alone
            PlaceByPattern(**--placed);
        waiting.erase(placed);
    }

    for (Zone& zone : All) {
        if (zone.Kind != ZoneKind::Hand)
            continue;
        zone.Order.Sort(zone.Things);
        // The last that have left keep their room, so that the table stands still between turns.
        const int cards = zone.CardCount();
        zone.Room = std::clamp(zone.Room, cards, cards + spare_room);
    }
}

void Zones::PlaceInPiles(const ValdrinThing& thing)
{
    if (const int pile = SelectPileOf(thing); pile >= 0)
        for (Zone& zone : All)
            if (zone.Kind == ZoneKind::SelectPile && zone.Seat == pile)
                Insert(thing, zone);
}

void Zones::PlaceByPattern(const ValdrinThing& thing)
{
    const int number = thing.Value(ATTR_ZONE);
    bool matched = false;
    for (Zone& zone : All) {
        if (zone.Number() != number || !AttributeMatch(zone.Pattern, *thing.Attributes))
            continue;
        matched = true;
        if (!IsShownElsewhere(thing, zone))
            Insert(thing, zone);
    }
    if (matched)
        return;
    if (All.size() < most_zones)
        Insert(thing, Add(ZoneKind::Unknown, 0, number));
    else
        Log("thing %d is not shown: there are too many zones", thing.ThingId);
}

// False when none of its hosts is placed yet.
bool Zones::PlaceBesideHosts(const ValdrinThing& thing)
{
    const int linked_to = thing.Value(ATTR_LINKED_TO);
    bool placed = false;
    for (Zone& zone : All) {
        if (zone.Things.empty())
            continue;
        if (linked_to != 0)
            placed |= AddAttachedThing(thing, zone, linked_to, false);
        else
            for (const AttributeElement& target : AttrFamily(ATTR_TARGET, *thing.Attributes))
                placed |= AddAttachedThing(thing, zone, target.Value, true);
        for (const AttributeElement& blocked : AttrFamily(ATTR_BLOCKS, *thing.Attributes))
            placed |= AddAttachedThing(thing, zone, blocked.Value, true);
    }
    if (!placed)
        return false;
    const bool blocks = thing.Value(ATTR_BLOCKS) != 0;
    for (Zone& zone : All)
        if ((blocks || zone.Flags & ZoneKeepsAttached) &&
            AttributeMatch(zone.Pattern, *thing.Attributes))
            Insert(thing, zone);
    return true;
}

// A copy beside each copy of the host. False when the zone has none.
bool Zones::AddAttachedThing(const ValdrinThing& thing, Zone& zone, int host, bool link_copy)
{
    // The half of a split card has no window of its own.
    for (const ValdrinThing& half : CopiesOf(host, zone)) {
        if (const int whole = half.Value(ATTR_ATTACHED_TO)) {
            host = whole;
            break;
        }
    }

    const auto hosts = CopiesOf(host, zone);
    const int shown_under = thing.Value(ATTR_SHOWN_UNDER);
    const auto shown_over = CopiesOf(shown_under, zone);
    std::vector<ValdrinThing> copies;
    for (const ValdrinThing& host_copy : hosts) {
        if (zone.Flags & ZoneKeepsAttached && host_copy.LinkCopy)
            continue;
        ValdrinThing copy = thing;
        copy.HostId = host;
        copy.HostSerial = host_copy.Serial;
        copy.LinkCopy = link_copy;
        if (thing.Value(ATTR_LINKED_TO) != 0) {
            const ValdrinThing& partner = hosts[std::ssize(copies)];
            copy.HostSerial = partner.Serial;
            copy.LinkCopy = partner.LinkCopy;
        } else if (shown_under != 0 && !shown_over.empty()) {
            copy.HostSerial = shown_over.front().Serial;
        }
        copies.push_back(std::move(copy));
    }
    for (const ValdrinThing& copy : copies)
        Insert(copy, zone);
    return !copies.empty();
}

void Zones::Insert(ValdrinThing copy, Zone& zone)
{
    if (zone.Things.size() == most_things) {
        Log("thing %d is not shown: its zone is full", copy.ThingId);
        return;
    }
    copy.Serial = ++last_serial_;
    const auto place = CopiesOf(copy.ThingId, zone).begin();
    zone.Things.insert(place, std::move(copy));
}
