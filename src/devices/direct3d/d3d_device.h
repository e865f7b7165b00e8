#pragma once

#include "devices/direct3d/d3d_states.h"
#include "devices/direct3d/d3d_texture_memory.h"
#include "gfx/draw_target.h"

// The device that draws scenes through DirectDraw and Direct3D. Main thread only.
//
// It draws on the back buffer between two calls of PageSwap; ScreenCapture reads that too. Only the
// screen's edges cut what is drawn. Texture coordinates run from 0 to 1. Each kind of polygon reads
// the z of its corners in its own way: see d3d_polygons.cpp.
//
// When the board has lost its surfaces, any operation may handle the window's events until they are
// back.
class D3DDevice : public GfxDevice {
public:
    // Width is 0 afterwards when the board's memory is too small for the screen.
    explicit D3DDevice(const DisplayMode& mode);
    ~D3DDevice() override;

    // The screen: d3d_device.cpp
    void ClearScreen(int red, int green, int blue) override;
    void ClearRegion(int red, int green, int blue, int x1, int y1, int x2, int y2) override;
    using GfxDevice::PageSwap;
    void PageSwap() override;
    uint32_t* GetPrimarySurface() override;
    void ChromaBlit565(
        const uint16_t* pixels, int x, int y, int width, int height, uint16_t key) override;
    void DrawPixels(PixelNode* pixels, int n, int x, int y) override;
    void DrawPixel(int x, int y, uint16_t colour) override;
    std::unique_ptr<TrueColorBitmap> ScreenCapture() override;

    // Textures and what is drawn with them: d3d_modes.cpp
    TextureMap* LoadTexture(std::string_view name) override;
    PixelFile GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header) override;
    void LoadPalette(int number, const uint8_t* colours) override;
    void ForceHighColor() override { textures_.ForceHighColor(); }
    void FreeTextureMaps() override;
    void SetTextureMode(TextureMap* texture, int mode, TextureMap* second) override;
    uint32_t SetTintMask(uint32_t argb) override { return std::exchange(device_tint_, argb); }
    void SetConstColorVal(int red, int green, int blue) override;
    void SetFogColor(float r, float g, float b) override;
    void FogOn() override { states_.FogOn(); }
    void FogOff() override { states_.FogOff(); }
    void SetWaterZBias(float bias) override { water_bias_ = bias; }

    // Polygons: d3d_polygons.cpp
    void TmapBlit(int x1, int x2, int y1, int y2, TextureMap* texture) override;
    void TmapBlit(
        float x1, float x2, float y1, float y2, float z, TextureMap* texture, int clip) override;
    void FlatTriangle(const Vertex3D* v, float r, float g, float b) override;
    void FlatTriangleZbuf(const Vertex3D* v, float r, float g, float b) override;
    void FlatPoly(const Vertex3D* v, int n, float r, float g, float b) override;
    void FlatPolyZBuf(const Vertex3D* v, int n, float r, float g, float b) override;
    void FlatPolyZBufClear(const Vertex3D* v, int n, float r, float g, float b) override;
    void GTriangle(const VertexG* v) override;
    void GPoly(const VertexG* v, int n) override;
    void GPolyZBuf(const VertexG* v, int n) override;
    void TmapLEPoly(const VertexT* v, int n) override;
    void TmapZbufLEPoly(const VertexT* v, int n) override;
    void TmapZbufLEAlphaPoly(const VertexTA* v, int n) override;
    void TmapZbufLEPolyConstantAlpha(const VertexT* v, int n, uint32_t abgr) override;
    void TmapZbufLEPolyNoDitherTint(const VertexT* v, int n) override; // u and v run to 255
    void TmapZbufFSPoly(const VertexT* v, int n, float light) override;
    void TmapZbufGPoly(const VertexTG* v, int n) override;
    void TmapZbufGIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v) override;
    void
    TmapZbufFSIndexedQuad(const IndexedTVertex* i, const ScreenVertex* v, float light) override;
    void TmapZbufClearLETwoTexturesPoly(const VertexTTF* v, int n) override;
    void TmapZbufClearLETwoTexturesAlphaFogPoly(const VertexTTF* v, int n) override;
    void TmapZbufLETwoTexturesPolyConstantAlpha(const VertexTTF* v, int n, uint8_t alpha) override;

    // Strips, lists and the mesh: d3d_lists.cpp. The first two change the caller's corners.
    void TmapZbufClearLEStrip(CompatibleVertex* v, int n) override;
    void
    TmapZbufLETwoTexturesStripConstantAlpha(CompatibleVertex* v, int n, uint8_t alpha) override;
    void DrawZBufLEIndexedTriStrip(
        uint16_t* indices, int n_indices, int n, CompatibleVertex* v) override;
    using GfxDevice::TMapLEZBufIndexedPolyList;
    void TMapLEZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons,
        int n) override;
    void TMapGZBufIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons,
        int n) override;
    void TMapFSZBufIndexedPoly(
        const CompatibleVertex* v, const uint16_t* indices, int sides, const vec3& light,
        int n) override;
    void GZBufTintedIndexedPolyList(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, int n,
        uint32_t colour) override;
    uint32_t MapARGBToColorHandleForGZBufTinted(uint32_t argb) override;
    void DrawDisplacementMesh(
        const vec3& origin, const vec3& column_step, const vec3& row_step, unsigned height_stride,
        const uint8_t* heights, const float* uv, unsigned uv_stride, const vec3* offsets,
        int columns, int rows, float centre_x, float centre_y) override;

private:
    static constexpr uint32_t DrawPrimFlags = D3DDP_DONOTCLIP | D3DDP_DONOTUPDATEEXTENTS;
    static constexpr uint32_t White = 0xFFFFFFFF, OpaqueAlpha = 0xFF000000;
    static constexpr uint32_t WhiteWithAlpha(uint32_t alpha) { return alpha << 24 | 0xFFFFFF; }
    static constexpr float Nearest = 0x1p-16f, Farthest = 1 - Nearest; // depths

    void WaitForLostSurfaces();
    void CheckUnlessLost(HRESULT result, const char* message);
    DrawTarget LockBackBuffer(const char* message);
    HRESULT UnlockBackBuffer(); // gives a failure only if it is fatal
    void DisplayZValues();

    std::unique_ptr<TextureMap> MakeTexture(std::string_view path) override;
    void SelectTexture(TextureMap& texture);
    void SelectTwoTextures(TextureMap& first, TextureMap& second);
    void FetchHandle();
    bool HasSoundHandle() const;
    void SetStatesOfMode(int mode, const TextureMap* given);

    // Direct3D, once it has the current texture again if that had lost its surface.
    IDirect3DDevice2& ReadyToDraw();

    // The first n of vertex_list_. What an operation doesn't write stays as the last one left it.
    std::span<D3DTLVERTEX> VertexList(size_t n);
    void Draw(D3DPRIMITIVETYPE type, std::span<const D3DTLVERTEX> corners);
    void Draw(
        D3DPRIMITIVETYPE type, std::span<const D3DTLVERTEX> corners,
        std::span<const uint16_t> indices);

    enum class Depth;
    enum class Places;
    static std::pair<float, float> DepthOf(Depth form, float z);
    void DrawFan(const auto& given, Depth depth, Places places, auto paint);
    void DrawPicked(
        const CompatibleVertex* v, const uint16_t* indices, int sides, int polygons, auto change);

    uint32_t TakeConstantColour(float r, float g, float b);
    bool TextureIsMoving() const { return texture_flags_ & TextureMoves; }
    void Scroll(D3DTLVERTEX& corner) const;

    D3DHardware hardware_;
    D3DStates states_{hardware_};
    D3DTextureMemory textures_{hardware_};

    uint32_t pages_shown_ = 0;
    bool surface_lost_this_frame_ = false;
    Cached<std::array<int, 3>> background_;

    // What the mode draws with. The second texture is kept on the board and never shown.
    TextureMap *frame_ = nullptr, *second_ = nullptr;
    uint32_t handle_ = NoTextureHandle;     // of the picture behind frame_
    uint32_t handle_upload_ = 0;            // its Upload when the handle was fetched
    uint32_t animation_clock_ = 0xFFFFFFFF; // when a frame was last chosen

    // These outlast their texture in modes without one.
    uint32_t texture_flags_ = 0;
    TextureMotion motion_;

    uint32_t device_tint_ = White, tint_ = White; // the second is ANDed with the texture's
    uint32_t constant_colour_ = White;
    bool lights_fancily_ = false; // TmapZbufGPoly minds pulse, tint and motion
    float water_bias_ = 0;

    std::vector<D3DTLVERTEX> vertex_list_;
};
