#pragma once

#include "cards/attribute_lists.h"
#include "client/duel/card_menu.h"
#include "client/duel/command_queue.h"

class GameLine;
class GUIObject;
class TableZones;
struct Seating;

// What the player of a duel does with his cards, on its way to the server.
class CardActions {
public:
    CardActions(GUIObject& duel, const Seating& seats, GameLine& line, TableZones& zones)
        : duel_(duel), seats_(seats), line_(line), zones_(zones), menu_(duel)
    {
    }

    // Every way to take an action ends here. `action_id` is the action's attribute in the card, and
    // the modifiers are those of the mouse. The table may be laid out anew.
    void
    PerformCardAction(int thing_id, uint32_t action_id, const AttrList& card, unsigned modifiers);

    // At a point of the card. A click takes its only action, or else opens its menu.
    void TakeClick(ValdrinCardWindow& card, int x, int y, unsigned modifiers);
    void OpenMenu(ValdrinCardWindow& card, int x, int y, unsigned modifiers);
    void TakeMenuChoice(intptr_t value, unsigned modifiers);
    void OpenMenuAgain() { menu_.OpenAgain(); } // after each layout

    // After each state, for what the player has clicked while he had to wait.
    void DeQueueCommand();

private:
    void PerformOnThing(int thing_id, uint32_t action_id, unsigned modifiers);

    GUIObject& duel_;
    const Seating& seats_;
    GameLine& line_;
    TableZones& zones_;
    CardMenu menu_;
    CommandQueue queue_;
};
