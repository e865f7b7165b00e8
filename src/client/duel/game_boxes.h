#pragma once

#include <cstdint>

class GUIObject;

// The boxes about a game are those with its GameID. They close with the game's window, a duel or a
// deck editor.

// The opponent wants to. The game's window is shown and gets the answer.
void AskWhetherToAdjourn(GUIObject& window, uint32_t game_id);

void CloseGameBoxes(uint32_t game_id);
