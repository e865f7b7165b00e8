#pragma once

#include <array>

class GUIButton;
class GUIFramedWindow;
class GUIObject;

// What the forms for a game and its waiting room look like: their ground, their borders and the
// row of three buttons at their bottom.

constexpr int GameButtonWidth = 100, GameButtonHeight = 25, GameButtonGap = 8;
constexpr int GameButtonsWidth = 3 * GameButtonWidth + 2 * GameButtonGap;

// The player cannot make the window smaller than it is now.
void DressGameWindow(GUIFramedWindow& window);

void PlaceGameButtons(const GUIObject& window, int x, const std::array<GUIObject*, 3>& buttons);

// Puts a word in place of the sign on a standard button.
void LabelButton(GUIButton& button, const char* label);
