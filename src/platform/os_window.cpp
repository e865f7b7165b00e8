#include "platform/os_window.h"

#include "platform/os_desktop.h"
#include "platform/video.h"

#include <SDL.h>
#include <png.h>

#include <array>
#include <string_view>
#include <vector>

namespace platform {
namespace {

SDL_Window* window = nullptr;

void SetIcon(std::span<const unsigned char> icon)
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, icon.data(), icon.size()))
        return;
    image.format = PNG_FORMAT_RGBA;
    std::vector<png_byte> pixels(PNG_IMAGE_SIZE(image));
    if (!png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr))
        return;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        pixels.data(), int(image.width), int(image.height), 32, int(image.width) * 4,
        SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

} // namespace

const char* StartVideo()
{
    if (SDL_WasInit(SDL_INIT_VIDEO))
        return nullptr;
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // signals arrive as events of ours
    SDL_SetHint(SDL_HINT_MOUSE_DOUBLE_CLICK_RADIUS, "4");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    if (SDL_Init(SDL_INIT_VIDEO) != 0)
        return SDL_GetError();
    // X shows pictures from memory; starting the graphics card for them takes a tenth of a second.
    if (SDL_GetCurrentVideoDriver() == std::string_view("x11"))
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    return nullptr;
}

const char*
OpenWindow(const char* title, const WindowPlace& place, std::span<const unsigned char> icon)
{
    if (const char* reason = StartVideo())
        return reason;
    SDL_SetHint(SDL_HINT_APP_NAME, title); // for the desktop's volume control
    window = SDL_CreateWindow(
        title, place.Left, place.Top, place.Width, place.Height, SDL_WINDOW_HIDDEN);
    if (!window)
        return SDL_GetError();
    SetIcon(icon);
    CatchEndSignals();
    return nullptr;
}

WindowPlace GetWindowPlace()
{
    WindowPlace place;
    SDL_GetWindowPosition(window, &place.Left, &place.Top);
    SDL_GetWindowSize(window, &place.Width, &place.Height);
    return place;
}

void SetWindowPlace(const WindowPlace& place)
{
    SDL_SetWindowSize(window, place.Width, place.Height);
    SDL_SetWindowPosition(window, place.Left, place.Top);
}

void SetWindowSize(Size size)
{
    SDL_SetWindowSize(window, size.Width, size.Height);
}

void LetWindowResize(Size least)
{
    SDL_SetWindowResizable(window, SDL_TRUE);
    SDL_SetWindowMinimumSize(window, least.Width, least.Height);
}

void ShowWindow()
{
    SDL_ShowWindow(window);
}

void HideWindow()
{
    SDL_HideWindow(window);
}

void RaiseWindow()
{
    if (WindowIsMinimised())
        SDL_RestoreWindow(window);
    SDL_RaiseWindow(window);
}

bool WindowIsMinimised()
{
    return SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED;
}

Size ScreenSize()
{
    SDL_DisplayMode mode{};
    if (!StartVideo())
        SDL_GetDesktopDisplayMode(0, &mode);
    return {mode.w, mode.h};
}

WindowPlace FreeScreen()
{
    SDL_Rect whole{}, usable{};
    SDL_GetDisplayBounds(0, &whole);
    SDL_GetDisplayUsableBounds(0, &usable);
    if (SDL_RectEmpty(&usable)) // as when the desktop only tells of another screen
        usable = whole;
    return {usable.x - whole.x, usable.y - whole.y, usable.w, usable.h};
}

FrameBorders GetFrameBorders()
{
    FrameBorders borders{};
    SDL_GetWindowBordersSize(window, &borders.Top, &borders.Left, &borders.Bottom, &borders.Right);
    return borders;
}

PixelFormat GetScreenPixelFormat()
{
    const std::string forced = ReadSetting("PixelFormat", "");
    return forced == "565"   ? PixelFormat::Rgb565
           : forced == "555" ? PixelFormat::Rgb555
                             : PixelFormat::Rgb32;
}

void Present(const Picture& picture, int x, int y, int width, int height)
{
    const SDL_PixelFormatEnum format =
        picture.Format == PixelFormat::Rgb565   ? SDL_PIXELFORMAT_RGB565
        : picture.Format == PixelFormat::Rgb555 ? SDL_PIXELFORMAT_XRGB1555
                                                : SDL_PIXELFORMAT_XRGB8888;
    SDL_Surface* source = SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<void*>(picture.Pixels), picture.Extent.Width, picture.Extent.Height,
        SDL_BITSPERPIXEL(format), picture.Pitch, format);
    SDL_Rect shown{x, y, width, height}; // the blit cuts it to what both have
    SDL_Rect wanted = shown;
    if (SDL_BlitSurface(source, &wanted, SDL_GetWindowSurface(window), &shown) == 0)
        SDL_UpdateWindowSurfaceRects(window, &shown, 1);
    SDL_FreeSurface(source);
}

void RestorePicture()
{
    SDL_UpdateWindowSurface(window);
}

void SetCursor(CursorShape shape)
{
    SDL_ShowCursor(shape == CursorShape::Hidden ? SDL_DISABLE : SDL_ENABLE);
    if (shape == CursorShape::Hidden)
        return;
    constexpr SDL_SystemCursor ids[] = {
        SDL_SYSTEM_CURSOR_ARROW,    SDL_SYSTEM_CURSOR_CROSSHAIR, SDL_SYSTEM_CURSOR_WAIT,
        SDL_SYSTEM_CURSOR_SIZEWE,   SDL_SYSTEM_CURSOR_SIZENS,    SDL_SYSTEM_CURSOR_SIZENWSE,
        SDL_SYSTEM_CURSOR_SIZENESW,
    };
    static std::array<SDL_Cursor*, std::size(ids)> cursors{};
    SDL_Cursor*& cursor = cursors[size_t(shape)];
    if (!cursor)
        cursor = SDL_CreateSystemCursor(ids[size_t(shape)]);
    SDL_SetCursor(cursor);
}

} // namespace platform
