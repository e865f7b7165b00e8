#pragma once

#include "gfx/textures.h"

// What SetTextureMode does with its texture on every device for scenes. Main thread only.

// The frame that shows now of the texture, or of FrozenTexture if that is set; null without either.
// Its TextureMotion is that of `page`, the number of pages shown so far. Its Picture() has the
// pixels: ask for that in each operation, since any texture that is loaded may push them out.
TextureMap* ChooseTexture(TextureMap* texture, uint32_t page);

// Fatal unless a mode with DrawTextured has as many textures as it says.
void CheckTexturesOfMode(const TextureMap* texture, int mode, const TextureMap* second);

// Sets the texture's TextureMotion by the timer, the first time that it is asked for a page.
void MoveTextureOn(TextureMap& texture, uint32_t page);

// Where a place in a texture has come to: turned about the texture's middle, then scrolled. The
// texture's coordinates run from 0 to `side`. Without a motion the place stays.
std::array<float, 2>
MovedPlace(const std::optional<TextureMotion>& motion, float side, float u, float v);
