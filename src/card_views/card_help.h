#pragma once

#include "card_views/shown_card.h"

#include <string>

// All that a card says and what has happened to it, for its balloon: markup, in English. What the
// card's window has to add stands on top.
std::string CardHelpText(const ShownCard& card, std::string_view additional = {});
