#pragma once

#include "cards/attribute_lists.h"

#include <string>

// What kind of card this is, in the wording that the player prefers: "Creature", or with the
// creature's types "Creature @- Heron Clerk ".
std::string GetSummaryText(const AttrList& card, bool type_only);
