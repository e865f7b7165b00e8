#pragma once

#include "client/duel/zones.h"
#include "gfx/area.h"

#include <functional>
#include <map>

// Cards that have a new place after a layout fly there from their old one. Plain data; places are
// on the screen.

// One card as a layout has left it.
struct PlacedCard {
    int ThingID;
    Area Place;
    const Zone* In; // null for one that the player has dropped outside its zone
    bool LinkCopy = false;
    int HostId = ValdrinThing::NoHost;
    std::array<int, 2> Sources = {-1, -1}; // things that it flies from when it is new itself
};

struct Flight {
    size_t Card; // its number in the new layout
    Area From;
    Area Frame;       // where it is now
    bool ChangesZone; // else it is seen only inside its own
};

class Flights {
public:
    // Before the cards' windows go. Only the first call after a layout counts.
    bool RemembersPlaces() const { return before_.has_value(); }
    void Remember(std::vector<PlacedCard> cards);

    // The player has moved a card by hand: it flies on from there.
    void NoteDrop(const PlacedCard& card) { dropped_ = card; }

    // A state says where its things were before, which matters for those that were out of sight.
    void NoteFormerZones(const std::vector<ValdrinThing>& things);

    // Where the new card with this number comes from when it was in this zone, if that has a place.
    using OriginOf = std::function<std::optional<Area>(size_t card, int zone_number)>;

    // After a layout. If that has changed the table's measures, a card that stays in its zone has
    // not moved.
    void Begin(const std::vector<PlacedCard>& cards, bool resized, const OriginOf& origin_of);

    // Works out the next frames. A card lands when its time is over or it has no goal any more.
    using GoalOf = std::function<std::optional<Area>(size_t card)>;
    void Step(uint32_t now, int table_width, int table_height, const GoalOf& goal_of);

    void LandAll() { under_way_.clear(); }
    const std::vector<Flight>& UnderWay() const { return under_way_; }

private:
    std::optional<std::vector<PlacedCard>> before_;
    std::optional<PlacedCard> dropped_;
    std::map<int, int> unknown_zone_cards_; // zone numbers by thing id, since the last layout

    std::vector<Flight> under_way_;
    int frames_ = 0; // the clock starts with the second, since the first picture takes long
    uint32_t start_ = 0;
};

// In ticks: longer for a longer way across the table.
int FlightDuration(const Area& from, const Area& to, int table_width, int table_height);
