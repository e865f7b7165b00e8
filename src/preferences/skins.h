#pragma once

#include <string>
#include <string_view>

// A skin is a folder of pictures that take the place of the program's own. SKIN_EMBER is offered
// because there is a preview orvothemes/ember.png. The plain look has an empty name. Main thread
// only.

constexpr const char* SkinPreviewFolder = "orvothemes";

std::string SkinOfPreview(std::string_view preview);
std::string PreviewOfSkin(std::string_view skin); // empty for a name that no skin can have

// Makes it the player's preference, and gives every window its pictures.
void SetNewSkin(const std::string& skin);
