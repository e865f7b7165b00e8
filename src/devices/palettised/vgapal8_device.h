#pragma once

#include "devices/palettised/colour_tables.h"
#include "devices/palettised/span_loop.h"
#include "gfx/display_modes.h"
#include "gfx/memory_device.h"

#include <vector>

// The device for a screen of 256 colours. It draws scenes with depth and light in software, and
// all is black until LoadPalette. Its textures are precomputed ones, in which index 0 may mean
// "nothing here".
//
// Polygons and pixels are cut to the page, or to the texture that is rendered into; the clip
// rectangle is for pictures and rectangles. Nothing is culled.
class VGAPAL8Device : public MemoryDevice {
public:
    explicit VGAPAL8Device(DisplayRes res);

    // The page and what is kept for it: vgapal8_device.cpp
    void TempSwitchTo640x480() override;
    void RestoreRes() override;
    void RenderToTexture(TextureMap* texture, int x, int y) override;
    void PageSwap() override;
    void PageSwap(void* region) override;
    std::unique_ptr<TrueColorBitmap> ScreenCapture() override;
    void EnableZBuffer() override { z_buffer_enabled_ = true; }
    void DisableZBuffer() override { z_buffer_enabled_ = false; } // for TmapBlit and clearing

    void LoadPalette(int number, const uint8_t* colours) override; // and reads ltables.dat
    uint32_t MapARGBToColorHandleForGZBufTinted(uint32_t argb) override;
    PixelFile GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header) override;
    void SetTextureMode(TextureMap* texture, int mode, TextureMap* second) override;
    void SetConstColorVal(int red, int green, int blue) override;

    // Colours, shadows and pixels: index_fills.cpp
    void ClearScreen(int red, int green, int blue) override;
    void ClearRegion(int red, int green, int blue, int x1, int y1, int x2, int y2) override;
    void DarkenScreen(uint8_t level) override;
    void DarkenRect(int x, int y, int width, int height) override;
    void DarkenRect25Percent(int x, int y, int width, int height) override;
    void BlitColor(
        int red, int green, int blue, int x, int y, int width, int height, int pitch,
        const uint8_t* mask) override;
    void ChromaBlit565(
        const uint16_t* pixels, int x, int y, int width, int height, uint16_t key) override;
    void DrawPixels(PixelNode* pixels, int n, int x, int y) override;

    // Pictures: index_blits.cpp
    void CopyTMap(int x, int y, TextureMap* texture) override;
    void TmapBlit(int x1, int x2, int y1, int y2, TextureMap* texture) override;
    void TmapBlit(
        float x1, float x2, float y1, float y2, float z, TextureMap* texture, int clip) override;
    void CopyTextureMapWithTransparency(TextureMap* texture, int x, int y, int depth) override;
    void ScaleTextureMapWithTransparency(
        TextureMap* texture, int x1, int y1, int x2, int y2, int depth) override;
    void TmapZbufLEPolyNoDitherTintUnrotated(const VertexT* v) override; // u and v count texels

    // Polygons: index_polygons.cpp
    void FlatPolyZBufClear(const Vertex3D* v, int n, float r, float g, float b) override;
    void TmapLEPoly(const VertexT* v, int n) override;
    void TmapZbufLEPoly(const VertexT* v, int n) override;
    void TmapZbufLEPolyNoDitherTint(const VertexT* v, int n) override;
    void TmapZbufClearLETwoTexturesPoly(const VertexTTF* v, int n) override;
    void TmapZbufClearLETwoTexturesAlphaFogPoly(const VertexTTF* v, int n) override;
    void DrawZBufLEIndexedTriStrip(
        uint16_t* indices, int n_indices, int n, CompatibleVertex* v) override;
    void TMapFSZBufIndexedPoly(
        const CompatibleVertex* v, const uint16_t* indices, int sides, const vec3& light,
        int n) override;
    void GZBufTintedIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n,
        uint32_t colour) override;
    void DrawDisplacementMesh(
        const vec3& origin, const vec3& column_step, const vec3& row_step, unsigned height_stride,
        const uint8_t* heights, const float* uv, unsigned uv_stride, const vec3* offsets,
        int columns, int rows, float centre_x, float centre_y) override;

private:
    void SetUpMode(DisplayRes res);
    std::vector<uint16_t>& PageDepths() { return is_switched_ ? switched_depths_ : own_depths_; }

    // The pixels that a texture shows. Null without a texture, or when they are no indices.
    static const TextureMap* IndicesOf(TextureMap* texture);

    void Darken(int level, const Area& area);

    // The polygon's rows within the target, with the current texture's scroll. Counts the polygon.
    std::span<const EdgeRecord> RowsOf(std::span<const CompatibleVertex> corners, unsigned values);
    void DrawZBufLETriangle(
        const CompatibleVertex& a, const CompatibleVertex& b, const CompatibleVertex& c);
    template <DepthRule OpaqueRule, class Light>
    void DrawInPerspective(std::span<const CompatibleVertex> corners, Light light);

    const DisplayRes res_;
    bool is_switched_ = false; // to 640 x 480
    uint32_t pages_shown_ = 0;

    DepthTarget target_; // Target with its depths, which are one of these three
    std::vector<uint16_t> own_depths_, switched_depths_, texture_depths_;
    bool z_buffer_enabled_ = true;

    ColourTables tables_;
    const IndexTable* tint_ = nullptr; // of the constant colour

    TextureMap* frame_ = nullptr;     // the current texture
    int scroll_u_ = 0, scroll_v_ = 0; // in the units of its corners
    EdgeGenerator edges_;
};
