#pragma once

#include "cards/attribute_lists.h"

#include <array>

// A large attribute list in 16 small ones: the last bits of an attribute's id say in which it is,
// so the members of a family lie side by side in different ones. Main thread only.

// What a list notes at each change, so that a game server finds what is new since its last count.
extern uint32_t ModTimeStamp;

class AttributeList {
public:
    uint32_t Stamp = 0; // ModTimeStamp at the last change

    // The list that an attribute is in or belongs in: GetAttrValue(id, 0, thing.Bucket(id)).
    const AttrList& Bucket(uint32_t id) const { return buckets_[id % buckets_.size()]; }
    AttrList& Change(uint32_t id);

    const auto& Buckets() const { return buckets_; }

    // Takes over the elements, in place of its own.
    void Set(AttrList&& elements);
    void Wipe() { Set({}); }

private:
    std::array<AttrList, 16> buckets_;
};

// Where an id belongs, for functions that take either kind of list.
inline AttrList& ListOf(uint32_t, AttrList& list)
{
    return list;
}
inline AttrList& ListOf(uint32_t id, AttributeList& list)
{
    return list.Change(id);
}
inline const AttrList& ListOf(uint32_t, const AttrList& list)
{
    return list;
}
inline const AttrList& ListOf(uint32_t id, const AttributeList& list)
{
    return list.Bucket(id);
}

void AddAttrNode(AttributeList& list, AttributeElement&& element);

// As for a plain list.
bool AttributeMatch(const AttrList& pattern, const AttributeList& list);
void AddAttributes(AttributeList& list, const AttrList& update);
void AddAttributes(AttributeList& list, const AttributeList& update);
