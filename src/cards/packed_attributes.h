#pragma once

#include "base/bytes.h"
#include "base/result.h"
#include "cards/attribute_lists.h"

#include <string>

// Attribute lists as they stand in card files and packets. Main thread only.

// Takes one list from the reader. `name` says in the reason for a failure what was read.
Result<AttrList> UnpackAttrList(ByteReader& packed, const std::string& name);

// Writes a list. Texts of the string constants go by their numbers; with `by_value` those outside
// of sub-lists are written out.
void PackAttrList(ByteWriter& packed, const AttrList& list, bool by_value = false);
