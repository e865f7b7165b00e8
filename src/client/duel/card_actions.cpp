#include "client/duel/card_actions.h"

#include "client/duel/choosing.h"
#include "client/duel/game_line.h"
#include "client/duel/table_zones.h"
#include "gui/gui_object.h"

namespace {

bool TapsAtOnce(const AttrList& action, const AttrList& card)
{
    return GetAttrValue(ATTR_ACTION_TAPS, 0, action) && !GetAttrValue(ATTR_EXTRA_MANA, 0, action) &&
           !GetAttrValue(ATTR_TAPPED, 0, card);
}

} // namespace

bool CardActions::PerformCardAction(
    int thing_id, uint32_t action_id, const AttrList& card, unsigned modifiers,
    std::optional<int> dropped_on)
{
    const AttrList& action = GetAttrValueList(action_id, card);
    if (seats_.Replaying || line_.Answered())
        return false;
    if (!choosing_.Begin(thing_id, action_id, card, modifiers, dropped_on))
        return false;
    if (!dropped_on && TapsAtOnce(action, card)) {
        zones_.SetLocalTapped(thing_id);
        duel_.LayoutChildren();
    }
    return true;
}
