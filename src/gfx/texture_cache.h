#pragma once

#include <cstddef>

// The memory that textures share. Each has a block of its own. When the next one doesn't fit, all
// lose theirs until they are needed again, but for those that the texture control file marks with
// NODITHER or ONEMIP. Main thread only.

extern size_t MainMemTextureCacheSize;

// Called before a texture takes this much.
void MakeRoomForTexture(size_t size);

void GarbageCollectMainMemory();

// Looks for every texture anew: the skin folder has changed.
void PurgeAndReloadTextureMaps();
