#include "gfx/memory_device.h"

#include "base/linked_lists.h"
#include "base/log.h"
#include "gfx/texture_cache.h"
#include "gfx/textures.h"
#include "gfx/windowed_display.h"

#include <algorithm>

TextureMap* MemoryDevice::AllocateTexture(int width, int height)
{
    auto* texture = new TextureMap(width, height, ScreenFormat);
    AddToEnd(TextureList, texture);
    return texture;
}

void MemoryDevice::RenderToTexture(TextureMap* texture, int x, int y)
{
    if (rendered_ && !rendered_was_kept_)
        rendered_->Flags &= ~TextureKept;
    rendered_ = texture = texture ? &texture->Picture() : nullptr;
    if (!texture) {
        Target = InvisibleBM;
        return;
    }
    rendered_was_kept_ = texture->Flags & TextureKept;
    texture->Flags |= TextureKept;
    std::ranges::fill(texture->Pixels, 0);
    Target = {
        texture->Pixels.data(),
        texture->Width * BytesPerPixel(texture->MemFormat),
        {x, y, texture->Width, texture->Height},
        texture->MemFormat};
}

void MemoryDevice::CopyInvisibleRegionToVisible(int x, int y, int width, int height)
{
    BlitBackRegionToVisiblePage(x, y, width, height);
}

void MemoryDevice::SetTextureCacheAttributes(size_t size, TextureLoadMode mode)
{
    CurTextureLoadMode = mode;
    MainMemTextureCacheSize = size;
    Log("Texture cache size set to %dK\n", int(size / 1024));
}

void MemoryDevice::ReloadMissingTexture(TextureMap* texture)
{
    texture->Forget();
    texture->PullIntoMainMemory();
    if (texture->Attributes & TexturePlaceholder)
        return Log(
            "couldn't reload missing texture %s -- download fail?", texture->PathName.c_str());
    for (TextureMap* other = TextureList; other; other = other->Next)
        if (other->Attributes & TextureIncomplete) { // perhaps it has waited for this one
            other->Forget();
            other->PullIntoMainMemory();
        }
}

void MemoryDevice::FreeTextureMaps()
{
    GarbageCollectMainMemory();
}

void MemoryDevice::FreeAllTextureMaps()
{
    GarbageCollectMainMemory();
}
