#pragma once

#include "client/tutorial/script_state.h"
#include "client/tutorial/tutorial_arrows.h"

class CardDrag;
class GameLine;
class ScriptPopupDialog;
struct GameServerHandoffPacket;

// The script of a recorded game; nothing when it has none. One that is no whole expression ends
// the program.
std::optional<SExpr> ReadGameScript(const GameServerHandoffPacket& handoff);

// Joins a script to the duel window that owns it. Main thread only.
class Tutorial final : private ScriptStage {
public:
    // It does nothing with the duel's pieces before Start.
    Tutorial(
        SExpr script, ValdrinPlayWindow& duel, GameLine& line, const GUIObject& prompt_bar,
        const CardDrag& drag);

    void Start(); // when the window has joined its game

    ScriptState Script;
    int HandCardSize() const { return prefs_.HandSize; }

    // Whenever something on the table may have moved.
    void PlaceArrows();
    const TutorialArrows& Arrows() const { return arrows_; }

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
    GameLine& line_;
    const CardDrag& drag_;
    ScriptPopupDialog* popup_ = nullptr; // the duel window's child
    TutorialArrows arrows_;
    ScriptPrefs prefs_;
    bool drawn_suppressed_ = false;
};

// What any duel asks, with null when it is no tutorial.

// False when the script forbids the input, or has taken it for itself.
bool ScriptLetsPass(Tutorial* tutorial, const TableInput& input);
bool ScriptLetsPass(Tutorial* tutorial, TableInput::Kind what, ValdrinCardWindow& card);
bool ScriptSoundsEnabled(const Tutorial* tutorial);
bool ScriptSuppressesUpdates(const Tutorial* tutorial);
