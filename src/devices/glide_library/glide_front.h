#pragma once

#include "devices/board/board_triangles.h"
#include "devices/glide_library/glide_combines.h"

// What the entry points of the Glide library do on the board. glide_library.cpp hands the calls on.
// A call that names a unit which isn't there, or memory that a unit doesn't have, is a fault of the
// program and fatal.
class GlideFront {
public:
    // The screen: glide_front.cpp
    void grGlideInit();
    void grGlideShutdown() { *this = {}; }
    bool grSstQueryHardware(GrHardware* hardware);
    bool grSstWinOpen(
        void* window, GrResolution resolution, int refresh, int colour_format, int origin,
        int colour_buffers, int other_buffers);
    uint32_t grSstStatus() { return GlideRoomMask << GlideRoomShift; }
    void grRenderBuffer(GrBuffer buffer) { render_buffer_ = buffer; }
    void grClipWindow(int min_x, int min_y, int max_x, int max_y);      // all four are inside
    void grBufferClear(uint32_t colour, uint8_t alpha, uint16_t depth); // within that window
    void grBufferSwap(int retraces);
    bool grLfbLock(
        GrLock lock, GrBuffer buffer, GrLockFormat format, int origin, bool through_pipeline,
        GrLfbInfo_t* info);

    // How pixels are drawn. No combine inverts its result: the device never asks for that.
    void grColorCombine(GrFunction, GrFactor, GrLocal, GrOther, bool /*inverts*/);
    void grAlphaCombine(GrFunction, GrFactor, GrLocal, GrOther, bool /*inverts*/);
    void grConstantColorValue(uint32_t colour) { combines_.Constant = Rgba::FromArgb(colour); }
    void grAlphaTestFunction(GrTest test);
    void grAlphaTestReferenceValue(uint8_t alpha) { state_.AlphaReference = alpha; }
    void grAlphaBlendFunction(
        GrBlend source, GrBlend destination, GrBlend alpha_source, GrBlend alpha_destination);
    void grDepthBufferMode(GrDepthMode mode) { depth_mode_ = mode; }
    void grDepthBufferFunction(GrTest test);
    void grDepthMask(bool writes) { state_.WritesDepth = writes; }
    void grCullMode(GrCulling culling) { culling_ = culling; }
    void grFogMode(GrFog fog);
    void grFogColorValue(uint32_t colour) { state_.FogColour = Rgba::FromArgb(colour); }
    void grFogTable(const uint8_t* table);
    void guFogGenerateExp(uint8_t* table, float density);

    // Polygons are convex, and all are cut to the window.
    void grDrawTriangle(const GrVertex* a, const GrVertex* b, const GrVertex* c);
    void grDrawPolygon(int n, const int* indices, const GrVertex* vertices);
    void grDrawPlanarPolygon(int n, const int* indices, const GrVertex* vertices)
    {
        grDrawPolygon(n, indices, vertices);
    }
    void guDrawPolygonVertexListWithClip(int n, const GrVertex* vertices);

    // Texture units: glide_units.cpp
    uint32_t grTexMinAddress(int) { return 0; }
    uint32_t grTexMaxAddress(int unit) { return uint32_t(UnitAt(unit).Memory.size()); }
    uint32_t grTexTextureMemRequired(GrLevels, const GrTexInfo* info);
    void grTexDownloadMipMap(int unit, uint32_t address, GrLevels, const GrTexInfo* info);
    void grTexDownloadMipMapLevel( // into the chain that starts at `address` with `large_level`
        int unit, uint32_t address, int level, int large_level, int aspect, GrTexelFormat format,
        GrLevels, const void* texels);
    void grTexDownloadTable(int unit, GrTable, const uint32_t* palette);
    void grTexSource(int unit, uint32_t address, GrLevels, const GrTexInfo* info);
    void grTexClampMode(int unit, GrEdge s, GrEdge t);
    void grTexCombine(
        int unit, GrFunction colour_function, GrFactor colour_factor, GrFunction alpha_function,
        GrFactor alpha_factor, bool /*inverts_colour*/, bool /*inverts_alpha*/);

    // These are only recorded.
    void grDitherMode(GrDither) {}
    void grGammaCorrectionValue(float) {}
    void grGlideShamelessPlug(bool) {}
    void grHints(int /*kind*/, uint32_t /*hints*/) {}
    void grLfbUnlock(GrLock, GrBuffer) {}
    void grSstControl(GrControl) {}
    void grSstSelect(int /*board*/) {}
    void grTexCombineFunction(int /*unit*/, int /*function*/) {}
    void grTexFilterMode(int /*unit*/, int /*shrinking*/, int /*magnifying*/) {}
    void grTexMipMapMode(int /*unit*/, int /*mode*/, bool /*blends_levels*/) {}
    void grTexMultibase(int /*unit*/, bool /*on*/) {}
    void grTexMultibaseAddress(int /*unit*/, int /*range*/, uint32_t, GrLevels, const GrTexInfo*) {}
    void guColorCombineFunction(int /*function*/) {}

private:
    struct Unit {
        Bytes Memory;
        BoardPalette Palette{};
        std::optional<BoardTexture> Source; // the largest level only
        bool ClampsS = false, ClampsT = false;

        std::span<uint8_t> Part(size_t address, size_t size);
        std::optional<BoardTexture> Texture() const;
    };
    Unit& UnitAt(int unit);

    BoardSurface& Buffer(GrBuffer buffer) { return buffer == GrBuffer::Front ? front_ : back_; }
    float FogAt(float depth) const;
    BoardCorner CornerOf(const GrVertex& vertex) const;
    void DrawFan(int n, const std::function<const GrVertex&(int)>& vertex);

    std::vector<Unit> units_;
    BoardSurface front_, back_, depths_;
    GrBuffer render_buffer_ = GrBuffer::Back;

    BoardState state_; // its surfaces and textures are set for each polygon
    GlideCombines combines_;
    GrDepthMode depth_mode_ = GrDepthMode::Off;
    GrCulling culling_ = GrCulling::Off;
    GrFogTable fog_table_{};
};
