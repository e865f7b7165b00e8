#pragma once

#include "platform/os_clock.h"

#include <optional>
#include <variant>

// What happens to the program: to its window, its timers, its sockets, and from other threads.
// The main thread takes events; any thread may post them.
namespace platform {

struct Resized {
    int Width, Height; // of the client area
};
struct Exposed {}; // the window's picture was lost
struct Activated {
    bool Active; // the window has the keyboard
};
struct CloseRequested {}; // by the player, or by a signal that asks the program to end

// Which keys were down besides: bits of the events' Modifiers.
constexpr unsigned ShiftHeld = 1, CtrlHeld = 2, AltHeld = 4;

// Keys have the scan codes of the PC keyboard's first set; extended keys are raised by 0x80. A held
// key is pressed again and again.
struct KeyPressed {
    int ScanCode;
    unsigned Modifiers;
};
struct KeyReleased {
    int ScanCode;
};

// A character in the program's code page: what the keys give as text, also Backspace, Tab, Enter as
// 13, Escape, and 1 to 26 for Ctrl and a letter.
struct TextTyped {
    unsigned char Character;
};

// Places lie in the client area, or outside while a button is held.
struct MouseMoved {
    int X, Y;
    unsigned Modifiers;
};
struct MouseLeft {}; // the window
enum class MouseButton { Left, Right };
struct MousePressed {
    int X, Y;
    MouseButton Button;
    bool Double; // the second press of a double click
    unsigned Modifiers;
};
struct MouseReleased {
    int X, Y;
    MouseButton Button;
    unsigned Modifiers;
};
enum class TimerId { Animation, Tick };
struct Timer {
    TimerId Id;
};
struct SocketReady {
    int Socket; // has data, or was closed by its peer
};
struct Woken {};

using Event = std::variant<
    Resized, Exposed, Activated, CloseRequested, KeyPressed, KeyReleased, TextTyped, MouseMoved,
    MouseLeft, MousePressed, MouseReleased, Timer, SocketReady, Woken>;

// The next event, if one waits.
std::optional<Event> NextEvent();

// Returns as soon as NextEvent has something to give.
void WaitForEvent();

void PostEvent(const Event& event);

// Ends the main thread's wait. Several calls may give one Woken.
void Wake();

// Sends a Timer each time the period is over, replacing the timer's old period. A timer waits at
// most once among the events, behind all others.
void SetTimer(TimerId timer, milliseconds period);
void StopTimer(TimerId timer);

// Sends one SocketReady when the socket has data, or when it has finished connecting. Call it again
// after reading, from any thread.
void WatchSocket(int socket, bool connecting = false);

} // namespace platform
