#include "client/tutorial/script_state.h"

#include "base/log.h"
#include "client/duel/question.h"

namespace {

constexpr int popup_okay = -1; // as a ClickId

} // namespace

ScriptState::ScriptState(SExpr script, int seats, ScriptStage& stage)
    : stage_(stage), seats_(seats), commands_(std::move(script.Children))
{
    if (!commands_.empty() && commands_[0].Type != SExpr::List)
        commands_.clear();
}

void ScriptState::ClearState(int64_t turn)
{
    wait_ = {};
    game_ = {.Turn = turn};
    arrows_.clear();
}

// A command that fails stays the current one.
void ScriptState::NextScriptCommand()
{
    const int64_t saved_turn = game_.Turn;
    ClearState(turn_number_);
    while (cursor_ < commands_.size()) {
        const ScriptCommand command = ReadScriptCommand(commands_[cursor_], seats_);
        const bool done = std::visit([this](const auto& does) { return Do(does); }, command.Does);
        Log("cur script command = %s", command.Word.c_str());
        if (!done)
            break;
        ++cursor_;
        if (Has(FastForward))
            game_.Turn = saved_turn;
        if (Has(FastForward) ? wait_.WaitFor & WaitForGame : wait_.WaitFor)
            break;
    }
    stage_.ScriptHasRun();
}

// What lets it go on

void ScriptState::HandleScriptedGameStep(int turn, int step)
{
    turn_number_ = turn;
    if (Has(FastForward) && game_.Turn <= turn) {
        options_ &= ~FastForward;
        if (!(wait_.WaitFor & WaitForGame))
            NextScriptCommand();
    }
    if (wait_.WaitFor & WaitForChat)
        stage_.SendStep();

    bool reached;
    if (wait_.WaitFor & WaitForSteps)
        reached = --game_.StepsLeft == 0;
    else if (wait_.WaitFor & WaitForStep)
        reached = (game_.Step <= step || game_.Turn < turn) &&
                  (game_.Player == -1 || game_.Player == stage_.ActivePlayer());
    else if (wait_.WaitFor & WaitForTurn)
        reached = turn >= game_.Turn;
    else
        return;
    reached ? NextScriptCommand() : stage_.SendStep();
}

void ScriptState::HearChatLine(std::string_view line)
{
    if (!Has(UpdatesSuppressed) && wait_.WaitFor & WaitForChat &&
        line.find(game_.ChatText) != line.npos)
        NextScriptCommand();
}

// A step that is on its way is still awaited, or the game would get ahead of the script.
void ScriptState::SkipToNextTurn()
{
    if (Has(FastForward))
        return;
    options_ |= FastForward;
    game_.Turn = int64_t(turn_number_) + 1;
    if (wait_.WaitFor & WaitForGame)
        stage_.ScriptHasRun();
    else
        NextScriptCommand();
}

void ScriptState::OkayPressed()
{
    if (!(wait_.WaitFor & WaitForClick) || wait_.ClickId != popup_okay)
        return;
    if (Has(OkayEndsTutorial))
        return stage_.EndTutorial();
    ClearState(-1);
    NextScriptCommand();
}

void ScriptState::AnswerPressed(int answer)
{
    stage_.ShowPopup(answer == query_.CorrectAnswer ? query_.RightReply : query_.WrongReply);
    wait_.WaitFor = WaitForClick;
    wait_.ClickId = popup_okay;
}

InputVerdict ScriptState::Judge(const TableInput& input)
{
    const InputVerdict verdict = VerdictOn(input);
    if (verdict == InputVerdict::Taken)
        NextScriptCommand();
    return verdict;
}

InputVerdict ScriptState::VerdictOn(const TableInput& input) const
{
    using enum InputVerdict;
    const unsigned bits = wait_.WaitFor;
    const bool is_awaited = input.Value == wait_.ClickId;
    switch (input.What) {
    case TableInput::PanelPress:
        if (bits & WaitForClick && is_awaited &&
            (input.Value != FaceItem || input.On == wait_.Seat))
            return Taken;
        return bits & (WaitForClick | WaitForCard) ? Ignore : GoOn;
    case TableInput::BarButton:
        if (bits & WaitForButton && is_awaited)
            return Taken;
        return bits & (WaitForClick | WaitForCard | WaitForButton) ? Ignore : GoOn;
    default:
        return VerdictOnCard(input);
    }
}

// A drop never takes an action, not even when the script waits for nothing.
InputVerdict ScriptState::VerdictOnCard(const TableInput& input) const
{
    using enum InputVerdict;
    const bool is_drop = input.What >= TableInput::DropToPlay;
    const bool is_action =
        input.What == TableInput::CardClick || input.What == TableInput::MenuEntry;
    if (wait_.WaitFor == 0 && is_action && Has(FastForward))
        return Taken;
    if (wait_.WaitFor == 0)
        return is_drop ? Ignore : GoOn;
    if (wait_.WaitFor != WaitForCard)
        return Ignore;

    const auto is_awaited = [this](const NamedCard& card, int thing, int half) {
        const std::optional<int> awaited = stage_.ThingOf(card);
        return awaited == thing || awaited == half;
    };
    const auto if_so = [](bool condition, InputVerdict then) { return condition ? then : Ignore; };
    const bool needs_drag = wait_.Drag != AwaitedInput::Nothing, needs_menu = wait_.MenuEntry != 0;
    if (input.What == TableInput::MenuEntry) // only the awaited card has opened one
        return if_so(!needs_drag && (!needs_menu || input.Value == wait_.MenuEntry), Taken);
    if (!is_awaited(wait_.Card, input.On, input.OnHalf))
        return Ignore;
    switch (input.What) {
    case TableInput::CardMenu:
        return if_so(!needs_drag, GoOn);
    case TableInput::CardLift:
        return if_so(!needs_menu, GoOn);
    case TableInput::DropOnCard:
        return if_so(
            wait_.Drag == AwaitedInput::AtCard &&
                is_awaited(wait_.Target, input.Value, input.ValueHalf),
            Taken);
    case TableInput::DropOnSelf:
        return if_so(wait_.Drag == AwaitedInput::AtPlayer, Taken);
    case TableInput::DropOnOpponent:
        return if_so(wait_.Drag == AwaitedInput::AtOpponent, Taken);
    default:
        return if_so(!needs_drag && !needs_menu, Taken);
    }
}

// The commands

bool ScriptState::Do(const ScriptCommand::Failure& failure)
{
    if (failure.HidesPopup)
        stage_.HidePopup();
    if (!failure.Reason.empty())
        Log("%s", failure.Reason.c_str());
    return false;
}

bool ScriptState::Do(const ScriptCommand::Nothing& nothing)
{
    if (nothing.Remark)
        Log("%s", nothing.Remark);
    return true;
}

void ScriptState::PlayOn(WaitBit until)
{
    if (until != WaitForChat)
        stage_.HidePopup();
    wait_.WaitFor |= until;
    stage_.SendStep();
}

bool ScriptState::Do(const ScriptCommand::PlaySteps& play)
{
    game_.StepsLeft = play.Count;
    PlayOn(WaitForSteps);
    return true;
}

bool ScriptState::Do(const ScriptCommand::PlayUntilTurn& play)
{
    game_.Turn = play.Turn ? *play.Turn : int64_t(turn_number_) + 1;
    PlayOn(WaitForTurn);
    return true;
}

bool ScriptState::Do(const ScriptCommand::PlayUntilStep& play)
{
    game_.Step = play.Step;
    game_.Player = play.Player.value_or(-1);
    if (play.Player && *play.Player != stage_.ActivePlayer())
        ++game_.Turn;
    PlayOn(WaitForStep);
    return true;
}

bool ScriptState::Do(const ScriptCommand::PlayUntilChat& play)
{
    game_.ChatText = play.Text;
    PlayOn(WaitForChat);
    return true;
}

bool ScriptState::Do(const ScriptCommand::ShowPopup& popup)
{
    stage_.ShowPopup(popup.Content);
    if (popup.EndsTutorial)
        options_ |= OkayEndsTutorial;
    if (popup.Content.HasOkay)
        Do(AwaitedInput{.WaitFor = WaitForClick, .ClickId = popup_okay});
    return true;
}

bool ScriptState::Do(const ScriptCommand::Query& query)
{
    query_ = query;
    stage_.ShowPopup(query.Question);
    wait_.WaitFor |= WaitForButton;
    return true;
}

bool ScriptState::Do(const AwaitedInput& input)
{
    wait_ = input;
    game_ = {};
    return true;
}

bool ScriptState::Do(const PendingArrow& arrow)
{
    arrows_.push_back(arrow);
    return true;
}

bool ScriptState::Do(const ScriptCommand::PlaySound& sound)
{
    stage_.PlaySound(sound.File);
    return true;
}

bool ScriptState::Do(const ScriptCommand::SetPrefs& prefs)
{
    const Result<Done> applied = stage_.ApplyPreferences(prefs.File);
    return applied || Do(ScriptCommand::Failure{applied.Reason(), false});
}

bool ScriptState::Do(const ScriptCommand::ShowGraveyard& graveyard)
{
    if (!graveyard.Shown || !Has(UpdatesSuppressed))
        stage_.ShowGraveyard(graveyard.Seat, graveyard.Shown);
    return true;
}

bool ScriptState::Do(const ScriptCommand::SetOption& option)
{
    options_ = option.On ? options_ | option.Option : options_ & ~option.Option;
    return true;
}
