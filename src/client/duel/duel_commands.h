#pragma once

#include <cstdint>

class Choosers;
class GameLine;
class PromptingWindow;
class ValdrinPlayWindow;
struct GUIMessage;

// What the player does in a duel besides playing cards and pressing the bar's buttons: the game
// menu with its boxes, the keys, and the stops.
class DuelCommands {
public:
    DuelCommands(ValdrinPlayWindow& duel, GameLine& line, PromptingWindow& bar, Choosers& choosers)
        : duel_(duel), line_(line), bar_(bar), choosers_(choosers)
    {
    }

    // Those of the duel window's messages that are commands. It may destroy that window.
    bool HandleMessage(const GUIMessage& message);

    void HandleKey(unsigned key, unsigned modifiers);

private:
    void OpenGameMenu(int x, int y);
    void AskBeforeConceding(const char* question, int yes);
    void SendAdjourn(int answer);
    void SwitchStop(int stop_bit, bool in_own_turn);

    void SayOkay();
    void SayHotKeyAnswer();
    void Undo();

    ValdrinPlayWindow& duel_;
    GameLine& line_;
    PromptingWindow& bar_;
    Choosers& choosers_;
};
