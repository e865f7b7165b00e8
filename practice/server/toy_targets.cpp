#include "practice/server/toy_targets.h"

#include "cards/attribute_families.h"
#include "client/duel/question.h"
#include "practice/server/toy_game.h"

#include <algorithm>

namespace practice {

namespace {

constexpr int any_colour = 0x1F, green_mana = 3;

using Things = std::vector<ToyThing*>;

// The last seat first: who takes the first choice for seat 0 then hits the others.
Things OfAllSeats(ToyGame& game, int zone)
{
    Things things;
    for (int seat = int(game.Seats.size()) - 1; seat >= 0; --seat)
        std::ranges::copy(game.In(zone, seat), std::back_inserter(things));
    return things;
}

std::vector<int> IdsOf(const Things& things)
{
    std::vector<int> ids;
    for (const ToyThing* thing : things)
        ids.push_back(thing->ID);
    return ids;
}

std::vector<int> CreaturesIn(ToyGame& game, int zone)
{
    Things things = OfAllSeats(game, zone);
    std::erase_if(things, [](ToyThing* thing) { return !thing->Printed(ATTR_HAS_CREATURE_TYPES); });
    return IdsOf(things);
}

std::vector<int> CreaturesAndPlayers(ToyGame& game)
{
    std::vector<int> targets = CreaturesIn(game, ZONE_IN_PLAY);
    for (int seat = int(game.Seats.size()) - 1; seat >= 0; --seat)
        if (game.Seats[seat].Life > 0)
            targets.push_back(seat);
    return targets;
}

Asked WithGroups(const std::vector<ToyGroup>& groups, AttrList action = {})
{
    for (const ToyGroup& group : groups) {
        if (group.Candidates.empty())
            return {};
        AddTargetGroup(group, action);
    }
    return action;
}

AttrList ExtraMana(int amount)
{
    return MKALIST({{ATTR_EXTRA_MANA, amount}, {ATTR_EXTRA_MANA_COLOURS, any_colour}});
}

// Those of a card's targets that are things, and in this zone.
Things TargetsIn(ToyGame& game, const ToyThing& card, int zone)
{
    Things things = OfAllSeats(game, zone);
    std::erase_if(things, [&](const ToyThing* thing) {
        return std::ranges::count(card.Chosen.Targets, thing->ID) == 0;
    });
    return things;
}

} // namespace

void AddTargetGroup(const ToyGroup& group, AttrList& action)
{
    AttrList attributes =
        MKALIST({{ATTR_GROUP_MIN, group.Minimum}, {ATTR_GROUP_MAX, group.Maximum}});
    if (group.Hint)
        SetAttrValue(ATTR_TARGET_HINT, group.Hint, attributes);
    if (group.SameController)
        SetAttrValue(ATTR_SAME_CONTROLLER, 1, attributes);

    AttrList candidates;
    for (uint32_t at = 0; at < group.Candidates.size(); ++at) {
        const int target = group.Candidates[at];
        SetAttrValue(ATTR_TARGET + at, target, candidates);
        if (std::ranges::count(group.Musts, target) > 0)
            SetAttrValue(ATTR_MUST_TARGET + at, target, candidates);
    }

    uint32_t number = 0;
    while (FindAttr(ATTR_TARGET_GROUP + number, action))
        ++number;
    SetAttrValue(ATTR_TARGET_GROUP + number, std::move(attributes), action);
    SetAttrValue(ATTR_TARGET_CANDIDATES + number, std::move(candidates), action);
}

ToyChoice FirstChoice(const AttrList& asked)
{
    ToyChoice choice;
    for (const AttributeElement& candidates : AttrFamily(ATTR_TARGET_CANDIDATES, asked))
        choice.Targets.push_back(GetAttrValue(ATTR_TARGET, 0, candidates.ListValue));
    if (GetAttrValue(ATTR_DIVIDED, 0, asked))
        choice.Amounts = {
            GetAttrValue(ATTR_GROUP_MAX, 0, GetAttrValueList(ATTR_TARGET_GROUP, asked))};
    choice.Mana.assign(size_t(GetAttrValue(ATTR_EXTRA_MANA, 0, asked)), green_mana);
    return choice;
}

// What they ask for

Asked OneCreature(ToyGame& game)
{
    return WithGroups({{.Candidates = CreaturesIn(game, ZONE_IN_PLAY), .Hint = "a creature"}});
}

Asked ThreeDividedAmongAnyone(ToyGame& game)
{
    return WithGroups(
        {{.Candidates = CreaturesAndPlayers(game), .Maximum = 3}}, MKALIST({{ATTR_DIVIDED, 1}}));
}

Asked TwoPermanentsOfOneSeat(ToyGame& game)
{
    const std::vector<int> permanents = IdsOf(OfAllSeats(game, ZONE_IN_PLAY));
    return WithGroups({
        {.Candidates = permanents, .Hint = "a permanent", .SameController = true},
        {.Candidates = permanents, .Hint = "another of that player's"},
    });
}

Asked UpToTwoCreatures(ToyGame& game)
{
    Things hedges = OfAllSeats(game, ZONE_IN_PLAY);
    std::erase_if(hedges, [](const ToyThing* thing) { return thing->Card != MunicipalHedge; });
    return WithGroups({{CreaturesIn(game, ZONE_IN_PLAY), 0, 2, IdsOf(hedges)}});
}

Asked ADeadCreature(ToyGame& game)
{
    return WithGroups(
        {{.Candidates = CreaturesIn(game, ZONE_GRAVEYARD), .Hint = "a creature in a graveyard"}});
}

Asked TwoExtraMana(ToyGame&)
{
    return ExtraMana(2);
}

Asked ACreatureAndExtraMana(ToyGame& game)
{
    return WithGroups({{CreaturesIn(game, ZONE_IN_PLAY)}}, ExtraMana(1));
}

Asked ACreatureOrPlayer(ToyGame& game)
{
    return WithGroups({{CreaturesAndPlayers(game)}});
}

// What they do

void DestroyTargets(ToyGame& game, ToyThing& card)
{
    for (ToyThing* target : TargetsIn(game, card, ZONE_IN_PLAY))
        game.Bury(*target);
}

void DamageTargets(ToyGame& game, ToyThing& card)
{
    const ToyChoice& choice = card.Chosen;
    for (size_t at = 0; at < choice.Targets.size(); ++at)
        game.Wound(choice.Targets[at], at < choice.Amounts.size() ? choice.Amounts[at] : 1, card);
    for (ToyThing* target : TargetsIn(game, card, ZONE_IN_PLAY))
        if (target->HasLethalDamage())
            game.Bury(*target);
}

void TapTargets(ToyGame& game, ToyThing& card)
{
    for (ToyThing* target : TargetsIn(game, card, ZONE_IN_PLAY))
        target->Set(ATTR_TAPPED, 1);
}

void RaiseTargets(ToyGame& game, ToyThing& card)
{
    for (ToyThing* target : TargetsIn(game, card, ZONE_GRAVEYARD)) {
        game.Move(*target, ZONE_IN_PLAY);
        target->Controller = card.Controller;
    }
}

void AddExtraMana(ToyGame& game, ToyThing& card)
{
    ManaAmounts& pool = game.Seats[card.Controller].Mana;
    for (const int kind : card.Chosen.Mana)
        if (kind >= 0 && kind < std::ssize(pool))
            ++pool[kind];
}

// The stack

void ToyGame::Activate(ToyThing& source, const ToyAction& action)
{
    ToyThing& ability = Create(source.Card, source.Controller, ZONE_STACK);
    ability.Chosen = source.Chosen;
    ability.Marks = MKALIST(
        {{ATTR_CARD_ID, 0}, {ATTR_EFFECT_CARD, source.Card}, {ATTR_ANIM_SOURCE, source.ID}});
    SetAttrValue(ATTR_EFFECT_TEXT, action.Text, ability.Marks);
    ShowOnStack(ability, Seats[source.Controller].Name + " uses an ability.");
    Next([this, &ability, &action] {
        action.Does(*this, ability);
        Move(ability, Nowhere);
    });
}

// What has targets waits, so that the player can look at its arrows. With a deck of his own he
// knows what he does, and nobody else aims.
void ToyGame::ShowOnStack(ToyThing& thing, std::string text)
{
    const ToyChoice& choice = thing.Chosen;
    for (uint32_t at = 0; at < choice.Targets.size(); ++at)
        thing.Set(ATTR_TARGET + at, choice.Targets[at]);
    for (uint32_t at = 0; at < choice.Amounts.size(); ++at)
        thing.Set(ATTR_TARGET_AMOUNT + at, choice.Amounts[at]);
    if (choice.Targets.empty() || brings_deck_)
        Show(std::move(text));
    else
        Ask(0, PromptOkay, std::move(text), [](auto, auto) {});
}

} // namespace practice
