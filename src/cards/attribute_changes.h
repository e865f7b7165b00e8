#pragma once

#include "cards/attribute_buckets.h"

#include <initializer_list>
#include <span>
#include <utility>

// What the rules of the game do with attributes: find out what has changed before the players are
// told, reset, and make lists of tables. Main thread only.

// Whether the number or the text of `a` is another one in `b`.
bool CompareAttrs(const AttributeElement& a, const AttributeElement& b);

// Clones the attributes with these ids that are news to somebody who knows the list `known`. The
// one with `always_id` counts as news in any case, those of `zero_ids` never when their number is
// 0.
AttrList FilterAttrList(
    const AttrList& list, std::span<const uint32_t> ids, const AttrList& known,
    uint32_t always_id = 0, std::span<const uint32_t> zero_ids = {});
AttrList FilterAttrList(
    const AttributeList& list, std::span<const uint32_t> ids, const AttrList& known,
    uint32_t always_id = 0, std::span<const uint32_t> zero_ids = {});

// Whether all these numbers are in the list.
bool AttributeMatchV(const AttrList& list, std::initializer_list<std::pair<uint32_t, int>> values);

// Sets the number of each id in `ids` to 0. With UpdateAppend the id's family goes.
void ResetAttributesToZero(AttrList& list, const AttrList& ids);
void ResetAttributesToZero(AttributeList& list, const AttrList& ids);

// Makes a list of a table of numbers: IntListStart, then for each attribute its id and its number
// or the table of its sub-list, then IntListEnd. Those with an id of `skip_ids` are left out. Goes
// on behind the table, or behind the first number if that starts no list.
constexpr int IntListStart = -2, IntListEnd = -3;
AttrList ExpandIntList(std::span<const int>& table, std::span<const uint32_t> skip_ids = {});
