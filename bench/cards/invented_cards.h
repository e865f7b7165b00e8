#pragma once

#include "cards/attribute_lists.h"

#include <vector>

// Cards as a service of many years has them: each name in two printings, texts of a few lines.
// Their ids follow each other from the first one on. They have no pictures.
std::vector<AttrList> InventCards(int count, int first_id = 0);
