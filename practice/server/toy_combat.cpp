#include "client/duel/question.h"
#include "practice/server/toy_game.h"

#include <algorithm>

// The toy game's combat damage.

namespace practice {

namespace {

constexpr int most_damage = 1000; // whatever a client says

} // namespace

bool ToyThing::HasLethalDamage() const
{
    return Get(ATTR_DAMAGE) >= std::max(Printed(ATTR_TOUGHNESS), 1);
}

void ToyGame::Wound(int target, int amount, const ToyThing& source)
{
    amount = std::clamp(amount, 0, most_damage);
    const auto thing = std::ranges::find(things_, target, &ToyThing::ID);
    if (thing != things_.end())
        thing->Set(ATTR_DAMAGE, thing->Get(ATTR_DAMAGE) + amount);
    else if (target >= 0 && target < std::ssize(Seats) && amount > 0)
        LoseLife(target, amount, source.Printed(ATTR_COLOR));
}

// The player divides his blocked attacker's damage where there is more than one way.
void ToyGame::AskForDamage()
{
    damage_ = {};
    if (active_ != 0 || blockers_.empty())
        return;
    ToyThing& attacker = *attackers_.front();
    const bool tramples = attacker.Card == GoatOfCivicPride;
    const bool may_hit_player = tramples || attacker.Get(ATTR_ASSIGN_AS_UNBLOCKED);
    const int power = attacker.Printed(ATTR_POWER), least = tramples ? 1 : 0;
    if (power <= 0 || (blockers_.size() == 1 && !may_hit_player))
        return;

    const int spare = std::max(power - least * int(blockers_.size()), 0);
    damage_ = {attacker.ID, tramples ? DamageToAssign::Tramples : 0, power, {}};
    for (const ToyThing* blocker : blockers_)
        damage_.Damaging.push_back({blocker->ID, least, least, power});
    damage_.Damaging.front().Amount += spare;
    if (may_hit_player)
        damage_.Damaging.push_back({NextLivingSeat(), 0, 0, tramples ? spare : 0});

    stage_ = StageCombatDamage;
    attacker.Set(ATTR_EXTRA_HIGHLIGHT, 1);
    Ask(0, PromptDamageOkay, "Divide the combat damage.",
        [&attacker](auto, auto) { attacker.Clear(ATTR_EXTRA_HIGHLIGHT); });
}

void ToyGame::AssignDamage(int recipient, int amount)
{
    for (DamagingInfo& each : damage_.Damaging)
        if (each.Recipient == recipient)
            each.Amount = amount;
}

void ToyGame::DealDamage()
{
    if (attackers_.empty())
        return;
    const int attacked = NextLivingSeat();
    for (const ToyThing* blocker : blockers_)
        Wound(attackers_.front()->ID, blocker->Printed(ATTR_POWER), *blocker);
    for (const ToyThing* attacker : attackers_) {
        const bool is_blocked = attacker == attackers_.front() && !blockers_.empty();
        if (attacker->ID == damage_.DamageSource)
            for (const DamagingInfo& each : damage_.Damaging)
                Wound(each.Recipient, each.Amount, *attacker);
        else
            Wound(
                is_blocked ? blockers_.front()->ID : attacked, attacker->Printed(ATTR_POWER),
                *attacker);
    }
    stage_ = StageCombatDamage;
    Show("The creatures deal their damage.");
}

} // namespace practice
