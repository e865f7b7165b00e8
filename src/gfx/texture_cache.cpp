#include "gfx/texture_cache.h"

#include "gfx/gfx_device.h"
#include "gfx/textures.h"

std::unordered_map<std::string, TextureMap*> TexturesByName;
size_t MainMemTextureCacheSize = 6 << 20;

namespace {

// Placeholders and textures to render into don't count.
bool IsInCache(const TextureMap& texture)
{
    return !texture.Name.empty() && !(texture.Attributes & TexturePlaceholder);
}

} // namespace

void MakeRoomForTexture(size_t size)
{
    for (const TextureMap* texture = GfxDevice::TextureList; texture; texture = texture->Next)
        if (IsInCache(*texture))
            size += texture->Pixels.size();
    if (size >= MainMemTextureCacheSize)
        GarbageCollectMainMemory();
}

void GarbageCollectMainMemory()
{
    for (TextureMap* texture = GfxDevice::TextureList; texture; texture = texture->Next)
        if (IsInCache(*texture) && !(texture->Flags & (TextureKept | TextureOneMip)))
            texture->Pixels = Bytes(); // "= {}" would keep the block
}

void PurgeAndReloadTextureMaps()
{
    for (TextureMap* texture = GfxDevice::TextureList; texture; texture = texture->Next)
        texture->Forget();
    for (TextureMap* texture = GfxDevice::TextureList; texture; texture = texture->Next)
        texture->PullIntoMainMemory();
}
