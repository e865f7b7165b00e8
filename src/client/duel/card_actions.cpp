#include "client/duel/card_actions.h"

#include "client/duel/choosing.h"
#include "client/duel/duel_card.h"
#include "client/duel/seating.h"
#include "client/duel/table_zones.h"
#include "client/game_script.h"
#include "gui/gui_object.h"
#include "session/game_line.h"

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
    if (seats_.Replaying)
        return false;
    if (line_.Answered())
        return queue_.Add(thing_id, action_id, card, modifiers);
    if (!choosing_.Begin(thing_id, action_id, card, modifiers, dropped_on))
        return false;
    if (!dropped_on && TapsAtOnce(action, card)) {
        zones_.SetLocalTapped(thing_id);
        duel_.LayoutChildren();
    }
    return true;
}

// By what the last state says, which the card's window may not show yet.
bool CardActions::PerformOnThing(
    int thing_id, uint32_t action_id, unsigned modifiers, std::optional<int> dropped_on)
{
    const ValdrinThing* const thing = zones_.FindThing(thing_id);
    if (!thing || !FindAttr(action_id, *thing->Attributes))
        return false;
    const std::shared_ptr<const AttrList> card = thing->Attributes; // the action may replace it
    return PerformCardAction(thing_id, action_id, *card, modifiers, dropped_on);
}

void CardActions::TakeClick(ValdrinCardWindow& card, int x, int y, unsigned modifiers)
{
    const std::vector<CardMenuEntry> actions = ActionsOfClick(card, modifiers);
    // The only action may be that of the other half, which the player might not expect.
    const int whole = card.Whole().ThingID;
    if (actions.size() != 1 || (actions[0].ThingID != card.ThingID && actions[0].ThingID != whole))
        OpenMenu(card, x, y, modifiers);
    else if (script_.LetsPass(InputOn(TableInput::CardClick, card)))
        PerformOnThing(actions[0].ThingID, actions[0].Action, modifiers);
}

bool CardActions::OpenMenu(
    ValdrinCardWindow& card, int x, int y, unsigned modifiers, std::optional<int> dropped_on)
{
    return !seats_.Replaying && !line_.Answered() &&
           script_.LetsPass(InputOn(TableInput::CardMenu, card)) &&
           menu_.Open(card, x, y, modifiers, dropped_on);
}

bool CardActions::TakeMenuChoice(intptr_t value, unsigned modifiers)
{
    const CardMenuEntry& entry = menu_.Entry(value);
    const int number = int(entry.Action - ATTR_ACTION) + 1;
    if (!script_.LetsPass({TableInput::MenuEntry, entry.ThingID, number}))
        return false;
    const std::optional<int> target = menu_.Target();
    return PerformOnThing(entry.ThingID, entry.Action, modifiers, target) && !target;
}

void CardActions::DeQueueCommand()
{
    const auto command = queue_.TakeFirst([this](int thing_id) -> const AttrList& {
        const ValdrinThing* const thing = zones_.FindThing(thing_id);
        return thing ? *thing->Attributes : NoAttributes;
    });
    if (command)
        PerformOnThing(command->ThingID, command->Action, command->Modifiers);
}
