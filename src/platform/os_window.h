#pragma once

#include <span>

// The program's one main window. Main thread only.
namespace platform {

// Sizes and places mean the client area: what the program draws, without the desktop's frame.
struct WindowPlace {
    int Left, Top, Width, Height;
};

struct Size {
    int Width, Height;
};

// Makes the window, hidden and of fixed size. The icon is a PNG picture, or nothing. Gives the
// reason when no window results, else null.
[[nodiscard]] const char*
OpenWindow(const char* title, const WindowPlace& place, std::span<const unsigned char> icon);

WindowPlace GetWindowPlace();
void SetWindowPlace(const WindowPlace& place);

// Lets the player change the size, down to the least one, or no longer.
void LetWindowResize(Size least);
void FixWindowSize();

void ShowWindow();
void HideWindow();

// Brings the window to the front, also when it was minimised.
void RaiseWindow();
bool WindowIsMinimised();

Size ScreenSize();

} // namespace platform
