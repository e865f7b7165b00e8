#pragma once

#include "cards/attribute_lists.h"

#include <iterator>

// The members of a family of attributes, from its first id up to the first one that the list lacks:
//     for (const AttributeElement& action : AttrFamily(ATTR_ACTION, card))
class AttrFamily {
public:
    AttrFamily(uint32_t first_id, const AttrList& list)
        : list_(&list), member_(FindAttr(first_id, list))
    {
    }

    // It is its own iterator.
    AttrFamily begin() const { return *this; }
    std::default_sentinel_t end() const { return {}; }
    bool operator==(std::default_sentinel_t) const { return !member_; }
    const AttributeElement& operator*() const { return *member_; }
    void operator++() { member_ = FindAttr(member_->AttrType + 1, *list_); }

private:
    const AttrList* list_;
    const AttributeElement* member_;
};
