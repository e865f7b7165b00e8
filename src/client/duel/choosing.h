#pragma once

#include "client/duel/damage_assignment.h"
#include "client/duel/targeting.h"

class Answering;
class GameLine;
class TableMarks;
class ValdrinCardWindow;

// What the player of a duel chooses on the table itself: the targets and the extra mana of an
// action, and how combat damage is divided. The choice for an action lies over the server's
// question, which is there again after Cancel.
class Choosing {
public:
    Choosing(const Seating& seats, GameLine& line, Answering& answering, TableMarks& marks)
        : seats_(seats), line_(line), answering_(answering), marks_(marks)
    {
    }

    // Each state ends what was being chosen, without sending it, and may bring damage to assign.
    void Forget();
    void Take(const GameState& state);

    // An action that wants nothing more is sent, and then the answer is true.
    bool Begin(
        int thing_id, uint32_t action_id, const AttrList& card, unsigned modifiers,
        std::optional<int> dropped_on);
    bool IsChoosing() const { return targeting_.has_value(); }

    // What the player presses comes here first. True when it was meant for a choice.
    bool BarAnswered(uint32_t answer);
    bool PanelPressed(int item, int seat);
    void CardPressed(ValdrinCardWindow& card);

private:
    void GoOn();
    void SendCurrentDamageAssignmentData();
    void ShowMarks();
    void FieldChanged(int thing, int value);

    const Seating& seats_;
    GameLine& line_;
    Answering& answering_;
    TableMarks& marks_;

    std::vector<ValdrinThing> things_; // of the last state
    std::optional<Targeting> targeting_;
    std::optional<DamageAssignment> damage_;
};
