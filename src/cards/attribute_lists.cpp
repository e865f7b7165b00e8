#include "cards/attribute_lists.h"

#include "base/log.h"
#include "base/text.h"
#include "cards/attribute_buckets.h"

#include <algorithm>

const AttrList NoAttributes;

namespace {

AttributeElement& FindOrAdd(uint32_t id, AttrList& list)
{
    AttributeElement* const found = FindAttr(id, list);
    return found ? *found : list.emplace_front(id);
}

void CopyAttributeElement(AttributeElement& target, const AttributeElement& source)
{
    target.AttrType = source.AttrType;
    target.Value = source.Value;
    target.StrValue = source.StrValue;
    target.ListValue = CloneAttributeList(source.ListValue);
    target.ThingRef = source.ThingRef;
}

template <class List>
bool IsInFamily(int value, uint32_t id, const List& list)
{
    for (;; ++id) {
        const int member = GetAttrValue(id, -1, ListOf(id, list));
        if (member == value || member == -1)
            return member != -1;
    }
}

template <class List>
bool Matches(const AttributeElement& wanted, const List& list)
{
    const uint32_t id = wanted.AttrType & ~ATTR_OP_MASK;
    const int value = GetAttrValue(id, 0, ListOf(id, list));
    switch (wanted.AttrType & ATTR_OP_MASK) {
    case MatchEqual:
        return value == wanted.Value;
    case MatchUnequal:
        return value != wanted.Value;
    case MatchAbove:
        return value > wanted.Value;
    case MatchBelow:
        return value < wanted.Value;
    case MatchAnyBit:
        return (value & wanted.Value) != 0;
    case MatchNoBit:
        return (value & wanted.Value) == 0;
    case MatchInFamily:
        return id == 0 || IsInFamily(wanted.Value, id, list);
    default:
        return true;
    }
}

template <class List>
bool MatchesAll(const AttrList& pattern, const List& list)
{
    const AttrList& alternative = GetAttrValueList(ATTR_OR_GROUP, pattern);
    if (!alternative.empty() && MatchesAll(alternative, list))
        return true;
    return std::ranges::all_of(pattern, [&](const AttributeElement& wanted) {
        return wanted.AttrType == ATTR_OR_GROUP || Matches(wanted, list);
    });
}

SharedText Joined(const SharedText& text, const SharedText& more)
{
    if (!text || !more)
        return text ? text : more;
    std::string joined = *text;
    StrAppend(joined, *more);
    return std::make_shared<const std::string>(std::move(joined));
}

void Update(AttributeElement& target, const AttributeElement& update)
{
    const auto change = update.AttrType & ATTR_OP_MASK;
    if (change == UpdateCopy) {
        CopyAttributeElement(target, update);
        return;
    }
    if (update.AttrType & ATTR_IS_STRING) {
        if (change == UpdateAdd)
            target.StrValue = Joined(target.StrValue, update.StrValue);
        else if (change != UpdateNothing)
            Log("attribute %08x: only numbers take this change", update.AttrType);
        return;
    }
    switch (change) {
    case UpdateAdd:
        target.Value = int(uint32_t(target.Value) + uint32_t(update.Value));
        break;
    case UpdateOr:
        target.Value |= update.Value;
        break;
    case UpdateAnd:
        target.Value &= update.Value;
        break;
    case UpdateMax:
        target.Value = std::max(target.Value, update.Value);
        break;
    case UpdateMin:
        target.Value = std::min(target.Value, update.Value);
        break;
    default:
        break;
    }
}

template <class List>
void Append(List& list, const AttributeElement& update)
{
    uint32_t id = update.AttrType & ~ATTR_OP_MASK;
    while (FindAttr(id, ListOf(id, list)))
        ++id;
    if (id & ATTR_IS_LIST)
        SetAttrValue(id, CloneAttributeList(update.ListValue), ListOf(id, list));
    else
        SetAttrValue(id, update.Value, ListOf(id, list));
}

void UpdateOne(uint32_t id, AttrList& list, const AttributeElement& update)
{
    AttributeElement* target = FindAttr(id, list);
    if (!target) {
        target = &list.emplace_front(id);
        target->Value = 0;
    }
    Update(*target, update);
}

template <class List>
void UpdateAll(List& list, const AttrList& update)
{
    for (const AttributeElement& change : update) {
        const uint32_t id = change.AttrType & ~ATTR_OP_MASK;
        if ((change.AttrType & ATTR_OP_MASK) == UpdateAppend)
            Append(list, change);
        else
            UpdateOne(id, ListOf(id, list), change);
    }
}

std::forward_list<std::pair<uint32_t, std::string>> names;

} // namespace

const AttributeElement* FindAttr(uint32_t id, const AttrList& list)
{
    for (const AttributeElement& element : list)
        if (element.AttrType == id)
            return &element;
    return nullptr;
}

AttributeElement* FindAttr(uint32_t id, AttrList& list)
{
    return const_cast<AttributeElement*>(FindAttr(id, std::as_const(list)));
}

int GetAttrValue(uint32_t id, int default_value, const AttrList& list)
{
    const AttributeElement* const found = FindAttr(id, list);
    return found ? found->Value : default_value;
}

std::string_view GetAttrValueString(uint32_t id, const AttrList& list)
{
    const AttributeElement* const found = FindAttr(id, list);
    return found && found->StrValue ? *found->StrValue : std::string_view();
}

const AttrList& GetAttrValueList(uint32_t id, const AttrList& list)
{
    const AttributeElement* const found = FindAttr(id, list);
    return found ? found->ListValue : NoAttributes;
}

std::string_view GetAttrValueString(uint32_t id, const AttrList& localized, const AttrList& base)
{
    return GetAttrValueString(id, FindAttr(id, localized) ? localized : base);
}

void SetAttrValue(uint32_t id, int value, AttrList& list)
{
    FindOrAdd(id, list).Value = value;
}

void SetAttrValue(uint32_t id, std::string_view text, AttrList& list)
{
    FindOrAdd(id, list).StrValue = std::make_shared<const std::string>(text);
}

void SetAttrValue(uint32_t id, AttrList&& sub_list, AttrList& list)
{
    FindOrAdd(id, list).ListValue = std::move(sub_list);
}

bool DeleteAttr(uint32_t id, AttrList& list)
{
    for (auto before = list.before_begin(), at = list.begin(); at != list.end(); before = at++) {
        if (at->AttrType == id) {
            list.erase_after(before);
            return true;
        }
    }
    return false;
}

AttrList CloneAttributeList(const AttrList& list)
{
    AttrList clone;
    for (const AttributeElement& element : list)
        CopyAttributeElement(clone.emplace_front(element.AttrType), element);
    return clone;
}

AttrList MKALIST(std::initializer_list<std::pair<uint32_t, int>> values)
{
    AttrList list;
    for (const auto& [id, value] : values)
        list.emplace_front(id).Value = value;
    return list;
}

bool AttributeMatch(const AttrList& pattern, const AttrList& list)
{
    return MatchesAll(pattern, list);
}

bool AttributeMatch(const AttrList& pattern, const AttributeList& list)
{
    return MatchesAll(pattern, list);
}

void AddAttributes(AttrList& list, const AttrList& update)
{
    UpdateAll(list, update);
}

void AddAttributes(AttributeList& list, const AttrList& update)
{
    UpdateAll(list, update);
}

void CopyAttr(uint32_t id, AttrList& target, const AttrList& source)
{
    if (const AttributeElement* const found = FindAttr(id, source))
        UpdateOne(id, target, *found);
}

void AddAttributeName(uint32_t id, std::string_view name)
{
    names.emplace_front(id, name);
}

const std::string* AttributeName(uint32_t id)
{
    for (const auto& [named_id, name] : names)
        if (named_id == id)
            return &name;
    return nullptr;
}
