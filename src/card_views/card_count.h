#pragma once

#include "card_views/card_sizes.h"

#include <string>

// Prints how many copies a card stands for, in the lower right corner of its picture.
void DrawCardCount(const CardPlace& place, const std::string& count);
