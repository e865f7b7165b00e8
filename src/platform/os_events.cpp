#include "platform/os_events.h"

#include "platform/clock_waits.h"
#include "platform/code_page.h"
#include "platform/video.h"

#include <SDL.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <csignal>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace platform {
namespace {

std::mutex queue_lock;
std::deque<Event>& queue = *new std::deque<Event>; // guarded by queue_lock, and never destroyed
bool wake_waits = false; // guarded by queue_lock: a Woken stands in the queue

struct TimerState {
    nanoseconds period{0}; // 0 while it is off
    nanoseconds due{0};
};
std::array<TimerState, 2> timers;

// Ends the main thread's wait for the desktop, with nothing to tell.
void EndWait()
{
    SDL_Event nothing{};
    nothing.type = SDL_USEREVENT;
    SDL_PushEvent(&nothing);
}

// Scan codes of the PC keyboard by those of SDL, which has its keys in two runs.
constexpr int first_key = SDL_SCANCODE_A, first_modifier = SDL_SCANCODE_LCTRL;
constexpr unsigned char keys[] = {
    0x1E, 0x30, 0x2E, 0x20, 0x12, 0x21, 0x22, 0x23, 0x17, 0x24, 0x25, 0x26, 0x32, // A to M
    0x31, 0x18, 0x19, 0x10, 0x13, 0x1F, 0x14, 0x16, 0x2F, 0x11, 0x2D, 0x15, 0x2C, // N to Z
    0x02, 0x03, 0x04, 0x05, 0x06, 0x07, 0x08, 0x09, 0x0A, 0x0B,                   // 1 to 9, 0
    0x1C, 0x01, 0x0E, 0x0F, 0x39,                   // Enter, Escape, Backspace, Tab, Space
    0x0C, 0x0D, 0x1A, 0x1B, 0x2B, 0x2B,             // - = [ ] and two backslashes
    0x27, 0x28, 0x29, 0x33, 0x34, 0x35, 0x3A,       // ; ' ` , . / and Caps Lock
    0x3B, 0x3C, 0x3D, 0x3E, 0x3F, 0x40, 0x41, 0x42, // F1 to F8
    0x43, 0x44, 0x57, 0x58, 0xB7, 0x46, 0xC5,       // F9 to F12, Print, Scroll Lock, Pause
    0xD2, 0xC7, 0xC9, 0xD3, 0xCF, 0xD1,             // Insert, Home, Page Up, Delete, End, Page Down
    0xCD, 0xCB, 0xD0, 0xC8,                         // Right, Left, Down, Up
    0x45, 0xB5, 0x37, 0x4A, 0x4E, 0x9C,             // Num Lock; keypad / * - + Enter
    0x4F, 0x50, 0x51, 0x4B, 0x4C, 0x4D, 0x47, 0x48, 0x49, 0x52, 0x53, // keypad 1 to 9, 0 and .
    0x56, 0xDD,                                                       // the extra backslash, Menu
};
constexpr unsigned char modifiers[] = {
    0x1D, 0x2A, 0x38, 0xDB, // left Ctrl, Shift, Alt and desktop key
    0x9D, 0x36, 0xB8, 0xDC, // and the right ones
};

int ScanCode(SDL_Scancode code)
{
    if (code >= first_key && code < first_key + int(std::size(keys)))
        return keys[code - first_key];
    if (code >= first_modifier && code < first_modifier + int(std::size(modifiers)))
        return modifiers[code - first_modifier];
    return 0;
}

// The keypad's digits are arrows and the like while Num Lock is off.
int ScanCode(const SDL_Keysym& key)
{
    constexpr unsigned char without_num_lock[] = {
        0xCF, 0xD0, 0xD1, 0xCB, 0x4C, 0xCD, 0xC7, 0xC8, 0xC9, 0xD2, 0xD3,
    };
    const int digit = key.scancode - SDL_SCANCODE_KP_1;
    if (digit >= 0 && digit < int(std::size(without_num_lock)) && !(key.mod & KMOD_NUM))
        return without_num_lock[digit];
    return ScanCode(key.scancode);
}

unsigned Modifiers(unsigned held = SDL_GetModState())
{
    return (held & KMOD_SHIFT ? ShiftHeld : 0) | (held & KMOD_CTRL ? CtrlHeld : 0) |
           (held & KMOD_ALT ? AltHeld : 0);
}

// The character that a key gives although the desktop doesn't count it as text, or 0.
unsigned char ControlCharacter(const SDL_Keysym& key)
{
    if (key.mod & KMOD_ALT)
        return 0;
    if (key.mod & KMOD_CTRL)
        return key.sym >= 'a' && key.sym <= 'z' ? uint8_t(key.sym - 'a' + 1) : 0;
    switch (key.sym) {
    case SDLK_BACKSPACE:
    case SDLK_TAB:
    case SDLK_RETURN:
    case SDLK_ESCAPE:
        return uint8_t(key.sym);
    case SDLK_KP_ENTER:
        return SDLK_RETURN;
    }
    return 0;
}

void TranslateWindowEvent(const SDL_WindowEvent& event, std::vector<Event>& events)
{
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
        events.push_back(Resized{event.data1, event.data2});
        break;
    case SDL_WINDOWEVENT_EXPOSED:
        RestorePicture();
        events.push_back(Exposed());
        break;
    case SDL_WINDOWEVENT_LEAVE:
        events.push_back(MouseLeft());
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
    case SDL_WINDOWEVENT_FOCUS_LOST:
        events.push_back(Activated{event.event == SDL_WINDOWEVENT_FOCUS_GAINED});
        break;
    }
}

void TranslateButton(const SDL_MouseButtonEvent& event, std::vector<Event>& events)
{
    if (event.button != SDL_BUTTON_LEFT && event.button != SDL_BUTTON_RIGHT)
        return;
    const auto button = event.button == SDL_BUTTON_LEFT ? MouseButton::Left : MouseButton::Right;
    if (event.type == SDL_MOUSEBUTTONDOWN)
        events.push_back(
            MousePressed{event.x, event.y, button, event.clicks % 2 == 0, Modifiers()});
    else
        events.push_back(MouseReleased{event.x, event.y, button, Modifiers()});
}

SDL_Keysym last_key{}; // that was pressed

// With Alt a key is a command. But on many keyboards the right one is AltGr, which gives the key
// another character: then it is only that character.
void TranslateText(const std::string& text, std::vector<Event>& events)
{
    if (last_key.mod & KMOD_ALT) {
        const bool is_own = text.size() == 1 && std::tolower(uint8_t(text[0])) == last_key.sym;
        if (last_key.mod & KMOD_LALT || is_own)
            return;
        if (!events.empty() && std::holds_alternative<KeyPressed>(events.back()))
            events.pop_back();
    }
    for (const unsigned char character : text)
        events.push_back(TextTyped{character});
}

void Translate(const SDL_Event& event, std::vector<Event>& events)
{
    switch (event.type) {
    case SDL_QUIT:
        events.push_back(CloseRequested());
        break;
    case SDL_WINDOWEVENT:
        TranslateWindowEvent(event.window, events);
        break;
    case SDL_KEYDOWN:
        last_key = event.key.keysym;
        if (const int code = ScanCode(event.key.keysym))
            events.push_back(KeyPressed{code, Modifiers(event.key.keysym.mod)});
        if (const unsigned char character = ControlCharacter(event.key.keysym))
            events.push_back(TextTyped{character});
        break;
    case SDL_KEYUP:
        last_key.mod = event.key.keysym.mod;
        if (const int code = ScanCode(event.key.keysym))
            events.push_back(KeyReleased{code});
        break;
    case SDL_TEXTINPUT:
        TranslateText(FromUtf8(event.text.text), events);
        break;
    case SDL_MOUSEMOTION:
        events.push_back(MouseMoved{event.motion.x, event.motion.y, Modifiers()});
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        TranslateButton(event.button, events);
        break;
    }
}

bool SomethingWaits()
{
    std::lock_guard lock(queue_lock);
    return !queue.empty();
}

// The desktop had nothing when the last wait ended. Asking it again would cost several system
// calls.
bool desktop_is_quiet = false;

// Takes what the desktop has into the queue.
void FetchEvents()
{
    if (std::exchange(desktop_is_quiet, false))
        return;
    std::vector<Event> fetched;
    for (SDL_Event event; SDL_PollEvent(&event);)
        Translate(event, fetched);
    std::lock_guard lock(queue_lock);
    queue.insert(queue.end(), fetched.begin(), fetched.end());
}

// The timer that is due next, or null while none runs.
TimerState* NextTimer()
{
    TimerState* next = nullptr;
    for (TimerState& timer : timers)
        if (timer.period.count() && (!next || timer.due < next->due))
            next = &timer;
    return next;
}

// Waits for sockets and signals on behalf of the main thread, which waits for the desktop.
class Watcher {
public:
    Watcher()
    {
        Add(signal_, EPOLLIN);
        std::thread([this] { Run(); }).detach();
    }

    void Add(int file, uint32_t events)
    {
        epoll_event event{.events = events, .data = {.fd = file}};
        if (epoll_ctl(epoll_, EPOLL_CTL_MOD, file, &event) != 0)
            epoll_ctl(epoll_, EPOLL_CTL_ADD, file, &event);
    }

    void NoteSignal() const { eventfd_write(signal_, 1); }

private:
    void Run()
    {
        for (;;) {
            epoll_event event;
            if (epoll_wait(epoll_, &event, 1, -1) != 1)
                continue;
            if (event.data.fd == signal_) {
                eventfd_t count;
                eventfd_read(signal_, &count);
                PostEvent(CloseRequested());
            } else {
                PostEvent(SocketReady{event.data.fd});
            }
        }
    }

    const int epoll_ = epoll_create1(EPOLL_CLOEXEC);
    const int signal_ = eventfd(0, EFD_CLOEXEC);
};

Watcher& TheWatcher()
{
    static Watcher* const watcher = new Watcher; // its thread runs until the process ends
    return *watcher;
}

} // namespace

std::optional<Event> NextEvent()
{
    if (!SomethingWaits())
        FetchEvents();
    if (SomethingWaits()) {
        std::lock_guard lock(queue_lock);
        const Event event = queue.front();
        queue.pop_front();
        if (std::holds_alternative<Woken>(event))
            wake_waits = false;
        return event;
    }
    const nanoseconds now = MonotonicTime();
    TimerState* timer = NextTimer();
    if (!timer || timer->due > now)
        return {};
    // A timer that is served late keeps its beat, or what counts its ticks would fall behind.
    const bool missed_a_beat = timer->due + timer->period <= now;
    timer->due = (missed_a_beat ? now : timer->due) + timer->period;
    return Timer{TimerId(timer - timers.data())};
}

void WaitForEvent()
{
    static const ClockListener clock_listener(EndWait);
    StartVideo();
    while (!SomethingWaits()) {
        const TimerState* timer = NextTimer();
        const nanoseconds left = timer ? timer->due - MonotonicTime() : nanoseconds::max();
        if (left <= nanoseconds(0))
            return;
        const int limit =
            !timer || ClocksStopped() ? -1 : int(std::chrono::ceil<milliseconds>(left).count());
        desktop_is_quiet = !SDL_WaitEventTimeout(nullptr, limit);
        if (!desktop_is_quiet)
            FetchEvents();
    }
}

void PostEvent(const Event& event)
{
    {
        std::lock_guard lock(queue_lock);
        queue.push_back(event);
    }
    EndWait();
}

void Wake()
{
    {
        std::lock_guard lock(queue_lock);
        if (std::exchange(wake_waits, true))
            return;
    }
    PostEvent(Woken());
}

void SetTimer(TimerId timer, milliseconds period)
{
    timers[size_t(timer)] = {period, MonotonicTime() + period};
}

void StopTimer(TimerId timer)
{
    timers[size_t(timer)] = {};
}

void WatchSocket(int socket, bool connecting)
{
    const uint32_t awaited = connecting ? EPOLLOUT : EPOLLIN | EPOLLRDHUP;
    TheWatcher().Add(socket, awaited | EPOLLONESHOT);
}

void CatchEndSignals()
{
    TheWatcher();
    for (const int signal : {SIGINT, SIGTERM})
        std::signal(signal, [](int) { TheWatcher().NoteSignal(); });
}

void ReleaseEndSignals()
{
    for (const int signal : {SIGINT, SIGTERM})
        std::signal(signal, SIG_DFL);
}

} // namespace platform
