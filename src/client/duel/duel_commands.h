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
    // The duel window gets them and passes them on.
    enum Message {
        // From the turn bar: P1 the stop's bit, P2 whether it is the player's own turn.
        MessageStopClicked = 0x400F4291,
        // From a seat's area: P1, P2 the place in the duel window.
        MessageOpenGameMenu = 0x400F4292,
        // From the game menu and its boxes.
        MessageStopWatching = 0x4000C73C,
        MessageStopReplaying = 0x4000C73D,
        MessageOpenDisplayPreferences = 0x400F4245,
        MessageOpenGamePreferences = 0x400F4269,
        MessageAskToConcedeGame = 0x400F4256,
        MessageAskToConcedeMatch = 0x400F4270,
        MessageConcedeGame = 0x400F4274,
        MessageConcedeMatch = 0x400F4271,
        MessageOpenGameHelp = 0x400F4308,
    };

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
