#include "practice/server/toy_cards.h"

#include "practice/server/toy_game.h"

namespace practice {

namespace {

enum ManaKind { Colourless, Black, Blue, Green, Red, White };

template <ManaKind Kind>
void AddMana(ToyGame& game, ToyThing& land)
{
    ++game.Seats[land.Controller].Mana[Kind];
}

void EnterPlay(ToyGame& game, ToyThing& card)
{
    game.Move(card, ZONE_IN_PLAY);
}

// A spell that goes nowhere else ends in the graveyard.
void EnchantOldestCreature(ToyGame& game, ToyThing& aura)
{
    const std::vector<ToyThing*> creatures = game.Creatures(aura.Controller);
    if (creatures.empty())
        return;
    EnterPlay(game, aura);
    aura.Set(ATTR_LINKED_TO, creatures.front()->ID);
}

using enum ToyAction::Use;

constexpr ToyAction actions[] = {
    {Forest, Tap, "Add {G}", AddMana<Green>},
    {Mountain, Tap, "Add {R}", AddMana<Red>},
    {Plains, Tap, "Add {W}", AddMana<White>},
    {Island, Tap, "Add {U}", AddMana<Blue>},
    {KilnApprentice, Cast, "Cast this creature", EnterPlay},
    {GoatOfCivicPride, Cast, "Cast this creature", EnterPlay},
    {FoundryDragon, Cast, "Cast this creature", EnterPlay},
    {QueueWarden, Cast, "Cast this creature", EnterPlay},
    {MunicipalHedge, Cast, "Cast this creature", EnterPlay},
    {Lamplighter, Cast, "Cast this creature", EnterPlay},
    {SealOfApproval, Cast, "Enchant your oldest creature", EnchantOldestCreature},
    {GullWithAPlan, Cast, "Cast this creature", EnterPlay},
};

} // namespace

std::span<const ToyAction> ToyActions()
{
    return actions;
}

std::vector<int> PlayersCards()
{
    return {Forest, Mountain, KilnApprentice, GoatOfCivicPride, FoundryDragon, Mountain, Forest};
}

std::vector<int> OpponentsCards()
{
    return {Plains,      QueueWarden,    MunicipalHedge, Island,
            Lamplighter, SealOfApproval, GullWithAPlan};
}

} // namespace practice
