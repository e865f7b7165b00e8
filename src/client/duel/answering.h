#pragma once

#include "client/duel/question.h"

class GameLine;
class GUIObject;
class PromptingWindow;
struct Seating;
struct TurnStep;

// What the server asks the player in a duel, and his answer. The question shows on the prompt bar,
// which tells the duel window when it is another.
class Answering {
public:
    Answering(const Seating& seats, GameLine& line, PromptingWindow& bar)
        : seats_(seats), line_(line), bar_(bar)
    {
    }

    // Each state begins without a question, and may bring one. One that waits has the
    // replay's controls instead, and only shows the text.
    void Forget(bool waits);
    void Take(const TurnStep& step, bool may_answer);

    // A choice for a card's action shows its own question for a while. Then the server's is there
    // again as it was asked, or the action has answered it.
    void Cover(const Question& question);
    void Uncover() { Cover(asked_); }
    void Withdraw() { Ask({}); }

    // What the player has pressed. Only his first answer to a state is sent.
    void BarAnswered(uint32_t answer, uint32_t value);
    void PanelPressed(int item, int seat);
    void PanelRightPressed(int item);

    void SendNetButton(uint32_t answer, uint32_t value);

private:
    void Ask(Question question);
    bool SendAnswer(uint32_t answer, uint32_t value);

    const Seating& seats_;
    GameLine& line_;
    PromptingWindow& bar_;
    Question asked_;
    bool prompt_was_idle_ = false; // then the next question comes with a sound
};
