#include "client/duel/flights.h"

#include <algorithm>
#include <utility>

namespace {

constexpr size_t most_flights = 120;
constexpr int shortest_flight = 14, longest_flight = 84; // ticks

using PlacesByThing = std::multimap<int, PlacedCard>;

int64_t Squared(int64_t x, int64_t y)
{
    return x * x + y * y;
}

int64_t SquaredDistance(const Area& from, const Area& to)
{
    return Squared(int64_t(to.X) - from.X, int64_t(to.Y) - from.Y);
}

bool IsSameCopy(const PlacedCard& a, const PlacedCard& b)
{
    return a.ThingID == b.ThingID && a.LinkCopy == b.LinkCopy && a.HostId == b.HostId;
}

const PlacedCard* Nearest(int thing_id, const Area& to, const PlacesByThing& before)
{
    const auto [first, end] = before.equal_range(thing_id);
    const auto nearest = std::ranges::min_element(
        first, end, {}, [&](const auto& old) { return SquaredDistance(old.second.Place, to); });
    return nearest != end && thing_id != -1 ? &nearest->second : nullptr;
}

// Where it stood itself, or else what it comes from.
const PlacedCard* StartOf(const PlacedCard& card, const PlacesByThing& before)
{
    for (const int thing_id : {card.ThingID, card.Sources[0], card.Sources[1]})
        if (const PlacedCard* const start = Nearest(thing_id, card.Place, before))
            return start;
    return nullptr;
}

bool StaysInItsZone(const PlacedCard& card, const PlacesByThing& before)
{
    const auto [first, end] = before.equal_range(card.ThingID);
    return std::any_of(first, end, [&](const auto& old) { return old.second.In == card.In; });
}

bool FliesFrom(const PlacedCard& start, const PlacedCard& card)
{
    if (SquaredDistance(start.Place, card.Place) == 0)
        return false;
    if (start.ThingID == card.ThingID && card.In->IsGraveyard())
        return false;
    return start.In != card.In || card.In->Kind != ZoneKind::Stack;
}

Area Between(const Area& from, const Area& to, int64_t elapsed, int duration)
{
    const auto between = [&](int64_t a, int64_t b) {
        return int(a + (b - a) * elapsed / duration);
    };
    return {
        between(from.X, to.X), between(from.Y, to.Y), between(from.Width, to.Width),
        between(from.Height, to.Height)};
}

} // namespace

int FlightDuration(const Area& from, const Area& to, int table_width, int table_height)
{
    const int64_t diagonal = std::max<int64_t>(Squared(table_width, table_height), 1);
    const int64_t way = std::min(SquaredDistance(from, to), diagonal);
    return shortest_flight + int((longest_flight - shortest_flight) * way / diagonal);
}

void Flights::Remember(std::vector<PlacedCard> cards)
{
    if (!before_)
        before_ = std::move(cards);
}

void Flights::NoteFormerZones(const std::vector<ValdrinThing>& things)
{
    for (const ValdrinThing& thing : things)
        unknown_zone_cards_.try_emplace(thing.ThingId, thing.FromZone);
}

void Flights::Begin(const std::vector<PlacedCard>& cards, bool resized, const OriginOf& origin_of)
{
    PlacesByThing before;
    for (const PlacedCard& card : std::exchange(before_, {}).value_or(std::vector<PlacedCard>()))
        before.emplace(card.ThingID, dropped_ && IsSameCopy(card, *dropped_) ? *dropped_ : card);
    dropped_.reset();

    under_way_.clear();
    frames_ = 0;
    for (size_t number = 0; number < cards.size() && under_way_.size() < most_flights; ++number) {
        const PlacedCard& card = cards[number];
        if (resized && StaysInItsZone(card, before))
            continue;
        const auto former_zone = unknown_zone_cards_.find(card.ThingID);
        if (const PlacedCard* const start = StartOf(card, before)) {
            if (FliesFrom(*start, card))
                under_way_.push_back({number, start->Place, start->Place, start->In != card.In});
        } else if (former_zone != unknown_zone_cards_.end()) {
            if (const std::optional<Area> origin = origin_of(number, former_zone->second))
                under_way_.push_back({number, *origin, *origin, true});
        }
    }
    unknown_zone_cards_.clear();
}

void Flights::Step(uint32_t now, int table_width, int table_height, const GoalOf& goal_of)
{
    if (frames_ < 2) {
        ++frames_;
        start_ = now;
    }
    const int64_t elapsed = now - start_;
    for (Flight flight : std::exchange(under_way_, {})) {
        const std::optional<Area> goal = goal_of(flight.Card);
        if (!goal)
            continue;
        const int duration = FlightDuration(flight.From, *goal, table_width, table_height);
        if (elapsed > duration)
            continue;
        flight.Frame = Between(flight.From, *goal, elapsed, duration);
        under_way_.push_back(flight);
    }
}
