#pragma once

#include "cards/attribute_lists.h"

#include <optional>

class Choosing;
class GameLine;
class GUIObject;
class TableZones;
struct Seating;

// What the player of a duel does with his cards, on its way to the server.
class CardActions {
public:
    CardActions(
        GUIObject& duel, const Seating& seats, GameLine& line, TableZones& zones,
        Choosing& choosing)
        : duel_(duel), seats_(seats), line_(line), zones_(zones), choosing_(choosing)
    {
    }

    // Every way to take an action ends here. `action_id` is the action's attribute in the card, and
    // the modifiers are those of the mouse. The table may be laid out anew. True when the action is
    // on its way; else it was refused, or the player has more to choose.
    bool PerformCardAction(
        int thing_id, uint32_t action_id, const AttrList& card, unsigned modifiers,
        std::optional<int> dropped_on = {});

private:
    GUIObject& duel_;
    const Seating& seats_;
    GameLine& line_;
    TableZones& zones_;
    Choosing& choosing_;
};
