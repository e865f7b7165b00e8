#include "client/duel/command_queue.h"

namespace {

constexpr size_t most_commands = 12;

bool IsOnlyAndSimple(uint32_t action_id, const AttrList& card)
{
    return !FindAttr(ATTR_ACTION + 1, card) &&
           !FindAttr(ATTR_TARGET_GROUP, GetAttrValueList(action_id, card));
}

std::string_view TextOf(uint32_t action_id, const AttrList& card)
{
    return GetAttrValueString(ATTR_ACTION_TEXT, GetAttrValueList(action_id, card));
}

} // namespace

bool CommandQueue::Add(int thing_id, uint32_t action_id, const AttrList& card, unsigned modifiers)
{
    if (commands_.size() == most_commands || !IsOnlyAndSimple(action_id, card))
        return false;
    commands_.push_back({thing_id, action_id, modifiers, std::string(TextOf(action_id, card))});
    return true;
}

std::optional<CommandQueue::Command>
CommandQueue::TakeFirst(const std::function<const AttrList&(int)>& card_of)
{
    if (commands_.empty())
        return {};
    Command first = std::move(commands_.front());
    commands_.pop_front();
    const AttrList& card = card_of(first.ThingID);
    if (IsOnlyAndSimple(first.Action, card) && !first.Text.empty() &&
        TextOf(first.Action, card) == first.Text)
        return first;
    commands_.clear();
    return {};
}
