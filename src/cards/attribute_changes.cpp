#include "cards/attribute_changes.h"

#include <algorithm>

bool CompareAttrs(const AttributeElement& a, const AttributeElement& b)
{
    if (a.AttrType & ATTR_IS_INT && a.Value != b.Value)
        return true;
    if (!(a.AttrType & ATTR_IS_STRING) || a.StrValue == b.StrValue)
        return false;
    return !a.StrValue || !b.StrValue || *a.StrValue != *b.StrValue;
}

AttrList FilterAttrList(
    const AttrList& list, std::span<const uint32_t> ids, const AttrList& known, uint32_t always_id,
    std::span<const uint32_t> zero_ids)
{
    const auto holds = [](std::span<const uint32_t> some_ids, uint32_t id) {
        return std::ranges::find(some_ids, id) != some_ids.end();
    };
    AttrList news = CloneAttributeList(list);
    news.remove_if([&](const AttributeElement& element) {
        const uint32_t id = element.AttrType;
        const AttributeElement* const before = FindAttr(id, known);
        const bool is_news = id == always_id || !before || CompareAttrs(*before, element);
        return !is_news || !holds(ids, id) || (element.Value == 0 && holds(zero_ids, id));
    });
    return news;
}

bool AttributeMatchV(const AttrList& list, std::initializer_list<std::pair<uint32_t, int>> values)
{
    return std::ranges::all_of(values, [&](const auto& wanted) {
        const AttributeElement* const found = FindAttr(wanted.first, list);
        return found && found->Value == wanted.second;
    });
}

void ResetAttributesToZero(AttrList& list, const AttrList& ids)
{
    for (const AttributeElement& element : ids) {
        uint32_t id = element.AttrType & ~ATTR_OP_MASK;
        if ((element.AttrType & ATTR_OP_MASK) != UpdateAppend) {
            SetAttrValue(id, 0, list);
            continue;
        }
        while (DeleteAttr(id, list))
            ++id;
    }
}
