#pragma once

// Loads the pictures of the toolkit's controls (gui/default_textures.h) for the display that there
// is.
void LoadToolkitTextures();
