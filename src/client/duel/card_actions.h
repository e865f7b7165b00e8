#pragma once

#include "cards/attribute_lists.h"
#include "client/duel/card_menu.h"
#include "client/duel/command_queue.h"

#include <optional>

class Choosing;
class GameLine;
class GameScript;
class GUIObject;
class TableZones;
struct Seating;

// What the player of a duel does with his cards, on its way to the server.
class CardActions {
public:
    CardActions(
        GUIObject& duel, const Seating& seats, GameLine& line, TableZones& zones,
        Choosing& choosing, GameScript& script)
        : duel_(duel), seats_(seats), line_(line), zones_(zones), choosing_(choosing),
          script_(script), menu_(duel)
    {
    }

    // Every way to take an action ends here. `action_id` is the action's attribute in the card, and
    // the modifiers are those of the mouse. The table may be laid out anew. True when the action is
    // on its way; else it was refused, or the player has more to choose.
    bool PerformCardAction(
        int thing_id, uint32_t action_id, const AttrList& card, unsigned modifiers,
        std::optional<int> dropped_on = {});

    // At a point of the card. A click takes its only action, or else opens its menu.
    void TakeClick(ValdrinCardWindow& card, int x, int y, unsigned modifiers);
    bool OpenMenu(
        ValdrinCardWindow& card, int x, int y, unsigned modifiers,
        std::optional<int> dropped_on = {});

    // True when the action is on its way, and the card was not dropped on a target for it.
    bool TakeMenuChoice(intptr_t value, unsigned modifiers);
    void OpenMenuAgain() { menu_.OpenAgain(); } // after each layout

    // After each state, for what the player has clicked while he had to wait.
    void DeQueueCommand();

private:
    bool PerformOnThing(
        int thing_id, uint32_t action_id, unsigned modifiers, std::optional<int> dropped_on = {});

    GUIObject& duel_;
    const Seating& seats_;
    GameLine& line_;
    TableZones& zones_;
    Choosing& choosing_;
    GameScript& script_;
    CardMenu menu_;
    CommandQueue queue_;
};
