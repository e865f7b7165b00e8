#include "client/duel/card_actions.h"

#include "client/duel/duel_card.h"
#include "client/duel/game_line.h"
#include "client/duel/table_zones.h"
#include "gui/event_routing.h"
#include "net/packet_types.h"

namespace {

constexpr uint8_t without_control_key = 0x1;

// The player must say more before it can be sent: its targets, or its extra mana.
bool NeedsChoices(const AttrList& action)
{
    const AttrList& first_group = GetAttrValueList(ATTR_TARGET_GROUP, action);
    return first_group.empty() ? GetAttrValue(ATTR_EXTRA_MANA, 0, action) != 0
                               : GetAttrValue(ATTR_GROUP_MAX, 0, first_group) != 0;
}

bool TapsAtOnce(const AttrList& action, const AttrList& card)
{
    return GetAttrValue(ATTR_ACTION_TAPS, 0, action) && !GetAttrValue(ATTR_EXTRA_MANA, 0, action) &&
           !GetAttrValue(ATTR_TAPPED, 0, card);
}

ByteWriter CardActionPacket(int thing_id, uint32_t action_id, unsigned modifiers)
{
    const uint8_t flags = modifiers & MouseCtrl ? 0 : without_control_key;
    return Packet(PacketCardAction).U32(uint32_t(thing_id)).U32(action_id).At(22).U8(flags).U8(0);
}

} // namespace

void CardActions::PerformCardAction(
    int thing_id, uint32_t action_id, const AttrList& card, unsigned modifiers)
{
    const AttrList& action = GetAttrValueList(action_id, card);
    if (seats_.Replaying)
        return;
    if (line_.Answered()) {
        queue_.Add(thing_id, action_id, card, modifiers);
        return;
    }
    if (NeedsChoices(action))
        return;
    line_.SendAnswer(CardActionPacket(thing_id, action_id, modifiers));
    if (TapsAtOnce(action, card)) {
        zones_.SetLocalTapped(thing_id);
        duel_.LayoutChildren();
    }
}

// By what the last state says, which the card's window may not show yet.
void CardActions::PerformOnThing(int thing_id, uint32_t action_id, unsigned modifiers)
{
    const ValdrinThing* const thing = zones_.FindThing(thing_id);
    if (!thing || !FindAttr(action_id, *thing->Attributes))
        return;
    const std::shared_ptr<const AttrList> card = thing->Attributes; // the action may replace it
    PerformCardAction(thing_id, action_id, *card, modifiers);
}

void CardActions::TakeClick(ValdrinCardWindow& card, int x, int y, unsigned modifiers)
{
    const std::vector<CardMenuEntry> actions = ActionsOfClick(card, modifiers);
    // The only action may be that of the other half, which the player might not expect.
    if (actions.size() == 1 &&
        (actions[0].ThingID == card.ThingID || actions[0].ThingID == card.Whole().ThingID))
        PerformOnThing(actions[0].ThingID, actions[0].Action, modifiers);
    else
        OpenMenu(card, x, y, modifiers);
}

void CardActions::OpenMenu(ValdrinCardWindow& card, int x, int y, unsigned modifiers)
{
    if (!seats_.Replaying && !line_.Answered())
        menu_.Open(card, x, y, modifiers);
}

void CardActions::TakeMenuChoice(intptr_t value, unsigned modifiers)
{
    const CardMenuEntry& entry = menu_.Entry(value);
    PerformOnThing(entry.ThingID, entry.Action, modifiers);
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
