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
void SetWindowSize(Size size); // where the window stands

// Lets the player change the size, down to the least one.
void LetWindowResize(Size least);

void ShowWindow();
void HideWindow();

// Brings the window to the front, also when it was minimised.
void RaiseWindow();
bool WindowIsMinimised();

Size ScreenSize();
WindowPlace FreeScreen(); // what the desktop's bars leave of it

// How far the desktop's frame reaches beyond the client area of the window, once that is shown.
struct FrameBorders {
    int Left, Top, Right, Bottom;
};
FrameBorders GetFrameBorders();

// How pixels are stored: red in the highest bits used, blue in the lowest.
enum class PixelFormat { Rgb565 = 1, Rgb555 = 2, Rgb32 = 8 };

// The desktop's: 32 bits, unless the setting PixelFormat is 565 or 555.
PixelFormat GetScreenPixelFormat();

struct Picture {
    const void* Pixels;
    int Pitch; // bytes from row to row
    Size Extent;
    PixelFormat Format;
};

// Shows a rectangle of the picture at the same place in the window. The window keeps what it shows
// and brings it back by itself after it was covered.
void Present(const Picture& picture, int x, int y, int width, int height);

enum class CursorShape { Arrow, Cross, Wait, SizeWE, SizeNS, SizeNWSE, SizeNESW, Hidden };
void SetCursor(CursorShape shape);

} // namespace platform
