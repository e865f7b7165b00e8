#include "cards/attribute_buckets.h"

uint32_t ModTimeStamp = 0;

AttrList& AttributeList::Change(uint32_t id)
{
    Stamp = ModTimeStamp;
    return buckets_[id % buckets_.size()];
}

void AttributeList::Set(AttrList&& elements)
{
    Stamp = ModTimeStamp;
    buckets_ = {};
    for (AttributeElement& element : elements)
        AddAttrNode(*this, std::move(element));
}

void AddAttrNode(AttributeList& list, AttributeElement&& element)
{
    list.Change(element.AttrType).push_front(std::move(element));
}

void AddAttributes(AttributeList& list, const AttributeList& update)
{
    for (const AttrList& bucket : update.Buckets())
        AddAttributes(list, bucket);
}
