#pragma once

#include "client/duel/game_state.h"
#include "preferences/pref_vars.h"

#include <deque>
#include <map>

// The places of a duel's table where cards are shown, and which things each of them holds. Plain
// data.

enum class ZoneKind {
    // Each seat has one of these.
    InPlay,
    Hand,
    Graveyard,
    Library,
    Sideboard,
    Removed,
    Madness,
    Shields,
    GraveyardPile, // the graveyard once more, small and always in sight
    Triggers,

    SelectPile, // two to choose from; their "seats" are 0 and 1
    Stack,
    Unknown, // made when a state names a zone that none of the others shows
};

enum ZoneFlag : unsigned {
    ZoneSimple = 0x1,           // its cards lie in their order, not by their kinds
    ZoneNeverWraps = 0x4,       // in one row
    ZoneStacked = 0x8,          // in piles as high as the zone
    ZoneOnlyWithContent = 0x10, // shown while it holds something
    ZoneKeepsAttached = 0x80,   // also shows those of its own that stand beside others elsewhere
    ZoneDescending = 0x100,     // the newest first, at the bottom and in front
    ZoneUnlimited = 0x400,      // in one pile, however high
};

// What all zones of a kind have in common.
struct ZoneRules {
    enum Belonging { ToNobody, BySeat, ByController };

    int Number; // ZONE_*
    Belonging Belongs;
    unsigned Flags;
    PrefVars Prefs;
    const char* Title; // of its frame, with the seat's name; null without a frame
    const char* Backdrop;
};

const ZoneRules& RulesOf(ZoneKind kind);

using ThingList = std::deque<ValdrinThing>;

// The order that the player gives his hand. It forgets a card that leaves.
class HandOrder {
public:
    // These count from the next Sort on. A card goes to the far side of the other.
    void MoveBeside(int thing_id, int other_id);
    void MoveToEnd(int thing_id);

    void Sort(ThingList& things);

private:
    int64_t Priority(int thing_id) const;

    std::map<int, int64_t> priorities_; // by thing id; the highest stands on the left
};

struct Zone {
    ZoneKind Kind;
    int Seat;
    unsigned Flags;
    AttrList Pattern; // that its things match
    ThingList Things;

    // Only a hand uses these.
    HandOrder Order;
    int Room = 0; // for how many cards it is laid out

    int Number() const { return GetAttrValue(ATTR_ZONE, 0, Pattern); }

    bool IsGraveyard() const
    {
        return Kind == ZoneKind::Graveyard || Kind == ZoneKind::GraveyardPile;
    }

    // Those that are not just the half of another.
    int CardCount() const;
};

class Zones {
public:
    explicit Zones(int seats);

    // Replaces the things of all zones. New zones may come behind the others; none ever goes or
    // moves in memory.
    void Place(const std::vector<ValdrinThing>& things);

    std::deque<Zone> All;

private:
    Zone& Add(ZoneKind kind, int seat, int number);
    void PlaceInPiles(const ValdrinThing& thing);
    void PlaceByPattern(const ValdrinThing& thing);
    bool PlaceBesideHosts(const ValdrinThing& thing);
    bool AddAttachedThing(const ValdrinThing& thing, Zone& zone, int host, bool link_copy);
    void Insert(ValdrinThing copy, Zone& zone);

    int last_serial_ = 0;
};
