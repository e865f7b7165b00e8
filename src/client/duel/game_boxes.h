#pragma once

#include "gui/simple_dialog.h"

// Opens a box about a game. Its answer goes to the target, and it closes with the game's window.
GUISimpleDialogBox* OpenGameBox(GUIObject& target, uint32_t game_id, SimpleDialog dialog);

void CloseGameBoxes(uint32_t game_id);
