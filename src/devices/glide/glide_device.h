#pragma once

#include "devices/glide/glide_corners.h"
#include "devices/glide/glide_settings.h"
#include "devices/glide/glide_texture_memory.h"
#include "gfx/display_modes.h"
#include "gfx/draw_target.h"

// The device that draws scenes through the Glide library, which it binds by name, on a board with
// one or two texture units and a screen of 5-6-5. Every failure to open it is fatal. While the
// window doesn't have the keyboard, the program sleeps.
//
// All is cut to the screen, not to the clip rectangle. Of a CompatibleVertex, Tu and Tv come
// multiplied by Rhw, and the colours' bytes are alpha, red, green and blue from the lowest up.
class GlideDevice : public GfxDevice {
public:
    static constexpr uint32_t NeverFogs = 0x2; // a flag of the constructor

    GlideDevice(DisplayRes res, uint32_t flags);
    ~GlideDevice() override;

    // The frame and the fog: glide_device.cpp
    void ClearScreen(int red, int green, int blue) override;
    void ClearRegion(int red, int green, int blue, int x1, int y1, int x2, int y2) override;
    using GfxDevice::PageSwap;
    void PageSwap() override;
    void RenderToVisiblePage(int on) override;
    void PassThru(int on) override;
    uint32_t SetTintMask(uint32_t argb) override;
    void SetConstColorVal(int red, int green, int blue) override;
    void LoadFogTable(const uint8_t* table) override;
    void SetFogValue(int density) override; // up to 100
    void SetFogColor(float r, float g, float b) override;
    void FogOn() override;
    void FogOff() override;

    // Straight into and out of the back buffer: glide_pixels.cpp
    void ChromaBlit565(
        const uint16_t* pixels, int x, int y, int width, int height, uint16_t key) override;
    void ChromaBlit565Tinted(
        const uint16_t* pixels, int x, int y, int width, int height, uint16_t tint,
        uint16_t key) override;
    void DrawPixels(PixelNode* pixels, int n, int x, int y) override;
    std::unique_ptr<TrueColorBitmap> ScreenCapture() override;

    // Textures and palettes: glide_loading.cpp
    TextureMap* LoadTexture(std::string_view name) override;
    PixelFile GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header) override;
    void ForceHighColor() override { forces_high_colour_ = true; }
    void SetTextureCacheAttributes(size_t size, TextureLoadMode mode) override;
    void FreeTextureMaps() override;
    void FreeAllTextureMaps() override { FreeTextureMaps(); }
    void LoadPalette(int number, const uint8_t* colours) override; // 0, 1 or 2
    void SetPalette(uint32_t texture_unit, uint32_t* colours) override;

    // glide_modes.cpp
    void SetTextureMode(TextureMap* texture, int mode, TextureMap* second) override;

    // Polygons: glide_primitives.cpp
    void FlatTriangle(const Vertex3D* v, float r, float g, float b) override;
    void FlatTriangleZbuf(const Vertex3D* v, float r, float g, float b) override;
    void FlatPoly(const Vertex3D* v, int n, float r, float g, float b) override;
    void FlatPolyZBuf(const Vertex3D* v, int n, float r, float g, float b) override;
    void FlatPolyZBufClear(const Vertex3D* v, int n, float r, float g, float b) override;
    void GTriangle(const VertexG* v) override;
    void GTriangleZBuf(const VertexG* v) override;
    void GPoly(const VertexG* v, int n) override;
    void GPolyZBuf(const VertexG* v, int n) override;
    void TmapLEPoly(const VertexT* v, int n) override;
    void TmapZbufLEPoly(const VertexT* v, int n) override;
    void TmapZbufLEPolyBig(const VertexT* v, int n) override;
    void TmapZbufLEAlphaPoly(const VertexTA* v, int n) override;
    void TmapZbufLEPolyConstantAlpha(const VertexT* v, int n, uint32_t argb) override;
    void TmapZbufLEPolyNoDitherTint(const VertexT* v, int n) override; // u and v count texels
    void TmapZbufFSPoly(const VertexT* v, int n, float light) override;
    void TmapZbufGPoly(const VertexTG* v, int n) override;
    void
    TmapZbufFSIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v, float light) override;
    void TmapZbufGIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v) override;
    void TmapBlit(int x1, int x2, int y1, int y2, TextureMap* texture) override;
    void TmapBlit(
        float x1, float x2, float y1, float y2, float z, TextureMap* texture, int clip) override;
    void TmapZbufClearLETwoTexturesPoly(const VertexTTF* v, int n) override;
    void TmapZbufClearLETwoTexturesAlphaFogPoly(const VertexTTF* v, int n) override;
    void TmapZbufLETwoTexturesPolyConstantAlpha(const VertexTTF* v, int n, uint8_t alpha) override;
    void DrawDisplacementMesh(
        const vec3& origin, const vec3& column_step, const vec3& row_step, unsigned height_stride,
        const uint8_t* heights, const float* uv, unsigned uv_stride, const vec3* offsets,
        int columns, int rows, float centre_x, float centre_y) override;

    // Polygons whose corners are picked by their indices: glide_lists.cpp
    void DrawZBufLEIndexedTriStrip(
        uint16_t* indices, int n_indices, int n, CompatibleVertex* v) override;
    void TMapGZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons,
        int n) override;
    void TMapCGZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons,
        int n) override;
    void TMapCGZBufSpecularIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons,
        int n) override;
    void TMapFSZBufIndexedPoly(
        const CompatibleVertex* v, const uint16_t* indices, int sides, const vec3& light,
        int n) override;
    void TMapLEZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons,
        int n) override;
    void TMapLEZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n,
        float bias) override;
    void GZBufTintedIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n,
        uint32_t colour) override;
    void CGZBufTintedIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n,
        uint32_t colour) override;

protected:
    std::unique_ptr<TextureMap> MakeTexture(std::string_view path) override;

private:
    int FindTextureUnits();
    void WithAllDepthsWritten(auto clear);
    void WithBackBuffer(GrLock lock, auto use);

    void WaitForRoom() const;
    void SelectOneTexture(TextureMap& texture);
    void SelectTwoTextures(TextureMap& first, TextureMap& second);
    void TakeTint();
    void SetModeRow(int key);
    void SetModeBits(int mode);

    // Any texture that is loaded may take the place of a current one.
    GlideTexture& CurrentPicture(int which) const { return GlideTexture::Behind(*current_[which]); }
    bool DrawsFrom(int unit, const GlideTexture& picture) const;
    void MakeSource(int unit, GlideTexture& picture, bool no_load);
    void SourceOneTexture();
    void SourceOnUnit(int unit);
    void KeepTexturesInPlace();

    // What all polygons come to. GlideVertices says what a rule is.
    void Draw(GlideCall call, const auto& corners, const auto&... rules)
    {
        KeepTexturesInPlace();
        vertices_.Fill(corners, rules...);
        vertices_.Draw(call);
    }
    void DrawList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons,
        const auto&... rules);
    void SetTintedColor(uint32_t argb) { settings_.SetConstantColor(argb & tint_mask_); }

    platform::Size screen_; // a page of 320 x 200 lies on a larger one
    bool is_rush_ = false;  // a kind of board that needs no waiting
    uint32_t pages_shown_ = 0;
    GlideSettings settings_;
    GlideVertices vertices_;

    const bool never_fogs_;
    bool fogs_ = false;

    GlideTextureMemory memory_;
    bool forces_high_colour_ = false;
    std::array<std::array<uint32_t, 256>, 3> palettes_{};

    // What each unit was last told to draw from.
    struct UnitInUse {
        std::optional<GlideSource> Source;
        uint8_t Palette = TextureMap::NoPalette;
    };
    std::array<UnitInUse, MostTextureUnits> units_;

    // The textures of the mode; of an animated one, the frame.
    std::array<TextureMap*, 2> current_{};
    int first_textures_unit_ = 0;
    bool keeps_to_small_levels_ = false;
    uint32_t last_anim_clock_ = 0xFFFFFFFF;

    // Of the last texture that was current by itself.
    uint32_t texture_flags_ = 0;
    float pulse_ = 1;
    std::optional<TextureMotion> motion_; // if it moves
    bool has_fancy_gouraud_ = false;

    uint32_t tint_mask_ = NoTint;
    uint32_t texture_tint_ = NoTint; // with that mask
};
