#include "devices/direct3d/d3d_device.h"

#include "base/fail.h"
#include "base/linked_lists.h"
#include "base/process.h"
#include "devices/locked_screen.h"
#include "gfx/true_color_bitmap.h"

#include <cstring>

namespace {

void WakeWhenActive(const platform::Event& event)
{
    const auto* const activated = std::get_if<platform::Activated>(&event);
    if (activated && activated->Active)
        ProgramNeedsToSleep = false;
}

DDSURFACEDESC MustLock(IDirectDrawSurface* surface, const char* failed, const char* is_null)
{
    DDSURFACEDESC locked;
    CheckResult(surface->Lock(&locked, DDLOCK_WAIT), failed);
    if (!locked.Surface)
        Fail("%s", is_null);
    return locked;
}

// The upper 16 bits of each depth become a shade of green, which starts anew every few steps.
void PaintDepths(const DDSURFACEDESC& screen, const DDSURFACEDESC& depths)
{
    const int pixel_size = screen.PixelFormat.Bits / 8, depth_size = depths.PixelFormat.Bits / 8;
    const uint32_t green = screen.PixelFormat.GreenMask;
    for (int y = 0; y < screen.Height; ++y)
        for (int x = 0; x < screen.Width; ++x) {
            uint16_t depth;
            const uint8_t* const end = depths.Surface + y * depths.Pitch + (x + 1) * depth_size;
            std::memcpy(&depth, end - sizeof depth, sizeof depth);
            const int shift = pixel_size == 2 ? 5 : 10; // to green, in steps as large as on 565
            const uint32_t pixel = depth >> 7 << shift & green;
            std::memcpy(screen.Surface + y * screen.Pitch + x * pixel_size, &pixel, pixel_size);
        }
}

} // namespace

D3DDevice::D3DDevice(const DisplayMode& mode) : hardware_(mode)
{
    if (!hardware_.IsOpen()) {
        Width = Height = 0;
        return;
    }
    Width = hardware_.Screen.Width;
    Height = hardware_.Screen.Height;
    ScreenFormat = hardware_.ScreenBufferPixelFormat;
    CurDrawMode = 1; // which no caller asks for
    MinZValue = 0.00001f;
    MaxZValue = 0.99999f;
    CurTextureLoadMode = TextureLoadMode::IntoTextureMemory;
    AddWindozeMessageHandler(WakeWhenActive);

    states_.SetStartStates();
    platform::SetCursor(platform::CursorShape::Hidden);
    D3DDevice::ClearScreen(1, 1, 1);
    CheckUnlessLost(hardware_.lpD3DDevice2->BeginScene(), "Begin scene failed");
}

D3DDevice::~D3DDevice()
{
    if (!hardware_.IsOpen())
        return;
    RemoveWindozeMessageHandler(WakeWhenActive);
    platform::SetCursor(platform::CursorShape::Arrow);
    DXSetTextureHandle(hardware_.lpD3DDevice2, NoTextureHandle);
    WipeList(TextureList); // while the board is still there
}

void D3DDevice::ClearScreen(int red, int green, int blue)
{
    ClearRegion(red, green, blue, 0, 0, Width - 1, Height - 1);
}

void D3DDevice::ClearRegion(int red, int green, int blue, int x1, int y1, int x2, int y2)
{
    if (background_.Changes({red, green, blue})) {
        constexpr float step = 1.f / 255;
        hardware_.SetBackground(red * step, green * step, blue * step);
    }
    const D3DRECT rectangle = {x1, y1, std::min(x2, Width - 1) + 1, std::min(y2, Height - 1) + 1};
    const auto clear = [&](uint32_t flags) {
        return hardware_.lpViewport2->Clear(rectangle, flags);
    };
    const HRESULT result = clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER);
    if (!IsLike(result, DDERR_INVALIDPARAMS))
        return CheckResult(result, "zbuf clear in clearregion failed");

    // Some drivers clear only one at a time.
    CheckResult(clear(D3DCLEAR_ZBUFFER), "zbuf clear3 in clearregion failed");
    CheckResult(clear(D3DCLEAR_TARGET), "zbuf clear2 in clearregion failed");
}

void D3DDevice::PageSwap()
{
    AnimTextureClocks[0] = int(++pages_shown_);
    if (std::exchange(surface_lost_this_frame_, false))
        ClearScreen(0, 0, 0);
    CheckUnlessLost(hardware_.lpD3DDevice2->EndScene(), "End scene failed");
    if (ShowZValues)
        DisplayZValues();
    CheckUnlessLost(hardware_.lpDDSFront->Flip(DDFLIP_WAIT), "Flip failed?");
    CheckUnlessLost(hardware_.lpD3DDevice2->BeginScene(), "Begin scene failed");
}

void D3DDevice::CheckUnlessLost(HRESULT result, const char* message)
{
    if (IsLike(result, DDERR_SURFACELOST))
        WaitForLostSurfaces();
    else
        CheckResult(result, message);
}

void D3DDevice::WaitForLostSurfaces()
{
    surface_lost_this_frame_ = true;
    ProgramNeedsToSleep = true; // until the window is active again; from then on it keeps trying
    const std::array surfaces = {hardware_.lpDDSFront, hardware_.lpDDSBack, hardware_.lpDDSZBuffer};
    const auto is_lost = [](auto* surface) { return surface->IsLost() == DDERR_SURFACELOST; };
    const auto comes_back = [](auto* surface) { return surface->Restore() >= 0; };
    while (std::ranges::any_of(surfaces, is_lost)) {
        if (std::ranges::all_of(surfaces, comes_back))
            textures_.PurgeTextureMemory();
        else
            DoVeryOften();
    }
    ProgramNeedsToSleep = false;
}

void D3DDevice::DisplayZValues()
{
    CheckResult(
        hardware_.lpViewport2->Clear({0, 0, Width, Height}, D3DCLEAR_TARGET),
        "zbuf clear in clearscreen failed");
    const DDSURFACEDESC screen =
        MustLock(hardware_.lpDDSBack, "lockback failed", "lpSurfaceBack==NULL for buffer");
    const DDSURFACEDESC depths =
        MustLock(hardware_.lpDDSZBuffer, "lock zbuf failed", "lpSurfaceZBuffer==NULL for buffer");
    PaintDepths(screen, depths);
    MustSucceed(hardware_.lpDDSZBuffer->Unlock(), "unlock zbuf failed");
    MustSucceed(hardware_.lpDDSBack->Unlock(), "unlock back buf failed");
}

uint32_t* D3DDevice::GetPrimarySurface()
{
    return reinterpret_cast<uint32_t*>(hardware_.lpDDSFront);
}

DrawTarget D3DDevice::LockBackBuffer(const char* message)
{
    DDSURFACEDESC locked;
    for (;;) {
        const HRESULT result = hardware_.lpDDSBack->Lock(&locked, DDLOCK_WAIT);
        if (result >= 0)
            return {locked.Surface, locked.Pitch, {0, 0, Width, Height}, ScreenFormat};
        CheckUnlessLost(result, message);
    }
}

HRESULT D3DDevice::UnlockBackBuffer()
{
    const HRESULT result = hardware_.lpDDSBack->Unlock();
    if (IsLike(result, DDERR_SURFACELOST))
        WaitForLostSurfaces();
    else if (!IsLike(result, DDERR_NOTLOCKED))
        return result;
    return DD_OK;
}

void D3DDevice::ChromaBlit565(
    const uint16_t* pixels, int x, int y, int width, int height, uint16_t key)
{
    if (!pixels)
        return;
    KeyedBlit(LockBackBuffer("chromaBLIT565 Lock failed"), pixels, {x, y, width, height}, key);
    CheckResult(UnlockBackBuffer(), "chromaBLIT565 unlock failed");
}

void D3DDevice::DrawPixels(PixelNode* pixels, int n, int x, int y)
{
    constexpr char message[] = "DrawPixels0 Lock failed";
    const DrawTarget screen = LockBackBuffer(message);
    for (const PixelNode& pixel : std::span(pixels, std::max(n, 0)))
        PaintDot(screen, int64_t(pixel.X) + x, int64_t(pixel.Y) + y, pixel.Color);
    CheckResult(UnlockBackBuffer(), message);
}

void D3DDevice::DrawPixel(int x, int y, uint16_t colour)
{
    PaintDot(LockBackBuffer("DrawPixels1 Lock failed"), x, y, colour);
    MustSucceed(UnlockBackBuffer(), "unlock back buf failed in DrawPixels1");
}

std::unique_ptr<TrueColorBitmap> D3DDevice::ScreenCapture()
{
    auto capture = CapturePixels(LockBackBuffer("Screen Capture Lock failed"), Width, Height);
    MustSucceed(UnlockBackBuffer(), "unlock back buf failed in scrcapture");
    return capture;
}
