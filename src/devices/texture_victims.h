#pragma once

#include "gfx/gfx_device.h"
#include "gfx/textures.h"

#include <vector>

// For devices whose board has memory for textures. All textures of such a device are of its own
// class. Main thread only.

// Those that have a picture of their own, the newest first.
template <class Texture>
std::vector<Texture*> TexturesOfDevice()
{
    std::vector<Texture*> textures;
    for (TextureMap* texture = GfxDevice::TextureList; texture; texture = texture->Next)
        if (!texture->Alias)
            textures.push_back(static_cast<Texture*>(texture));
    return textures;
}

// The least recently used of the textures that could give up their place, or null.
template <class Texture, class Test>
Texture* FindVictim(Test could_give_way)
{
    Texture* victim = nullptr;
    for (Texture* texture : TexturesOfDevice<Texture>())
        if (could_give_way(*texture) && (!victim || texture->LRUStamp < victim->LRUStamp))
            victim = texture;
    return victim;
}
