#pragma once

#include <cstddef>
#include <string>
#include <unordered_map>

class TextureMap;

// The memory that textures share. Each has a block of its own. When the next one doesn't fit, all
// lose theirs until they are needed again, but for those that the texture control file marks with
// NODITHER or ONEMIP. Main thread only.

// The device's textures that have a name, for FindTexture.
extern std::unordered_map<std::string, TextureMap*> TexturesByName;

extern size_t MainMemTextureCacheSize;

// Called before a texture takes this much.
void MakeRoomForTexture(size_t size);

void GarbageCollectMainMemory();

// Looks for every texture anew: the skin folder has changed.
void PurgeAndReloadTextureMaps();
