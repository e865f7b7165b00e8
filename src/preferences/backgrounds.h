#pragma once

#include "preferences/picture_choice.h"

#include <optional>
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

// Takes the chosen one's neighbour, which becomes the player's preference.
void StepBackground(Direction direction);

// The one that a name from anywhere means, whatever its folders, case and ending.
std::optional<std::string> FindBackground(std::string_view name);

// Makes that the chosen one. Without such a picture the choice stays, or becomes the first.
void SetBackgroundImage(std::string_view name);
