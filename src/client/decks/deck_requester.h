#pragma once

#include <string>
#include <string_view>

// Lets the player name a deck's file, beginning in his decks' folder. Empty when he has cancelled.
// Events are handled meanwhile, so the window that asks may be gone afterwards. Main thread only.
std::string AskForDeckFile(std::string_view english_title = "Select Deck", bool save = false);
