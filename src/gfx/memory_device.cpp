#include "gfx/memory_device.h"

#include "base/linked_lists.h"
#include "base/log.h"
#include "gfx/texture_cache.h"
#include "gfx/textures.h"

TextureMap* MemoryDevice::AllocateTexture(int width, int height)
{
    auto* texture = new TextureMap(width, height, ScreenFormat);
    AddToEnd(TextureList, texture);
    return texture;
}

void MemoryDevice::SetTextureCacheAttributes(size_t size)
{
    MainMemTextureCacheSize = size;
    Log("Texture cache size set to %dK\n", int(size / 1024));
}

void MemoryDevice::ReloadMissingTexture(TextureMap* texture)
{
    texture->Forget();
    texture->PullIntoMainMemory();
    if (texture->Attributes & TexturePlaceholder)
        Log("couldn't reload missing texture %s -- download fail?", texture->PathName.c_str());
}

void MemoryDevice::FreeTextureMaps()
{
    GarbageCollectMainMemory();
}

void MemoryDevice::FreeAllTextureMaps()
{
    GarbageCollectMainMemory();
}
