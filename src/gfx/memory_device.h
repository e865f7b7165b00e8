#pragma once

#include "gfx/draw_target.h"
#include "gfx/gfx_device.h"

// What all devices share that draw into main memory. Their textures keep their pixels in the
// texture cache.
class MemoryDevice : public GfxDevice {
public:
    TextureMap* AllocateTexture(int width, int height) override;
    void RenderToTexture(TextureMap* texture, int x, int y) override;
    void CopyInvisibleRegionToVisible(int x, int y, int width, int height) override;
    void SetTextureCacheAttributes(size_t size, TextureLoadMode mode) override;
    void ReloadMissingTexture(TextureMap* texture) override;
    void FreeTextureMaps() override;
    void FreeAllTextureMaps() override;

protected:
    static inline DrawTarget Target; // the page, or the texture that is rendered into

    TextureMap* Rendered() const { return rendered_; } // that texture, or null

private:
    TextureMap* rendered_ = nullptr;
    bool rendered_was_kept_ = false;
};
