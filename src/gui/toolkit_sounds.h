#pragma once

#include <string>

// The sounds of controls: clicks and the like. They follow the player's preference.

void GUIPlaySound(const std::string& name);

void GUIEnableSoundEffects();
void GUIDisableSoundEffects();
