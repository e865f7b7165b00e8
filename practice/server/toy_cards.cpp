#include "practice/server/toy_cards.h"

#include "practice/server/toy_game.h"
#include "practice/server/toy_questions.h"

#include <algorithm>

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

void EnterAsGhost(ToyGame& game, ToyThing& card)
{
    EnterPlay(game, card);
    card.Set(ATTR_ASSIGN_AS_UNBLOCKED, 1);
}

void MakeAPigeon(ToyGame& game, ToyThing& card)
{
    game.Create(Pigeon, card.Controller, ZONE_IN_PLAY).Set(ATTR_SUMMONING_SICK, 1);
}

using enum ToyAction::Use;

constexpr ToyAction actions[] = {
    {Forest, Tap, "Add {G}", AddMana<Green>},
    {Mountain, Tap, "Add {R}", AddMana<Red>},
    {Plains, Tap, "Add {W}", AddMana<White>},
    {Island, Tap, "Add {U}", AddMana<Blue>},
    {Swamp, Tap, "Add {B}", AddMana<Black>},
    {KilnApprentice, Cast, "Cast this creature", EnterPlay},
    {GoatOfCivicPride, Cast, "Cast this creature", EnterPlay},
    {FoundryDragon, Cast, "Cast this creature", EnterPlay},
    {QueueWarden, Cast, "Cast this creature", EnterAndLookAtTopCard},
    {MunicipalHedge, Cast, "Cast this creature", EnterPlay},
    {Lamplighter, Cast, "Cast this creature", EnterPlay},
    {SealOfApproval, Cast, "Enchant your oldest creature", EnchantOldestCreature},
    {GullWithAPlan, Cast, "Cast this creature", EnterPlay},
    {CustomsHouse, Tap, "Add {W}", AddMana<White>},
    {CustomsHouse, Tap, "Add {U}", AddMana<Blue>},
    {.Card = CustomsHouse,
     .How = Tap,
     .Text = "Add {1}",
     .Does = AddMana<Colourless>,
     .IsHidden = true},
    {PettyCash, Cast, "Add three mana of one color", AddManaOfAColour},
    {BottomlessTipJar, Cast, "Cast this with up to five counters", EnterWithCounters},
    {TemporaryLabel, Cast, "Cast this and name a card", EnterAndNameACard},
    {ZoningDispute, Cast, "Cast this and name a land", EnterAndNameALand},
    {BrassUsher, Cast, "Cast this and name a creature type", EnterAndNameACreatureType},
    {GrassOnTheAgenda, Cast, "Take one of two piles of lands", ChooseAPileOfLands},
    {InterestAccrues, Cast, "A player loses 2 life", ChargeInterest},
    {SignHere, Cast, "Gain 3 life", GainThreeLife},
    {AndHere, Cast, "Your opponent reveals a card", LetOpponentReveal},
    {FinalNotice, Cast, "Destroy a creature", DestroyTargets, OneCreature},
    {UnscheduledFireworks, Cast, "Divide 3 damage", DamageTargets, ThreeDividedAmongAnyone},
    {TheOriginalStapler, Cast, "Tap two permanents", TapTargets, TwoPermanentsOfOneSeat},
    {Ballast, Cast, "Tap up to two creatures", TapTargets, UpToTwoCreatures},
    {PosthumousPromotion, Cast, "Bring back a creature", RaiseTargets, ADeadCreature},
    {MossOnTheSteps, Tap, "Add two mana of any colors", AddExtraMana, TwoExtraMana},
    {StampOfUndo, Cast, "Cast this artifact", EnterPlay},
    {StampOfUndo, Activate, "Tap a creature", TapTargets, ACreatureAndExtraMana},
    {StampOfUndo, Activate, "Deal 1 damage", DamageTargets, ACreatureOrPlayer},
    {PaperclipOfHolding, Discard, "Discard this for a Pigeon", MakeAPigeon},
    {RetiredGhost, Cast, "Cast this creature", EnterAsGhost},
};

} // namespace

std::span<const ToyAction> ToyActions()
{
    return actions;
}

const ToyAction* PlainActionOf(const ToyThing& card)
{
    static constexpr ToyAction land = {AnyOtherCard, Tap, "Add {1}", AddMana<Colourless>},
                               creature = {AnyOtherCard, Cast, "Cast this creature", EnterPlay},
                               artifact = {AnyOtherCard, Cast, "Cast this artifact", EnterPlay},
                               spell = {AnyOtherCard, Cast, "Gain 3 life", GainThreeLife};
    if (card.Printed(ATTR_SPLIT_LEFT) || std::ranges::count(actions, card.Card, &ToyAction::Card))
        return nullptr;
    if (card.Printed(ATTR_LAND))
        return &land;
    if (card.Printed(ATTR_HAS_CREATURE_TYPES))
        return &creature;
    return card.Printed(ATTR_ARTIFACT) ? &artifact : &spell;
}

std::vector<int> PlayersCards()
{
    return {
        Forest,
        Mountain,
        KilnApprentice,
        GoatOfCivicPride,
        FoundryDragon,
        Mountain,
        Forest,
        CustomsHouse,
        PettyCash,
        QueueWarden,
        BottomlessTipJar,
        TemporaryLabel,
        ZoningDispute,
        BrassUsher,
        GrassOnTheAgenda,
        InterestAccrues,
        SignHereAndHere,
        FinalNotice,
        UnscheduledFireworks,
        TheOriginalStapler,
        Ballast,
        PosthumousPromotion,
        MossOnTheSteps,
        StampOfUndo,
        PaperclipOfHolding,
        RetiredGhost};
}

std::vector<int> OpponentsCards()
{
    return {Plains,      QueueWarden,    MunicipalHedge, Island,
            Lamplighter, SealOfApproval, GullWithAPlan};
}

std::vector<int> OpponentsDeck()
{
    constexpr std::pair<ToyCard, int> copies[] = {
        {QueueWarden, 3},      {Lamplighter, 4},      {GullWithAPlan, 4},  {RegistrarOfWonders, 4},
        {BailiffOfTheDeep, 4}, {GoatOfCivicPride, 4}, {MunicipalHedge, 3}, {FoundryDragon, 2},
        {Plains, 6},           {Forest, 6},
    };
    std::vector<int> deck;
    for (const auto& [card, count] : copies)
        deck.insert(deck.end(), size_t(count), card);
    return deck;
}

} // namespace practice
