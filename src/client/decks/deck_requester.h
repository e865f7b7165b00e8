#pragma once

#include <functional>
#include <string>
#include <string_view>

// Gets the name of a deck's file. It is empty when the player has cancelled.
using DeckFileChosen = std::function<void(const std::string& file)>;

// Lets the player name a deck's file, beginning in his decks' folder. Main thread only.
void AskForDeckFile(
    DeckFileChosen answer, std::string_view english_title = "Select Deck", bool save = false);
