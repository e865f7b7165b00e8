#pragma once

#include "gui/simple_dialog.h"

// Opens a box about a game. Its answer goes to the target, and it closes with the game's window.
GUISimpleDialogBox* OpenGameBox(GUIObject& target, uint32_t game_id, SimpleDialog dialog);

// The opponent wants to. The game's window, a duel or a deck editor, is shown and gets the answer.
void AskWhetherToAdjourn(GUIObject& window, uint32_t game_id);

void CloseGameBoxes(uint32_t game_id);
