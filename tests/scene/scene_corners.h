#pragma once

#include "devices/glide/glide_device.h"
#include "devices/scene_view.h"
#include "gfx/gfx_device.h"
#include "gfx/textures.h"

// From points in space and parts of a texture to the corners that the current device wants.

struct TextureScales {
    float U, V;
};

inline TextureScales UseTexture(TextureMap* texture, int mode)
{
    CurGfxDevice->SetTextureMode(texture, mode, nullptr);
    TextureScales scales;
    texture->GetTextureMapScales(scales.U, scales.V);
    return scales;
}

// The point is one of view space.
inline VertexT PolygonCorner(const vec3& point, float u = 0, float v = 0)
{
    const float q = 1 / point.Z;
    return {
        point.X * q * WindowXScale + WindowXOffset, point.Y * q * WindowYScale + WindowYOffset, q,
        u, v};
}

inline bool IsGlideDevice()
{
    return dynamic_cast<GlideDevice*>(CurGfxDevice);
}

// `corner` has plain texture coordinates and colours of the form 0xAARRGGBB.
inline CompatibleVertex ForDevice(CompatibleVertex corner)
{
    if (IsGlideDevice()) {
        corner.Tu *= corner.Rhw;
        corner.Tv *= corner.Rhw;
        corner.Color = __builtin_bswap32(corner.Color);
        corner.Specular = __builtin_bswap32(corner.Specular);
    }
    return corner;
}

inline CompatibleVertex ListCorner(const vec3& point, float u, float v, uint8_t intensity = 255)
{
    const VertexT corner = PolygonCorner(point);
    const uint32_t grey = 0xFF000000 | intensity * 0x010101;
    return ForDevice({corner.X, corner.Y, point.Z, corner.Z, grey, 0xFF000000, u, v});
}
