#pragma once

#include "gfx/vertex_records.h"

class TextureMap;
struct vec3;

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter" // of operations that do nothing here

// The part of a drawing device that draws polygons, most of it for scenes with depth, light and
// fog. Polygons are convex. A device overrides what it draws; the rest is counted at most.
class SceneOperations {
public:
    static inline int NPolys = 0;

    virtual ~SceneOperations() = default;

    // Of one colour
    virtual void FlatTriangle(const Vertex3D* v, float r, float g, float b) { ++NPolys; }
    virtual void FlatTriangleZbuf(const Vertex3D* v, float r, float g, float b) { ++NPolys; }
    virtual void FlatPoly(const Vertex3D* v, int n, float r, float g, float b) { ++NPolys; }
    virtual void FlatPolyZBuf(const Vertex3D* v, int n, float r, float g, float b) { ++NPolys; }
    virtual void FlatPolyZBufClear(const Vertex3D* v, int n, float r, float g, float b)
    {
        ++NPolys;
    }

    // With a colour at each corner
    virtual void GTriangle(const VertexG* v) { ++NPolys; }
    virtual void GTriangleZBuf(const VertexG* v) { ++NPolys; }
    virtual void GPoly(const VertexG* v, int n) { ++NPolys; }
    virtual void GPolyZBuf(const VertexG* v, int n) { ++NPolys; }
    virtual void GPolyZBufAlpha(const VertexGA* v, int n) { ++NPolys; }

    // With a texture
    virtual void TmapLETriangle(const VertexT* v) { ++NPolys; }
    virtual void TmapLEPoly(const VertexT* v, int n) { ++NPolys; }
    virtual void TmapZbufLETriangle(const VertexT* v) { ++NPolys; }
    virtual void TmapZbufLEPoly(const VertexT* v, int n) { ++NPolys; }
    virtual void TmapZbufLEPolyBig(const VertexT* v, int n) { ++NPolys; }
    virtual void TmapZbufLEAlphaPoly(const VertexTA* v, int n) { ++NPolys; }
    virtual void TmapZbufLEPolyConstantAlpha(const VertexT* v, int n, uint32_t argb) { ++NPolys; }
    virtual void TmapZbufLEPolyNoDitherTint(const VertexT* v, int n) { ++NPolys; }
    virtual void TmapZbufLEPolyNoDitherTintUnrotated(const VertexT* v)
    {
        TmapZbufLEPolyNoDitherTint(v, 4);
        ++NPolys;
    }
    virtual void TmapZbufClearLEStrip(CompatibleVertex* v, int n) {}

    // With a texture under light
    virtual void TmapFSTriangle(const VertexT* v) { ++NPolys; }
    virtual void TmapFSPoly(const VertexT* v, int n, float light) { ++NPolys; }
    virtual void TmapZbufFSTriangle(const VertexT* v) { ++NPolys; }
    virtual void TmapZbufFSPoly(const VertexT* v, int n, float light) { ++NPolys; }
    virtual void TmapZbufFSIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v, float light)
    {
        ++NPolys;
    }
    virtual void TmapZbufGTriangle(const VertexTG* v) { ++NPolys; }
    virtual void TmapZbufGPoly(const VertexTG* v, int n) { ++NPolys; }
    virtual void TmapZbufGIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v) { ++NPolys; }

    // With two textures
    virtual void TmapZbufClearLETwoTexturesPoly(const VertexTTF* v, int n) { ++NPolys; }
    virtual void TmapZbufClearLETwoTexturesAlphaFogPoly(const VertexTTF* v, int n) { ++NPolys; }
    virtual void TmapZbufLETwoTexturesPolyConstantAlpha(const VertexTTF* v, int n, uint8_t alpha)
    {
        ++NPolys;
    }
    virtual void TmapZbufLETwoTexturesStripConstantAlpha(CompatibleVertex* v, int n, uint8_t alpha)
    {
    }

    // Strips of triangles whose corners are picked by their indices
    virtual void
    DrawZBufLEIndexedTriStrip(uint16_t* indices, int n_indices, int n, CompatibleVertex* v)
    {
    }
    virtual void DrawZBufLEIndexedTriStripWithZBias(
        uint16_t* indices, int n_indices, int n, CompatibleVertex* v, float bias)
    {
    }
    virtual void DrawZBufIndexedTriStripWithVertexAlphaAndColoredLightingAndSpecular(
        uint16_t* indices, int n_indices, int n, CompatibleVertex* v, float bias)
    {
    }

    // Polygons of `sides` corners each, picked by their indices from `n`
    virtual void TMapGZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n)
    {
    }
    virtual void TMapGZBufSpecularIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n)
    {
        TMapGZBufIndexedPolyList(v, indices, sides, polygons, n);
    }
    virtual void TMapCGZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n)
    {
        TMapGZBufIndexedPolyList(v, indices, sides, polygons, n);
    }
    virtual void TMapCGZBufSpecularIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n)
    {
        TMapGZBufIndexedPolyList(v, indices, sides, polygons, n);
    }
    virtual void TMapFSZBufIndexedPoly(
        const CompatibleVertex* v, const uint16_t* indices, int sides, const vec3& light, int n)
    {
    }
    virtual void TMapLEZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n)
    {
    }
    virtual void TMapLEZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n,
        float bias)
    {
    }
    virtual void GZBufTintedIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n,
        uint32_t colour)
    {
    }
    virtual void CGZBufTintedIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n,
        uint32_t colour)
    {
        GZBufTintedIndexedPolyList(v, indices, sides, polygons, n, colour);
    }
    virtual uint32_t MapARGBToColorHandleForGZBufTinted(uint32_t argb) { return argb; }

    // A grid of points, each raised by its height
    virtual void DrawDisplacementMesh(
        const vec3& origin, const vec3& column_step, const vec3& row_step, unsigned height_stride,
        const uint8_t* heights, const float* uv, unsigned uv_stride, const vec3* offsets,
        int columns, int rows, float centre_x, float centre_y)
    {
    }

    // Pictures and pixels at a depth
    virtual void DepthBlit565(const uint16_t* pixels, int x, int y, int width, int height) {}
    virtual void CopyTextureMapWithTransparency(TextureMap* texture, int x, int y, int depth) {}
    virtual void
    ScaleTextureMapWithTransparency(TextureMap* texture, int x1, int y1, int x2, int y2, int depth)
    {
    }
    virtual void DrawPixel(int x, int y, uint16_t colour) {}
    virtual void DrawPixels(PixelNode* pixels, int n, int x, int y) {}

    // Fog
    virtual void LoadFogTable(const uint8_t* table) {}
    virtual void SetFogValue(int density) {}
    virtual void SetFogColor(float r, float g, float b) {}
    virtual void FogOn() {}
    virtual void FogOff() {}

    // State
    virtual uint32_t SetTintMask(uint32_t argb) { return 0; } // gives the mask before
    virtual void InitLocalZbuffer(int, int, int, int, int, int) {}
    virtual void DisableZBuffer() {}
    virtual void EnableZBuffer() {}
    virtual void SetWaterZBias(float bias) {}
    virtual void StartObject() {}
    virtual void EndObject() {}
};

#pragma GCC diagnostic pop
