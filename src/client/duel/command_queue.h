#pragma once

#include "cards/attribute_lists.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>

// The simple actions that a player takes faster than the server answers, such as tapping one land
// after the other. Plain data.
class CommandQueue {
public:
    struct Command {
        int ThingID;
        uint32_t Action;
        unsigned Modifiers;
        std::string Text;
    };

    // Only a card's one action is kept, if it has no targets and there is room. False otherwise.
    bool Add(int thing_id, uint32_t action_id, const AttrList& card, unsigned modifiers);

    // For each state: the oldest, if its card still offers just that. Otherwise all are dropped.
    // A card that is gone has an empty list.
    std::optional<Command> TakeFirst(const std::function<const AttrList&(int thing_id)>& card_of);

private:
    std::deque<Command> commands_;
};
