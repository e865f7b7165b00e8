#pragma once

#include "client/duel/test_duel.h"
#include "client/tutorial/script_popup.h"
#include "client/tutorial/tutorial.h"

// For tests and stations of tutorials. These are about the newest duel.

Tutorial& TheTutorial();
ScriptPopupDialog* ThePopup(Player& player); // null while it is hidden

// A TestDuel that is recorded takes number 0.
void InstallScript(uint32_t number, const std::string& commands);

// Starts the toy game with the script of this number, or with one of the test's own, for a player
// who is signed in.
void StartTutorial(Player& player, uint32_t number);
void StartScript(Player& player, const std::string& commands);

// Does the one thing that the script waits for, and lets the cards land. Of a question he takes
// this answer.
void DoAsTold(Player& player, int answer = 0);
