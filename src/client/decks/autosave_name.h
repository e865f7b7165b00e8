#pragma once

#include <cstdint>
#include <string>

// The file that keeps the player's deck for a sealed game or draft, until that game is over.
std::string AutosaveName(uint32_t game_id);
