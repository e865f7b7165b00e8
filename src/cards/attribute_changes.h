#pragma once

#include "cards/attribute_lists.h"

#include <initializer_list>
#include <span>
#include <utility>

// Finding out what has changed in a list, as a game server does before it tells the players. Main
// thread only.

// Whether the number or the text of `a` is another one in `b`.
bool CompareAttrs(const AttributeElement& a, const AttributeElement& b);

// Clones the attributes with these ids that are news to somebody who knows the list `known`. The
// one with `always_id` counts as news in any case, those of `zero_ids` never when their number is
// 0.
AttrList FilterAttrList(
    const AttrList& list, std::span<const uint32_t> ids, const AttrList& known,
    uint32_t always_id = 0, std::span<const uint32_t> zero_ids = {});

// Whether all these numbers are in the list.
bool AttributeMatchV(const AttrList& list, std::initializer_list<std::pair<uint32_t, int>> values);

// Sets the number of each id in `ids` to 0. With UpdateAppend the id's family goes.
void ResetAttributesToZero(AttrList& list, const AttrList& ids);
