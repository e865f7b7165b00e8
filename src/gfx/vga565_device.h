#pragma once

#include "gfx/edge_records.h"
#include "gfx/memory_device.h"

#include <array>

// The device of the desktop window. Its page has the desktop's own format: 5-6-5, 5-5-5 or 32 bits.
class VGA565Device : public MemoryDevice {
public:
    VGA565Device(int width, int height);

    void CopyTMap(int x, int y, TextureMap* texture) override;
    using MemoryDevice::TmapBlit;
    void TmapBlit(int x1, int x2, int y1, int y2, TextureMap* texture) override;
    void CopyTMapRot90(
        int x, int y, int width, int height, TextureMap* texture, bool counter_clockwise) override;
    void CopyTMapTrans7525(int x, int y, int width, int height, TextureMap* texture) override;
    void CopyTMapRot90Trans7525(int x, int y, int width, int height, TextureMap* texture) override;
    void DarkenRectWithTransparency(int x1, int x2, int y1, int y2, TextureMap* texture) override;

    void ClearRegion(int red, int green, int blue, int x1, int y1, int x2, int y2) override;
    void ClearScreen(int red, int green, int blue) override;
    void DarkenRect(int x, int y, int width, int height) override;
    void DarkenRect25Percent(int x, int y, int width, int height) override;
    void LightenRect(int x, int y, int width, int height) override;
    void BlitColor(
        int red, int green, int blue, int x, int y, int width, int height, int pitch,
        const uint8_t* mask) override;
    void BlitDarken(
        int x, int y, int width, int height, int pitch, const uint8_t* mask,
        bool to_three_quarters) override;

    void SetTextureMode(TextureMap* texture, int mode, TextureMap* second) override;
    void SetConstColorVal(int red, int green, int blue) override;
    void TmapLEPoly(const VertexT* v, int n) override;

    using MemoryDevice::PageSwap;
    void PageSwap() override;
    void ResizeToClientWindow() override;
    void ResizeToWidthHeight(int width, int height) override;
    std::unique_ptr<TrueColorBitmap> ScreenCapture() override;

    void LoadPalette(int number, const uint8_t* colours) override;
    PixelFile GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header) override;

private:
    void TakePage();

    EdgeGenerator edges_;
    TextureMap* polygon_texture_ = nullptr;
    uint32_t polygon_tint_ = ~0u; // a mask of the page's format

    std::array<uint32_t, 256> palette_{}; // in the page's format; black until one is loaded
};
