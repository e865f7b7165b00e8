#pragma once

#include "client/settings/picture_choice.h"

#include <string>
#include <string_view>
#include <vector>

// The pictures that the player can play on, in the folder playback. Main thread only.

extern std::vector<std::string> BackgroundImages; // their names, in order
extern std::string PlayerBackground;              // the chosen one; empty when there is none

// Lists them and chooses.
void LoadBackgroundImages(std::string_view preferred);

// Takes the preferred one, else the first.
void ChooseBackground(std::string_view preferred);

// Takes its neighbour, which becomes the player's preference.
void StepBackground(Direction direction);
