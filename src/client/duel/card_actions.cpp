#include "client/duel/card_actions.h"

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
    if (seats_.Replaying || line_.Answered() || NeedsChoices(action))
        return;
    line_.SendAnswer(CardActionPacket(thing_id, action_id, modifiers));
    if (TapsAtOnce(action, card)) {
        zones_.SetLocalTapped(thing_id);
        duel_.LayoutChildren();
    }
}
