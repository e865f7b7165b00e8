#include "devices/glide/glide_binding.h"
#include "devices/glide/glide_device.h"
#include "devices/locked_screen.h"
#include "gfx/true_color_bitmap.h"

// After a failed lock `use` isn't called.
void GlideDevice::WithBackBuffer(GrLock lock, auto use)
{
    const GrLockFormat format = lock == GrLock::Read ? GrLockFormat::Any : GrLockFormat::Rgb565;
    GrLfbInfo_t info;
    if (!grLfbLock(lock, GrBuffer::Back, format, 0, false, &info))
        return;
    const Area screen = {0, 0, screen_.Width, screen_.Height};
    use(DrawTarget{static_cast<uint8_t*>(info.Pixels), info.StrideInBytes, screen, ScreenFormat});
    grLfbUnlock(lock, GrBuffer::Back);
}

void GlideDevice::ChromaBlit565(
    const uint16_t* pixels, int x, int y, int width, int height, uint16_t key)
{
    ChromaBlit565Tinted(pixels, x, y, width, height, uint16_t(NoTint), key);
}

void GlideDevice::ChromaBlit565Tinted(
    const uint16_t* pixels, int x, int y, int width, int height, uint16_t tint, uint16_t key)
{
    if (pixels)
        WithBackBuffer(GrLock::Write, [&](const DrawTarget& screen) {
            KeyedBlit(screen, pixels, {x, y, width, height}, key, tint);
        });
}

void GlideDevice::DrawPixels(PixelNode* pixels, int n, int x, int y)
{
    constexpr int64_t place_mask = 0xFFF; // which also takes the coordinates' offset off
    WithBackBuffer(GrLock::Write, [&](const DrawTarget& screen) {
        for (const PixelNode& pixel : Corners(pixels, n))
            PaintDot(
                screen, (int64_t(pixel.X) + x) & place_mask, (int64_t(pixel.Y) + y) & place_mask,
                pixel.Color);
    });
}

std::unique_ptr<TrueColorBitmap> GlideDevice::ScreenCapture()
{
    auto capture = std::make_unique<TrueColorBitmap>(Width, Height);
    WithBackBuffer(GrLock::Read, [&](const DrawTarget& screen) {
        capture = CapturePixels(screen, Width, Height);
    });
    return capture;
}
