#pragma once

#include "cards/attribute_lists.h"

#include <optional>
#include <vector>

// The toy game's cards that want targets or extra mana (toy_cards.cpp): what they ask for, in the
// attributes of an action, and what they then do.

namespace practice {

class ToyGame;
struct ToyThing;

// The targets of one kind that an action asks for.
struct ToyGroup {
    std::vector<int> Candidates;
    int Minimum = 1, Maximum = 1;
    std::vector<int> Musts = {};
    const char* Hint = nullptr;
    bool SameController = false;
};
void AddTargetGroup(const ToyGroup& group, AttrList& action);

// What came with an action. Nobody checks it against what was asked.
struct ToyChoice {
    std::vector<int> Targets, Amounts;
    std::vector<int> Mana; // kinds
};

// That of the built-in opponent: the first candidate of each group.
ToyChoice FirstChoice(const AttrList& asked);

// Nothing while there are too few candidates.
using Asked = std::optional<AttrList>;
Asked OneCreature(ToyGame& game);
Asked ThreeDividedAmongAnyone(ToyGame& game);
Asked TwoPermanentsOfOneSeat(ToyGame& game);
Asked UpToTwoCreatures(ToyGame& game);
Asked ADeadCreature(ToyGame& game);
Asked TwoExtraMana(ToyGame& game);
Asked ACreatureAndExtraMana(ToyGame& game);
Asked ACreatureOrPlayer(ToyGame& game);

void DestroyTargets(ToyGame& game, ToyThing& card);
void DamageTargets(ToyGame& game, ToyThing& card); // by 1, unless amounts came with them
void TapTargets(ToyGame& game, ToyThing& card);
void RaiseTargets(ToyGame& game, ToyThing& card);
void AddExtraMana(ToyGame& game, ToyThing& card);

} // namespace practice
