#pragma once

#include "gfx/pixel_formats.h"
#include "gfx/scene_operations.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

class TrueColorBitmap;
struct MipMapHeader;
struct ztFont;
enum class PixelFile : uint8_t;

// How far a new texture is brought at once. Main memory it always reaches, to tell its size.
enum class TextureLoadMode { OnDemand, IntoMainMemory, IntoTextureMemory };

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter" // of operations that do nothing here

// The drawing device: all that the player sees goes through CurGfxDevice.
//
// Places are pixels of the page, and colours have channels from 0 to 255. Nothing is drawn outside
// the clip rectangle or the page. Textures belong to the device. All devices share the state below;
// there is one device at a time. Main thread only.
//
// An operation that a device lacks does nothing: this class by itself is a device without a page.
class GfxDevice : public SceneOperations {
public:
    static inline int Width = 0, Height = 0; // of the page
    static inline MemoryPixelFormat ScreenFormat = MemoryPixelFormat::None;

    // The clip rectangle, last column and row included. Whoever narrows it puts it back.
    static inline int clip_minx = 0, clip_miny = 0, clip_maxx = 0, clip_maxy = 0;

    static inline TextureMap* TextureList = nullptr; // linked by Next, the newest first
    static inline std::string SkinDirName; // the folder searched first for textures, or nothing

    // Of scenes: what is added to the place of every corner, and the depths that can be drawn.
    static inline float CoordOffsetX = 0, CoordOffsetY = 0;
    static inline float MinZValue = 0, MaxZValue = 0;

    static inline int CurDrawMode = 0;
    static inline int CurDitherMode = 0;
    static inline TextureLoadMode CurTextureLoadMode = TextureLoadMode::OnDemand;
    static inline int NScreenClears = 0;

    GfxDevice();
    ~GfxDevice() override;
    GfxDevice(const GfxDevice&) = delete;
    GfxDevice& operator=(const GfxDevice&) = delete;

    virtual void SetClippingRegion(int min_x, int min_y, int max_x, int max_y);
    virtual void InitClippingRegion(); // the whole page

    // The texture of this name, read when it is first asked for. Only the last part of a path tells
    // textures apart. Never null, and cheap enough to call at every redraw.
    virtual TextureMap* LoadTexture(std::string_view name);

    // The same for a name that a server or a list chooses: null until there is such a picture.
    TextureMap* LoadTextureIfThere(std::string_view name);

    // The same for a file that the player may have made, which no server is asked for.
    TextureMap* LoadPlayersTexture(std::string_view name);

    // Pictures. A stretched one fills the rectangle, last column and row included.
    virtual void CopyTMap(int x, int y, TextureMap* texture) {}
    virtual void TmapBlit(int x1, int x2, int y1, int y2, TextureMap* texture) {}

    // The same for a device with depth. `clip` asks for clipping where that is not a matter of
    // course.
    virtual void
    TmapBlit(float x1, float x2, float y1, float y2, float z, TextureMap* texture, int clip);

    // The texture's corner turned by a quarter, counter-clockwise if so asked, or blended with the
    // page: three quarters of the texture and one of the page. `width` and `height` are those on
    // the page.
    virtual void
    CopyTMapRot90(int x, int y, int width, int height, TextureMap* texture, bool counter_clockwise)
    {
    }
    virtual void CopyTMapTrans7525(int x, int y, int width, int height, TextureMap* texture) {}
    virtual void CopyTMapRot90Trans7525(int x, int y, int width, int height, TextureMap* texture) {}

    // Rectangles of one colour, lines too. The last column and row are included.
    virtual void ClearRegion(int red, int green, int blue, int x1, int y1, int x2, int y2) {}
    virtual void ClearScreen(int red, int green, int blue) { ++NScreenClears; }

    // Shadows and highlights
    virtual void DarkenRect(int x, int y, int width, int height) {} // to a half
    virtual void DarkenRect25Percent(int x, int y, int width, int height) {}
    virtual void LightenRect(int x, int y, int width, int height) {}
    virtual void DarkenScreen(uint8_t level) {}

    // To a half, in the shape of a texture that is stretched over the rectangle.
    virtual void DarkenRectWithTransparency(int x1, int x2, int y1, int y2, TextureMap* texture) {}

    // Paint or darken the page where the mask is not 0. `pitch` leads from one row of the mask to
    // the next and may be negative.
    virtual void BlitColor(
        int red, int green, int blue, int x, int y, int width, int height, int pitch,
        const uint8_t* mask)
    {
    }
    virtual void BlitDarken(
        int x, int y, int width, int height, int pitch, const uint8_t* mask, bool to_three_quarters)
    {
    }

    // What TmapLEPoly draws with: first a texture, then a tint if there is to be one. The mode is
    // 0x80, for a texture.
    virtual void SetTextureMode(TextureMap* texture, int mode, TextureMap* second);
    virtual void SetConstColorVal(int red, int green, int blue) {}

    // Drawing into a texture, which is cleared and lies on the page at x, y; null leads back to the
    // page. The clip rectangle stays as it is.
    virtual TextureMap* AllocateTexture(int width, int height) { return nullptr; }
    virtual void RenderToTexture(TextureMap* texture, int x, int y) {}

    // Showing the page: all of it, or only what has changed
    virtual void PageSwap() {}
    virtual void PageSwap(void* region) {}
    virtual void CopyInvisibleRegionToVisible(int x, int y, int width, int height) {}

    // A new, black page; the clip rectangle becomes all of it.
    virtual void ResizeToClientWindow() {}
    virtual void ResizeToWidthHeight(int width, int height) {}

    virtual std::unique_ptr<TrueColorBitmap> ScreenCapture();

    // How textures are kept
    virtual void SetSkinPathName(std::string_view folder) { SkinDirName = folder; }
    virtual void
    SetTextureCacheAttributes(size_t size, TextureLoadMode mode = TextureLoadMode::OnDemand)
    {
    }
    virtual void ReloadMissingTexture(TextureMap* texture) {} // when its file has come
    virtual void FreeTextureMaps() {}
    virtual void FreeAllTextureMaps() {}
    virtual void VerifyTextureCheckSums() {}
    virtual void LoadPalette(int number, const uint8_t* colours) {} // 256 with channels of 8 bits

    // Chooses the format in which the device keeps a new picture and sets the texture's fields for
    // it. Gives the file of a precomputed texture that has this format.
    virtual PixelFile GetTextureFormatInfo(TextureMap* texture, const MipMapHeader& header);

    // What only other devices than that of the desktop window have
    virtual void TempSwitchTo640x480() {}
    virtual void RestoreRes() {}
    virtual void ResetDevice() {}
    virtual uint32_t* GetPrimarySurface() { return nullptr; }
    virtual void RenderToVisiblePage(int on) {}
    virtual void PassThru(int on) {}
    virtual uint32_t GetFrameCount();
    virtual void SetPalette(uint32_t texture_unit, uint32_t* colours) {}
    virtual void ForceHighColor() {}
    virtual void SetHighWaterMark() {}
    virtual void SetRGBColor(float red, float green, float blue) {}
    virtual void SetBackgroundColor(float red, float green, float blue) {}
    virtual void SetFont(ztFont* font) {}
    virtual void DrawTextA(std::string_view text, int x, int y) {}
    [[gnu::format(printf, 4, 5)]] virtual void PrintF(int x, int y, const char* format, ...);
    virtual void
    ChromaBlit565(const uint16_t* pixels, int x, int y, int width, int height, uint16_t key)
    {
    }
    virtual void
    ChromaBlit888(const uint32_t* pixels, int x, int y, int width, int height, uint32_t key)
    {
    }
    virtual void
    ChromaBlitPal8To565(const uint8_t* pixels, int x, int y, int width, int height, uint16_t key)
    {
    }
    virtual void ChromaBlit565Tinted(
        const uint16_t* pixels, int x, int y, int width, int height, uint16_t tint, uint16_t key)
    {
    }
    virtual void BigTextureBlit(TextureMap* texture, int x, int y, int width, int height) {}
    virtual void CopyTMapVis(int x, int y, TextureMap* texture) {}
    virtual void CopyBackToTMap(int x, int y, TextureMap* texture) {}

protected:
    // A texture of the device's own kind, for LoadTexture. Nothing of it has been read yet.
    virtual std::unique_ptr<TextureMap> MakeTexture(std::string_view path);

private:
    TextureMap* AddTexture(std::string_view name);
    TextureMap* LoadTextureIfThere(std::string_view name, uint32_t whose);
};

#pragma GCC diagnostic pop

extern GfxDevice* CurGfxDevice; // null before InitDisplay and after CleanupDisplay

// The devices that a program offers. It fills this before InitDisplay:
//     DeviceMakers[DisplayDevice::Software] = MakeDevice<VGA565Device>;
enum class DisplayDevice { Software = 0, Glide = 1, None = 2, Null = 3, Direct3D = 4 };
using DeviceMaker = std::unique_ptr<GfxDevice> (*)(int width, int height);
extern std::map<DisplayDevice, DeviceMaker> DeviceMakers;

template <class Device>
std::unique_ptr<GfxDevice> MakeDevice(int width, int height)
{
    return std::make_unique<Device>(width, height);
}

// Puts a new device, with a page of this size, in the place of the current one and its textures.
// gfx/display_modes.h has a second form.
void InitDisplay(DisplayDevice device, int width, int height);
void CleanupDisplay();
