#pragma once

#include "cards/attribute_buckets.h"

#include <array>
#include <forward_list>
#include <vector>

// The objects that the rules of the game work on. The servers make them; the client only lets go of
// one with the last attribute that refers to it (AttributeElement::ThingRef). Main thread only.

struct ContinuousEffect;

// Make it with std::make_shared. It owns its effects.
struct GameThing {
    GameThing();
    ~GameThing();
    GameThing(const GameThing&) = delete;

    AttributeList Printed, Current;
    std::array<AttrList, 16> Changes; // from the one to the other, step by step
    AttrList Abilities, Memory;
    std::vector<ContinuousEffect*> Effects;
    std::forward_list<AttributeList> Held; // what others have put on it
};

// What an object does to others for as long as it lasts. Make it with new.
struct ContinuousEffect {
    explicit ContinuousEffect(GameThing* owner); // null for none
    ~ContinuousEffect();
    ContinuousEffect(const ContinuousEffect&) = delete;

    GameThing* const Owner;
    AttrList Condition, Change;
    std::vector<int> Things; // the ids of those that it changes
};

// All there are, in the order of their making.
extern std::vector<GameThing*> GThingList;
extern std::vector<ContinuousEffect*> ContinuousEffectList;
