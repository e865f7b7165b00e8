#pragma once

#include "client/game_script.h"
#include "client/tutorial/script_commands.h"

// The interpreter of a tutorial's script. It runs commands until one waits or fails, and goes on
// when the game or the player does what it waits for. It knows no window. Main thread only.

// What a script acts on.
class ScriptStage {
public:
    virtual void SendStep() = 0;
    virtual void ShowPopup(const PopupContent& content) = 0;
    virtual void HidePopup() = 0;
    virtual Result<Done> ApplyPreferences(const std::string& file) = 0;
    virtual void ShowGraveyard(int seat, bool shown) = 0;
    virtual void PlaySound(const std::string& file) = 0;
    virtual void ScriptHasRun() = 0; // its arrows and options may be others
    virtual void EndTutorial() = 0;

    virtual int ActivePlayer() const = 0;
    virtual std::optional<int> ThingOf(const NamedCard& card) const = 0;

protected:
    ~ScriptStage() = default;
};

enum class InputVerdict {
    GoOn, // as in any game
    Ignore,
    Taken, // the script has gone on, and nothing else is to happen
};

class ScriptState {
public:
    ScriptState(SExpr script, int seats, ScriptStage& stage);

    void NextScriptCommand();

    // What may let it go on.
    void HandleScriptedGameStep(int turn, int step);
    void HearChatLine(std::string_view line);
    InputVerdict Judge(const TableInput& input);
    void SkipToNextTurn();
    void OkayPressed(); // may end the tutorial
    void AnswerPressed(int answer);

    bool Has(ScriptOption option) const { return options_ & option; }
    const AwaitedInput& Awaited() const { return wait_; }
    const std::vector<PendingArrow>& PendingArrows() const { return arrows_; }

private:
    // Until the next resumption.
    struct GameWait {
        int StepsLeft = 0;
        int Step = -1;
        int Player = -1;   // in whose turn that step must come; -1 for anybody's
        int64_t Turn = -1; // also where fast-forward ends
        std::string ChatText;
    };

    void ClearState(int64_t turn);
    void PlayOn(WaitBit until);
    InputVerdict VerdictOn(const TableInput& input) const;
    InputVerdict VerdictOnCard(const TableInput& input) const;

    // False when the command has failed.
    bool Do(const ScriptCommand::Failure& failure);
    bool Do(const ScriptCommand::Nothing& nothing);
    bool Do(const ScriptCommand::PlaySteps& play);
    bool Do(const ScriptCommand::PlayUntilTurn& play);
    bool Do(const ScriptCommand::PlayUntilStep& play);
    bool Do(const ScriptCommand::PlayUntilChat& play);
    bool Do(const ScriptCommand::ShowPopup& popup);
    bool Do(const ScriptCommand::Query& query);
    bool Do(const AwaitedInput& input);
    bool Do(const PendingArrow& arrow);
    bool Do(const ScriptCommand::PlaySound& sound);
    bool Do(const ScriptCommand::SetPrefs& prefs);
    bool Do(const ScriptCommand::ShowGraveyard& graveyard);
    bool Do(const ScriptCommand::SetOption& option);

    ScriptStage& stage_;
    const int seats_;
    std::vector<SExpr> commands_;
    size_t cursor_ = 0;

    unsigned options_ = 0;
    int turn_number_ = 0;
    AwaitedInput wait_; // its bits are also those of the game's waits
    GameWait game_;
    std::vector<PendingArrow> arrows_;
    ScriptCommand::Query query_{}; // the last one asked
};
