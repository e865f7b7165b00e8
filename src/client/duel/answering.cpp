#include "client/duel/answering.h"

#include "base/log.h"
#include "client/duel/prompt_bar.h"
#include "client/duel/question.h"
#include "client/duel/status_panel.h"
#include "client/main_window.h"
#include "client/tutorial/tutorial.h"
#include "net/packet_types.h"
#include "session/game_line.h"

namespace {

constexpr const char* attention_sound = "sounds/chirp.wav";

bool IsMana(int item)
{
    return item != FaceItem && item != GraveyardItem;
}

} // namespace

void Answering::Forget(bool waits)
{
    Ask({waits ? PromptMode::ReplayControls : PromptMode::Idle});
    bar_.SetNeedsPlayer(false);
}

void Answering::Take(const TurnStep& step, bool may_answer)
{
    if (step.PromptFlags == 0)
        prompt_was_idle_ = true;
    if (step.PromptFlags == 0 || !may_answer) {
        Question same = asked_;
        same.Text = step.Text;
        return Ask(std::move(same));
    }

    if (step.PromptFlags & PromptNumber)
        Log("Got a turn step -- flags %x min/max %d %d", step.PromptFlags, step.Minimum,
            step.Maximum);
    Ask({PromptMode::ServerPrompt, step.PromptFlags, step.Minimum, step.Maximum, step.Text});
    if (!ScriptSoundsEnabled(seats_.Script))
        return;
    const bool sounds = std::exchange(prompt_was_idle_, false) || step.PromptFlags & PromptAnyMana;
    ActivateWindowAndOrBeep(&bar_, sounds ? attention_sound : "");
}

void Answering::Ask(Question question)
{
    asked_ = std::move(question);
    Cover(asked_);
}

void Answering::Cover(const Question& question)
{
    const PromptMode before = bar_.Shown().Mode;
    const bool choice_begins = before != PromptMode::Targeting && before != PromptMode::ExtraMana;
    if (question.Mode == PromptMode::ExtraMana && choice_begins)
        ActivateWindowAndOrBeep(&bar_, attention_sound);
    bar_.Show(question);
    own_panel_.OfferMana(question.Flags);
}

void Answering::BarAnswered(uint32_t answer, uint32_t value)
{
    if (asked_.Mode == PromptMode::ServerPrompt)
        SendNetButton(answer, value);
}

void Answering::PanelPressed(int item, int seat)
{
    if (item == FaceItem)
        SendAnswer(PromptPlayer, uint32_t(seat));
    else if (IsMana(item) && asked_.Flags & uint32_t(item))
        SendAnswer(uint32_t(item), 0);
}

void Answering::PanelRightPressed(int item)
{
    if (IsMana(item))
        SendAnswer(uint32_t(item) | PromptRightButton, 0);
}

void Answering::SendNetButton(uint32_t answer, uint32_t value)
{
    if (SendAnswer(answer, value))
        Ask({});
}

bool Answering::SendAnswer(uint32_t answer, uint32_t value)
{
    return line_.SendAnswer(Packet(PacketPromptAnswer).U32(answer).U32(value));
}
