#include "gfx/memory_device.h"

#include "base/linked_lists.h"
#include "base/log.h"
#include "gfx/texture_cache.h"
#include "gfx/textures.h"

#include <algorithm>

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

VisibleArea ClipCoordinates(const DrawTarget& target, const Area& area)
{
    const Area& extent = target.Extent;
    const int left = std::max({area.X, extent.X, GfxDevice::clip_minx});
    const int top = std::max({area.Y, extent.Y, GfxDevice::clip_miny});
    const int right =
        std::min({area.X + area.Width, extent.X + extent.Width, GfxDevice::clip_maxx + 1});
    const int bottom =
        std::min({area.Y + area.Height, extent.Y + extent.Height, GfxDevice::clip_maxy + 1});
    return {{left, top, right - left, bottom - top}, left - area.X, top - area.Y};
}
