#pragma once

#include "client/tutorial/script_state.h"
#include "client/tutorial/tutorial_arrows.h"

#include <memory>

class GameLine;
class ScriptPopupDialog;
struct Seating;

// That of the duel's recorded game, which makes it a tutorial; else that of any other game, also
// when the script is damaged.
std::unique_ptr<GameScript> OpenGameScript(
    ValdrinPlayWindow& duel, Seating& seats, GameLine& line, const GUIObject& prompt_bar);

// Joins a script to the duel window that owns it. Main thread only.
class Tutorial final : public GameScript, private ScriptStage {
public:
    // It does nothing with the duel's pieces before Start.
    Tutorial(
        SExpr script, ValdrinPlayWindow& duel, Seating& seats, GameLine& line,
        const GUIObject& prompt_bar);

    ScriptState Script;
    const TutorialArrows& Arrows() const { return arrows_; }

    void Start() override;
    bool LetsPass(const TableInput& input) override;
    void TakeStep(const TurnStep& step) override;
    void HearChatLine(std::string_view line) override { Script.HearChatLine(line); }
    void SkipToNextTurn() override { Script.SkipToNextTurn(); }
    std::optional<int> HandCardSize() const override { return prefs_.HandSize; }
    void PlaceArrows() override;
    void DrawArrows() const override { arrows_.Draw(); }

private:
    void SendStep() override;
    void ShowPopup(const PopupContent& content) override;
    void HidePopup() override;
    Result<Done> ApplyPreferences(const std::string& file) override;
    void ShowGraveyard(int seat, bool shown) override;
    void PlaySound(const std::string& file) override;
    void ScriptHasRun() override;
    void EndTutorial() override;
    int ActivePlayer() const override;
    std::optional<int> ThingOf(const NamedCard& card) const override;

    ValdrinPlayWindow& duel_;
    Seating& seats_;
    GameLine& line_;
    ScriptPopupDialog* popup_ = nullptr; // the duel window's child
    TutorialArrows arrows_;
    ScriptPrefs prefs_;
};
