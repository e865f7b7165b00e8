#pragma once

#include "preferences/picture_choice.h"

#include <string>
#include <string_view>
#include <vector>

// The pictures that the player can play on, in the folder playback. Main thread only.

class TextureMap;

extern std::vector<std::string> BackgroundImages; // their names, in order
extern std::string PlayerBackground;              // the chosen one; empty when there is none

// Lists them and chooses.
void LoadBackgroundImages(std::string_view preferred);

// Takes the preferred one, else the first.
void ChooseBackground(std::string_view preferred);

// Takes the chosen one's neighbour, which becomes the player's preference.
void StepBackground(Direction direction);

// Chooses the one that a name from anywhere means, whatever its folders, case and ending. Without
// such a picture the choice stays, or becomes the first.
void SetBackgroundImage(std::string_view name);

// The picture that such a name means, else the one with this index, counted round. One that cannot
// be shown gives way to the next. There must be BackgroundImages.
TextureMap* LoadBackground(std::string_view name, size_t otherwise = 0);
