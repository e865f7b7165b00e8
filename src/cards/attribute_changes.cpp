#include "cards/attribute_changes.h"

#include "base/fail.h"

#include <algorithm>

namespace {

bool Holds(std::span<const uint32_t> ids, uint32_t id)
{
    return std::ranges::find(ids, id) != ids.end();
}

template <class List>
void Reset(List& list, const AttrList& ids)
{
    for (const AttributeElement& element : ids) {
        uint32_t id = element.AttrType & ~ATTR_OP_MASK;
        if ((element.AttrType & ATTR_OP_MASK) != UpdateAppend) {
            SetAttrValue(id, 0, ListOf(id, list));
            continue;
        }
        while (DeleteAttr(id, ListOf(id, list)))
            ++id;
    }
}

// The end of the table ends its lists.
int TakeNumber(std::span<const int>& table)
{
    if (table.empty())
        return IntListEnd;
    const int number = table.front();
    table = table.subspan(1);
    return number;
}

} // namespace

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
    AttrList news = CloneAttributeList(list);
    news.remove_if([&](const AttributeElement& element) {
        const uint32_t id = element.AttrType;
        const AttributeElement* const before = FindAttr(id, known);
        const bool is_news = id == always_id || !before || CompareAttrs(*before, element);
        return !is_news || !Holds(ids, id) || (element.Value == 0 && Holds(zero_ids, id));
    });
    return news;
}

AttrList FilterAttrList(
    const AttributeList& list, std::span<const uint32_t> ids, const AttrList& known,
    uint32_t always_id, std::span<const uint32_t> zero_ids)
{
    AttrList news;
    for (const AttrList& bucket : list.Buckets())
        news.splice_after(
            news.before_begin(), FilterAttrList(bucket, ids, known, always_id, zero_ids));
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
    Reset(list, ids);
}

void ResetAttributesToZero(AttributeList& list, const AttrList& ids)
{
    Reset(list, ids);
}

AttrList ExpandIntList(std::span<const int>& table, std::span<const uint32_t> skip_ids)
{
    constexpr uint32_t possible = ATTR_IS_INT | ATTR_IS_LIST | ATTR_OP_MASK | 0x003FFFFF;
    AttrList list;
    if (TakeNumber(table) != IntListStart)
        return list;
    for (int id; (id = TakeNumber(table)) != IntListEnd;) {
        if (uint32_t(id) & ~possible) // also a start where an id belongs
            Fail("unrec lsm\n");
        AttributeElement& element = list.emplace_front(uint32_t(id));
        if (element.AttrType & ATTR_IS_INT)
            element.Value = TakeNumber(table);
        if (element.AttrType & ATTR_IS_LIST)
            element.ListValue = ExpandIntList(table, skip_ids);
        if (Holds(skip_ids, element.AttrType))
            list.pop_front();
    }
    return list;
}
