#pragma once

#include "preferences/picture_choice.h"

#include <string>
#include <string_view>
#include <vector>

// The pictures that the player can play on, in the folder playback. Main thread only.

class TextureMap;

extern std::vector<std::string> BackgroundImages; // their names, in order

void LoadBackgroundImages();

// The preferred one's neighbour becomes the player's preference.
void StepBackground(Direction direction);

// The picture that a name from anywhere means, whatever its folders, case and ending, else the one
// with this index, counted round. One that cannot be shown gives way to the next. There must be
// BackgroundImages.
TextureMap* LoadBackground(std::string_view name, size_t otherwise = 0);
