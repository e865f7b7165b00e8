#pragma once

#include "gui/simple_dialog.h"

// Opens a box about a game. Its answer goes to the game's window, and it closes with that.
GUISimpleDialogBox* OpenGameBox(GUIObject& duel, uint32_t game_id, SimpleDialog dialog);

void CloseGameBoxes(uint32_t game_id);
