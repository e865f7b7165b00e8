// What the player of the toy game can do besides playing cards: stop, pass, choose the mana that
// pays, and take a land back.

#include "client/duel/question.h"
#include "practice/server/toy_game.h"

#include <algorithm>

namespace practice {

int KindOfMana(uint32_t answer)
{
    int kind = int(ManaAmounts().size()) - 1;
    while (kind > 0 && !(answer & ManaBit(kind)))
        --kind;
    return kind;
}

bool ToyGame::HasStopAt(TurnStage stage) const
{
    const uint32_t stops = active_ == 0 ? OwnTurnStops : OthersTurnStops;
    return player_ == Player::Plays && stops & 1u << (stage - StageUpkeep);
}

void ToyGame::StopAt(TurnStage stage)
{
    if (!HasStopAt(stage) || player_passes_ || player_asked_at_ == stage || Winner())
        return;
    stage_ = stage;
    AskToGoOn(0, "You have a stop at this step.");
}

void ToyGame::AskToGoOn(int seat, std::string text)
{
    if (seat == 0)
        player_asked_at_ = stage_;
    Ask(seat, PromptOkay | PromptHotKey, std::move(text),
        [this](uint32_t answer, auto) { player_passes_ |= answer == PromptHotKey; });
}

void ToyGame::Pay(int seat, const Step& then)
{
    ManaAmounts& pool = Seats[seat].Mana;
    const auto has_some = [](int amount) { return amount > 0; };
    const auto kinds = std::ranges::count_if(pool, has_some);
    if (kinds > 1)
        return Ask(
            seat, PromptAnyMana | PromptOnlyManaInPool | PromptCancel, "Which mana pays for it?",
            [this, seat, then, &pool](uint32_t answer, auto) {
                if (answer == PromptCancel)
                    return;
                if (pool[KindOfMana(answer)] == 0)
                    return Pay(seat, then);
                --pool[KindOfMana(answer)];
                then();
            });
    if (kinds == 1)
        --*std::ranges::find_if(pool, has_some);
    else
        UntappedLand(seat)->Set(ATTR_TAPPED, 1);
    then();
}

void ToyGame::TapForMana(ToyThing& land, const ToyAction& action)
{
    const ManaAmounts& pool = Seats[land.Controller].Mana;
    const ManaAmounts before = pool;
    land.Set(ATTR_TAPPED, 1);
    action.Does(*this, land);
    last_tap_ = {&land, {}};
    std::ranges::transform(pool, before, last_tap_->Gave.begin(), std::minus());
}

void ToyGame::Undo()
{
    ManaAmounts& pool = Seats[0].Mana;
    if (!WaitsForPlayer() || !question_->AfterAction || !last_tap_ ||
        !std::ranges::equal(pool, last_tap_->Gave, std::greater_equal()))
        return;
    std::ranges::transform(pool, last_tap_->Gave, pool.begin(), std::minus());
    std::exchange(last_tap_, {})->Land->Clear(ATTR_TAPPED);
}

} // namespace practice
