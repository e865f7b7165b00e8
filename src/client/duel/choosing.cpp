#include "client/duel/choosing.h"

#include "client/duel/answering.h"
#include "client/duel/duel_card.h"
#include "client/duel/question.h"
#include "client/duel/table_marks.h"
#include "gui/event_routing.h"
#include "session/game_line.h"

void Choosing::Forget()
{
    targeting_.reset();
    damage_.reset();
    marks_.SetExtraMana({});
    ShowMarks();
}

void Choosing::Take(const GameState& state)
{
    things_ = state.Things;
    if (DamageAssignment damage(state.Damage, things_, seats_.NSeats); !damage.Fields().empty())
        damage_ = std::move(damage);
    ShowMarks();
}

bool Choosing::Begin(
    int thing_id, uint32_t action_id, const AttrList& card, unsigned modifiers,
    std::optional<int> dropped_on)
{
    Targeting targeting(thing_id, action_id, card, modifiers & MouseCtrl, things_);
    if (targeting.Now() == Targeting::Step::Complete) {
        line_.SendAnswer(targeting.ActionPacket());
        SendCurrentDamageAssignmentData();
        return true;
    }
    if (dropped_on)
        targeting.DropOn(*dropped_on);
    targeting_ = std::move(targeting);
    GoOn();
    return !targeting_;
}

bool Choosing::BarAnswered(uint32_t answer)
{
    if (!targeting_) {
        if (answer == PromptDamageOkay && !line_.Answered())
            SendCurrentDamageAssignmentData();
        damage_.reset();
        ShowMarks();
        return false;
    }
    if (answer == PromptCancel) {
        targeting_.reset();
        answering_.Uncover();
        marks_.SetExtraMana({});
        ShowMarks();
    } else if (answer == PromptOkay && targeting_->FinishTargetting()) {
        GoOn();
    }
    return true;
}

bool Choosing::PanelPressed(int item, int seat)
{
    if (!targeting_)
        return false;
    if (line_.Answered()) // by an undo, say: the action could no longer be sent
        return true;
    if (item == FaceItem ? targeting_->AddTarget(seat) : targeting_->AddAnExtraMana(uint32_t(item)))
        GoOn();
    return true;
}

void Choosing::CardPressed(ValdrinCardWindow& card)
{
    if (targeting_->AddTarget(card.ThingID) || targeting_->AddTarget(card.Whole().ThingID))
        GoOn();
}

// Asks for what is still missing, or sends the action. The mana that was picked for it stays in the
// pool until the next state.
void Choosing::GoOn()
{
    marks_.SetExtraMana(targeting_->ExtraMana());
    if (targeting_->Now() == Targeting::Step::Complete) {
        line_.SendAnswer(targeting_->ActionPacket());
        targeting_.reset();
        answering_.Withdraw();
    } else {
        answering_.Cover(targeting_->Asks());
    }
    ShowMarks();
}

void Choosing::SendCurrentDamageAssignmentData()
{
    if (!damage_)
        return;
    line_.Send(damage_->AssignmentPacket());
    damage_.reset();
    ShowMarks();
}

void Choosing::ShowMarks()
{
    std::vector<NumberField> fields;
    if (targeting_)
        fields = targeting_->Shares();
    else if (damage_)
        fields = damage_->Fields();
    marks_.SetFields(
        std::move(fields), [this](int thing, int value) { FieldChanged(thing, value); });

    std::optional<TableMarks::Offer> offer;
    if (targeting_ && targeting_->Now() == Targeting::Step::Targets) {
        const std::vector<int> legal = targeting_->LegalTargets(), chosen = targeting_->Targets();
        offer = {{legal.begin(), legal.end()}, {chosen.begin(), chosen.end()}};
    }
    marks_.SetOffer(std::move(offer));
}

void Choosing::FieldChanged(int thing, int value)
{
    if (targeting_)
        targeting_->ChangeShare(thing, value);
    else if (damage_)
        damage_->Change(thing, value);
    ShowMarks();
}
