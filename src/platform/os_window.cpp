#include "platform/os_window.h"

#include "platform/video.h"

#include <SDL.h>
#include <png.h>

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
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    return SDL_Init(SDL_INIT_VIDEO) == 0 ? nullptr : SDL_GetError();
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

void LetWindowResize(Size least)
{
    SDL_SetWindowResizable(window, SDL_TRUE);
    SDL_SetWindowMinimumSize(window, least.Width, least.Height);
}

void FixWindowSize()
{
    SDL_SetWindowResizable(window, SDL_FALSE);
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

} // namespace platform
